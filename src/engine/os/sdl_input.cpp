#include "engine/os/sdl_input.h"

#include <SDL.h>

namespace engine {
namespace {

using Out = std::vector<InputEvent::What>;

Key key_of(SDL_Scancode code) {
    auto shifted = [code](Key first, SDL_Scancode from) { return Key(int(first) + int(code) - int(from)); };
    if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_Z) {
        return shifted(Key::A, SDL_SCANCODE_A);
    }
    if (code >= SDL_SCANCODE_1 && code <= SDL_SCANCODE_9) {
        return shifted(Key::DIGIT_1, SDL_SCANCODE_1);
    }
    if (code >= SDL_SCANCODE_KP_1 && code <= SDL_SCANCODE_KP_9) {
        return shifted(Key::DIGIT_1, SDL_SCANCODE_KP_1);
    }
    if (code >= SDL_SCANCODE_F1 && code <= SDL_SCANCODE_F12) {
        return shifted(Key::F1, SDL_SCANCODE_F1);
    }
    switch (code) {
        case SDL_SCANCODE_0:
        case SDL_SCANCODE_KP_0:
            return Key::DIGIT_0;
        case SDL_SCANCODE_RETURN:
        case SDL_SCANCODE_KP_ENTER:
            return Key::ENTER;
        case SDL_SCANCODE_ESCAPE:
            return Key::ESCAPE;
        case SDL_SCANCODE_BACKSPACE:
            return Key::BACKSPACE;
        case SDL_SCANCODE_TAB:
            return Key::TAB;
        case SDL_SCANCODE_SPACE:
            return Key::SPACE;
        case SDL_SCANCODE_INSERT:
            return Key::INSERT;
        case SDL_SCANCODE_DELETE:
            return Key::DELETE;
        case SDL_SCANCODE_HOME:
            return Key::HOME;
        case SDL_SCANCODE_END:
            return Key::END;
        case SDL_SCANCODE_PAGEUP:
            return Key::PAGE_UP;
        case SDL_SCANCODE_PAGEDOWN:
            return Key::PAGE_DOWN;
        case SDL_SCANCODE_LEFT:
            return Key::LEFT;
        case SDL_SCANCODE_RIGHT:
            return Key::RIGHT;
        case SDL_SCANCODE_UP:
            return Key::UP;
        case SDL_SCANCODE_DOWN:
            return Key::DOWN;
        case SDL_SCANCODE_LSHIFT:
        case SDL_SCANCODE_RSHIFT:
            return Key::SHIFT;
        case SDL_SCANCODE_LCTRL:
        case SDL_SCANCODE_RCTRL:
            return Key::CONTROL;
        case SDL_SCANCODE_LALT:
        case SDL_SCANCODE_RALT:
            return Key::ALT;
        case SDL_SCANCODE_LGUI:
        case SDL_SCANCODE_RGUI:
            return Key::SUPER;
        default:
            return Key::UNKNOWN;
    }
}

void key(const SDL_KeyboardEvent& event, Out& out) {
    if (event.keysym.scancode == SDL_SCANCODE_AC_BACK) {
        if (event.state == SDL_PRESSED && !event.repeat) {
            out.push_back(Signal::BACK);
        }
        return;
    }
    KeyPress press;
    press.key = key_of(event.keysym.scancode);
    press.pressed = event.state == SDL_PRESSED;
    press.repeated = event.repeat != 0;
    press.shift = event.keysym.mod & KMOD_SHIFT;
#ifdef __APPLE__
    press.control = event.keysym.mod & KMOD_GUI;
#else
    press.control = event.keysym.mod & KMOD_CTRL;
#endif
    press.alt = event.keysym.mod & KMOD_ALT;
    out.push_back(press);
}

void click(const SDL_MouseButtonEvent& event, float scale, Out& out) {
    MouseClick click;
    switch (event.button) {
        case SDL_BUTTON_LEFT:
            click.button = MouseButton::LEFT;
            break;
        case SDL_BUTTON_MIDDLE:
            click.button = MouseButton::MIDDLE;
            break;
        case SDL_BUTTON_RIGHT:
            click.button = MouseButton::RIGHT;
            break;
        default:
            return;
    }
    click.pressed = event.state == SDL_PRESSED;
    click.position = Vec2{float(event.x), float(event.y)} * scale;
    out.push_back(click);
}

void motion(const SDL_MouseMotionEvent& event, float scale, Out& out) {
    MouseMotion motion;
    motion.position = Vec2{float(event.x), float(event.y)} * scale;
    motion.moved = Vec2{float(event.xrel), float(event.yrel)} * scale;
    motion.held = (event.state & SDL_BUTTON_LMASK ? bit(MouseButton::LEFT) : 0) |
                  (event.state & SDL_BUTTON_MMASK ? bit(MouseButton::MIDDLE) : 0) |
                  (event.state & SDL_BUTTON_RMASK ? bit(MouseButton::RIGHT) : 0);
    out.push_back(motion);
}

void wheel(const SDL_MouseWheelEvent& event, float scale, Out& out) {
    auto turn = [&](int steps, MouseButton forth, MouseButton back) {
        constexpr int most = 20;  // no hand turns it further in one event
        MouseClick click;
        click.button = steps > 0 ? forth : back;
        click.position = Vec2{float(event.mouseX), float(event.mouseY)} * scale;
        for (int i = std::min(std::abs(steps), most); i > 0; --i) {
            click.pressed = true;
            out.push_back(click);
            click.pressed = false;
            out.push_back(click);
        }
    };
    turn(event.y, MouseButton::WHEEL_UP, MouseButton::WHEEL_DOWN);
    turn(event.x, MouseButton::WHEEL_RIGHT, MouseButton::WHEEL_LEFT);
}

void window(const SDL_WindowEvent& event, Vec2 size, Out& out) {
    switch (event.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            out.push_back(Resized{size});
            break;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            out.push_back(Signal::FOCUS_GAINED);
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            out.push_back(Signal::FOCUS_LOST);
            break;
        default:
            break;
    }
}

}  // namespace

