// A line over the land: a path, a river, a row of trees.
//
//     Way brook({plan(0, 200), plan(40, 0), plan(20, -300)}, {20, 35});
//     if (brook.beyond(at) < 0) ...                      // in the water
//     Way::Spot spot = brook.nearest(at);
#pragma once

#include "assets/maps/land.h"

namespace maps {

class Way {
public:
    // Smooth through these places. Widths are spread evenly over its length.
    Way(const std::vector<Vec2>& through, std::vector<float> widths);

    struct Spot {
        float beside = 1e9f;  // from the middle of the way; negative to its left
        float along = 0;      // from its beginning, in units
        float width = 0;
        Vec2 at, direction;
    };
    Spot nearest(Vec2 at) const;
    // How far from its edge; negative on it. Places further away than `reach` may get any larger number.
    float beyond(Vec2 at, float reach = 1e9f) const;

    float length() const { return _along.back(); }
    Spot at(float along) const;
    const std::vector<Vec2>& line() const { return _line; }

private:
    std::vector<Vec2> _line;
    std::vector<float> _along;
    std::vector<float> _widths;
    Vec2 _low{1e9f, 1e9f}, _high{-1e9f, -1e9f};
};

}  // namespace maps
