#include "assets/maps/forest.h"

#include "assets/maps/ground_textures.h"
#include "assets/maps/maps.h"

namespace maps {
namespace {

// The last of the dusk, and lanterns.
Mood blue_hour() {
    return {.sun = {1.15f, 0.72f, 0.32f},
            .shade = {{0.05f, 0.05f, 0.11f}, {0.16f, 0.18f, 0.30f}, {0.31f, 0.37f, 0.52f}, {0.42f, 0.51f, 0.66f}},
            .direct = 0.16f,
            .props = {0.62f, 0.70f, 0.88f}};
}

}  // namespace

void make_forest(const std::filesystem::path& folder) {
    ForestPlan plan;
    Scenery forest("forest", plan.land, blue_hour());
    forest.footing.stay_within([&](Vec2 at) { return 925 - std::max(std::abs(at.x), std::abs(at.y)); });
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
