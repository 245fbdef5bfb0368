// Where the present step of a quest is done.
//
//     Goal goal = quest_goal(game, 12);
#pragma once

#include "play/guide/goal.h"

namespace velkor {

struct GameHost;

Goal quest_goal(GameHost& game, int64_t quest);

}  // namespace velkor
