// What grows close to the ground, and stones. All small: they stand in a map by the hundred.
#pragma once

#include "assets/maps/scenery.h"

namespace maps {

Shape tuft(Dice& dice);
Shape rice_plant(Dice& dice);
// Five to seven in a patch.
Shape flowers(Dice& dice, Paint petals, Paint heart);
Shape fern(Dice& dice);
Shape reeds(Dice& dice);
Shape lily_pads(Dice& dice);
Shape mushroom(Dice& dice, float height, Paint cap, Paint stem);

// About 10 across; flat below.
Shape rock(Dice& dice, Paint paint);

}  // namespace maps
