// The parts of the forest, each in a file of its own.
#pragma once

#include "assets/maps/forest_plan.h"
#include "assets/maps/scenery.h"

namespace maps {

void add_lantern_tree(Scenery& forest, const ForestPlan& plan);
void add_forest_places(Scenery& forest, const ForestPlan& plan);
void add_forest_growth(Scenery& forest, const ForestPlan& plan);

}  // namespace maps
