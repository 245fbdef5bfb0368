/*
 * Splits a placement into position, turn and size, and mixes two poses part by part.
 */
#include "engine/scene/pose_parts.h"

namespace engine {
namespace {

Quat turn_of(const Placement& p) {
    // The largest of the four parts leads, so that nothing is divided by a small number.
    float w = 1 + p.x.x + p.y.y + p.z.z, x = 1 + p.x.x - p.y.y - p.z.z;
    float y = 1 - p.x.x + p.y.y - p.z.z, z = 1 - p.x.x - p.y.y + p.z.z;
    // Each is four times the square of one part of the turn. Together they make 4, so the largest
    // is at least 1.
    float most = std::max({w, x, y, z});
    if (most == w) {
        return normalized(Quat{p.y.z - p.z.y, p.z.x - p.x.z, p.x.y - p.y.x, w});
    }
    if (most == x) {
        return normalized(Quat{x, p.x.y + p.y.x, p.z.x + p.x.z, p.y.z - p.z.y});
    }
    if (most == y) {
        return normalized(Quat{p.x.y + p.y.x, y, p.y.z + p.z.y, p.z.x - p.x.z});
    }
    return normalized(Quat{p.z.x + p.x.z, p.y.z + p.z.y, z, p.x.y - p.y.x});
}

}  // namespace

PoseParts::PoseParts(const Placement& p) : position(p.origin), size{length(p.x), length(p.y), length(p.z)} {
    // No turn can mirror, so a mirrored placement gets a negative x size, and its x axis is
    // flipped back before the turn is read.
    if (p.determinant() < 0) {
        size.x = -size.x;
    }
    turn = turn_of(Placement{p.x * (size.x < 0 ? -1.f : 1.f), p.y, p.z, {}}.orthonormalized());
}

PoseParts mix(const PoseParts& a, const PoseParts& b, float t) {
    return {mix(a.position, b.position, t), mix(a.turn, b.turn, t), mix(a.size, b.size, t)};
}

}  // namespace engine
