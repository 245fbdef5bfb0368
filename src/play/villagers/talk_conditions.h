// To whom villagers say what: by level, class, school, quests, things, skills, money, company and the hour.
//
//     int64_t shown = talk_case(game, set, 1);
//     for (const Value& answer : list(at(talk_cases(set, 1), size_t(shown)), "t")) {
//         if (talk_ok(game, set, 1, shown, answer)) ...
//     }
#pragma once

#include "core/game_host.h"
#include "engine/base/value.h"

#include <string_view>

namespace velkor {

// The version of a dialogue that this player gets to hear.
int64_t talk_case(GameHost& game, std::string_view set, int64_t dialogue);
// Whether an answer is offered to him. One that begins or reports quests is only while there is something to it.
bool talk_ok(GameHost& game, std::string_view set, int64_t dialogue, int64_t case_index, const Value& answer);

// Whether a quest can be begun, for the first time or again.
bool may_begin(const Quests& quests, int64_t quest);

// ---- what these are made of
// By data/npccond.json: -1 for a set that isn't in it.
int64_t npc_case(GameHost& game, std::string_view set, int64_t dialogue, int64_t count);
// One condition of that table. What is no record always holds.
bool cond_ok(GameHost& game, const Value& condition);

}  // namespace velkor
