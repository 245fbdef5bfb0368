#include "assets/maps/trees.h"
#include "assets/maps/village.h"

namespace maps {

void add_trees(Scenery& village, const VillagePlan& plan) {
    Dice dice("village trees");
    std::vector<int> kinds{village.add_kind("round_1", round_tree(dice)), village.add_kind("round_2", round_tree(dice)),
                           village.add_kind("tall", tall_tree(dice))};
    for (int i = 0; i < 500; ++i) {
        Vec2 at{dice.real(-1000, 1000), dice.real(-1000, 1000)};
        float far = length(at);
        if (plan.off_paths(at) < 14 || plan.off_water(at) < 12 || far < 260 || village.footing.blocked(at)) {
            continue;
        }
        village.plant(dice.pick(kinds), at, dice.real(0, 360), dice.real(0.8f, 1.25f));
        village.footing.block(at, 4);
    }
}

}  // namespace maps
