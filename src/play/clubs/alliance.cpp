#include "play/clubs/alliance.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "play/clubs/club_talk.h"
#include "service/replies.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<Alliance> MADE;

constexpr char QUESTION[] = "alliance";

using enum Answer::Way;
constexpr Answer ASKED_FB[] = {
    {0, TOAST, "ขอเป็นพันธมิตรไม่สำเร็จ"},
    {1, TOAST, "เป็นพันธมิตรกันแล้ว"},
    {2, TOAST, "ไม่ใช่หัวหน้าคลับ"},
    {3, TOAST, "ไม่ใช่หัวหน้าพันธมิตร"},
    {4, TOAST, "เป้าหมายไม่ใช่หัวหน้าคลับ"},
    {5, TOAST, "อีกฝ่ายมีพันธมิตรอยู่แล้ว"},
    {6, TOAST, "เป็นคลับเดียวกัน"},
    {7, TOAST, "พันธมิตรเต็มแล้ว"},
    {8, TOAST, "อีกฝ่ายปฏิเสธ"},
    {9, TOAST, "เพิ่งยุบพันธมิตร รอสักพัก"},
    {10, TOAST, "เพิ่งออกจากพันธมิตร รอสักพัก"},
    {11, TOAST, "อีกฝ่ายเพิ่งออกจากพันธมิตร"},
    {12, TOAST, "ต่างสถาบัน"},
    {13, TOAST, "ทั้งสองคลับครองเมืองอยู่"},
    {14, TOAST, "แผนที่นี้ทำไม่ได้"},
    {15, TOAST, "คลับกำลังยุบ"},
    {16, TOAST, "คลับเป้าหมายกำลังยุบ"},
    {17, TOAST, "อยู่ระหว่างสงครามคลับ"},
    {18, TOAST, "คลับเป้าหมายอยู่ระหว่างสงคราม"},
    {19, TOAST, "ไม่มีสิทธิ์"},
    {TOAST, "ขอเป็นพันธมิตรไม่สำเร็จ (%d)"},
};
constexpr Answer REMOVED_FB[] = {
    {0, TOAST, "ไม่สำเร็จ"},         {1, TOAST, "ปลดคลับออกจากพันธมิตรแล้ว"},
    {2, TOAST, "ออกจากพันธมิตรแล้ว"}, {3, TOAST, "ไม่ใช่หัวหน้าคลับ"},
    {4, TOAST, "ไม่ใช่หัวหน้าพันธมิตร"}, {5, TOAST, "แผนที่นี้ทำไม่ได้"},
    {6, TOAST, "อยู่ระหว่างสงคราม"},  {7, TOAST, "ไม่มีสิทธิ์"},
    {8, TOAST, "ไม่ใช่คลับของเรา"},   {TOAST, "ไม่สำเร็จ (%d)"},
};
constexpr Answer LEFT_FB[] = {
    {0, TOAST, "ออกจากพันธมิตรไม่สำเร็จ"}, {1, TOAST, "ออกจากพันธมิตรแล้ว"}, {2, TOAST, "ไม่ใช่หัวหน้าคลับ"},
    {3, TOAST, "ไม่ได้อยู่ในพันธมิตร"},      {4, TOAST, "แผนที่นี้ทำไม่ได้"},     {5, TOAST, "อยู่ระหว่างสงคราม"},
    {TOAST, "ไม่สำเร็จ (%d)"},
};
constexpr Answer DISSOLVED_FB[] = {
    {0, TOAST, "ยุบพันธมิตรไม่สำเร็จ"}, {1, TOAST, "ยุบพันธมิตรแล้ว"}, {2, TOAST, "ไม่ใช่หัวหน้าคลับ"},
    {3, TOAST, "ไม่ใช่หัวหน้าพันธมิตร"}, {4, TOAST, "แผนที่นี้ทำไม่ได้"}, {5, TOAST, "อยู่ระหว่างสงคราม"},
    {TOAST, "ไม่สำเร็จ (%d)"},
};

}  // namespace

