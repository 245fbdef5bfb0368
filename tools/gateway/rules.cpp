/*
 * Computes the numbers of the game from levels, class bits and trained points, partly by formulas
 * and partly from data tables. A fight starts from a Strength, to which train() adds what the
 * points are worth in the row of the class, and roll() sets two of them against each other. Only
 * roll() uses chance; nothing here keeps state between calls.
 */
#include "gateway/rules.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"

#include <algorithm>
#include <array>
#include <bit>

namespace gateway {
namespace {

struct ClassSkills {
    int64_t classes;  // bits of men and women
    int first;
};
constexpr std::array<ClassSkills, 8> SKILLS{
    {{65, 0}, {130, 4}, {260, 8}, {520, 12}, {48, 30}, {3072, 36}, {12288, 43}, {49152, 56}}};

// By class, walking and running.
constexpr std::array<std::array<int8_t, 2>, 20> SPEEDS{
    {{15, 42}, {12, 36}, {16, 42}, {13, 40}, {15, 41}, {15, 41}, {15, 42}, {12, 36}, {16, 42}, {13, 40},
     {15, 40}, {15, 40}, {12, 44}, {12, 44}, {15, 41}, {15, 41}, {15, 40}, {15, 40}, {14, 40}, {14, 40}}};

constexpr int64_t SLOW_LEARNERS = 48;  // the extreme classes have a table of their own

}  // namespace

std::string key_of(const Value& pair) {
    return std::to_string(as_integer(at(pair, size_t(0)))) + "," + std::to_string(as_integer(at(pair, 1)));
}

// The way back from key_of: "51,4" becomes [51, 4].
Value id_of(std::string_view key) {
    size_t comma = std::min(key.find(','), key.size() - 1);
    return {whole_number(key.substr(0, comma)), whole_number(key.substr(comma + 1))};
}

const Value& creature_kind(const Value& type) { return at(tables().record("data/crows.json"), key_of(type)); }

// The position of the highest bit: 1 gives 0 and 64 gives 6. Without any bit it would be -1, which
// is raised to 0.
int class_index(int64_t class_bit) { return std::max(0, int(std::bit_width(uint64_t(class_bit))) - 1); }

// Class bit 128 is part of 130 (128 + 2), so its skills begin at 4. A bit in no row gets the
// skills of the first.
int first_skills(int64_t class_bit) {
    auto found = std::ranges::find_if(SKILLS, [class_bit](const ClassSkills& s) { return s.classes & class_bit; });
    return found == SKILLS.end() ? SKILLS[0].first : found->first;
}

const Value& class_row(int64_t class_bit) {
    return at(list(tables().record("data/itemtxt.json"), "cc"), size_t(class_index(class_bit)));
}

// Levels beyond the table cost as much as its last entry. Without a table it is 100 for each
// level, so 700 at level 7.
int64_t exp_needed(int64_t class_bit, int64_t level) {
    const Record& table = tables().record("data/exptable.json");
    const List& needed = list(table, class_bit & SLOW_LEARNERS ? "exp2" : "exp");
    if (needed.empty()) {
        return level * 100;
    }
    return as_integer(needed[size_t(std::clamp<int64_t>(level, 0, int64_t(needed.size()) - 1))]);
}

// At level 10 with nothing trained: 370 hp, 140 mp and 130 sp.
Vitals full_vitals(int64_t level, const List& points) {
    auto trained = [&points](Stat stat) { return as_integer(at(points, stat)); };
    return {110 + 26 * level + 8 * trained(STR), 50 + 9 * level + 4 * trained(SPI), 60 + 7 * level + 4 * trained(STA)};
}

double walking_speed(int64_t class_bit, bool runs) {
    // Classes past the table use its last row. The flag picks the column: class bit 2 walks at 12
    // and runs at 36.
    return SPEEDS[size_t(std::min(class_index(class_bit), int(SPEEDS.size()) - 1))][runs];
}

Blow roll(const Strength& by, const Strength& against, double power) {
    constexpr int CRITICAL = 2, CRUSHING = 4;
    // Equal opponents hit with 0.94. Thirty levels below, 0.34 is raised to 0.5, so even the
    // weakest can hit and the strongest can miss.
    double chance = 0.94 + 0.02 * double(by.level - against.level) + 0.004 * (by.hits - against.avoids);
    if (random_real() > std::clamp(chance, 0.5, 0.99)) {
        return {0, 0};
    }
    double force = random_real(by.least, by.most) * power;
    double luck = random_real();
    // One draw decides both: below 0.02 is crushing, the next 0.10 critical.
    int flag = luck < 0.02 ? CRUSHING : luck < 0.12 ? CRITICAL : 0;
    force *= flag == CRUSHING ? 2.2 : flag == CRITICAL ? 1.6 : 1;
    // Armour takes a part of it, and never all.
    force *= 60 / (60 + against.defence);
    // At least 1, because 0 would read as a miss.
    return {std::max<int64_t>(1, std::llround(force)), flag};
}

void train(Strength& strength, int64_t class_bit, const List& points) {
    // Columns of the class row, counted on from 3 to MAGIC_SPI at 11, so their order must stay.
    enum Column : size_t { HIT = 3, AVOID, DEFENCE, NEAR_POW, NEAR_DEX, FAR_POW, FAR_DEX, MAGIC_DEX, MAGIC_SPI };
    const Value& row = class_row(class_bit);
    auto by = [&](Stat stat, Column column) { return as_real(at(points, stat)) * as_real(at(row, column)); };
    // Everybody fights in the way that he is best at.
    double attack = std::max({by(POW, NEAR_POW) + by(DEX, NEAR_DEX), by(POW, FAR_POW) + by(DEX, FAR_DEX),
                              by(DEX, MAGIC_DEX) + by(SPI, MAGIC_SPI)});
    // Added to what is there, so training the same Strength twice counts the points twice.
    strength.least += attack;
    strength.most += attack;
    strength.defence += by(DEX, DEFENCE);
    strength.hits += by(DEX, HIT);
    strength.avoids += by(DEX, AVOID);
}

Strength monster_strength(int64_t level) {
    // Level 10 gives a force of 37: blows from 29.6 to 44.4, and a defence of 15.
    double force = 5 + 3.2 * double(level);
    return {0.8 * force, 1.2 * force, 1.5 * double(level), level};
}

int64_t monster_exp(int64_t level) { return 8 + 4 * level + level * level; }

}  // namespace gateway
