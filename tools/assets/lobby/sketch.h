// Drawings made of smooth shapes with gradients: the parts of a large picture that are drawn rather than painted.
//
//     Sketch tree({2400, 1350});
//     tree.blob({{100, 400}, {130, 300}, {180, 410}}, Fill::down("#f07a4e"_color, "#a8433a"_color));
//     picture.lay(tree.paint());
#pragma once

#include "assets/kit/painting.h"

#include <string>
#include <vector>

namespace lobby {

using namespace assets;

// One colour, or two: the first on one side of the shape, the second on the other.
struct Fill {
    Color first, second;
    Vec2 direction;  // none: one colour

    Fill(Color color) : first(color), second(color) {}
    Fill(Color a, Color b, Vec2 along) : first(a), second(b), direction(along) {}
    static Fill down(Color top, Color bottom) { return {top, bottom, {0, 1}}; }
    static Fill across(Color left, Color right) { return {left, right, {1, 0}}; }
};

class Sketch {
public:
    explicit Sketch(Vec2 size) : _size(size) {}

    Sketch& shape(const std::vector<Vec2>& corners, const Fill& fill);
    // Round, through all points.
    Sketch& blob(const std::vector<Vec2>& points, const Fill& fill);
    Sketch& oval(Vec2 centre, Vec2 radii, const Fill& fill, float degrees = 0);
    Sketch& box(Rect rect, const Fill& fill, float radius = 0);
    Sketch& line(const std::vector<Vec2>& points, Color color, float width);

    // What follows is drawn there, until the matching `pop`.
    Sketch& push(Vec2 origin, float scale, float degrees = 0, bool mirrored = false);
    Sketch& pop();

    Painting paint();

private:
    std::string fill_words(const Fill& fill);
    void end_shape();
    void end_sheet();

    Vec2 _size;
    std::string _gradients, _shapes;
    int _count = 0;
    int _depth = 0;
    std::vector<std::string> _sheets;  // full ones; what comes later lies over them
};

}  // namespace lobby
