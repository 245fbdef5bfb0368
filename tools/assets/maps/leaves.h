// Crowns of trees and bushes: bunches of leaves with round lobes that lie on each other like tiles.
#pragma once

#include "assets/kit/shape.h"

#include <vector>

namespace maps {

using namespace assets;

// An egg that is covered with leaves.
struct Clump {
    Vec3 middle, radii;
};

struct Leaves {
    Paint paint;
    float size = 8;  // of a bunch
    int lobes = 5;
    float dense = 1;       // more of them for a richer look
    float lowest = -0.4f;  // from -1 for leaves all around to 0 for those on top only
};

Shape crown(Dice& dice, const std::vector<Clump>& clumps, const Leaves& leaves);

Shape sprig(Dice& dice, float radius, float droop, int leaves);
// Its middle at the origin, its border hanging down.
Shape bunch(Dice& dice, float radius, float droop, int lobes);
// Bent along a line and folded in the middle: palms, bananas, ferns. `up` is its upper side.
Shape blade(const std::vector<Vec3>& line, const std::vector<float>& widths, float fold = 0.3f);

}  // namespace maps
