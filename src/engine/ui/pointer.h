// What fingers and mice do, as controls get it.
//
// Every finger is one stream: a press, its motion, and a release. The press goes to the topmost control under the
// finger and on to those around it, until one of them stops it or marks it handled. These are then the ones who get
// the motion and the release too, wherever the finger goes. A control hears one finger at a time, so nobody needs to
// tell them apart. A mouse is one more finger, known by `device`.
#pragma once

#include "engine/base/math.h"
#include "engine/os/input.h"

#include <cstdint>

namespace engine {

enum class PointerKind : uint8_t {
    PRESS,
    MOTION,
    RELEASE,
    CANCEL,  // over without a release: a scroll area took the finger, or the system did. Nothing was tapped
    WHEEL,   // goes from the topmost control outwards until it is handled
    HOVER,   // a mouse without a held button is over the control, and moved...
    LEAVE,   // ... and now it is no longer there
};
enum class PointerDevice : uint8_t { FINGER, MOUSE };

struct PointerEvent {
    PointerKind kind = PointerKind::PRESS;
    PointerDevice device = PointerDevice::FINGER;
    MouseButton button = MouseButton::LEFT;  // the one that began the stream; fingers press the left one
    int finger = 0;                          // 0 is the first one; each button of the mouse is one more
    Vec2 position;                           // in the control's own units
    Vec2 movement;                           // since the last event of this finger, in the same units
    Vec2 screen_position, screen_movement;   // in pixels
    Vec2 wheel;                              // in steps; positive ones show what lies further right and down
    double time = 0;

    // Set by who gets it.
    bool handled = false;   // keeps a press, or a turn of the wheel, from the controls around this one
    bool captured = false;  // all that follows of this finger comes to this control alone; the others get a CANCEL

    bool left_press() const { return kind == PointerKind::PRESS && button == MouseButton::LEFT; }
};

}  // namespace engine