Alliance::Alliance(GameHost& game) : _game(game) {
    on_club(game, _life, "allyAdd", this, &Alliance::add);
    on_club(game, _life, "allyDel", this, &Alliance::remove);
    on_club(game, _life, "allyDis", this, &Alliance::dissolve);
    on_club(game, _life, "allySecFb", this, &Alliance::take_leave);
    game.dispatcher.watch(_life, "club", [this](const Value&) { _club_came = now(); });
    game.replies.x43.on(_life, "allyAsk", this, &Alliance::ask_to_join);
    say_answers(game, _life, "allyFb", ASKED_FB);
    say_answers(game, _life, "allyDelFb", REMOVED_FB);
    say_answers(game, _life, "allyDisFb", DISSOLVED_FB);
    game.part<Club>().ended.connect(_life, [this] {
        forget();
        _game.winl.take_back(QUESTION);
    });
}

bool Alliance::has(int64_t club) const {
    return std::ranges::find(allies, Club::real_id(club), &Ally::id) != allies.end();
}

bool Alliance::leads() const { return chief != 0 && chief == _game.part<Club>().id(); }

void Alliance::forget() {
    allies.clear();
    chief = 0;
}

void Alliance::ask(int64_t character, const std::string& name) {
    _game.winl.confirm_here(format("ขอให้คลับของ %s เป็นพันธมิตร?", name),
                            {{"ส่งคำขอ", [character] { send_x43("allyReq", {{"db", character}}); }}});
}

// ---- what the server says

void Alliance::ask_to_join(const Value& m) {
    auto answer = [&](bool ok) {
        return [ok, req = keep(at(m, "req"))] { send_x43("allyAns", {{"req", req}, {"ok", ok}}); };
    };
    std::string club(text(m, "name"));
    _game.winl.request({.question = {QUESTION, {Asker::CLUB, club, integer(m, "req")}, Question::TO_THINK},
                        .title = format("🤝 หัวหน้าคลับ %s ขอให้คลับของคุณเข้าร่วมพันธมิตร", club),
                        .accept = {"เข้าร่วม", answer(true)},
                        .refuse = {"ปฏิเสธ", answer(false)}});
}

void Alliance::put(uint32_t id, std::string_view name, std::string_view master) {
    auto found = std::ranges::find(allies, id, &Ally::id);
    if (found != allies.end()) {
        *found = {id, std::string(name), std::string(master)};
    } else if (id != 0) {
        allies.push_back({id, std::string(name), std::string(master)});
    }
}

void Alliance::add(const Value& m) {
    chief = Club::real_id(integer(m, "chief"));
    if (!has(chief)) {
        put(chief, text(m, "chiefName"), text(m, "chiefMaster"));
    }
    put(Club::real_id(integer(m, "club")), text(m, "name"), text(m, "master"));
    _game.winl.take_back(QUESTION);  // there is only one for each club
    constexpr double WITH_THE_CLUB = 5;
    if (now() - _club_came > WITH_THE_CLUB) {
        club_line(_game, format("[คลับ] 🤝 %s เข้าร่วมพันธมิตร", text(m, "name")));
    }
}

void Alliance::remove(const Value& m) {
    uint32_t gone = Club::real_id(integer(m, "club"));
    std::erase_if(allies, [gone](const Ally& ally) { return ally.id == gone; });
    if (gone == _game.part<Club>().id()) {
        forget();
    }
    club_line(_game, format("[คลับ] %s ออกจากพันธมิตร", text(m, "name", "คลับ")));
}

void Alliance::dissolve(const Value&) {
    forget();
    club_line(_game, "[คลับ] พันธมิตรถูกยุบแล้ว");
}

void Alliance::take_leave(const Value& m) {
    if (integer(m, "fb") == 1) {
        forget();
    }
    say(_game.notices, LEFT_FB, integer(m, "fb"));
}

}  // namespace velkor
