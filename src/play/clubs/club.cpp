#include "play/clubs/club.h"

#include "core/answers.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/players.h"
#include "engine/base/text.h"
#include "hud/chat.h"
#include "service/net.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

const GamePart<Club> MADE;

constexpr char INVITATION[] = "club";

using enum Answer::Way;
constexpr Answer KICKED[] = {{1, TOAST, "เตะสมาชิกออกแล้ว"}, {TOAST, "เตะสมาชิกไม่สำเร็จ"}};
constexpr Answer LEFT[] = {{1, TOAST, "ออกจากคลับแล้ว"}, {TOAST, "ออกจากคลับไม่สำเร็จ"}};
constexpr Answer FOUNDED[] = {
    {1, TOAST, "สร้างคลับสำเร็จ"},
    {2, TOAST, "คุณอยู่ในคลับอื่นแล้ว"},
    {3, TOAST, "ต้องเป็นหัวหน้าปาร์ตี้จึงจะสร้างคลับได้"},
    {4, TOAST, "ต้องมีสมาชิกปาร์ตี้ 5 คนขึ้นไป"},
    {5, TOAST, "สมาชิกปาร์ตี้ต้องออนไลน์อยู่ใกล้ ๆ แชแนลเดียวกัน"},
    {6, TOAST, "สมาชิกอยู่ในคลับอื่นแล้ว"},
    {7, TOAST, "เลเวลหัวหน้าคลับต้อง 30 ขึ้นไป"},
    {8, TOAST, "ค่าความเป็นอยู่ไม่พอ"},
    {9, TOAST, "เงินไม่พอ (ต้องการ 1,000,000)"},
    {10, TOAST, "ชื่อคลับนี้มีผู้ใช้แล้ว"},
    {11, TOAST, "ชื่อคลับใช้ไม่ได้"},
    {12, TOAST, "สมาชิกต่างสถาบัน"},
    {13, TOAST, "ชื่อคลับผสมอักษรไทยไม่ถูกต้อง"},
    {TOAST, "สร้างคลับไม่สำเร็จ"},
};
constexpr Answer RAISED[] = {
    {1, TOAST, "เลื่อนอันดับคลับสำเร็จ"},    {2, TOAST, "คลับอันดับสูงสุดแล้ว"}, {3, TOAST, "เลเวลหัวหน้าคลับไม่ถึง"},
    {4, TOAST, "ค่าความเป็นอยู่เฉลี่ยไม่พอ"}, {5, TOAST, "เงินไม่พอ"},        {TOAST, "เลื่อนอันดับไม่สำเร็จ"},
};

// What came of an invitation; "%s" is "name: ", where one is known.
constexpr Answer INVITED[] = {
    {1, SILENT},
    {2, TOAST, "%sถูกปฏิเสธ"},
    {3, TOAST, "%sมีคลับอยู่แล้ว"},
    {4, TOAST, "%sคลับเต็ม"},
    {5, TOAST, "%sไม่มีสิทธิ์เชิญ"},
    {6, TOAST, "%sต่างสถาบัน"},
    {7, TOAST, "%sเพิ่งออกจากคลับ รอสักพัก"},
    {TOAST, "%sเชิญเข้าคลับไม่สำเร็จ"},
};

}  // namespace

uint32_t Club::real_id(int64_t id) {
    auto number = uint32_t(id);
    return number == UINT32_MAX ? 0 : number;
}

Club::Club(GameHost& game) : _game(game) {
    auto on = [&](const char* type, void (Club::*handler)(const Value&)) {
        game.dispatcher.on(_life, type, [this, handler](const Value& m) {
            (this->*handler)(m);
            changed();
        });
    };
    on("club", &Club::take_club);
    on("clubMembers", &Club::take_members);
    on("clubNotice", &Club::take_notice);
    on("clubDel", &Club::take_end);
    on("clubDelFb", &Club::take_kicked);
    game.dispatcher.on(_life, "clubAsk", this, &Club::ask_to_join);
    game.dispatcher.on(_life, "clubReqFb", this, &Club::take_reply);
    auto tell = [&](const char* type, Answers answers) {
        game.dispatcher.on(_life, type,
                           [this, answers](const Value& m) { say(_game.notices, answers, integer(m, "fb")); });
    };
    game.dispatcher.on(_life, "clubLeaveFb", [this](const Value& m) {
        _leaves = integer(m, "fb") == 1 && joined();
        say(_game.notices, LEFT, integer(m, "fb"));
    });
    tell("clubNewFb", FOUNDED);
    tell("clubRankFb", RAISED);
    game.chat.has_club = [this] { return joined(); };
    game.own_character.anew.connect(_life, [this] {
        club.clear();
        members.clear();
        belong_to(0);
        changed();
    });
    net().ended.connect(_life, [this] { _kicked.clear(); });
    add_invitation();
}

