#include "play/company/group_chat.h"

#include "core/answers.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/players.h"
#include "engine/base/text.h"
#include "engine/base/timers.h"
#include "hud/chat.h"
#include "play/clubs/club.h"
#include "play/clubs/club_actions.h"
#include "play/clubs/club_talk.h"
#include "play/company/friend_actions.h"
#include "service/replies.h"
#include "windows/menu_entry.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

using enum Answer::Way;

constexpr size_t MOST_LINES = 200;
constexpr char INVITATION[] = "group chat";

const GamePart<GroupChat> MADE;
const MenuEntry ENTRY{"GCHAT", [](GameHost& game) { game.part<GroupChat>().open(); }};

void invite(GameHost& game, const Value& record) {
    game.part<GroupChat>().invite(integer(record, "db"), std::string(text(record, "name")));
}
const FriendAction FRIEND{FriendAction::GROUP_CHAT, "แชทกลุ่ม", true, invite};
const MemberAction MEMBER{MemberAction::GROUP_CHAT, "แชทกลุ่ม", invite};

constexpr Answer PROBLEMS[] = {
    {0, SILENT},
    {1, TOAST, "ยังไม่ได้สร้างห้องแชท"},
    {2, TOAST, "ไม่พบห้องแชทนี้"},
    {3, TOAST, "เปิดห้องแชทครบจำนวนแล้ว"},
    {4, TOAST, "ห้องแชทเต็ม"},
    {5, TOAST, "เลเวลไม่ถึงที่จะเปิดแชทกลุ่ม"},
    {6, TOAST, "เลเวลอีกฝ่ายไม่ถึง"},
    {7, TOAST, "อีกฝ่ายอยู่ในคุก"},
    {TOAST, "แชทกลุ่มผิดพลาด (%d)"},
};

}  // namespace

GroupChat::GroupChat(GameHost& game) : _game(game) {
    Dispatcher& replies = game.replies.x43;
    replies.on(_life, "gcInvite", this, &GroupChat::ask_player);
    replies.on(_life, "gcInviteFb", this, &GroupChat::take_answer);
    replies.on(_life, "gcErr", this, &GroupChat::take_error);
    replies.on(_life, "gcSync", this, &GroupChat::take_members);
    replies.on(_life, "gcUpd", this, &GroupChat::take_change);
    replies.on(_life, "gcMsg", this, &GroupChat::take_line);
    replies.on(_life, "gcQuit", this, &GroupChat::take_end);
    game.players.changed.connect(_life, [this] { changed(); });
    game.players.deeds.push_back([this](const OtherPlayer& player, std::vector<PlayerDeed>& menu) {
        if (player.character != 0) {
            menu.push_back({PlayerDeed::GROUP_CHAT, "เชิญแชทกลุ่ม",
                            [this, id = player.character, name = player.name] { invite(id, name); }});
        }
    });
    game.own_character.replaced.connect(_life, [this] {
        _rooms.clear();
        _shown = 0;
    });
}

// ---- rooms

int64_t GroupChat::me() const { return _game.part<Club>().me(); }

bool GroupChat::Room::has(int64_t character) const {
    return std::ranges::any_of(members, [character](const auto& member) { return member.first == character; });
}

void GroupChat::Room::add(int64_t character, std::string name) {
    auto known = std::ranges::find(members, character, &std::pair<int64_t, std::string>::first);
    if (known == members.end()) {
        members.emplace_back(character, std::move(name));
    } else {
        known->second = std::move(name);
    }
}

GroupChat::Room* GroupChat::find(int64_t key) {
    auto found = std::ranges::find(_rooms, key, &Room::key);
    return found == _rooms.end() ? nullptr : &*found;
}

GroupChat::Room& GroupChat::room(int64_t key) {
    Room* known = find(key);
    return known ? *known : _rooms.emplace_back(Room{.key = key, .owner = {}, .members = {}, .lines = {}});
}

void GroupChat::add_line(Room& room, Line line) {
    room.lines.push_back(std::move(line));
    if (room.lines.size() > MOST_LINES) {
        room.lines.pop_front();
    }
}

std::string GroupChat::name_of(const Room& room, int64_t character) const {
    for (const auto& [id, name] : room.members) {
        if (id == character && !name.empty()) {
            return name;
        }
    }
    for (const auto& [name, record] : _game.players.friends) {
        if (integer(record, "db") == character) {
            return name;
        }
    }
    return std::string(character == me() ? _game.own_character.name() : SOMEBODY);
}

