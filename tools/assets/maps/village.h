// The parts of the village, each in a file of its own.
#pragma once

#include "assets/maps/scenery.h"
#include "assets/maps/village_plan.h"

namespace maps {

void add_square(Scenery& village, const VillagePlan& plan);
void add_houses(Scenery& village);
void add_outskirts(Scenery& village);
void add_hunting_grounds(Scenery& village, const VillagePlan& plan);
void add_meadow(Scenery& village, const VillagePlan& plan);
void add_crossings(Scenery& village);  // bridge and pier

void add_waters(Scenery& village, const VillagePlan& plan);
void add_trees(Scenery& village, const VillagePlan& plan);

}  // namespace maps
