// A number to be dragged along a line. Put on a list that scrolls, it moves only with fingers that go across.
//
//     auto& music = row.add<Slider>(ValueRange{0, 100, 5}, settings.music);
//     music.changed.connect(life, [this](double percent) { play_at(percent); });     // on every step of a drag
#pragma once

#include "engine/ui/control.h"
#include "engine/ui/shared_look.h"
#include "engine/ui/value_range.h"

namespace engine {

struct SliderLook {
    FlatBox line, filled, knob;
    float line_height = 6;
    float knob_size = 24;

    SliderLook();
};

class Slider : public Control {
public:
    explicit Slider(const ValueRange& range = {0, 100, 1}, double value = 0);

    // By the player; a value set by the program is no event.
    Event<double> changed;

    void set_value(double value);
    double value() const { return _value; }
    void set_range(const ValueRange& range);
    const ValueRange& range() const { return _range; }
    void set_look(SharedLook<SliderLook> look);
    void set_disabled(bool disabled);

protected:
    float content_width() override { return _look->knob_size * 4; }
    float content_height(float) override { return _look->knob_size + 4; }
    void draw(Canvas& canvas) override;
    void pointer(PointerEvent& event) override;
    bool covers(Vec2 point) const override { return Rect{0, 0, size().x, size().y}.grown(8).contains(point); }
    void take_over(Control& old) override;

private:
    // What the finger did so far.
    enum class Hold : uint8_t { NONE, TOUCHED, MOVING };

    float knob_place() const;
    void press(PointerEvent& event);
    void drag(PointerEvent& event);
    void set_hold(Hold hold);
    void move_knob(float to);

    ValueRange _range;
    double _value = 0;
    SharedLook<SliderLook> _look;
    Vec2 _pressed;
    float _grip = 0;  // from the middle of the knob to the finger
    Hold _hold = Hold::NONE;
    bool _disabled = false;
};

}  // namespace engine
