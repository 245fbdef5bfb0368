// Surfaces of rivers and lakes.
//
//     Water river{.surface = -6, .current = [&](Vec2 at) { return course.nearest(at).direction * 12; }};
//     add_water(village, river, [&](Vec2 at) { return is_river(at); });
#pragma once

#include "assets/maps/scenery.h"

namespace maps {

struct WaterLook {
    Color shallow = "#7cc4b4"_color, deep = "#2f747c"_color, foam = "#e9f3e2"_color, sky = "#f0dcb8"_color;
};
// The material; a map needs only one.
int water_material(Scenery& map, const WaterLook& look = {});

struct Water {
    float surface = 0;
    // Where it lies; it ends by itself where the land rises above it.
    std::function<bool(Vec2)> inside;
    // In units a second.
    std::function<Vec2(Vec2)> current = [](Vec2) { return Vec2{2, 1}; };
};
void add_water(Scenery& map, int material, const Water& water);
// Shallow, within a rectangle that lies flat.
void add_pool(Scenery& map, int material, Vec3 middle, Vec2 half);
// Down a slope, from the first to the last point of a line, and white where it is steep.
void add_falls(Scenery& map, int material, const std::vector<Vec3>& line, float width);

}  // namespace maps
