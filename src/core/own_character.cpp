#include "core/own_character.h"

#include "core/answers.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "items/item_db.h"
#include "world/actors.h"
#include "world/looks.h"
#include "world/movement.h"
#include "world/skill_info.h"
#include "world/world.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

constexpr std::array VITALS{"hp", "mp", "sp"};
constexpr std::array SLOT_MAPS{"puton", "grade", "look", "ro", "gres"};

// A list of the record, to be written to: made when there is none, and as long as need be.
List& list_in(Record& me, std::string_view key, size_t least, const Value& filler = nullptr) {
    Value& v = me[key];
    List& list = v.is_array() ? v.get_array() : v.emplace_array();
    if (list.size() < least) {
        list.resize(least, filler);
    }
    return list;
}

Record& record_in(Record& me, std::string_view key) {
    Value& v = me[key];
    return v.is_object() ? v.get_object() : v.emplace_object();
}

// Numbers of messages are calculated with only within these bounds, where no sum overflows.
int64_t bounded(int64_t n) {
    constexpr int64_t MOST = 1'000'000'000'000'000;
    return std::clamp(n, -MOST, MOST);
}

int64_t first_of(const Record& me, std::string_view key) { return bounded(as_integer(at(list(me, key), size_t(0)))); }
int64_t most_of(const Record& me, std::string_view key) {
    return std::max<int64_t>(0, bounded(as_integer(at(list(me, key), 1))));
}

using enum Answer::Way;
constexpr Answer NEW_LOOKS[] = {{1, TOAST, "เปลี่ยนรูปลักษณ์แล้ว"}, {TOAST, "ใช้การ์ดไม่สำเร็จ (%d)"}};
constexpr Answer NEW_NAME[] = {
    {1, TOAST, "เปลี่ยนชื่อแล้ว (มีผลเต็มที่เมื่อเข้าเกมใหม่)"},
    {2, TOAST, "ชื่อนี้มีผู้ใช้แล้ว"},
    {3, TOAST, "ชื่อยาวหรือสั้นเกินไป"},
    {4, TOAST, "ชื่อมีตัวอักษรที่ใช้ไม่ได้"},
    {TOAST, "ใช้การ์ดไม่สำเร็จ (%d)"},
};

}  // namespace

OwnCharacter::OwnCharacter(Dispatcher& dispatcher, const CurrentWorld& now, const Tables& tables, Notices& notices)
    : _now(now), _tables(tables), _notices(notices) {
    auto on = [&](const char* type, void (OwnCharacter::*handler)(const Value&)) {
        dispatcher.on(_life, type, this, handler);
    };
    on("me", &OwnCharacter::arrive);
    on("aqFb", &OwnCharacter::bind_item);
    on("skillq", &OwnCharacter::bind_skill);
    on("myputon", &OwnCharacter::put_on);
    on("lookFb", &OwnCharacter::change_looks);

    on("statsFb", &OwnCharacter::add_stats);
    on("levelup", &OwnCharacter::level_up);
    on("exp", &OwnCharacter::gain_exp);
    on("mystate", &OwnCharacter::take_vitals);
    on("cureFb", &OwnCharacter::take_vitals);
    on("bright", &OwnCharacter::take_goodness);
    on("skillconsume", &OwnCharacter::take_what_is_left);
    on("skillfact", &OwnCharacter::take_skill_effect);
    on("resurrect", &OwnCharacter::live_again);

    on("skills", &OwnCharacter::learn);
    on("skillhold", &OwnCharacter::hold);
    on("skillholdRs", &OwnCharacter::release);
    dispatcher.on(_life, "dead", [this](const Value&) { drop_all_buffs(); });

    dispatcher.on(_life, "statPoint", [this](const Value& m) { set_points("statPoint", m, "point"); });
    dispatcher.on(_life, "skp", [this](const Value& m) { set_points("skillPoint", m, "point"); });
}

int64_t OwnCharacter::gaea() const { return integer(me, "gaea", -1); }

int64_t OwnCharacter::cha() const { return integer(me, "cha", integer(me, "id", -1)); }

bool OwnCharacter::is_me(const Value& m, std::string_view kind, std::string_view id) const {
    bool known = at(me, "gaea").is_number() && at(m, id).is_number();
    return known && integer(m, kind) == 0 && uint32_t(integer(m, id)) == uint32_t(integer(me, "gaea"));
}

// The record itself stays until the new one comes.
void OwnCharacter::replace() {
    learned.clear();
    buffs.clear();
    conditions.cure();
    peace = true;
    replaced();
    changed(What::SKILLS);
    changed(What::BUFFS);
}

void OwnCharacter::arrive(const Value& m) {
    me = keep(m).as_object();
    set(me, "statsJoin", list(me, "stats"));  // a copy: the record moves when it grows
    set(me, "levelJoin", integer(me, "level", 1));
    set_exp_max();
    arrived();
}

