// The round button that makes a vehicle faster for a moment. A ring around it shows how much of that, or of the rest
// after it, is left.
//
//     button.set_state(BoostButton::REST, 0.25f, "15");
//     button.tapped.connect(life, [this] { boost_use(); });
#pragma once

#include "engine/ui/control.h"

#include <string>

namespace velkor {

using namespace engine;

class BoostButton final : public Control {
public:
    enum State : uint8_t { READY, ON, REST, OFF };

    BoostButton();

    // How much of the ring is full, from 0 to 1, and what stands in the middle.
    void set_state(State state, float part, std::string number);
    State state() const { return _state; }

    Event<> tapped;

    std::string_view shown_text() const override { return "บูสต์"; }
    bool acts() const override { return true; }

private:
    void update(double seconds) override;
    void draw(Canvas& canvas) override;
    void draw_bolt(Canvas& canvas, Vec2 centre, float radius, float opacity) const;
    void pointer(PointerEvent& event) override;

    State _state = OFF;
    float _part = 1;
    std::string _number;
    double _time = 0;  // for what moves on it
};

}  // namespace velkor
