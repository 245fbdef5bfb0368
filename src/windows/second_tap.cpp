#include "windows/second_tap.h"

#include "engine/base/flow.h"
#include "engine/ui/picture_box.h"
#include "engine/ui/ui.h"

namespace velkor {
namespace {

Task<> free_later(Control& control) {
    constexpr double QUICK = 0.35;
    co_await seconds(QUICK);
    control.free();
}

}  // namespace

SecondTap::SecondTap() {
    Ui::main().hook_pointer(_life, [this](const PointerEvent& event) {
        if (event.kind == PointerKind::PRESS || event.kind == PointerKind::RELEASE) {
            _place = event.screen_position;
            _frames_since = 0;
        }
        return false;
    });
}

void SecondTap::keep_off() const {
    constexpr int AT_ONCE = 2;  // some things open at the end of a frame
    constexpr float FINGER = 24;
    if (!_layer || _frames_since > AT_ONCE) {
        return;
    }
    Vec2 middle = _place / _layer->scale().x;
    auto& shield = _layer->add<ColorBox>(Color{0, 0, 0, 0});
    shield.set_rect({middle.x - FINGER, middle.y - FINGER, 2 * FINGER, 2 * FINGER});
    shield.life.start(free_later(shield));
}

}  // namespace velkor
