// Light that hangs in the air, and lights that fly.
#pragma once

#include "assets/maps/scenery.h"

namespace maps {

int mist_material(Scenery& map, Color color, float strength);
// Upright and seen from both sides; faces +z.
void add_mist(Scenery& map, int material, const Placement& at, Vec2 size);

int firefly_material(Scenery& map, Color color);
// So many around a place, up to this height above the land.
void add_fireflies(Scenery& map, int material, Dice& dice, Vec2 middle, float radius, int count, float height = 26);

}  // namespace maps
