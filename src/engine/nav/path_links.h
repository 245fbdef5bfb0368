// Which triangle leads to which. Corners that lie close together are made one, triangles with a common edge are
// neighbours, and open edges that run along each other within a margin are sewn together.
#pragma once

#include "engine/nav/triangle_grid.h"

#include <span>
#include <vector>

namespace engine {

// What one has to pass to get from one triangle to the next.
struct Gate {
    Vec3 a, b;
};

// The map is seen from above: positive when c lies to the left of the way from a to b.
constexpr float left_of(Vec3 a, Vec3 b, Vec3 c) { return (b.z - a.z) * (c.x - a.x) - (b.x - a.x) * (c.z - a.z); }
inline float ground_distance(Vec3 a, Vec3 b) { return length(Vec2{b.x - a.x, b.z - a.z}); }

class PathLinks {
public:
    PathLinks() = default;
    PathLinks(std::span<const Triangle> triangles, float margin);

    // Edge 3 * t + i of triangle t runs from its corner i to the next one.
    static int triangle_of(int edge) { return edge / 3; }

    // Ways out of a triangle, as `visit(int triangle, int gate)`; a gate's number says where it starts too.
    template <class Visit>
    void each_way(int triangle, Visit visit) const {
        for (int edge = 3 * triangle; edge < 3 * triangle + 3; ++edge) {
            for (int other = _ring[edge]; other != edge; other = _ring[other]) {
                visit(triangle_of(other), edge);
            }
        }
        if (_seams.empty()) {
            return;
        }
        for (int i = _first_seam[triangle]; i < _first_seam[triangle + 1]; ++i) {
            visit(triangle_of(_seams[i].to), int(_ring.size()) + i);
        }
    }
    Gate gate(int number, bool turned) const;
    // Whether a gate must be turned to have `a` to the left of those who pass. `before` is the gate they passed last.
    bool is_turned(int gate, const Gate* before) const;
    int start_of(int gate) const;

    // Triangles of different parts have no way between them.
    int part(int triangle) const { return _parts[triangle]; }

private:
    struct Seam {
        int from, to;  // edges
        Gate gate;
    };
    Vec3 start(int edge) const { return _points[_corners[edge]]; }
    Vec3 end(int edge) const { return _points[_corners[edge % 3 == 2 ? edge - 2 : edge + 1]]; }
    Vec3 opposite(int edge) const { return _points[_corners[edge % 3 == 0 ? edge + 2 : edge - 1]]; }

    void weld(std::span<const Triangle> triangles);
    void join_edges();
    void sew(float margin);
    void sew_edges(int from, int to, float margin);
    void find_parts();

    std::vector<Vec3> _points;
    std::vector<int> _corners;  // numbers of points, three a triangle
    std::vector<int> _ring;     // the next edge between the same two points; itself when there is no other
    std::vector<Seam> _seams;   // by the triangle they start from
    std::vector<int> _first_seam;
    std::vector<int> _parts;
};

}  // namespace engine
