// A pose in the parts that clips are made of.
#pragma once

#include "engine/base/math.h"

namespace engine {

struct PoseParts {
    Vec3 position;
    Quat turn;
    Vec3 size{1, 1, 1};

    PoseParts() = default;
    PoseParts(Vec3 p, Quat t, Vec3 s) : position(p), turn(t), size(s) {}
    // What comes closest to a placement; uneven axes that are not at right angles can't be kept.
    explicit PoseParts(const Placement& placement);

    Placement placement() const { return Placement::composed(position, turn, size); }
};

PoseParts mix(const PoseParts& a, const PoseParts& b, float t);

}  // namespace engine
