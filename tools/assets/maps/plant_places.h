// What each part of the power plant is known for.
#pragma once

#include "assets/maps/scenery.h"

namespace maps {

// Water gathered where plates gave way.
constexpr Vec2 COOLING_POOL = plan(190, -320);
constexpr float COOLING_SURFACE = -1.6f;
// Negative in it.
float off_cooling_pool(Vec2 at);

void add_plant_places(Scenery& map);

}  // namespace maps
