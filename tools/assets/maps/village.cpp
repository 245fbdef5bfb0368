/*
 * Builds the village map in one go: the plan gives the land, bounds are set for the footing, each
 * part adds itself to one shared Scenery, and the result is saved under the given folder.
 */
#include "assets/maps/village.h"

#include "assets/maps/ground_textures.h"
#include "assets/maps/maps.h"

namespace maps {
namespace {

// An hour before sunset.
Mood golden_hour() {
    return {.sun = {0.54f, 0.45f, 0.29f},
            .shade = {{0.12f, 0.09f, 0.11f}, {0.33f, 0.28f, 0.30f}, {0.60f, 0.51f, 0.46f}, {0.57f, 0.55f, 0.59f}}};
}

}  // namespace

void make_village(const std::filesystem::path& folder) {
    VillagePlan plan;
    Scenery village("village", plan.land, golden_hour());
    // Positive inside a square that reaches 1075 from the middle, and falling to zero at its edge.
    village.footing.stay_within([&](Vec2 at) { return 1075 - std::max(std::abs(at.x), std::abs(at.y)); });
    village.footing.stay_within([&](Vec2 at) { return plan.off_water(at) + 6; });
    add_square(village, plan);
    add_houses(village);
    add_crossings(village);
    add_outskirts(village);
    add_hunting_grounds(village, plan);
    add_meadow(village, plan);
    add_waters(village, plan);
    add_trees(village, plan);
    village.save(folder / "data/maps/village",
                 {.cover = [&](Vec2 at) { return plan.cover(at); }, .grass = grass_texture(), .earth = earth_texture()},
                 maps::plan(0, -70));
}

}  // namespace maps
