// What fingers, mice and keys do, as controls get it.
//
// Every finger is one stream of pointer events: a press, its motion, and a release, all to the control that took
// the press. The mouse is one more finger. What came as touch and what as mouse is told by `device`.
#pragma once

#include "engine/base/math.h"

#include <cstdint>
#include <string_view>

namespace engine {

enum class PointerKind : uint8_t { PRESS, MOTION, RELEASE, CANCEL, WHEEL, HOVER, LEAVE };
enum class PointerDevice : uint8_t { FINGER, MOUSE };
enum class MouseButton : uint8_t { none, left, right, middle };

struct PointerEvent {
    PointerKind kind = PointerKind::PRESS;
    PointerDevice device = PointerDevice::FINGER;
    MouseButton button = MouseButton::left;  // fingers press the left one
    int finger = 0;                          // 0 is the first finger, and the mouse
    Vec2 position;                           // in the control's own units
    Vec2 movement;                           // since the last event of this finger, in the same units
    Vec2 screen_position;                    // in pixels
    Vec2 wheel;                              // steps
    double time = 0;
    bool handled = false;
};

struct KeyEvent {
    int key = 0;  // engine/os/input.h
    bool repeated = false;
    bool shift = false, control = false, alt = false;
    bool handled = false;
};

}  // namespace engine
