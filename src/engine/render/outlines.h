// Lines and areas of any form, as quads with smooth edges. All lengths are pixels.
#pragma once

#include "engine/render/drawing_data.h"

#include <span>
#include <vector>

namespace engine {

void draw_line(std::span<const Vec2> points, bool closed, float width, Color color, std::vector<DrawnQuad>& out);

// A closed outline that doesn't cross itself. `colors` and `places` have one for each point, or none: then all is in
// the first colour.
struct Area {
    std::span<const Vec2> points;
    std::span<const Color> colors;
    std::span<const Vec2> places;

    Color color(size_t i) const { return colors[i < colors.size() ? i : 0]; }
    Vec2 place(size_t i) const { return i < places.size() ? places[i] : Vec2{}; }
};
void fill_area(const Area& area, std::vector<DrawnQuad>& out);

}  // namespace engine
