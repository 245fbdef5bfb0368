// Where somebody is to be led: to any of some places, on any of some maps.
//
//     Goal goal{.label = "จุดเดิม", .places = {{map, {{120, -40}}}}, .near = 40};
//     Goal wolves = monster_goal(game.tables, Id{0, 3});
//     if (!wolves.why_not.empty()) game.notices.toast(wolves.why_not);
#pragma once

#include "core/tables.h"
#include "engine/base/math.h"

#include <map>
#include <string>
#include <vector>

namespace velkor {

struct Goal {
    std::string label;
    // In the server's coordinates, x and z. A map without any place is no way to get there.
    std::map<Id, std::vector<Vec2>> places = {};
    float near = 30;           // close enough
    Id villager = {};          // to be spoken to there
    std::string why_not = {};  // for the player, when there is no way: then the rest doesn't count
};

// Where monsters and villagers of a kind stand on a map, by data/crowpos.json.
std::vector<Vec2> crow_places(Id map, Id kind);
// On all maps of this app.
std::map<Id, std::vector<Vec2>> crow_places(const Tables& tables, Id kind);

// To monsters of a kind, or up to a villager to talk to him.
Goal monster_goal(const Tables& tables, Id kind);
Goal villager_goal(const Tables& tables, Id kind);

}  // namespace velkor
