// Roofs of round tiles, with a ridge that sags and eaves that swing up at their ends.
//
//     Roof roof{.length = 70, .span = 56, .rise = 26, .paint = ORANGE_TILES};
//     house.add(roof.shape(dice).move({0, 34, 0}));
//     Shape gable = roof.gable(3);                        // the wall between its slopes
//
// The ridge runs along x, the eaves lie at y = 0.
#pragma once

#include "assets/kit/shape.h"

namespace maps {

using namespace assets;

struct Roof {
    float length = 70, span = 56, rise = 26;
    Paint paint;
    Paint wood{"#5f3f30"_color, "#8d6244"_color};
    float tile = 8.2f;
    float swing = 0.13f;  // how far the ends of the ridge rise, as a share of the rise
    float steep = 1.45f;  // 1 is a flat slope, more is hollow
    bool finials = true;

    Shape shape(Dice& dice) const;
    // Fills the space between the slopes, as deep as this; for the walls below its ends.
    Shape gable(float thickness, float inset) const;

    // `along` from -1 to 1, `down` from 0 at the ridge to 1 at the eaves.
    Vec3 at(float along, float down, float side) const;

private:
    void add_tiles(Shape& shape, Dice& dice, float side) const;
    void add_boards(Shape& shape) const;
};

}  // namespace maps
