// The joystick for the left thumb. It only shows; whoever reads the finger asks where it is and says how far it went.
#pragma once

#include "hud/hud_part.h"

namespace velkor {

class Stick;

class WalkStick final : public HudPart {
public:
    explicit WalkStick(HudFrame& frame) : HudPart(frame, "stick") {}

    // Not longer than 1.
    void set_stick(Vec2 v);
    // In pixels of the screen.
    Vec2 centre_on_screen() const { return screen_rect().centre(); }
    float radius_on_screen() const { return screen_rect().w / 2; }

private:
    void build() override;

    Ref<Stick> _stick;
    Vec2 _v;
};

}  // namespace velkor
