// Finds the way from triangle to triangle and pulls it straight.
#pragma once

#include "engine/nav/path_links.h"

#include <vector>

namespace engine {

class PathFinder {
public:
    PathFinder() = default;
    PathFinder(std::span<const Triangle> triangles, float margin);

    // From the first point to the last, empty when there is no way. Between them stand the corners that the way goes
    // around, and enough points on the straight parts for it to follow the ground.
    std::vector<Vec3> find(const TriangleGrid::Place& from, const TriangleGrid::Place& to);

private:
    // The best known way into a triangle. It ends in a view: from the last corner one sees through the gates since
    // then, between a left and a right edge. That makes its length almost exact before any string is pulled.
    struct Node {
        Vec3 corner;
        float length = 0;  // of the way up to the corner
        Vec3 left, right;
        float estimate = 0;  // of the whole way through this triangle to the goal
        Vec3 entry;
        int gate = -1;  // through which the way comes; none at the start
        bool turned = false;
        uint32_t search = 0;
    };
    struct Open {
        float estimate;
        int triangle;
    };
    bool search(const TriangleGrid::Place& from, const TriangleGrid::Place& to);
    Node pass(const Node& node, int gate, Vec3 goal) const;

    PathLinks _links;
    std::vector<Node> _nodes;  // by triangle; only those of the present search count
    std::vector<Open> _open;   // a heap
    uint32_t _search = 0;
};

}  // namespace engine
