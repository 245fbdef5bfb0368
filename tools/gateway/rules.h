// The rules of the practice game, as numbers: how strong one is, and what a level costs.
#pragma once

#include "engine/base/value.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace gateway {

using namespace engine;

// ---- names of things, in messages [51, 4] and as keys of tables "51,4"
std::string key_of(const Value& pair);
Value id_of(std::string_view key);
// What data/crows.json says of a kind of monster, villager or pet.
const Value& creature_kind(const Value& type);

// ---- classes; a character's class is one bit
int class_index(int64_t class_bit);
// The main number of its first skills; those of its other tabs follow.
int first_skills(int64_t class_bit);
// How it grows, and what its stats are worth: a row of data/itemtxt.json.
const Value& class_row(int64_t class_bit);
// As messages have them; nobody can train luck.
enum Stat : size_t { POW, STR, SPI, DEX, LUCK, STA, STATS };

// ---- levels
int64_t exp_needed(int64_t class_bit, int64_t level);
struct Vitals {
    int64_t hp, mp, sp;
};
// With the points that were trained.
Vitals full_vitals(int64_t level, const List& points = {});
// Units a second, on foot.
double walking_speed(int64_t class_bit, bool runs);

// ---- fights
struct Strength {
    double least, most;  // of a blow
    double defence;
    int64_t level;
    double hits = 0, avoids = 0;  // what quickness adds
};
struct Blow {
    int64_t damage;  // 0 is a miss
    int flag;        // as messages have it: 2 is a critical hit, 4 a crushing one
};
// Throws the dice; the power is 1 for a simple blow.
Blow roll(const Strength& by, const Strength& against, double power);
// What trained points add for the class, by the same table as what the player reads of himself.
void train(Strength& strength, int64_t class_bit, const List& points);
Strength monster_strength(int64_t level);
int64_t monster_exp(int64_t level);

}  // namespace gateway
