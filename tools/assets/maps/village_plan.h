// The lie of the land around the village: valley, river, hills and paths. Everything else is put onto it.
#pragma once

#include "assets/maps/daylight.h"
#include "assets/maps/way.h"

namespace maps {

struct VillagePlan {
    VillagePlan();

    Way river;
    std::vector<Way> paths;
    Land land;

    float height(Vec2 at) const;  // as measured by `land`
    Cover cover(Vec2 at) const;
    // How far from the nearest path; negative on it.
    float off_paths(Vec2 at) const;
    // Free for villagers and beasts to stand.
    bool is_taken(Vec2 at, float room) const;
    // From the shore of the river and the lakes; negative in the water.
    float off_water(Vec2 at) const;

    static constexpr float REACH = 1280;
    static constexpr float SQUARE = 80;
    static constexpr float RIVER_SURFACE = -6;
    static constexpr float POND_SURFACE = -2;
    static constexpr Vec2 LAKE = plan(-640, -560);
    static constexpr float LAKE_RADIUS = 230;
    static constexpr Vec2 POND = plan(830, -480);
    static constexpr float POND_RADIUS = 110;
    static constexpr Vec2 SHRINE = plan(-720, 120);
    static constexpr Vec2 GATE = plan(900, 965);
    static constexpr Vec2 LOOK_OUT = plan(420, 640);
};

}  // namespace maps
