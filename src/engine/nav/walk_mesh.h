// The ground that everyone walks on: a heap of triangles, solid from both sides. It answers where the ground is, what
// a tap hits, and which way leads from one place to another.
//
//     run_in_background([corners = std::move(corners)] { return WalkMesh(corners); },
//                       [this](WalkMesh mesh) { ground = std::move(mesh); });
//     ...
//     std::optional<float> y = ground.height(x, z, from.y + 40, from.y - 400);
//     std::vector<Vec3> way = ground.path(player, tapped);
//
// An empty mesh has no ground anywhere. Triangles with wild corners (NaN, or further out than a million units) are
// left out when it is built.
#pragma once

#include "engine/nav/path_finder.h"
#include "engine/nav/triangle_grid.h"

#include <optional>
#include <span>
#include <vector>

namespace engine {

class WalkMesh {
public:
    WalkMesh() = default;
    // Three corners a triangle. Paths also step over gaps between open edges that are no wider than `gap`.
    explicit WalkMesh(std::span<const Vec3> corners, float gap = 1);

    bool empty() const { return _triangles == 0; }
    size_t triangles() const { return _triangles; }

    // The highest ground at (x, z) between two heights.
    std::optional<float> height(float x, float z, float top, float bottom) const;
    // The first ground on a straight line between two points.
    std::optional<Vec3> hit(Vec3 from, Vec3 to) const;
    // The point of the ground that is nearest to any point.
    std::optional<Vec3> closest(Vec3 point) const;
    // The shortest way between two points, each moved to the nearest ground first; empty when there is none. It keeps
    // close to the ground, so a walker can go straight from point to point.
    std::vector<Vec3> path(Vec3 from, Vec3 to);

private:
    size_t _triangles = 0;
    TriangleGrid _grid;
    PathFinder _paths;
};

}  // namespace engine
