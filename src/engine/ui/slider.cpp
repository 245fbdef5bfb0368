#include "engine/ui/slider.h"

#include <algorithm>

namespace engine {
namespace {

// Sooner than a list begins to scroll.
constexpr float SLOP = 5;

}  // namespace

SliderLook::SliderLook() {
    line.fill = neutral::HOLLOW;
    line.set_border(neutral::EDGE, 1);
    line.radius = line_height / 2;
    filled.fill = neutral::ACCENT;
    filled.radius = line_height / 2;
    knob.fill = neutral::INK;
    knob.radius = knob_size / 2;
    knob.shadow = {0, 0, 0, 0.4f};
    knob.shadow_size = 4;
    knob.shadow_offset = {0, 1};
}

Slider::Slider(const ValueRange& range, double value) : _range(range), _value(range.fitted(value)) {
    set_fit(Fit::FILL, Fit::CENTRE);
}

void Slider::set_value(double value) {
    value = _range.fitted(value);
    if (_value != value) {
        _value = value;
        redraw();
    }
}

void Slider::set_range(const ValueRange& range) {
    _range = range;
    _value = range.fitted(_value);
    redraw();
}

void Slider::set_look(SharedLook<SliderLook> look) {
    _look = std::move(look);
    relayout();
    redraw();
}

void Slider::set_disabled(bool disabled) {
    _disabled = disabled;
    set_opacity(disabled ? 0.4f : 1);
    set_hold(Hold::NONE);
}

// ---- look

// The middle of the knob.
float Slider::knob_place() const {
    float knob = _look->knob_size;
    return knob / 2 + float(_range.part(_value)) * (size().x - knob);
}

void Slider::draw(Canvas& canvas) {
    float middle = size().y / 2, knob = knob_place(), height = _look->line_height;
    canvas.box(_look->line, {0, middle - height / 2, size().x, height});
    canvas.box(_look->filled, {0, middle - height / 2, knob, height});
    if (_hold == Hold::MOVING) {
        canvas.disc({knob, middle}, _look->knob_size * 0.8f, _look->filled.fill.faded(0.3f));
    }
    float size = _look->knob_size;
    canvas.box(_look->knob, {knob - size / 2, middle - size / 2, size, size});
}

// ---- the finger

void Slider::pointer(PointerEvent& event) {
    if (_disabled || event.button != MouseButton::LEFT) {
        return;
    }
    switch (event.kind) {
        case PointerKind::PRESS:
            press(event);
            break;
        case PointerKind::MOTION:
            drag(event);
            break;
        case PointerKind::RELEASE:
            // A tap takes the knob there.
            if (std::exchange(_hold, Hold::NONE) == Hold::TOUCHED) {
                move_knob(event.position.x - _grip);
            } else {
                redraw();
            }
            break;
        case PointerKind::CANCEL:
            set_hold(Hold::NONE);
            break;
        default:
            break;
    }
}

void Slider::press(PointerEvent& event) {
    float from_knob = event.position.x - knob_place();
    bool on_knob = std::abs(from_knob) <= _look->knob_size;
    _grip = on_knob ? from_knob : 0;
    _pressed = event.position;
    set_hold(Hold::TOUCHED);
    if (event.device == PointerDevice::MOUSE) {
        event.captured = true;
        set_hold(Hold::MOVING);
        move_knob(event.position.x - _grip);
    }
}

void Slider::drag(PointerEvent& event) {
    Vec2 way = event.position - _pressed;
    if (_hold == Hold::TOUCHED && std::abs(way.x) > SLOP && std::abs(way.x) > std::abs(way.y)) {
        event.captured = true;
        set_hold(Hold::MOVING);
    }
    if (_hold == Hold::MOVING) {
        move_knob(event.position.x - _grip);
    }
}

void Slider::set_hold(Hold hold) {
    if (_hold != hold) {
        _hold = hold;
        redraw();
    }
}

void Slider::move_knob(float to) {
    float knob = _look->knob_size, way = std::max(1.f, size().x - knob);
    double before = _value;
    set_value(_range.least + double((to - knob / 2) / way) * (_range.most - _range.least));
    if (_value != before) {
        changed(_value);
    }
}

void Slider::take_over(Control& old_control) {
    auto& old = static_cast<Slider&>(old_control);
    _pressed = old._pressed;
    _grip = old._grip;
    _hold = old._hold;
    redraw();
}

}  // namespace engine
