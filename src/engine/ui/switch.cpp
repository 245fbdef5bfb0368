#include "engine/ui/switch.h"

#include <algorithm>

namespace engine {
namespace {

constexpr float SLIDING = 0.12f;  // seconds

FlatBox blend(const FlatBox& from, const FlatBox& to, float part) {
    FlatBox box = to;
    box.fill = mix(from.fill, to.fill, part);
    box.border = mix(from.border, to.border, part);
    return box;
}

}  // namespace

SwitchLook::SwitchLook() {
    off.fill = neutral::HOLLOW;
    off.set_border(neutral::EDGE, 1.5f);
    off.radius = size.y / 2;
    on = off;
    on.fill = neutral::ACCENT;
    on.set_border(neutral::ACCENT, 1.5f);
    knob.fill = neutral::INK;
    knob.radius = size.y / 2;
    knob.shadow = {0, 0, 0, 0.35f};
    knob.shadow_size = 3;
    knob.shadow_offset = {0, 1};
}

Switch::Switch(bool on) : Toggle({}, on), _way(on) {
    set_margins({});
    set_fit(Fit::END, Fit::CENTRE);
}

void Switch::set_look(SharedLook<SwitchLook> look) {
    _look = std::move(look);
    relayout();
    redraw();
}

void Switch::draw(Canvas& canvas) {
    Rect all{0, 0, size().x, size().y};
    canvas.box(blend(_look->off, _look->on, _way), all);
    float height = all.h - 2 * _look->gap;
    float width = held() ? height * 1.2f : height;
    float place = _look->gap + (all.w - 2 * _look->gap - width) * _way;
    canvas.box(_look->knob, {place, _look->gap, width, height});
}

void Switch::state_changed() {
    redraw();
    set_opacity(disabled() ? 0.4f : 1);
    if (in_tree()) {
        set_updating(true);
    } else {
        _way = on();
    }
}

void Switch::update(double seconds) {
    float step = float(seconds) / SLIDING;
    _way = on() ? std::min(1.f, _way + step) : std::max(0.f, _way - step);
    set_updating(_way != float(on()));
    redraw();
}

}  // namespace engine
