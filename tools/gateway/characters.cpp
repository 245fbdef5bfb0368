/*
 * Makes character records and cuts out of them what clients are told. defaults() derives a full
 * record from class and level, and completed() lays it under what a character already has; new
 * characters and those read from the file both pass through there. Class is a single bit in the
 * record, but an index in the wishes for a new character. The bag and some other parts are left
 * out of me().
 */
#include "gateway/characters.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "gateway/rules.h"

#include <algorithm>
#include <array>
#include <map>

namespace gateway {
namespace {

// ---- columns of data/items.json
constexpr size_t SUIT = 5, HANDS = 7, LEVEL = 10, CLASSES = 11;
constexpr int64_t TOP = 1, WEAPON = 5, LEFT_HAND = 2;  // suits up to the weapon are called like their slots
// Texts, because slots are the keys of the "puton" record.
constexpr std::string_view LEFT_SLOT = "6", VEHICLE_SLOT = "13";

// Kept here, and told to the client in messages of their own.
constexpr std::array<std::string_view, 5> NOT_IN_ME{"bag", "skills", "quest", "friends", "kept"};

// The best clothes and weapon that one may wear, with what the weapon shoots.
Record usual_clothes(int64_t class_bit, int64_t level) {
    Record clothes{{VEHICLE_SLOT, {703, 658}}};
    std::map<std::string, int64_t> levels;  // of what was chosen so far, by slot
    for (const auto& [key, item] : tables().record("data/items.json")) {
        int64_t suit = as_integer(at(item, SUIT), -1), needed = as_integer(at(item, LEVEL));
        int64_t classes = as_integer(at(item, CLASSES));
        // Classes are bits, and 0 means everybody: class bit 8 may wear an item with 9 (8 + 1),
        // but not one with 6 (4 + 2).
        if (suit < TOP || suit > WEAPON || needed > level || (classes != 0 && (classes & class_bit) == 0)) {
            continue;
        }
        // Only the two lowest bits count, so 2 and 6 mean the left hand but 3 doesn't. Such items
        // get a slot of their own and don't compete with the weapon in slot "5".
        bool in_left_hand = suit == WEAPON && (as_integer(at(item, HANDS)) & 3) == LEFT_HAND;
        std::string slot = in_left_hand ? std::string(LEFT_SLOT) : std::to_string(suit);
        // The highest needed level wins; among equals the first in the table stays.
        if (!levels.contains(slot) || levels[slot] < needed) {
            levels[slot] = needed;
            clothes[slot] = id_of(key);
        }
    }
    return clothes;
}

// All that the class may know at a level, each on its first step.
List first_skills(int64_t class_bit, int64_t level) {
    List known;
    // The qualifier is needed, since the function around this line hides the one of the same name
    // that takes only the class.
    int first = gateway::first_skills(class_bit);
    for (const auto& [key, skill] : tables().record("data/skills.json")) {
        Value id = id_of(key);
        // A class has four groups in a row: if its first were 20, skills from 20 to 23 would be
        // its own.
        int64_t group = as_integer(at(id, size_t(0))) - first;
        const Value& needed = at(at(at(skill, "le"), size_t(0)), size_t(0));
        if (group >= 0 && group < 4 && as_integer(needed) <= level) {
            known.push_back({at(id, size_t(0)), at(id, 1), 0});
        }
    }
    return known;
}

List first_bag() {
    return {{{"x", 0}, {"y", 0}, {"id", {1, 18}}, {"n", 20}},    {{"x", 1}, {"y", 0}, {"id", {1, 20}}, {"n", 20}},
            {{"x", 2}, {"y", 0}, {"id", {1, 22}}, {"n", 20}},    {{"x", 3}, {"y", 0}, {"id", {142, 3}}},
            {{"x", 4}, {"y", 0}, {"id", {142, 114}}, {"n", 10}}, {{"x", 5}, {"y", 0}, {"id", {2, 1}}, {"n", 5}}};
}

// Fills the slots from the front with skills whose "r" is 0. Others are passed over without
// leaving a gap, unused slots stay null, and what comes after the fortieth is dropped.
List quick_skills(const List& known) {
    List slots(40, Value(nullptr));
    size_t next = 0;
    for (const Value& skill : known) {
        std::string key = key_of(skill);
        if (next < slots.size() && integer(at(tables().record("data/skills.json"), key), "r") == 0) {
            slots[next++] = {at(skill, size_t(0)), at(skill, 1)};
        }
    }
    return slots;
}

Record defaults(int64_t class_bit, int64_t level) {
    // The first map in the table is where everybody begins, at its spawn point.
    const Value& home = at(at(tables().record("data/maps.json"), "maps"), size_t(0));
    Vitals full = full_vitals(level);
    List skills = first_skills(class_bit, level);
    List potions{{{"act", 0}, {"item", {1, 18}}}, {{"act", 0}, {"item", {1, 20}}}, {{"act", 0}, {"item", {1, 22}}}};
    // Three slots point to potions by the ids that first_bag() hands out; the other three stay
    // empty.
    potions.resize(6);
    // Points grow with the level: 12 gives 33 for stats and 12 for skills. "skillQuick" must stay
    // ahead of "skills", because the list is moved away there.
    return {{"name", "?"},
            {"cls", class_bit},
            {"school", 0},
            {"level", level},
            {"map", {integer(home, "mid", 1), integer(home, "sid")}},
            {"pos", list(home, "spawn")},
            {"hp", {full.hp, full.hp}},
            {"mp", {full.mp, full.mp}},
            {"sp", {full.sp, full.sp}},
            {"exp", {0, exp_needed(class_bit, level)}},
            {"money", 500},
            {"stats", List(6, Value(0))},
            {"statPoint", 3 * (level - 1)},
            {"skillPoint", level},
            {"attr", {0, 0, 0}},
            {"puton", usual_clothes(class_bit, level)},
            {"grade", Record()},
            {"look", Record()},
            {"ro", Record()},
            {"gres", Record()},
            {"actionQuick", std::move(potions)},
            {"skillQuick", quick_skills(skills)},
            {"invLine", 0},
            {"hair", 0},
            {"face", 0},
            {"hairColor", 0},
            {"userLvl", 0},
            {"bright", 0},
            {"living", 0},
            {"title", ""},
            {"bag", first_bag()},
            {"skills", std::move(skills)}};
}

bool is_letter(char32_t c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

}  // namespace

// Turns the class index into its bit, 3 into 8 and 11 into 2048, after forcing it into 0..19. Only
// the wishes named below are taken over, so one for money has no effect; the rest follows from
// class and level.
Record new_character(int64_t id, const Record& wishes) {
    Record character{
        {"id", id}, {"cha", id}, {"cls", int64_t(1) << std::clamp<int64_t>(integer(wishes, "cls"), 0, 19)}};
    for (std::string_view wish : {"name", "level", "school", "hair", "face", "hairColor"}) {
        if (wishes.contains(wish)) {
            character[wish] = wishes.at(wish);
        }
    }
    return completed(std::move(character));
}

// Replaces the bag instead of adding to it, and sets money and grades as well.
void give_every_card(Record& character) {
    constexpr int64_t COLUMNS = 6, USUAL_LINES = 7;
    constexpr size_t TYPE = 4;
    constexpr std::array<int64_t, 8> NO_CARDS{0, 1, 2, 7, 45, 55, 57, 88};  // things to wear, to drink, to keep
    List bag;
    for (const auto& [key, item] : tables().record("data/items.json")) {
        if (std::ranges::find(NO_CARDS, as_integer(at(item, TYPE))) == NO_CARDS.end()) {
            // The number of things so far is the next free cell, counted row by row: cell 13 is x
            // 1, y 2.
            auto cell = int64_t(bag.size());
            bag.push_back({{"x", cell % COLUMNS}, {"y", cell / COLUMNS}, {"id", id_of(key)}, {"n", 1}});
        }
    }
    // What cards are used on: clothes and what can be laid over them, a vehicle, and a machine.
    for (const Value& id : {Value{51, 4}, Value{51, 4}, Value{54, 4}, Value{30, 2}, Value{51, 5}, Value{54, 5},
                            Value{30, 3}, Value{703, 658}, Value{310, 9}}) {
        auto cell = int64_t(bag.size());
        bag.push_back(
            {{"x", cell % COLUMNS}, {"y", cell / COLUMNS}, {"id", id}, {"n", 1}, {"bt", int64_t(unix_time())}});
    }
    // Leaves at least one row free below the last thing: 100 things fill 16 rows and part of
    // another, which makes 18 lines. "invLine" holds only those beyond the usual 7, here 11, and
    // never goes below 0.
    int64_t lines = int64_t(bag.size()) / COLUMNS + 2;
    character["invLine"] = std::max<int64_t>(0, lines - USUAL_LINES);
    character["bag"] = std::move(bag);
    character["money"] = 1'000'000;
    character["grade"] = {{"1", 11}, {"2", 9}, {"4", 12}, {"5", 12}};
}

// What the character has wins, even if it is null; only absent keys are filled. "cls" must be the
// class bit by now, and missing points or vitals are worked out for the character's own level.
Record completed(Record character) {
    for (const auto& [key, value] : defaults(integer(character, "cls", 1), integer(character, "level", 1))) {
        if (!character.contains(key)) {
            character[key] = value;
        }
    }
    return character;
}

// Gives the list itself, not a copy, so changes go straight into the character. A missing key, or
// a value of another type, is replaced by an empty list.
List& list_in(Record& character, std::string_view key) {
    Value& found = character[key];
    return found.is_array() ? found.get_array() : found.emplace_array();
}

Record& record_in(Record& character, std::string_view key) {
    Value& found = character[key];
    return found.is_object() ? found.get_object() : found.emplace_object();
}

// "premium" is the time at which it ends, in the seconds of unix_time(); at that very second it is
// over.
bool has_premium(const Record& character) { return real(record(character, "kept"), "premium") > unix_time(); }

// Gives the number of the first rule that is broken, or 0 for a good name. Length is counted in
// code points, not bytes, so a Thai letter counts once although UTF-8 needs three bytes for it.
int name_problem(std::string_view name) {
    constexpr int LENGTH = 3, SIGNS = 7, FORBIDDEN = 8, FOR_GAME_MASTERS = 11;
    std::u32string signs = code_points(name);
    if (signs.size() < 2 || signs.size() > 16) {
        return LENGTH;
    }
    // Spaces and accented Latin letters fail here, as is_letter() knows only a to z in both cases.
    if (!std::ranges::all_of(signs, [](char32_t c) { return is_digit(c) || is_thai(c) || is_letter(c); })) {
        return SIGNS;
    }
    if (contains_letters(name, {"หยาบ", "admin", "ผู้ดูแล"})) {
        return FORBIDDEN;
    }
    // Any name that begins with these two letters is caught, in either case, also "Gmail".
    return lower_case(name).starts_with("gm") ? FOR_GAME_MASTERS : 0;
}

Record list_entry(const Record& character) {
    Record entry;
    for (std::string_view key :
         {"id", "name", "level", "cls", "school", "exp", "map", "hair", "face", "hairColor", "puton"}) {
        entry[key] = at(character, key);
    }
    return entry;
}

// Moves ids up by a million: character 5 is 1000005. me() tells the client this number next to the
// plain id.
int64_t gaea_of(const Record& character) { return 1'000'000 + integer(character, "id"); }

Record me(const Record& character) {
    Record message{{"t", "me"}, {"gaea", gaea_of(character)}};
    for (const auto& [key, value] : character) {
        if (std::ranges::find(NOT_IN_ME, std::string_view(key)) == NOT_IN_ME.end()) {
            message[key] = value;
        }
    }
    // Worked out anew for each message, since the client never sees "kept", where the end of it
    // stands.
    message["invPrem"] = has_premium(character);
    return message;
}

}  // namespace gateway
