// The lie of the land in the forest: clearings, and ways between them.
#pragma once

#include "assets/maps/daylight.h"
#include "assets/maps/way.h"

namespace maps {

struct ForestPlan {
    ForestPlan();

    std::vector<Way> paths;
    Land land;

    float height(Vec2 at) const;
    Cover cover(Vec2 at) const;
    float off_paths(Vec2 at) const;
    float off_water(Vec2 at) const;
    // From the border of the nearest clearing; negative in one.
    float off_clearings(Vec2 at) const;
    bool is_taken(Vec2 at, float room) const;

    static constexpr float REACH = 1060;
    static constexpr float RIM = 880;
    static constexpr float POND_SURFACE = -2;
    static constexpr Vec2 START = plan(0, -800);
    static constexpr Vec2 GATE = plan(0, -880);
    static constexpr Vec2 FAR_GATE = plan(0, 832);  // on to the power plant
    static constexpr Vec2 TREE = plan(0, 60);
    static constexpr Vec2 HOLLOW = plan(330, -330);
    static constexpr Vec2 MUSHROOMS = plan(-260, -450);
    static constexpr Vec2 POND = plan(-430, -40);
    static constexpr float POND_RADIUS = 112;
    static constexpr Vec2 RUINS = plan(440, 150);
    static constexpr Vec2 GLADE = plan(-330, 370);
    static constexpr Vec2 RING = plan(0, 650);
};

}  // namespace maps
