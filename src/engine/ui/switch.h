// A little lever for a setting that holds at once. What it switches stands beside it.
#pragma once

#include "engine/ui/toggle.h"

namespace engine {

struct SwitchLook {
    FlatBox off, on, knob;
    Vec2 size{48, 28};
    float gap = 3;  // between the knob and the edge

    SwitchLook();
};

class Switch : public Toggle {
public:
    explicit Switch(bool on = false);

    void set_look(SharedLook<SwitchLook> look);

protected:
    float inner_width() override { return _look->size.x; }
    float inner_height(float) override { return _look->size.y; }
    void draw(Canvas& canvas) override;
    void state_changed() override;
    void update(double seconds) override;

private:
    SharedLook<SwitchLook> _look;
    float _way;  // of the knob, from off to on
};

}  // namespace engine
