// Ready-made shapes with clean edges, for whatever people have built. What has grown is better made of solids.
//
//     Shape chest = box({8, 5, 5}, 0.4f);
//     Shape jug = lathe({{0, 0}, {2, 0}, {2.6f, 2}, {1, 5}, {1.3f, 6}}, 12);            // radius and height
//     Shape horn = tube(curve({{0, 0, 0}, {1, 3, 0}, {3, 4, 0}}), {1, 0.7f, 0}, 8);
//     Shape star = plate(star_outline, 0.5f, 0.1f);
#pragma once

#include "assets/kit/shape.h"

#include <functional>
#include <vector>

namespace assets {

// ---- around the origin
Shape box(Vec3 size, float bevel = 0);
// A ball of quads without poles.
Shape ball(float radius, int detail = 4);
// Stands on the ground.
Shape cylinder(float radius, float height, int segments = 12, float bevel = 0);
Shape cone(float radius, float height, int segments = 12);
Shape ring(float radius, float thickness, int segments = 24, int around = 8);

// An outline of (radius, height) from the bottom to the top, turned about the y axis. Closed where it ends at radius 0.
Shape lathe(const std::vector<Vec2>& outline, int segments = 12);

// ---- flat outlines, counter-clockwise in x and y, with a thickness along z
Shape plate(const std::vector<Vec2>& outline, float thickness, float bevel = 0);
// Without thickness, seen from +z.
Shape sheet(const std::vector<Vec2>& outline);
// Lies flat and faces up: ground, water, cloth.
Shape grid(Vec2 size, int columns, int rows);

// ---- along a curve. The tone goes from 0 at its beginning to 1 at its end, and so does the place in a picture.
// A smooth line through these points, in so many pieces.
std::vector<Vec3> curve(const std::vector<Vec3>& through, int pieces = 8, bool closed = false);
std::vector<Vec2> curve(const std::vector<Vec2>& through, int pieces = 8, bool closed = false);
// What lies at this share of a list, mixed from its neighbours.
float spread(const std::vector<float>& values, float along);

// Radii are spread evenly over the line and mixed in between; an end of 0 is a tip.
Shape tube(const std::vector<Vec3>& line, const std::vector<float>& radii, int segments = 8);
// The outline (in x and y) is drawn along the line, with its y towards `up`, and sized along the way (0 to 1).
Shape sweep(const std::vector<Vec2>& outline, const std::vector<Vec3>& line, Vec3 up = {0, 1, 0},
            const std::function<Vec2(float along)>& size = {});
// A band of cloth or a leaf: flat, its normal towards `up`, as wide as these say along the way.
Shape ribbon(const std::vector<Vec3>& line, const std::vector<float>& widths, Vec3 up, int across = 2);
// Rings of equally many points, joined to a skin; counter-clockwise for one who looks from the last to the first.
Shape loft(const std::vector<std::vector<Vec3>>& rings, bool close_ends = true);

}  // namespace assets
