// What grows close to the ground, and stones. All small: they stand in a map by the hundred.
#pragma once

#include "assets/maps/scenery.h"

namespace maps {

Shape tuft(Dice& dice, Paint paint = {"#7f9d55"_color, "#c3d27c"_color});
// Grass that grew tall, so much around: its ears lean with the wind.
Shape tall_grass(Dice& dice, float reach);
Shape clover(Dice& dice, float reach);
Shape rice_plant(Dice& dice);
// Five to seven in a patch.
Shape flowers(Dice& dice, Paint petals, Paint heart);
Shape fern(Dice& dice, Paint paint = {"#4c7c4a"_color, "#a3c263"_color});
Shape reeds(Dice& dice);
Shape lily_pads(Dice& dice);
Shape mushroom(Dice& dice, float height, int segments, Paint cap, Paint stem);

// About 10 across; flat below.
Shape rock(Dice& dice, Paint paint);

}  // namespace maps
