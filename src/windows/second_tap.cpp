#include "windows/second_tap.h"

#include "engine/base/time.h"
#include "engine/ui/button.h"
#include "engine/ui/ui.h"
#include "items/shield.h"
#include "service/net.h"

#include <utility>

namespace velkor {
namespace {

constexpr double QUICK = 0.35;

std::string called(const Control* control) {
    return !control ? "" : control->name.empty() ? std::string(control->shown_text()) : control->name;
}

}  // namespace

SecondTap::SecondTap() {
    Ui::main().hook_pointer(_life, [this](const PointerEvent& event) {
        take(event);
        return false;
    });
    Ui::main().hook(_life, [this](const InputEvent& event) {
        const auto* key = event.as<KeyPress>();
        _frames_since_key = key && key->pressed ? 0 : _frames_since_key;
        return false;
    });
}

void SecondTap::take(const PointerEvent& event) {
    if (event.kind != PointerKind::PRESS && event.kind != PointerKind::RELEASE) {
        return;
    }
    _is_down = event.kind == PointerKind::PRESS;
    _place = event.screen_position;
    _frames_since = 0;
    _time = now();
    _is_let_through = _has_asked = false;
    if (_is_down) {
        const Control* control = Ui::main().at(_place);
        _is_on_control = control != nullptr;
        _tapped = called(control);
    }
}

void SecondTap::tick() {
    constexpr double SENT = 0.5;
    ++_frames_since;
    ++_frames_since_key;
    if (has_asked_for_something()) {
        _has_asked = true;
        cover(SENT);
    }
    if (std::exchange(_looks_again, false) && !_is_down) {
        cover_what_is_new();
    }
}

// Who waits for an answer may tap once more right before it comes.
void SecondTap::cover_what_is_new() {
    constexpr double STILL_TAPPING = 1, WAITS = 8;
    auto* button = dynamic_cast<Button*>(Ui::main().at(_place));
    bool is_recent = now() - _time < (_has_asked ? WAITS : STILL_TAPPING);
    if (is_recent && button && called(button) != _tapped) {
        _tapped = called(button);
        cover(QUICK);
    }
}

// Nothing that is tapped in the world: there one strikes, and picks up, as quickly as one can.
bool SecondTap::has_asked_for_something() const {
    return _is_on_control && !_is_down && !_is_let_through && _frames_since <= AT_ONCE && net().has_just_sent();
}

void SecondTap::keep_off() const {
    if (_frames_since <= AT_ONCE) {
        cover(QUICK);
    }
}

void SecondTap::cover(double length) const {
    constexpr float FINGER = 24;
    if (!_layer) {
        return;
    }
    Vec2 middle = _place / _layer->scale().x;
    add_shield(*_layer, length).set_rect({middle.x - FINGER, middle.y - FINGER, 2 * FINGER, 2 * FINGER});
}

}  // namespace velkor
