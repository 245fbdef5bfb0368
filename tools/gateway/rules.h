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

// ---- levels
int64_t exp_needed(int64_t class_bit, int64_t level);
struct Vitals {
    int64_t hp, mp, sp;
};
Vitals full_vitals(int64_t level);
// Units a second, on foot.
double walking_speed(int64_t class_bit, bool runs);

// ---- fights
struct Strength {
    double least, most;  // of a blow
    double defence;
    int64_t level;
};
struct Blow {
    int64_t damage;  // 0 is a miss
    int flag;        // as messages have it: 2 is a critical hit, 4 a crushing one
};
// Throws the dice; the power is 1 for a simple blow.
Blow roll(const Strength& by, const Strength& against, double power);
Strength monster_strength(int64_t level);
int64_t monster_exp(int64_t level);

}  // namespace gateway
