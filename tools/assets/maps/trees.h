// Trees that stand in a map many times, their feet at the origin. Same dice, same tree.
#pragma once

#include "assets/maps/leaves.h"
#include "assets/maps/scenery.h"

namespace maps {

Thing round_tree(Dice& dice);
Thing tall_tree(Dice& dice);
Thing palm(Dice& dice);
Thing banana(Dice& dice);
Thing bamboo(Dice& dice);
Thing jacaranda(Dice& dice);
Thing bush(Dice& dice);

// The large one on the square, 60 wide.
Thing flame_tree(Dice& dice);

}  // namespace maps
