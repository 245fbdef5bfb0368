// Light that hangs in the air.
#pragma once

#include "assets/maps/scenery.h"

namespace maps {

int mist_material(Scenery& map, Color color, float strength);
// Upright and seen from both sides; faces +z.
void add_mist(Scenery& map, int material, const Placement& at, Vec2 size);

}  // namespace maps
