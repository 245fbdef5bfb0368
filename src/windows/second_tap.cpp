#include "windows/second_tap.h"

#include "engine/base/flow.h"
#include "engine/base/time.h"
#include "engine/ui/button.h"
#include "engine/ui/picture_box.h"
#include "engine/ui/ui.h"

#include <utility>

namespace velkor {
namespace {

Task<> free_later(Control& control) {
    constexpr double QUICK = 0.35;
    co_await seconds(QUICK);
    control.free();
}

std::string called(const Control* control) {
    return !control ? "" : control->name.empty() ? std::string(control->shown_text()) : control->name;
}

}  // namespace

SecondTap::SecondTap() {
    Ui::main().hook_pointer(_life, [this](const PointerEvent& event) {
        if (event.kind == PointerKind::PRESS || event.kind == PointerKind::RELEASE) {
            _is_down = event.kind == PointerKind::PRESS;
            _place = event.screen_position;
            _frames_since = 0;
            _time = now();
            if (_is_down) {
                _tapped = called(Ui::main().at(_place));
            }
        }
        return false;
    });
}

void SecondTap::tick() {
    constexpr double STILL_TAPPING = 1;
    ++_frames_since;
    if (!std::exchange(_looks_again, false) || _is_down || now() - _time > STILL_TAPPING) {
        return;
    }
    auto* button = dynamic_cast<Button*>(Ui::main().at(_place));
    if (button && called(button) != _tapped) {
        cover();
    }
}

void SecondTap::keep_off() const {
    constexpr int AT_ONCE = 2;  // some things open at the end of a frame
    if (_frames_since <= AT_ONCE) {
        cover();
    }
}

void SecondTap::cover() const {
    constexpr float FINGER = 24;
    if (!_layer) {
        return;
    }
    Vec2 middle = _place / _layer->scale().x;
    auto& shield = _layer->add<ColorBox>(Color{0, 0, 0, 0});
    shield.set_rect({middle.x - FINGER, middle.y - FINGER, 2 * FINGER, 2 * FINGER});
    shield.life.start(free_later(shield));
}

}  // namespace velkor