// ---- what lies in the quick slots, what is worn

void OwnCharacter::bind_item(const Value& m) {
    constexpr std::string_view LETTERS = "QWEASD";
    int64_t slot = bounded(integer(m, "slot"));
    bool has_letter = slot >= 0 && slot < int64_t(LETTERS.size());
    const Value& item = at(m, "item");
    if (has_letter) {
        Value& entry = list_in(me, "actionQuick", LETTERS.size())[size_t(slot)];
        entry = item.is_array() ? Value{{"act", integer(m, "act")}, {"item", item}} : Value();
    }
    changed(What::POTIONS);
    if (item.is_array()) {
        std::string button = has_letter ? std::string(1, LETTERS[size_t(slot)]) : std::to_string(slot + 1);
        _notices.toast(format("ตั้งปุ่มด่วน %s: %s", button, item_db().name_of(Id::from(item))));
    }
}

void OwnCharacter::bind_skill(const Value& m) {
    constexpr int64_t SLOTS = 40;
    int64_t slot = integer(m, "slot");
    if (slot < 0 || slot >= SLOTS) {
        return;
    }
    const Value& skill = at(m, "skill");
    list_in(me, "skillQuick", SLOTS)[size_t(slot)] = skill.is_array() ? skill : Value();
    changed(What::SKILLS);
}

void OwnCharacter::put_on(const Value& m) {
    Slot slot = slot_of(integer(m, "slot", -1));
    if (slot == Slot::NONE) {
        return;
    }
    std::string key = std::to_string(int(slot));
    for (const char* map : SLOT_MAPS) {
        remove(record_in(me, map), key);
    }
    if (at(m, "id").is_array()) {
        set(record_in(me, "puton"), key, at(m, "id"));
        set(record_in(me, "grade"), key, integer(m, "grade"));
        set(record_in(me, "ro"), key, list(m, "ro"));
        set(record_in(me, "gres"), key, at(m, "gres"));
        if (at(m, "look").is_array()) {
            set(record_in(me, "look"), key, at(m, "look"));
        }
    }
    changed(What::SHEET);
    tell_world(m);
}

// The figure in the world follows the record.
void OwnCharacter::tell_world(const Value& m) {
    if (_now.world) {
        _now.world->on_event(m);
    }
}

void OwnCharacter::change_looks(const Value& m) {
    constexpr int64_t DONE = 1;
    int64_t code = integer(m, "fb");
    std::string_view what = text(m, "what");
    what == "rename" ? say(_notices, NEW_NAME, code) : say(_notices, NEW_LOOKS, code);
    if (code != DONE) {
        return;
    }
    auto take = [&](std::string_view key, std::string_view from) {
        if (at(m, from).is_number()) {
            set(me, key, integer(m, from));
        }
    };
    if (what == "hair" || what == "face") {
        take(what, "v");
    } else if (what == "haircolor") {
        take("hairColor", "v");
    } else if (what == "gender") {
        for (const char* key : {"face", "hair", "hairColor", "cls"}) {
            take(key, key);
        }
    } else if (what == "rename" && at(m, "name").is_string()) {
        set(me, "name", at(m, "name"));
    }
    if (_now.world && _now.world->actors.player) {
        _now.world->looks.queue_look(*_now.world->actors.player);
    }
    changed(What::STATUS);
    changed(What::SHEET);
}

// ---- numbers

void OwnCharacter::add_stats(const Value& m) {
    constexpr size_t STATS = 6;
    List& stats = list_in(me, "stats", STATS, 0);
    const List& more = list(m, "add");
    int64_t added = 0;
    for (size_t i = 0; i < std::min(stats.size(), more.size()); ++i) {
        int64_t points = bounded(as_integer(more[i]));
        stats[i] = bounded(as_integer(stats[i])) + points;
        added += points;
    }
    if (at(m, "point").is_number()) {
        set(me, "statPoint", integer(m, "point"));
    }
    if (added != 0) {
        _notices.sys_line(format("เพิ่มค่าสถานะ %d แต้ม (เหลือ %d)", added, integer(me, "statPoint")));
    }
    changed(What::SHEET);
}

void OwnCharacter::set_points(std::string_view which, const Value& m, std::string_view from) {
    set(me, which, integer(m, from));
    changed(What::SHEET);
}

void OwnCharacter::level_up(const Value& m) {
    int64_t level = integer(m, "lv", integer(me, "level", 1));
    set(me, "level", level);
    for (auto [key, from] : {std::pair("statPoint", "stat"), {"skillPoint", "skp"}}) {
        if (at(m, from).is_number()) {
            set(me, key, integer(m, from));
        }
    }
    set_exp_max();
    changed(What::SHEET);
    changed(What::STATUS);
    _notices.toast(format("LEVEL UP!  Lv.%d", level));
}

