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
    // Where the wind lets grass grow tall, in long drifts; where clover does; and where nothing grows. From 0 to 1.
    float drift(Vec2 at) const;
    float clover(Vec2 at) const;
    float bare(Vec2 at) const;
    // How far from the nearest path; negative on it.
    float off_paths(Vec2 at) const;
    // How high the hills around the valley are here.
    static float rim(Vec2 at);
    // Free for villagers and beasts to stand.
    bool is_taken(Vec2 at, float room) const;
    // From the shore of the river and the lakes; negative in the water.
    float off_water(Vec2 at) const;

    // Rice grows on flat steps under shallow water.
    struct Field {
        Vec2 middle, half;
        float height;
    };
    static constexpr Field FIELDS[] = {
        {plan(158, -384), {92, 15}, 0.6f}, {plan(160, -470), {98, 17}, 4}, {plan(165, -508), {84, 16}, 7.5f}};

    // Where the river falls out of the hills, `up` from there, in steps.
    static constexpr float FALLS = plan(0, 1066).y;
    static float falls_height(float up);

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
    static constexpr Vec2 BOULDERS = plan(820, 400);
    static constexpr Vec2 GROVE = plan(580, 350);
    static constexpr Vec2 KAPOK = plan(655, -90);
    static constexpr Vec2 MINE = plan(850, 428);
    static constexpr Vec2 COOP = plan(846, -88);

    // Cotton grows in rows of this half length.
    static constexpr float COTTON_HALF = 78, COTTON_ROWS = 7;
    static constexpr Vec2 cotton_row(float row) { return plan(505, -92 - 17 * row); }
};

}  // namespace maps
