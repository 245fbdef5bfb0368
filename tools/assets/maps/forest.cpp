/*
 * Builds the forest from one plan and saves it with its ground textures. The limits of the
 * walkable ground are set before the growth, which asks the footing where it may plant.
 */
#include "assets/maps/forest.h"

#include "assets/maps/ground_textures.h"
#include "assets/maps/maps.h"

namespace maps {
namespace {

// The last of the dusk, and lanterns.
Mood blue_hour() {
    return {.sun = {1.7f, 1.02f, 0.42f},
            .shade = {{0.13f, 0.155f, 0.25f}, {0.19f, 0.23f, 0.35f}, {0.26f, 0.31f, 0.44f}, {0.34f, 0.42f, 0.56f}},
            .direct = 0.1f,
            .props = {0.58f, 0.65f, 0.82f}};
}

}  // namespace

void make_forest(const std::filesystem::path& folder) {
    ForestPlan plan;
    Scenery forest("forest", plan.land, blue_hour());
    // The border is a square, 925 from the middle to each side.
    forest.footing.stay_within([&](Vec2 at) { return 925 - std::max(std::abs(at.x), std::abs(at.y)); });
    // Allows wading until off_water() falls to -6, where the room reaches 0.
    forest.footing.stay_within([&](Vec2 at) { return plan.off_water(at) + 6; });
    add_lantern_tree(forest, plan);
    add_forest_places(forest, plan);
    add_forest_growth(forest, plan);
    forest.save(folder / "data/maps/forest",
                {.cover = [&](Vec2 at) { return plan.cover(at); },
                 .grass = moss_texture(),
                 .earth = leaf_path_texture(),
                 .close_up = 900,
                 .minimap = 2000},
                ForestPlan::START);
}

}  // namespace maps
