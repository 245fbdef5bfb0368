/*
 * Builds the placements that effects are turned with: about one axis, about any axis, or to line
 * up with a direction. The rows are the turned axes, and none of these turns has an origin of its
 * own; only `yr` keeps the one of the placement it is given.
 */
#include "models/effects/fx_space.h"

namespace velkor {

Placement m_rx(float angle) {
    float s = std::sin(angle), c = std::cos(angle);
    return {{1, 0, 0}, {0, c, s}, {0, -s, c}, {}};
}

Placement m_ry(float angle) {
    float s = std::sin(angle), c = std::cos(angle);
    return {{c, 0, -s}, {0, 1, 0}, {s, 0, c}, {}};
}

Placement m_rz(float angle) {
    float s = std::sin(angle), c = std::cos(angle);
    return {{c, s, 0}, {-s, c, 0}, {0, 0, 1}, {}};
}

Placement m_raxis(Vec3 axis, float angle) {
    Vec3 a = normalized(axis);
    // The sine is negated so that the x axis gives the same turn as `m_rx`.
    float s = std::sin(-angle), c = std::cos(angle), c1 = 1 - c;
    return {{a.x * a.x * c1 + c, a.x * a.y * c1 - a.z * s, a.x * a.z * c1 + a.y * s},
            {a.y * a.x * c1 + a.z * s, a.y * a.y * c1 + c, a.y * a.z * c1 - a.x * s},
            {a.z * a.x * c1 - a.y * s, a.z * a.y * c1 + a.x * s, a.z * a.z * c1 + c},
            {}};
}

Placement yr(const Placement& a, const Placement& b) {
    return {b.direction(a.x), b.direction(a.y), b.direction(a.z), b.origin};
}

Placement oo(Vec3 d) {
    constexpr float SHORT = 1e-8f;
    if (length(d) < SHORT) {
        return {};
    }
    Vec3 up = normalized(d);
    // Straight up or down nothing is left to make `side` from, so these two cases are answered
    // apart.
    if (std::hypot(up.x, up.z) < 1e-6f) {
        return up.y > 0 ? Placement() : m_s(-1);
    }
    Vec3 side = normalized(Vec3{0, 1, 0} - up * up.y);
    return {cross(up, side), up, side, {}};
}

Placement y0(Vec3 d) {
    Vec3 along = normalized(d);
    // World up without its share along `d`, which leaves it at right angles to `along`.
    Vec3 up = normalized(Vec3{0, 1, 0} - along * along.y);
    return {along, up, cross(along, up), {}};
}

}  // namespace velkor
