#include "hud/walk_stick.h"

#include "style/stick.h"

namespace velkor {

void WalkStick::build() {
    constexpr float SIDE = 124;
    stand({22, frame().css.y - 144, SIDE, SIDE});
    _stick = &add<Stick>();
    _stick->set_rect({0, 0, SIDE, SIDE});
    _stick->set_v(_v);
}

void WalkStick::set_stick(Vec2 v) {
    _v = v;
    if (_stick) {
        _stick->set_v(v);
    }
}

}  // namespace velkor
