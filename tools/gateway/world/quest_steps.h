// The steps of quests, as data/quests.json has them, and how far a hero is with one.
//
//     if (is_done(step, progress, hero)) ...
#pragma once

#include "gateway/world/hero.h"
#include "gateway/world/shelf.h"

#include <vector>

namespace gateway {

const Value& quest(int64_t number);
const Value& step_of(int64_t number, int64_t step);
bool is_last_step(int64_t number, int64_t step);

// What a step asks for. Progress has the names by which clients know it: mobN, useN, talk, qitem, zone.
bool asks_for_monster(const Value& step, const Value& kind);
bool asks_for_talk(const Value& step);
bool asks_for_talk_with(const Value& step, const Value& villager);
bool asks_for_use_of(const Value& step, const Value& item);
std::vector<Record> items_of(const Value& step);
bool is_reached(const Value& step, const Hero& hero);
// All but the talk, which may be part of reporting it.
bool is_done_but_for_talk(const Value& step, const Record& progress, const Hero& hero);

}  // namespace gateway
