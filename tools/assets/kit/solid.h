// Solids that melt into each other, for bodies and whatever else has grown. A solid knows for every place how far it
// lies outside (positive) or inside (negative).
//
//     Solid body = Solid::egg({0, 5, 0}, {4, 4.6f, 3.8f});
//     Solid leg = Solid::limb({2, 4, 0}, {2.2f, 0.6f, 0.4f}, 1.3f, 0.9f);
//     Shape shape = surface(body.blend(leg.mirrored(), 0.8f), {.edge = 0.9f});
//     shape.paint("#fff0d0"_color, Solid::egg({0, 4, 4}, {3, 3, 3}));             // a belly, with a clean border
//
// Clothes are the body again, a bit wider, cut off with a clean hem, and not a mere skin:
//
//     Shape shirt = surface(body.grown(0.25f)).keep(Solid::block({0, 11, 0}, {9, 6, 5})).thicken(0.15f);
#pragma once

#include "assets/kit/shape.h"

#include <functional>
#include <vector>

namespace assets {

class Solid {
public:
    using Distance = std::function<float(Vec3)>;

    Solid() = default;
    // The box must hold all of it.
    Solid(Distance distance, const Box& box) : _distance(std::move(distance)), _box(box) {}

    float operator()(Vec3 at) const { return _distance(at); }
    const Box& box() const { return _box; }

    // ---- simple ones
    static Solid ball(Vec3 middle, float radius);
    static Solid egg(Vec3 middle, Vec3 radii);
    // Two balls and all that lies between them.
    static Solid limb(Vec3 from, Vec3 to, float from_radius, float to_radius);
    // Many of them along a line; radii are spread evenly over it.
    static Solid hose(const std::vector<Vec3>& line, const std::vector<float>& radii);
    static Solid block(Vec3 middle, Vec3 size, float rounding = 0);
    // Upright.
    static Solid drum(Vec3 middle, float radius, float height, float rounding = 0);
    static Solid ring(Vec3 middle, float radius, float thickness);
    // Everything behind a plane; for cutting only.
    static Solid behind(Vec3 place, Vec3 normal);
    // A flat outline in x and y, as thick as this along z, in both directions.
    static Solid outline(std::vector<Vec2> corners, float thickness = 1000);

    // ---- together; `softness` is the width over which they melt
    Solid blend(const Solid& other, float softness = 0) const;
    Solid cut(const Solid& other, float softness = 0) const;
    Solid within(const Solid& other, float softness = 0) const;
    // The other side as well (x becomes -x), and without a seam.
    Solid mirrored(float softness = 0) const;

    // ---- alone
    Solid grown(float by) const;
    // Only a wall of this thickness, inwards.
    Solid hollow(float wall) const;
    Solid placed(const Placement& at) const;
    // Bumps: adds this to the distance; `reach` is the most it may be.
    Solid bumped(std::function<float(Vec3)> by, float reach) const;

private:
    Distance _distance;
    Box _box;
};

struct SurfaceOptions {
    // How long edges should be. Small next to the whole makes it smooth and dear.
    float edge = 1;
    // Edges may be shorter where the surface bends, down to this share.
    float finest = 0.4f;
    // Shorter or longer in places: factors of `edge`, for joints and faces.
    std::function<float(Vec3)> finer = {};
    // Made once and mirrored, when the solid is the same on both sides.
    bool symmetric = true;
};

// Its skin: even triangles that bend well.
Shape surface(const Solid& solid, const SurfaceOptions& options = {});

}  // namespace assets
