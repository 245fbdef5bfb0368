// Triangles that change one edge at a time: the ground work for even skins (see surface in solid.h).
//
// Borders lie on the plane x = 0, where the other half will be joined; their points never leave it.
#pragma once

#include "engine/base/math.h"

#include <array>
#include <functional>
#include <vector>

namespace assets {

using namespace engine;

class TriangleNet {
public:
    struct Place {
        Vec3 at;
        float size = 1;  // how long edges should be here
        bool on_seam = false;
        std::vector<int> around;  // triangles
    };
    std::vector<Place> places;
    std::vector<std::array<int, 3>> triangles;  // those that are gone have -1

    int add_place(Vec3 at, bool on_seam);
    void add_triangle(int a, int b, int c);

    // ---- passes over the whole net
    void split_long_edges(const std::function<void(Place&)>& settle);
    void collapse_short_edges();
    void flip_edges();
    // Moves every place towards the middle of its neighbours, along the surface.
    void even_out();

private:
    struct Edge {
        int a, b;
        float length;  // as a share of what it should be
    };
    std::vector<Edge> edges() const;
    std::vector<int> neighbours(int place) const;
    // The triangles on both sides; -1 when there is none.
    std::array<int, 2> beside(int a, int b) const;
    int opposite(int triangle, int a, int b) const;
    Vec3 normal(int triangle) const;

    void split(int a, int b, const std::function<void(Place&)>& settle);
    bool collapse(int gone, int kept);
    bool stays_even(int gone, int kept, Vec3 at) const;
    void flip(int a, int b);
    void replace(int triangle, int from, int to);
};

}  // namespace assets