void OwnCharacter::gain_exp(const Value& m) {
    if (me.contains("exp")) {
        list_in(me, "exp", 2, 0)[0] = integer(m, "exp");
        changed(What::STATUS);
    }
}

void OwnCharacter::set_exp_max() {
    constexpr int64_t SLOW_LEARNERS = 16 | 32;
    bool slow = (integer(me, "cls") & SLOW_LEARNERS) != 0;
    const List& needed = list(_tables.exp_tab(), slow ? "exp2" : "exp");
    int64_t level = integer(me, "level", 1);
    int64_t experience = level < 0 ? 0 : as_integer(at(needed, size_t(level)));
    if (experience > 0 && me.contains("exp")) {
        list_in(me, "exp", 2, 0)[1] = experience;
    }
}

void OwnCharacter::take_vitals(const Value& m) {
    for (const char* key : VITALS) {
        if (at(list(m, key), 1).is_number()) {
            set(me, key, list(m, key));
        }
    }
    changed(What::STATUS);
}

void OwnCharacter::take_goodness(const Value& m) {
    int64_t goodness = bounded(integer(m, "v")), more = goodness - bounded(integer(me, "bright"));
    set(me, "bright", goodness);
    if (more != 0) {
        const char* told = more > 0 ? "ได้รับค่าความดี '%d' แต้ม" : "ถูกหักค่าความดี ไป '%d' แต้ม";
        _notices.sys_line(format(told, std::abs(more)));
    }
    changed(What::SHEET);
}

// A late message must not push a bar far past its end.
void OwnCharacter::take_what_is_left(const Value& m) {
    for (const char* key : VITALS) {
        double value = real(m, key, -1);
        if (at(me, key).is_array() && value >= 0 && value <= double(most_of(me, key)) * 1.05 + 5) {
            list_in(me, key, 2, 0)[0] = int64_t(value);
        }
    }
    changed(What::STATUS);
}

// Somebody was hurt or healed by a skill.
void OwnCharacter::take_skill_effect(const Value& m) {
    int64_t change = bounded(integer(m, "hp"));
    if (change == 0 || !_now.world) {
        return;
    }
    if (is_me(m)) {
        suffer(-change);
    }
    tell_world(m);
}

void OwnCharacter::suffer(int64_t damage) {
    list_in(me, "hp", 2, 0)[0] = std::clamp<int64_t>(first_of(me, "hp") - damage, 0, most_of(me, "hp"));
    changed(What::STATUS);
}

void OwnCharacter::live_again(const Value& m) {
    set(me, "hp", List{integer(m, "hp", 1), most_of(me, "hp")});
    changed(What::STATUS);
}

// ---- skills

void OwnCharacter::learn(const Value& m) {
    learned.clear();
    for (const Value& skill : list(m, "list")) {
        if (Id id = Id::from(skill)) {
            set(learned, id.key(), as_integer(at(skill, 2)));
        }
    }
    tell_world(m);
    changed(What::SHEET);
}

void OwnCharacter::hold(const Value& m) {
    if (is_me(m)) {
        add_buff(m);
    }
    held(m);
    update_speed();
}

void OwnCharacter::release(const Value& m) {
    if (!is_me(m)) {
        released(m);
        return;
    }
    const List& reset = list(m, "reset");
    drop_buffs([&reset](const Value& buff) { return as_truth(at(reset, size_t(integer(buff, "slot")))); });
    changed(What::BUFFS);
    update_speed();
}

void OwnCharacter::update_speed() {
    if (_now.world) {
        _now.world->movement.update_speed();
    }
}

void OwnCharacter::add_buff(const Value& m) {
    constexpr int64_t SLOTS = 256;
    int64_t slot = integer(m, "slot");
    if (slot < 0 || slot >= SLOTS) {
        return;
    }
    Id skill = Id::from(at(m, "skill"));
    std::string key = (skill ? skill : Id{0, 0}).key();
    int64_t level = integer(m, "lv");
    drop_buffs([slot](const Value& buff) { return integer(buff, "slot") == slot; });
    double until = now() + seconds_of_hold(key, level);
    buffs.push_back({{"slot", slot}, {"key", key}, {"lv", level}, {"t0", now()}, {"until", until}});
    changed(What::BUFFS);
}

void OwnCharacter::forget_old_buffs() {
    drop_buffs([](const Value& buff) { return real(buff, "until") <= now(); });
}

void OwnCharacter::drop_all_buffs() {
    buffs.clear();
    changed(What::BUFFS);
}

void OwnCharacter::drop_buffs(const std::function<bool(const Value&)>& which) {
    List kept;
    for (const Value& buff : buffs) {
        if (!which(buff)) {
            kept.push_back(buff);
        }
    }
    buffs = std::move(kept);
}

}  // namespace velkor
