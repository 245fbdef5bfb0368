// Trees that stand in a map many times, their feet at the origin. Same dice, same tree.
#pragma once

#include "assets/maps/leaves.h"
#include "assets/maps/scenery.h"

namespace maps {

Thing round_tree(Dice& dice);
Thing tall_tree(Dice& dice);
// Slender and light green.
Thing grove_tree(Dice& dice);
Thing palm(Dice& dice);
Thing banana(Dice& dice);
Thing bamboo(Dice& dice);
// For the foot of slopes that nobody climbs: there are many, and few triangles in each.
Thing edge_tree(Dice& dice);
Thing jacaranda(Dice& dice);
Thing bush(Dice& dice);
Thing hibiscus(Dice& dice);

Thing stump(Dice& dice);

// ---- those that stand alone
// On the square, 60 wide. Ten equal branches around one trunk are its crown: so many are drawn as things of their own,
// which give way as a whole.
Thing flame_trunk();
Thing flame_branch(Dice& dice);
constexpr int FLAME_BRANCHES = 10;
// With roots that hang from its branches.
Thing old_tree(Dice& dice);
// At each place two that lean together over a way along z, full of lanterns; 70 wide inside.
void plant_gates(Scenery& map, Dice& dice, const std::vector<Placement>& places);

}  // namespace maps
