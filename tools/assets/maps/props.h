// Small things that lie around where people live. Feet at the origin, fronts towards +z.
#pragma once

#include "assets/maps/house_parts.h"

namespace maps {

Shape barrel();
Shape crate(float size = 7);
Shape sack();
Shape jar(float height = 7, Paint paint = {"#9c5a3c"_color, "#d18a5c"_color});
Shape bucket();
Shape bench(float width = 16);
Shape stool();
Shape flower_pot(Dice& dice);
Shape pumpkin(float size = 3);
Shape log_pile(Dice& dice);
Shape haystack(Dice& dice);
Shape basket(Dice& dice, Paint content);
Shape cart(Dice& dice);
Shape signpost();
// From -width / 2 to width / 2, rope and cloths in these colours.
Shape washing_line(float width, const std::vector<Color>& cloths, Dice& dice);
Shape boat();
Shape kite(Paint paint, Paint other);

// Two posts with rails between them, 12 wide; its posts stand at its left end only, so that pieces make a row.
Shape fence();
Thing lantern_post();
Thing well();

}  // namespace maps
