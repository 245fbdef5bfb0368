// Things that follow each other along a line.
#pragma once

#include "assets/maps/scenery.h"

namespace maps {

// Pieces of a fence from post to post; their rails follow the land. Nobody steps over them.
void add_fence(Scenery& map, int piece, const std::vector<Vec2>& corners);
// A wall of stones, up to this height above the ground on its higher side.
Shape stone_wall(const Land& land, Dice& dice, const std::vector<Vec2>& line, float height);

}  // namespace maps
