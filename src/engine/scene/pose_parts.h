// A pose in the parts that clips are made of.
#pragma once

#include "engine/base/math.h"

namespace engine {

struct PoseParts {
    Vec3 position;
    Quat turn;  // of any length
    Vec3 size{1, 1, 1};

    PoseParts() = default;
    PoseParts(Vec3 p, Quat t, Vec3 s) : position(p), turn(t), size(s) {}
    // What comes closest to a placement; uneven axes that are not at right angles can't be kept.
    explicit PoseParts(const Placement& placement);

    // Placement::composed for thousands of bones a frame: inline, and without a square root.
    Placement placement() const {
        const Quat& q = turn;
        float s = 2 / (q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w + 1e-30f);
        float x = q.x * s, y = q.y * s, z = q.z * s;
        float xx = q.x * x, yy = q.y * y, zz = q.z * z, xy = q.x * y, xz = q.x * z, yz = q.y * z;
        float wx = q.w * x, wy = q.w * y, wz = q.w * z;
        return {Vec3{1 - (yy + zz), xy + wz, xz - wy} * size.x, Vec3{xy - wz, 1 - (xx + zz), yz + wx} * size.y,
                Vec3{xz + wy, yz - wx, 1 - (xx + yy)} * size.z, position};
    }
};

PoseParts mix(const PoseParts& a, const PoseParts& b, float t);

}  // namespace engine
