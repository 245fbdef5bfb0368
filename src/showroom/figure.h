// A little person made of a few round shapes, with a skeleton, a hat that brings a bone of its own, and a way to walk.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/node3d.h"

namespace showroom {

struct FigureLook {
    engine::Color coat;
    engine::Color hat;  // without opacity: no hat
    double phase = 0;   // seconds into the walk, so that a crowd doesn't march
};

engine::Own<engine::Node3D> make_figure(const FigureLook& look);

}  // namespace showroom
