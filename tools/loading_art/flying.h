// What people of the valley let fly in spring, and what they let swim and rise on the night of the lanterns. Places and
// sizes are those of the picture, in pixels.
#pragma once

#include "assets/icons/relief.h"

namespace loading_art {

using namespace assets;

struct Kite {
    Vec2 at;
    float size = 100;
    float degrees = 0;
    Color first, second;
    bool star = false;  // the strong one with five points, or the quick one with a tail
};

void draw_kite(Relief& picture, const Kite& kite);

// `middle` of its paper, with a flame below.
void draw_sky_lantern(Relief& picture, Vec2 middle, float size);
// A candle in a lotus blossom, and its light on the water.
void draw_water_lantern(Relief& picture, Vec2 foot, float size);

}  // namespace loading_art
