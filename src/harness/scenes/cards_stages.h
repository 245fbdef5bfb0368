// The stages of the scene `VK_CARDS`, each named by what its pictures begin with:
//
//     VK_SHOT=1 VK_MAP=village VK_CARDS=1 ./play               all of them
//     VK_SHOT=1 VK_MAP=village VK_CARDS=b3,b4 ./play           only these
//
// None needs what another one has shown.
#pragma once

#include "engine/base/flow.h"

namespace velkor {

using namespace engine;

class App;

Task<> cards_stage(App& app);       // "cd": cards, the market, clubs and friends
Task<> extensions_stage(App& app);  // "v2": boxes over the world, and the windows of what the game adds
Task<> tools_stage(App& app);       // "b2": marks of clubs, links in the chat, game masters, a shop, the HUD's places
Task<> events_stage(App& app);      // "b3": competitions, dungeons, achievements, and the way to a quest
Task<> extras_stage(App& app);      // "b4": devices, a pet that follows, wishes, and creatures that fight for players

}  // namespace velkor
