// What the player's hands did, as plain structs. `Window::poll` hands them over once a frame.
//
//     for (const InputEvent& event : events)
//         if (auto* touch = event.as<Touch>(); touch && touch->phase == Touch::PRESS)
//             aim(touch->position);
//
// Positions are pixels of the window. A finger is only ever a finger here and a mouse only a mouse: whoever wants
// one to act as the other makes it so.
#pragma once

#include "engine/base/math.h"

#include <cstdint>
#include <string>
#include <variant>

namespace engine {

struct Touch {
    enum Phase : uint8_t { PRESS, DRAG, RELEASE };

    Phase phase = PRESS;
    int finger = 0;  // the lowest number that no other finger on the glass has
    Vec2 position;
    Vec2 moved;              // since this finger's last event
    bool cancelled = false;  // a release that the system made: the player did not let go, so nothing was tapped
};

enum class MouseButton : uint8_t { LEFT, MIDDLE, RIGHT, WHEEL_UP, WHEEL_DOWN, WHEEL_LEFT, WHEEL_RIGHT };

// Sets of mouse buttons have one bit for each.
constexpr uint32_t bit(MouseButton button) { return 1u << uint32_t(button); }

// Each step of the wheel is a press followed by a release.
struct MouseClick {
    MouseButton button = MouseButton::LEFT;
    bool pressed = true;
    Vec2 position;
};

struct MouseMotion {
    Vec2 position;
    Vec2 moved;
    uint32_t held = 0;  // a set of buttons
};

// Keys go by their place on the keyboard, with the names of the Latin layout, so that W A S D and Ctrl+C stay where
// they are when the player writes Thai.
// clang-format off
enum class Key : uint8_t {
    UNKNOWN,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    DIGIT_0, DIGIT_1, DIGIT_2, DIGIT_3, DIGIT_4, DIGIT_5, DIGIT_6, DIGIT_7, DIGIT_8, DIGIT_9,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    ENTER, ESCAPE, BACKSPACE, TAB, SPACE, INSERT, DELETE, HOME, END, PAGE_UP, PAGE_DOWN, LEFT, RIGHT, UP, DOWN,
    SHIFT, CONTROL, ALT, SUPER,
    COUNT
};
// clang-format on

struct KeyPress {
    Key key = Key::UNKNOWN;
    bool pressed = true;
    bool repeated = false;  // the key is being held
    bool shift = false;
    bool control = false;  // the command key on Apple's keyboards
    bool alt = false;
};

// Finished text, in UTF-8. It arrives only between `Device::show_keyboard` and `hide_keyboard`.
struct TypedText {
    std::string text;
};

// Text that an input method is still composing; it is shown at the caret and replaces the last one. Empty: none.
struct ComposedText {
    std::string text;
    int caret = 0;     // in code points
    int selected = 0;  // so many code points from the caret on
};

struct Resized {
    Vec2 size;
};

enum class Signal : uint8_t {
    QUIT,  // the window was asked to close; it stays open until the program leaves
    BACK,  // the back button or gesture of a phone
    FOCUS_GAINED,
    FOCUS_LOST,
    BACKGROUND,  // nothing may be drawn until FOREGROUND
    FOREGROUND,
    CONTEXT_LOST,  // there is a new GL context, and everything that lived in the old one is gone
    LOW_MEMORY,
};

struct InputEvent {
    using What = std::variant<Touch, MouseClick, MouseMotion, KeyPress, TypedText, ComposedText, Resized, Signal>;

    What what;
    double time = 0;  // of engine/base/time.h

    template <class T>
    const T* as() const {
        return std::get_if<T>(&what);
    }
    bool is(Signal signal) const {
        const Signal* own = as<Signal>();
        return own && *own == signal;
    }
};

}  // namespace engine
