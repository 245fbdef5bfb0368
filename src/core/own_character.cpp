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
#include <map>
#include <set>

namespace velkor {
namespace {

constexpr std::array VITALS{"hp", "mp", "sp"};
constexpr std::array SLOT_MAPS{"puton", "grade", "look", "ro", "gres"};

using What = OwnCharacter::What;

// Where the values of the record show. All others stand on the sheet alone.
const std::map<std::string_view, std::set<What>> SHOWN{
    {"hp", {What::STATUS}},
    {"mp", {What::STATUS}},
    {"sp", {What::STATUS}},
    {"exp", {What::STATUS}},
    {"level", {What::STATUS, What::SHEET}},
    {"name", {What::STATUS, What::SHEET}},
    {"cls", {What::STATUS, What::SHEET}},
    {"face", {What::STATUS, What::SHEET}},
    {"hair", {What::STATUS, What::SHEET}},
    {"hairColor", {What::STATUS, What::SHEET}},
    {"actionQuick", {What::POTIONS}},
    {"skillQuick", {What::SKILLS}},
    {"bright", {What::SHEET, What::PLATE}},
    {"title", {What::PLATE}},
    {"money", {What::PURSE}},
    {"invLine", {What::PURSE}},
    {"invPrem", {What::PURSE}},
    {"invPremUntil", {What::PURSE}},
    {"map", {What::PLACE}},
    {"pos", {What::PLACE}},
};

// A list of the record, to be written back: at least so long.
List list_of(const Record& me, std::string_view key, size_t least, const Value& filler = nullptr) {
    List all = list(me, key);
    all.resize(std::max(all.size(), least), filler);
    return all;
}

// Numbers of messages are calculated with only within these bounds, where no sum overflows.
int64_t bounded(int64_t n) {
    constexpr int64_t MOST = 1'000'000'000'000'000;
    return std::clamp(n, -MOST, MOST);
}

// A gauge: how much there is, and how much at most.
List gauge_of(const Record& me, std::string_view key, int64_t value) {
    List gauge = list_of(me, key, 2, 0);
    gauge[0] = value;
    return gauge;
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
    _learned.clear();
    _buffs.clear();
    conditions.cure();
    peace = true;
    replaced();
    changed(What::SKILLS);
    changed(What::BUFFS);
}

void OwnCharacter::arrive(const Value& m) {
    _me = keep(m).as_object();
    set(_me, "statsJoin", list(me, "stats"));  // a copy: the record moves when it grows
    set(_me, "levelJoin", level());
    if (me.contains("exp")) {
        set(_me, "exp", exp_at(level()));
    }
    item_db().wearer = uint32_t(integer(me, "cls"));
    arrived();
}

void OwnCharacter::write(Record values) {
    std::set<What> shown;
    for (auto& [key, value] : values) {
        if (auto found = SHOWN.find(key); found != SHOWN.end()) {
            shown.insert(found->second.begin(), found->second.end());
        } else {
            shown.insert(What::SHEET);
        }
        set(_me, key, std::move(value));
    }
    item_db().wearer = uint32_t(integer(me, "cls"));
    for (What what : shown) {
        changed(what);
    }
}

// ---- what lies in the potion slots, what is worn

void OwnCharacter::bind_item(const Value& m) {
    constexpr std::string_view LETTERS = "QWEASD";
    int64_t slot = bounded(integer(m, "slot"));
    bool has_letter = slot >= 0 && slot < int64_t(LETTERS.size());
    const Value& item = at(m, "item");
    if (has_letter) {
        List slots = list_of(me, "actionQuick", LETTERS.size());
        slots[size_t(slot)] = item.is_array() ? Value{{"act", integer(m, "act")}, {"item", item}} : Value();
        write({{"actionQuick", std::move(slots)}});
    }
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
    List slots = list_of(me, "skillQuick", SLOTS);
    slots[size_t(slot)] = skill.is_array() ? skill : Value();
    write({{"skillQuick", std::move(slots)}});
}

void OwnCharacter::put_on(const Value& m) {
    Slot slot = slot_of(integer(m, "slot", -1));
    if (slot == Slot::NONE) {
        return;
    }
    std::string key = std::to_string(int(slot));
    Record worn;
    for (const char* map : SLOT_MAPS) {
        Record slots = record(me, map);
        remove(slots, key);
        set(worn, map, std::move(slots));
    }
    if (at(m, "id").is_array()) {
        auto put = [&](const char* map, Value value) { set(worn[map].as_object(), key, std::move(value)); };
        put("puton", at(m, "id"));
        put("grade", integer(m, "grade"));
        put("ro", list(m, "ro"));
        put("gres", at(m, "gres"));
        if (at(m, "look").is_array()) {
            put("look", at(m, "look"));
        }
    }
    write(std::move(worn));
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
    Record looks;
    auto take = [&](std::string_view key, std::string_view from) {
        if (at(m, from).is_number()) {
            set(looks, key, integer(m, from));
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
        set(looks, "name", at(m, "name"));
        if (_now.world && _now.world->actors.player && _now.world->actors.player->label) {
            _now.world->actors.player->label->set_text(std::string(text(m, "name")));
        }
    }
    write(std::move(looks));
    if (_now.world && _now.world->actors.player) {
        _now.world->looks.queue_look(*_now.world->actors.player);
    }
}

// ---- numbers

void OwnCharacter::add_stats(const Value& m) {
    constexpr size_t STATS = 6;
    List stats = list_of(me, "stats", STATS, 0);
    const List& more = list(m, "add");
    int64_t added = 0;
    for (size_t i = 0; i < std::min(stats.size(), more.size()); ++i) {
        int64_t points = bounded(as_integer(more[i]));
        stats[i] = bounded(as_integer(stats[i])) + points;
        added += points;
    }
    write({{"stats", std::move(stats)}, {"statPoint", integer(m, "point", integer(me, "statPoint"))}});
    if (added != 0) {
        _notices.sys_line(format("เพิ่มค่าสถานะ %d แต้ม (เหลือ %d)", added, integer(me, "statPoint")));
    }
}

void OwnCharacter::set_points(std::string_view which, const Value& m, std::string_view from) {
    write({{which, integer(m, from)}});
}

void OwnCharacter::level_up(const Value& m) {
    int64_t reached = integer(m, "lv", level());
    Record news{{"level", reached}};
    for (auto [key, from] : {std::pair("statPoint", "stat"), {"skillPoint", "skp"}}) {
        if (at(m, from).is_number()) {
            set(news, key, integer(m, from));
        }
    }
    if (me.contains("exp")) {
        set(news, "exp", exp_at(reached));
    }
    write(std::move(news));
    _notices.toast(format("LEVEL UP!  Lv.%d", reached));
}

void OwnCharacter::gain_exp(const Value& m) {
    if (me.contains("exp")) {
        write({{"exp", gauge_of(me, "exp", integer(m, "exp"))}});
    }
}

// With how much the next level takes.
List OwnCharacter::exp_at(int64_t level) const {
    constexpr int64_t SLOW_LEARNERS = 16 | 32;
    bool slow = (integer(me, "cls") & SLOW_LEARNERS) != 0;
    const List& needed = list(_tables.exp_tab(), slow ? "exp2" : "exp");
    List exp = list_of(me, "exp", 2, 0);
    if (int64_t most = level < 0 ? 0 : as_integer(at(needed, size_t(level))); most > 0) {
        exp[1] = most;
    }
    return exp;
}

void OwnCharacter::take_vitals(const Value& m) {
    Record vitals;
    for (const char* key : VITALS) {
        if (at(list(m, key), 1).is_number()) {
            set(vitals, key, list(m, key));
        }
    }
    write(std::move(vitals));
}

void OwnCharacter::take_goodness(const Value& m) {
    int64_t goodness = bounded(integer(m, "v")), more = goodness - bounded(integer(me, "bright"));
    write({{"bright", goodness}});
    if (more != 0) {
        const char* told = more > 0 ? "ได้รับค่าความดี '%d' แต้ม" : "ถูกหักค่าความดี ไป '%d' แต้ม";
        _notices.sys_line(format(told, std::abs(more)));
    }
}

// A late message must not push a bar far past its end.
void OwnCharacter::take_what_is_left(const Value& m) {
    Record vitals;
    for (const char* key : VITALS) {
        double value = real(m, key, -1);
        if (at(me, key).is_array() && value >= 0 && value <= double(most_of(me, key)) * 1.05 + 5) {
            set(vitals, key, gauge_of(me, key, int64_t(value)));
        }
    }
    write(std::move(vitals));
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
    int64_t left = std::clamp<int64_t>(first_of(me, "hp") - damage, 0, most_of(me, "hp"));
    write({{"hp", gauge_of(me, "hp", left)}});
}

void OwnCharacter::live_again(const Value& m) { write({{"hp", {integer(m, "hp", 1), most_of(me, "hp")}}}); }

// ---- skills

void OwnCharacter::learn(const Value& m) {
    _learned.clear();
    for (const Value& skill : list(m, "list")) {
        if (Id id = Id::from(skill)) {
            set(_learned, id.key(), as_integer(at(skill, 2)));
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
    _buffs.push_back({{"slot", slot}, {"key", key}, {"lv", level}, {"t0", now()}, {"until", until}});
    changed(What::BUFFS);
}

void OwnCharacter::forget_old_buffs() {
    drop_buffs([](const Value& buff) { return real(buff, "until") <= now(); });
}

void OwnCharacter::drop_all_buffs() {
    _buffs.clear();
    changed(What::BUFFS);
}

void OwnCharacter::drop_buffs(const std::function<bool(const Value&)>& which) {
    List kept;
    for (const Value& buff : buffs) {
        if (!which(buff)) {
            kept.push_back(buff);
        }
    }
    _buffs = std::move(kept);
}

}  // namespace velkor
