// Leaves out what no player ever sees: undersides, backs that lean on something, what is inside of what is closed.
//
//     drop_unseen(house);                                // stands on a floor at y = 0
//     drop_unseen(village, [&](Vec3 at) { return at.y - land.height({at.x, at.z}); });
#pragma once

#include "assets/kit/shape.h"

namespace assets {

// The camera looks down on what is low, and may look up at what is high. `above` says how high a place lies.
Shape& drop_unseen(Shape& shape, const std::function<float(Vec3 at)>& above = {});

}  // namespace assets
