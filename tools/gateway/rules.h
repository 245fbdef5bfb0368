// The rules of the practice game, as numbers: how strong one is, and what a level costs.
#pragma once

#include "engine/base/value.h"

#include <cstdint>
#include <string>

namespace gateway {

using namespace engine;

// ---- names of things, in messages [51, 4] and as keys of tables "51,4"
std::string key_of(const Value& pair);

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

}  // namespace gateway
