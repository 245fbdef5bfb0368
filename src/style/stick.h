// The joystick for walking, as it looks. Whoever reads the finger says how far it was pushed.
//
//     stick.set_v(joy);
#pragma once

#include "engine/ui/control.h"

namespace velkor {

using namespace engine;

class Stick : public Control {
public:
    Stick() { set_pointer_mode(PointerMode::IGNORE); }

    // Not longer than 1.
    void set_v(Vec2 v);
    Vec2 v() const { return _v; }

protected:
    void draw(Canvas& canvas) override;

private:
    Vec2 _v;
};

}  // namespace velkor
