/*
 * Draws the stick's base and its knob from one vector, and asks for a redraw only when that vector
 * changes.
 */
#include "style/stick.h"

namespace velkor {

void Stick::set_v(Vec2 v) {
    if (_v != v) {
        _v = v;
        redraw();
    }
}

void Stick::draw(Canvas& canvas) {
    Vec2 centre = size() / 2;
    float r = size().x / 2;
    canvas.disc(centre, r, {0.055f, 0.082f, 0.133f, 0.35f});
    canvas.disc(centre, 0.7f * r, {0.18f, 0.55f, 1, 0.08f});
    canvas.ring(centre, r - 1, {0.576f, 0.635f, 0.722f, 0.35f}, 2);

    // At a length of 1 the knob's centre stops 4 units inside the rim: 56 from the middle on a
    // stick 120 wide. A longer vector isn't shortened here.
    Vec2 knob = centre + _v * (r - 4);
    canvas.disc(knob, 26, {0.91f, 0.93f, 0.96f, 0.5f});
    canvas.disc(knob, 24, "#1b2a43"_color);
    canvas.disc(knob - Vec2{4, 5}, 15, "#4b6c9c"_color);
}

}  // namespace velkor