void GroupChat::forget(int64_t key) {
    if (_people && key == _shown) {
        _people->close();
    }
    std::erase_if(_rooms, [key](const Room& room) { return room.key == key; });
    changed();
}

// ---- what the player wants

void GroupChat::invite(int64_t character, const std::string& name) {
    if (character == 0) {
        return _game.notices.toast("ยังโหลดข้อมูลตัวละครไม่ครบ");
    }
    send_x43("gcInvite", {{"db", character}});
    _game.notices.toast("ส่งคำเชิญแชทกลุ่มไปที่ " + name);
}

void GroupChat::send() {
    Room* room = find(_shown);
    std::string said = room ? trimmed(room->written) : "";
    if (!said.empty()) {
        room->written.clear();
        send_x43("gcMsg", {{"key", room->key}, {"text", std::move(said)}});  // it tells the speaker, too
    }
}

void GroupChat::leave(int64_t key) {
    send_x43("gcQuit", {{"key", key}});
    forget(key);
}

// ---- what the server says

void GroupChat::ask_player(const Value& m) {
    constexpr double FOR_THE_SERVER = 0.3;
    auto answer = [key = keep(at(m, "key")), whom = keep(at(m, "whom"))](bool ok) {
        send_x43("gcAns", {{"key", key}, {"whom", whom}, {"ok", ok}});
    };
    std::string owner(text(m, "owner"));
    auto join = [this, answer, owner, key = integer(m, "key")] {
        answer(true);
        room(key).owner = owner;
        after(_life, FOR_THE_SERVER, [this, key] {
            if (find(key)) {
                open_by_itself(key);
            }
        });
    };
    _game.winl.request({.question = {INVITATION, {Asker::PLAYER, owner, integer(m, "key")}, Question::SOON},
                        .title = format("💬 %s ชวนคุณเข้าห้องแชทกลุ่ม", owner),
                        .accept = {"เข้าร่วม", join},
                        .refuse = {"ปฏิเสธ", [answer] { answer(false); }}});
}

void GroupChat::take_answer(const Value& m) {
    if (!truth(m, "ok")) {
        return _game.notices.toast("อีกฝ่ายปฏิเสธคำเชิญแชทกลุ่ม");
    }
    Room& joined = room(integer(m, "key"));
    if (joined.key == me() && joined.owner.empty()) {
        joined.owner = _game.own_character.name();
    }
    open_at_leisure(joined.key);
    if (!_dialog) {
        _game.notices.toast("อีกฝ่ายเข้าห้องแชทกลุ่มแล้ว");
    }
}

// Who has left it himself no longer knows it by then.
void GroupChat::take_end(const Value& m) {
    int64_t key = integer(m, "key");
    if (const Room* room = find(key)) {
        _game.notices.say_sys(format("คุณไม่ได้อยู่ในห้องแชทกลุ่มของ %s แล้ว", room->owner));
        forget(key);
    }
}

void GroupChat::take_error(const Value& m) { say(_game.notices, PROBLEMS, integer(m, "code")); }

void GroupChat::take_members(const Value& m) {
    Room& known = room(integer(m, "key"));
    _game.winl.take_back(INVITATION, {Asker::PLAYER, known.owner, known.key});
    for (const Value& one : list(m, "list")) {
        known.add(integer(one, "db"), std::string(text(one, "name")));
    }
    if (known.owner.empty() && !known.members.empty()) {
        known.owner = known.members.front().second;
    }
    _dialog ? changed() : open_at_leisure(known.key);
}

void GroupChat::take_change(const Value& m) {
    Room& known = room(integer(m, "key"));
    int64_t character = integer(m, "db");
    bool joins = truth(m, "join");
    std::string name(text(m, "name"));
    if (joins) {
        known.add(character, name);
    } else {
        std::erase_if(known.members, [character](const auto& member) { return member.first == character; });
    }
    add_line(known, {0, format("%s %s", name, joins ? "เข้าห้อง" : "ออกจากห้อง")});
    changed();
}

void GroupChat::take_line(const Value& m) {
    Room& known = room(integer(m, "key"));
    int64_t from = integer(m, "db");
    std::string said(text(m, "text"));
    if (!shows(known.key)) {
        ++known.unread;
        _game.chat.add(format("[แชทกลุ่ม] %s: %s", name_of(known, from), said), "party");
    }
    add_line(known, {from, std::move(said)});
    changed();
}

}  // namespace velkor