void Club::belong_to(uint32_t id) {
    set(club, "id", id);
    uint32_t before = std::exchange(_last, id);
    if (before != 0 && before != id) {
        members.clear();
        ended();
    }
}

int64_t Club::me() const {
    const Record& me = _game.own_character.me;
    return integer(me, "id", integer(me, "cha", -1));
}

// ---- what the server says

void Club::take_club(const Value& m) {
    for (const auto& [key, value] : as_record(m)) {
        if (key != "t" && key != "members") {
            set(club, key, keep(value));
        }
    }
    belong_to(id());
    if (!joined()) {
        return;
    }
    _game.winl.take_back(INVITATION);
    if (std::exchange(_joins, false)) {
        _game.notices.say_sys(format("คุณเข้าคลับ %s แล้ว", text(club, "name")));
    }
}

void Club::take_members(const Value& m) {
    for (const Value& member : list(m, "list")) {
        if (int64_t id = integer(member, "db", -1); id != -1) {
            members[id] = keep(member);
        }
    }
}

void Club::take_notice(const Value& m) {
    set(club, "notice", Value(text(m, "notice")));
    _game.chat.add(format("[คลับ] ประกาศ: %s", text(m, "notice")), "club");
}

// The player left or was removed, or there is no such club any more.
void Club::take_end(const Value&) {
    if (joined() && !std::exchange(_leaves, false)) {
        _game.notices.say_sys(format("คุณไม่ได้อยู่ในคลับ %s แล้ว", text(club, "name")));
    }
    belong_to(0);
}

// ---- kicking

void Club::kick(int64_t member) {
    _kicked.push_back(member);
    net().send({{"c", "clubKick"}, {"cha", member}});
}

void Club::take_kicked(const Value& m) {
    if (!_kicked.empty()) {
        if (integer(m, "fb") == 1) {
            members.erase(_kicked.front());
        }
        _kicked.pop_front();
    }
    say(_game.notices, KICKED, integer(m, "fb"));
}

// ---- invitations

void Club::ask_to_join(const Value& m) {
    auto answer = [this](bool joins) {
        return [this, joins] {
            _joins = joins;
            net().send({{"c", "clubAnswer"}, {"ok", joins}});
        };
    };
    std::string host(text(m, "master"));
    _game.winl.request({.question = {INVITATION, {Asker::PLAYER, host}, Question::TO_THINK},
                        .title = format("%s ชวนคุณเข้าคลับ %s", host, text(m, "club")),
                        .accept = {"เข้าร่วม", answer(true)},
                        .refuse = {"ปฏิเสธ", answer(false)},
                        .is_to_the_last = true});
}

void Club::take_reply(const Value& m) {
    std::string_view name = text(m, "name");
    if (integer(m, "fb", 1) == 1 && !name.empty()) {
        _game.notices.say_sys(format("%s เข้าคลับแล้ว", name));
    }
    say(_game.notices, INVITED, integer(m, "fb", 1), name.empty() ? "" : format("%s: ", name));
}

void Club::add_invitation() {
    _game.players.deeds.push_back([this](const OtherPlayer& player, std::vector<PlayerDeed>& menu) {
        if (!leads()) {
            return;
        }
        auto invite = [this, id = player.gaea, name = player.name] {
            net().send({{"c", "clubInvite"}, {"id", id}, {"name", name}});
            _game.notices.toast("ส่งคำเชิญเข้าคลับไปที่ " + name);
        };
        menu.push_back({PlayerDeed::CLUB, "ชวนเข้าคลับ", invite});
    });
}

}  // namespace velkor
