/*
 * Builds solids as distance functions, each paired with a box that bounds it, and joins or changes
 * them by wrapping those functions in new ones. Nothing is worked out until a solid is asked about
 * a place: the question then runs down through the wrappers to the simple forms, and the answers
 * are combined on the way back. Wrappers hold copies of the functions they use, so a solid doesn't
 * depend on the life of its parts. Whoever changes a distance must change its box to match, since
 * the box has to hold all places with a negative distance.
 */
#include "assets/kit/solid.h"

#include "assets/kit/forms.h"
#include "assets/kit/outline.h"

namespace assets {
namespace {

// Stands for endless: more than any distance that should count, and half the width of the box
// around a half space.
constexpr float FAR = 1e4f;

// The smaller one; where both are alike, a bit less than that.
float soft_min(float a, float b, float softness) {
    if (softness <= 0) {
        return std::min(a, b);
    }
    // near is 1 where both are alike and 0 once they differ by softness. With a = b = 1 and a
    // softness of 0.8 the result is 1 - 0.2 = 0.8, and softness / 4 is the most that is ever taken
    // off.
    float near = std::max(softness - std::abs(a - b), 0.f) / softness;
    return std::min(a, b) - near * near * softness / 4;
}

float soft_max(float a, float b, float softness) { return -soft_min(-a, -b, softness); }

Vec3 absolute(Vec3 v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }

Box around(Vec3 middle, Vec3 half) { return {middle - half, middle + half}; }

Box around(Vec3 middle, float radius) { return around(middle, Vec3{radius, radius, radius}); }

// To a box, given how far a place lies outside of each pair of its sides.
float outside(Vec3 q) { return length(upper(q, {})) + std::min(std::max({q.x, q.y, q.z}), 0.f); }

// Distance to two balls and the cone that touches both. Most terms stay multiplied by l2, the
// squared length of the way, so that it is divided out only once at the end.
float limb_distance(Vec3 p, Vec3 from, Vec3 to, float from_radius, float to_radius) {
    Vec3 way = to - from;
    float l2 = dot(way, way), narrowing = from_radius - to_radius, a2 = l2 - narrowing * narrowing;
    if (a2 <= 0) {  // one ball holds the other
        return std::min(distance(p, from) - from_radius, distance(p, to) - to_radius);
    }
    Vec3 pa = p - from;
    float y = dot(pa, way), z = y - l2;
    Vec3 across = pa * l2 - way * y;
    float x2 = dot(across, across), y2 = y * y * l2, z2 = z * z * l2;
    float k = std::copysign(narrowing * narrowing * x2, narrowing);
    // The first case lies past the cone at the ball of to, the second at the ball of from; what is
    // left is nearest to the slanted side.
    if (std::copysign(a2 * z2, z) > k) {
        return std::sqrt(x2 + z2) / l2 - to_radius;
    }
    if (std::copysign(a2 * y2, y) < k) {
        return std::sqrt(x2 + y2) / l2 - from_radius;
    }
    return (std::sqrt(x2 * a2 / l2) + y * narrowing) / l2 - from_radius;
}

}  // namespace

// ---- simple ones

Solid Solid::ball(Vec3 middle, float radius) {
    return {[=](Vec3 p) { return distance(p, middle) - radius; }, around(middle, radius)};
}

Solid Solid::egg(Vec3 middle, Vec3 radii) {
    auto far = [=](Vec3 p) {
        Vec3 q = p - middle;
        Vec3 r{q.x / radii.x, q.y / radii.y, q.z / radii.z};
        // Dividing by the slope turns the share of the radii back into a length. With all radii 2
        // and a place 3 away, k is 1.5 and slope 0.75, which gives 1.5 * 0.5 / 0.75 = 1. Uneven
        // radii make it an estimate.
        float k = length(r), slope = length({r.x / radii.x, r.y / radii.y, r.z / radii.z});
        return slope > 0 ? k * (k - 1) / slope : -std::min({radii.x, radii.y, radii.z});
    };
    return {far, around(middle, radii)};
}

Solid Solid::limb(Vec3 from, Vec3 to, float from_radius, float to_radius) {
    return hose({from, to}, {from_radius, to_radius});
}

// The line needs at least two places, because shares run from 0 to 1 over line.size() - 1 steps.
Solid Solid::hose(const std::vector<Vec3>& line, const std::vector<float>& radii) {
    struct Ball {
        Vec3 at;
        float radius;
    };
    std::vector<Ball> balls;
    Box box;
    for (size_t i = 0; i < line.size(); ++i) {
        balls.push_back({line[i], spread(radii, float(i) / float(line.size() - 1))});
        box.add(around(balls[i].at, balls[i].radius));
    }
    auto far = [balls](Vec3 p) {
        float nearest = FAR;
        for (size_t i = 1; i < balls.size(); ++i) {
            const Ball &a = balls[i - 1], &b = balls[i];
            nearest = std::min(nearest, limb_distance(p, a.at, b.at, a.radius, b.radius));
        }
        return nearest;
    };
    return {far, box};
}

Solid Solid::block(Vec3 middle, Vec3 size, float rounding) {
    // The core is smaller by the rounding, which the distance then gives back, so the size stays:
    // 4 wide with a rounding of 0.5 has a core reaching 1.5 from the middle, and 1.5 + 0.5 = 2.
    Vec3 half = size / 2 - Vec3{rounding, rounding, rounding};
    return {[=](Vec3 p) { return outside(absolute(p - middle) - half) - rounding; }, around(middle, size / 2)};
}

Solid Solid::drum(Vec3 middle, float radius, float height, float rounding) {
    auto far = [=](Vec3 p) {
        Vec3 q = p - middle;
        float across = length(Vec2{q.x, q.z}) - radius + rounding, up = std::abs(q.y) - height / 2 + rounding;
        // There are only two pairs of sides here, around and up; -FAR keeps the third from ever
        // being the largest.
        return outside({across, up, -FAR}) - rounding;
    };
    return {far, around(middle, {radius, height / 2, radius})};
}

Solid Solid::ring(Vec3 middle, float radius, float thickness) {
    auto far = [=](Vec3 p) {
        Vec3 q = p - middle;
        return length(Vec2{length(Vec2{q.x, q.z}) - radius, q.y}) - thickness;
    };
    return {far, around(middle, {radius + thickness, thickness, radius + thickness})};
}

Solid Solid::behind(Vec3 place, Vec3 normal) {
    // Without the length 1, the result would not be a distance.
    normal = normalized(normal);
    return {[=](Vec3 p) { return dot(p - place, normal); }, around({}, FAR)};
}

Solid Solid::outline(std::vector<Vec2> corners, float thickness) {
    Box box;
    for (Vec2 p : corners) {
        box.add(Vec3{p.x, p.y, -thickness / 2});
        box.add(Vec3{p.x, p.y, thickness / 2});
    }
    // The corners move away here, so the box has to be filled before.
    auto far = [corners = std::move(corners), thickness](Vec3 p) {
        return std::max(outline_distance(corners, {p.x, p.y}), std::abs(p.z) - thickness / 2);
    };
    return {far, box};
}

// ---- together

Solid Solid::blend(const Solid& other, float softness) const {
    // An empty solid gives way to the other, so that a loop can start from Solid() and blend into
    // it.
    if (!_distance) {
        return other;
    }
    Box box = _box;
    box.add(other._box);
    return {[a = _distance, b = other._distance, softness](Vec3 p) { return soft_min(a(p), b(p), softness); },
            box.grown(softness / 4)};
}

Solid Solid::cut(const Solid& other, float softness) const {
    // Turning the sign of b swaps its inside and outside. Softness only raises the distance here,
    // so the old box still holds everything.
    return {[a = _distance, b = other._distance, softness](Vec3 p) { return soft_max(a(p), -b(p), softness); }, _box};
}

Solid Solid::within(const Solid& other, float softness) const {
    return {[a = _distance, b = other._distance, softness](Vec3 p) { return soft_max(a(p), b(p), softness); },
            {upper(_box.low, other._box.low), lower(_box.high, other._box.high)}};
}

Solid Solid::mirrored(float softness) const {
    Vec3 low = _box.low, high = _box.high;
    Box other{{-high.x, low.y, low.z}, {-low.x, high.y, high.z}};
    // The distance is asked once instead of twice. Folding x to its positive side works only
    // because the whole solid lies there.
    if (low.x > softness) {  // far enough from the middle: one side is all there is
        other.add(_box);
        return {[a = _distance](Vec3 p) { return a({std::abs(p.x), p.y, p.z}); }, other};
    }
    return blend({[a = _distance](Vec3 p) { return a({-p.x, p.y, p.z}); }, other}, softness);
}

// ---- alone

Solid Solid::grown(float by) const {
    return {[a = _distance, by](Vec3 p) { return a(p) - by; }, _box.grown(by)};
}

Solid Solid::hollow(float wall) const {
    // With a wall of 1, distances of 0 and -1 both become 0, -0.5 in the midst of the wall stays
    // -0.5, and -2 becomes 1, outside again.
    return {[a = _distance, wall](Vec3 p) { return std::abs(a(p) + wall / 2) - wall / 2; }, _box};
}

Solid Solid::placed(const Placement& at) const {
    // The cube root of the change in volume: a determinant of 8 makes distances twice as long.
    // Under uneven scaling this is only a mean. The placement must have an inverse.
    float size = std::cbrt(std::abs(at.determinant()));
    return {[a = _distance, back = at.inverse(), size](Vec3 p) { return a(back * p) * size; }, _box.placed(at)};
}

Solid Solid::bumped(std::function<float(Vec3)> by, float reach) const {
    return {[a = _distance, by = std::move(by)](Vec3 p) { return a(p) + by(p); }, _box.grown(reach)};
}

}  // namespace assets