int SdlInput::find_finger(int64_t device, int64_t id) const {
    for (size_t i = 0; i < _fingers.size(); ++i) {
        if (_fingers[i].down && _fingers[i].device == device && _fingers[i].id == id) {
            return int(i);
        }
    }
    return -1;
}

int SdlInput::add_finger(int64_t device, int64_t id) {
    auto free = std::find_if(_fingers.begin(), _fingers.end(), [](const Finger& f) { return !f.down; });
    if (free == _fingers.end()) {
        free = _fingers.emplace(free);
    }
    *free = {device, id, true, {}};
    return int(free - _fingers.begin());
}

void SdlInput::touch(const SDL_Event& event, Vec2 size, Out& out) {
    const SDL_TouchFingerEvent& finger = event.tfinger;
    // A touch pad moves the mouse; its fingers point at nothing on the screen.
    SDL_TouchDeviceType type = SDL_GetTouchDeviceType(finger.touchId);
    if (type == SDL_TOUCH_DEVICE_INDIRECT_ABSOLUTE || type == SDL_TOUCH_DEVICE_INDIRECT_RELATIVE) {
        return;
    }
    Touch touch;
    touch.position = {finger.x * size.x, finger.y * size.y};
    touch.finger = find_finger(finger.touchId, finger.fingerId);
    if (event.type == SDL_FINGERDOWN) {
        touch.phase = Touch::PRESS;
        if (touch.finger < 0) {
            touch.finger = add_finger(finger.touchId, finger.fingerId);
        }
    } else if (touch.finger < 0) {
        return;  // lifted while the program was in the background
    } else {
        touch.phase = event.type == SDL_FINGERMOTION ? Touch::DRAG : Touch::RELEASE;
        touch.moved = touch.position - _fingers[touch.finger].position;
    }
    _fingers[touch.finger].position = touch.position;
    _fingers[touch.finger].down = touch.phase != Touch::RELEASE;
    out.push_back(touch);
}

void SdlInput::lift_fingers(Out& out) {
    // Those that it took off the glass a moment before look as if the player had lifted them.
    for (InputEvent::What& news : out) {
        if (auto* touch = std::get_if<Touch>(&news); touch && touch->phase == Touch::RELEASE) {
            touch->cancelled = true;
        }
    }
    for (size_t i = 0; i < _fingers.size(); ++i) {
        if (std::exchange(_fingers[i].down, false)) {
            out.push_back(Touch{Touch::RELEASE, int(i), _fingers[i].position, {}, true});
        }
    }
}

void SdlInput::translate(const SDL_Event& event, float scale, Vec2 size, Out& out) {
    switch (event.type) {
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            return touch(event, size, out);
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            return click(event.button, scale, out);
        case SDL_MOUSEMOTION:
            return motion(event.motion, scale, out);
        case SDL_MOUSEWHEEL:
            return wheel(event.wheel, scale, out);
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            return key(event.key, out);
        case SDL_TEXTINPUT:
            return out.push_back(TypedText{event.text.text});
        case SDL_TEXTEDITING:
            return out.push_back(ComposedText{event.edit.text, event.edit.start, event.edit.length});
        case SDL_TEXTEDITING_EXT:
            return out.push_back(ComposedText{event.editExt.text, event.editExt.start, event.editExt.length});
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
                lift_fingers(out);
            }
            return window(event.window, size, out);
        case SDL_QUIT:
            return out.push_back(Signal::QUIT);
        // A call may come and go without more than this.
        case SDL_APP_WILLENTERBACKGROUND:
            return lift_fingers(out);
        case SDL_APP_DIDENTERBACKGROUND:
            lift_fingers(out);
            return out.push_back(Signal::BACKGROUND);
        case SDL_APP_DIDENTERFOREGROUND:
            return out.push_back(Signal::FOREGROUND);
        case SDL_APP_LOWMEMORY:
            return out.push_back(Signal::LOW_MEMORY);
        case SDL_RENDER_DEVICE_RESET:
            return out.push_back(Signal::CONTEXT_LOST);
        default:
            return;
    }
}

}  // namespace engine
