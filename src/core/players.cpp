#include "core/players.h"

#include "core/answers.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/party.h"
#include "core/prompts.h"
#include "engine/base/text.h"
#include "service/net.h"
#include "world/actors.h"
#include "world/targeting.h"
#include "world/world.h"

#include <algorithm>
#include <map>

namespace velkor {
namespace {

constexpr int64_t DONE = 1, BLOCKED = -1;
constexpr char QUESTION[] = "friend";

int64_t character_behind(const Actor& actor) { return integer(actor.info, "cha", integer(actor.info, "id")); }

using enum Answer::Way;
constexpr Answer ADDED[] = {
    {0, LINE, "เพิ่มเพื่อนไม่สำเร็จ"},  {DONE, LINE, "เพิ่ม %s เป็นเพื่อนแล้ว"}, {3, LINE, "%s ไม่ได้ออนไลน์อยู่"},
    {4, LINE, "รายชื่อเพื่อนเต็มแล้ว"}, {LINE, "เพิ่มเพื่อน: ผิดพลาด"},
};
constexpr Answer REMOVED[] = {{DONE, LINE, "ลบ %s ออกจากรายชื่อแล้ว"}, {TOAST, "ลบเพื่อนไม่สำเร็จ"}};
constexpr Answer BARRED[] = {{DONE, LINE, "บล็อก %s แล้ว"}, {TOAST, "บล็อกไม่สำเร็จ"}};

}  // namespace

Players::Players(const Neighbours& neighbours) : _at(neighbours) {
    Dispatcher& dispatcher = _at.dispatcher;
    dispatcher.on(_life, "friends", this, &Players::take_friends);
    dispatcher.on(_life, "friendState", this, &Players::take_state);
    dispatcher.on(_life, "friendLure", this, &Players::ask_player);
    dispatcher.on(_life, "friendAddFb", this, &Players::take_added);
    dispatcher.on(_life, "friendDelFb", this, &Players::take_removed);
    dispatcher.on(_life, "friendBlockFb", this, &Players::take_blocked);
    for (const char* type : {"me", "pc"}) {
        dispatcher.watch(_life, type, [this](const Value& m) { meet(integer(m, "id"), text(m, "name")); });
    }
    dispatcher.watch(_life, "lookFb", [this](const Value&) {
        meet(_at.own_character.cha(), _at.own_character.name());  // it has been taken by now
    });
}

void Players::forget() {
    friends.clear();
    changed();
}

// ---- the menus

void Players::party_member_menu(const Value& member) {
    int64_t gaea = integer(member, "gaea");
    std::string name(text(member, "name"));
    std::vector<Prompts::Choice> choices;
    if (gaea == _at.own_character.gaea()) {
        choices.push_back({"ออกจากปาร์ตี้", [this] { _at.party.leave(); }, true});
        return _at.prompts.confirm(name, std::move(choices));
    }
    World* world = _at.now.world.get();
    if (Actor* actor = world ? world->actors.pcs.find(gaea) : nullptr) {
        choices.push_back({"เลือกเป้าหมาย", [world = Ref<World>(world), actor = Ref<Actor>(actor)] {
                               if (world && actor) {
                                   world->targeting.set_target(actor.get());
                               }
                           }});
    }
    choices.push_back({"กระซิบ", [=, this] { addressed(name); }});
    if (_at.party.leads()) {
        choices.push_back({"มอบหัวหน้าปาร์ตี้", [=, this] { make_leader(gaea); }});
        choices.push_back({"เตะออกจากปาร์ตี้", [=, this] { _at.party.send_away(gaea); }, true});
    }
    _at.prompts.confirm(name, std::move(choices));
}

void Players::pc_menu(Actor& actor) {
    OtherPlayer player{&actor, actor.id, character_behind(actor), std::string(actor.known_as(SOMEBODY))};
    std::vector<PlayerDeed> menu;
    add_own_deeds(player, menu);
    for (const auto& add : deeds) {
        add(player, menu);
    }
    std::multimap<PlayerDeed::Place, Prompts::Choice> in_order;
    for (PlayerDeed& deed : menu) {
        in_order.insert({deed.place, {std::move(deed.title), std::move(deed.act)}});
    }
    std::vector<Prompts::Choice> choices;
    for (auto& [place, choice] : in_order) {
        choices.push_back(std::move(choice));
    }
    _at.prompts.confirm_here(player.name, std::move(choices));
}

void Players::add_own_deeds(const OtherPlayer& player, std::vector<PlayerDeed>& menu) {
    int64_t gaea = player.gaea, character = player.character;
    const std::string& name = player.name;
    bool is_member = _at.party.joined() && _at.party.has(gaea);
    if (!is_member) {
        menu.push_back({PlayerDeed::INVITE, "ชวนปาร์ตี้", [=, this] { invite(character, name); }});
    }
    menu.push_back({PlayerDeed::WHISPER, "กระซิบ", [=, this] { addressed(name); }});
    if (!friends.contains(name)) {
        menu.push_back({PlayerDeed::BEFRIEND, "เพิ่มเพื่อน", [=, this] { add_friend(name); }});
    }
    if (is_member && _at.party.leads()) {
        menu.push_back({PlayerDeed::MAKE_LEADER, "มอบหัวหน้าปาร์ตี้", [=, this] { make_leader(gaea); }});
    }
}

void Players::invite(int64_t character, const std::string& name) const {
    if (character == 0) {
        _at.notices.toast("ยังโหลดข้อมูลตัวละครไม่ครบ");
        return;
    }
    net().send({{"c", "partyInvite"}, {"cha", character}, {"opt", _at.party.rules()}});
    _at.notices.toast("ส่งคำเชิญไปที่ " + name);
}

void Players::add_friend(const std::string& name) const {
    net().send({{"c", "friendAdd"}, {"name", name}});
    _at.notices.toast("ส่งคำขอเป็นเพื่อนไปที่ " + name);
}

void Players::make_leader(int64_t gaea) {
    net().send({{"c", "x45"}, {"op", "partyAuth"}, {"pid", _at.party.id()}, {"gaea", gaea}});
}

void Players::meet(int64_t character, std::string_view name) {
    if (character <= 0 || name.empty() || _names[character] == name) {
        return;
    }
    std::string before = std::exchange(_names[character], std::string(name));
    if (before.empty()) {
        return;
    }
    if (friends.contains(before)) {
        Record known = friends[before].as_object();
        remove(friends, before);
        set(known, "name", Value(name));
        set(friends, name, std::move(known));
        changed();
    }
    renamed(before, std::string(name));
}

// ---- friends

void Players::take_friends(const Value& m) {
    for (const Value& one : list(m, "list")) {
        if (std::string_view name = text(one, "name"); !name.empty()) {
            meet(integer(one, "db"), name);
            set(friends, name, keep(one));
        }
    }
    changed();
}

void Players::take_state(const Value& m) {
    std::string_view name = text(m, "name");
    if (!friends.contains(name)) {
        return;
    }
    Record& known = friends[name].as_object();
    int64_t flag = integer(m, "flag", BLOCKED);
    if (flag != BLOCKED && integer(known, "flag") != BLOCKED) {
        set(known, "flag", flag);
    }
    bool online = truth(m, "online"), was_online = truth(known, "online");
    set(known, "online", online);
    set(known, "ch", integer(m, "ch"));
    if (online && !was_online) {
        remove(known, "map");  // that was where he left
        _at.notices.say_sys(format("เพื่อน %s ออนไลน์แล้ว", name));
    }
    changed();
}

const Actor* Players::in_sight(std::string_view name) const {
    const World* world = _at.now.world.get();
    if (!world) {
        return nullptr;
    }
    const std::vector<Actor*>& all = world->actors.pcs.all();
    auto found = std::ranges::find(all, name, [](const Actor* actor) { return actor->known_as(); });
    return found == all.end() ? nullptr : *found;
}

std::string Players::name_of(int64_t character) const {
    auto known = _names.find(character);
    return known == _names.end() ? "" : known->second;
}

bool Players::has_blocked(const Asker& asker) const {
    for (const auto& [name, record] : friends) {
        bool is_he = (asker.kind == Asker::PLAYER && name == asker.name) ||
                     (asker.character != 0 && integer(record, "db") == asker.character);
        if (is_he && integer(record, "flag") == BLOCKED) {
            return true;
        }
    }
    return false;
}

void Players::ask_player(const Value& m) {
    std::string name(text(m, "name"));
    auto answer = [name](bool ok) { return [=] { net().send({{"c", "friendAnswer"}, {"ok", ok}, {"name", name}}); }; };
    _at.prompts.request({.question = {QUESTION, {Asker::PLAYER, name}, Question::SOON},
                         .title = format("%s ขอเพิ่มคุณเป็นเพื่อน", name),
                         .accept = {"ตกลง", answer(true)},
                         .refuse = {"ปฏิเสธ", answer(false)}});
}

void Players::take_added(const Value& m) {
    int64_t code = integer(m, "fb");
    std::string_view name = text(m, "name");
    say(_at.notices, ADDED, code, name);
    if (code == DONE) {
        _at.prompts.take_back(QUESTION, {Asker::PLAYER, std::string(name)});  // both may have asked
        net().send({{"c", "friendList"}});
    }
}

void Players::take_removed(const Value& m) {
    int64_t code = integer(m, "fb");
    say(_at.notices, REMOVED, code, text(m, "name"));
    if (code == DONE) {
        remove(friends, text(m, "name"));
        changed();
    }
}

void Players::take_blocked(const Value& m) {
    int64_t code = integer(m, "fb");
    say(_at.notices, BARRED, code, text(m, "name"));
    if (code == DONE) {
        net().send({{"c", "friendList"}});
    }
}

}  // namespace velkor
