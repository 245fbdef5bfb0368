// Flat triangles between scattered points, as even as can be (Delaunay). Places are whole numbers, so that no rounding
// can tear it.
//
//     Net net(4800);                              // a square from (0, 0) to (4800, 4800)
//     int a = net.add({100, 80}), b = net.add({900, 40});
//     net.draw(a, b);                             // triangles never cross this line
//     for (const Net::Triangle& t : net.triangles) ...
#pragma once

#include "assets/kit/shape.h"

#include <array>
#include <cstdint>
#include <unordered_set>
#include <vector>

namespace maps {

using namespace assets;
using engine::mix;

class Net {
public:
    struct Place {
        int x = 0, y = 0;

        bool operator==(const Place&) const = default;
    };
    struct Triangle {
        std::array<int, 3> points;              // counter-clockwise, with y upwards
        std::array<int, 3> beside{-1, -1, -1};  // the neighbour across from each point; -1 at the border
    };
    std::vector<Place> points;
    std::vector<Triangle> triangles;
    // Those that are new or look different since somebody cleared this.
    std::vector<int> changed;

    explicit Net(int size);

    // Gives the number of the point, which may have been there before.
    int add(Place at);
    // Adds points on the line where it would not hold otherwise.
    void draw(int from, int to);

private:
    int find(Place at);
    void split(int triangle, int point);
    void split_edge(int triangle, int corner, int point);
    // Turns the edge across from this corner round when that makes better triangles, and so on.
    void settle(int triangle, int corner);
    bool must_turn(int triangle, int corner) const;
    void turn(int triangle, int corner);

    bool joined(int from, int to) const;
    int corner_of(int triangle, int point) const;
    void set_beside(int triangle, int old_neighbour, int neighbour);

    std::unordered_set<uint64_t> _drawn;
    std::vector<int> _at;  // for each point one of its triangles
    int _last = 0;         // where the search begins
};

}  // namespace maps
