// Flat forms that can be joined, cut and turned. A form knows for every place how far it lies outside (positive) or
// inside (negative). y goes down, as in pictures.
//
//     Form leaf = Form::blob({{50, 5}, {80, 40}, {50, 95}, {20, 40}});
//     Form bitten = leaf.cut(Form::oval({85, 30}, {15, 15}));
#pragma once

#include "engine/base/math.h"

#include <functional>
#include <vector>

namespace assets {

using namespace engine;

class Form {
public:
    using Distance = std::function<float(Vec2)>;

    Form() = default;
    // The rectangle must hold all of it.
    Form(Distance distance, Rect bounds) : _distance(std::move(distance)), _bounds(bounds) {}

    float operator()(Vec2 at) const { return _distance(at); }
    const Rect& bounds() const { return _bounds; }

    static Form oval(Vec2 middle, Vec2 radii, float degrees = 0);
    static Form box(Rect rect, float rounding = 0);
    // Straight from corner to corner, each of them rounded off.
    static Form shape(const std::vector<Vec2>& corners, float rounding = 0);
    // Smooth through all points. A point that is named twice becomes a corner.
    static Form blob(const std::vector<Vec2>& points);
    // Smooth too; widths are spread evenly over it.
    static Form line(const std::vector<Vec2>& points, const std::vector<float>& widths);
    static Form line(const std::vector<Vec2>& points, float width) { return line(points, std::vector{width}); }

    // `softness` is the width over which both melt.
    Form joined(const Form& other, float softness = 0) const;
    Form cut(const Form& other) const;
    Form within(const Form& other) const;

    Form grown(float by) const;
    // Moved, turned or evenly sized.
    Form placed(const Placement2& at) const;
    Form moved(Vec2 by) const { return placed(Placement2::moved(by)); }
    Form turned(float degrees, Vec2 around = {50, 50}) const;
    // The other side of this line as well.
    Form mirrored(float x = 50) const;

private:
    Distance _distance;
    Rect _bounds;
};

}  // namespace assets
