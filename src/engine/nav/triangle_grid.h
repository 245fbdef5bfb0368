// Triangles by their place on the map: a flat grid of squares, each with its own copies of the triangles over it, so
// that a question about one place reads one stretch of memory.
//
// The squares at the border reach on without end. What lies far outside the map is found too, and a stray triangle
// does not make the squares coarse for all others.
#pragma once

#include "engine/base/math.h"

#include <optional>
#include <span>
#include <vector>

namespace engine {

struct Triangle {
    Vec3 a, b, c;
};

class TriangleGrid {
public:
    struct Place {
        int triangle = -1;
        Vec3 point;
    };

    TriangleGrid() = default;
    explicit TriangleGrid(std::span<const Triangle> triangles);

    // The highest point at (x, z) between two heights.
    std::optional<float> highest(float x, float z, float top, float bottom) const;
    // The first point on the way from one place to another.
    std::optional<Vec3> first_hit(Vec3 from, Vec3 to) const;
    // The triangle nearest to a point, and where it is nearest.
    std::optional<Place> closest(Vec3 point) const;
    // Calls `visit(int number)` for the triangles around one, some more than once, until it gives false.
    template <class Visit>
    void each_near(const Triangle& triangle, float margin, Visit visit) const {
        Range r = squares_under(triangle, margin);
        for (int z = r.z0; z <= r.z1; ++z) {
            for (int x = r.x0; x <= r.x1; ++x) {
                int square = z * _columns + x;
                for (int i = _first[square]; i < _first[square + 1]; ++i) {
                    if (!visit(_numbers[i])) {
                        return;
                    }
                }
            }
        }
    }

private:
    struct Range {
        int x0, x1, z0, z1;
    };
    void choose_squares(std::span<const Triangle> triangles);
    size_t count_entries(std::span<const Triangle> triangles) const;
    int column(float x) const { return std::clamp((x - _x) * _per_square, 0.f, float(_columns - 1)); }
    int row(float z) const { return std::clamp((z - _z) * _per_square, 0.f, float(_rows - 1)); }
    // A triangle counts a little larger, because a ray that runs along a line of the grid may take either side.
    float room() const { return _square * 0.001f; }
    Range squares_under(const Triangle& t, float more) const;
    // From a point in a block of squares to the nearest square outside; infinite when there is none.
    float distance_to_others(const Range& block, Vec3 point) const;
    void look_in_square(int square, Vec3 point, Place& best, float& distance) const;

    float _x = 0, _z = 0, _square = 1, _per_square = 1;
    int _columns = 0, _rows = 0;
    std::vector<int> _first;  // of each square's entries, and one more
    std::vector<Triangle> _entries;
    std::vector<int> _numbers;  // of the entries' triangles
};

}  // namespace engine
