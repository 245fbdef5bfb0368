/*
 * Filters the corners once and builds two structures from the same list: the grid answers
 * questions about places, the path finder works out ways between two places that the grid has
 * found. Sharing one list lets the triangle number in a place mean the same to both.
 */
#include "engine/nav/walk_mesh.h"

namespace engine {
namespace {

constexpr float furthest = 1e6f;

// False for NaN too.
bool tame(Vec3 p) { return std::abs(p.x) <= furthest && std::abs(p.y) <= furthest && std::abs(p.z) <= furthest; }

std::vector<Triangle> tame_triangles(std::span<const Vec3> corners) {
    std::vector<Triangle> triangles;
    triangles.reserve(corners.size() / 3);
    // One or two corners left over at the end are ignored: of 7 corners, i takes 0 and 3, and
    // corner 6 is dropped.
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
        if (tame(corners[i]) && tame(corners[i + 1]) && tame(corners[i + 2])) {
            triangles.push_back({corners[i], corners[i + 1], corners[i + 2]});
        }
    }
    return triangles;
}

}  // namespace

WalkMesh::WalkMesh(std::span<const Vec3> corners, float gap) {
    std::vector<Triangle> triangles = tame_triangles(corners);
    _triangles = triangles.size();
    _grid = TriangleGrid(triangles);
    _paths = PathFinder(triangles, gap);
}

std::optional<float> WalkMesh::height(float x, float z, float top, float bottom) const {
    return _grid.highest(x, z, top, bottom);
}

std::optional<Vec3> WalkMesh::hit(Vec3 from, Vec3 to) const { return _grid.first_hit(from, to); }

std::optional<Vec3> WalkMesh::closest(Vec3 point) const {
    auto place = _grid.closest(point);
    return place ? std::optional(place->point) : std::nullopt;
}

std::vector<Vec3> WalkMesh::path(Vec3 from, Vec3 to) {
    auto start = _grid.closest(from), end = _grid.closest(to);
    // When either end finds no ground, the way is empty and the path finder is not asked.
    return start && end ? _paths.find(*start, *end) : std::vector<Vec3>();
}

}  // namespace engine
