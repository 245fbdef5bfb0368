#include "engine/ui/progress_bar.h"

#include <algorithm>

namespace engine {

ProgressBar::ProgressBar(double most) {
    set_most(most);
    set_least_size({40, 8});
    set_fit(Fit::FILL, Fit::CENTRE);
    set_pointer_mode(PointerMode::IGNORE);
    _back.fill = neutral::HOLLOW;
    _back.set_border(neutral::EDGE, 1);
    _back.radius = 4;
    _fill.fill = neutral::ACCENT;
    _fill.radius = 4;
}

void ProgressBar::set_value(double value) {
    if (_value != value) {
        _value = value;
        redraw();
    }
}

void ProgressBar::set_most(double most) {
    _most = most > 0 ? most : 1;
    redraw();
}

void ProgressBar::set_boxes(const StyleBox& back, const FlatBox& fill) {
    if (_back != back || _fill != fill) {
        _back = back;
        _fill = fill;
        redraw();
    }
}

void ProgressBar::draw(Canvas& canvas) {
    canvas.box(_back, {0, 0, size().x, size().y});
    const Margins& m = _back.margins;
    float part = float(std::clamp(_value / _most, 0.0, 1.0));
    if (part > 0) {
        // Never narrower than its round ends.
        float width = std::max((size().x - m.width()) * part, 2 * _fill.radius);
        canvas.box(_fill, {m.left, m.top, width, size().y - m.height()});
    }
}

}  // namespace engine
