#include "hud/touch_input.h"

#include "core/current_world.h"
#include "core/revive.h"
#include "engine/os/device.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/ui.h"
#include "hud/phone.h"
#include "windows/win_layer.h"
#include "world/camera_rig.h"
#include "world/movement.h"
#include "world/picking.h"
#include "world/world.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace velkor {
void TouchInput::build(Control& root, Phone& phone) {
    _root = &root;
    _phone = &phone;
    Ui::main().hook_pointer(_life, [this](const PointerEvent& event) { return take(event); });
}

void TouchInput::let_go() {
    _fingers.clear();
    set_joy({});
}

// One thing at a time, from the uppermost.
bool TouchInput::go_back() {
    if (DropDown::close_any() || _winl.go_back()) {
        return true;
    }
    if (_phone->editor.is_open()) {
        _phone->editor.finish();
        return true;
    }
    bool open = _phone->sheet.is_open();
    _phone->sheet.close();
    return open || _winl.asks();  // nobody leaves the game while others wait for his answer
}

// ---- routing

bool TouchInput::covered() const { return _winl.is_open() || _revive.shown() || _phone->editor.is_open(); }

void TouchInput::tick() {
    bool was_below = std::exchange(_is_below, _winl.is_open());
    if (_is_below && !was_below && !Ui::main().player_acts()) {
        let_go();
    }
}

bool TouchInput::take(const PointerEvent& event) {
    World* world = _now.shown();
    if (!world) {
        return false;
    }
    // The end of a touch is heard whatever has come in its way: a stick that nobody holds must not go on.
    auto held = _fingers.find(number_of(event));
    if (event.kind == PointerKind::RELEASE || event.kind == PointerKind::CANCEL) {
        bool ours = held != _fingers.end();
        release(event);
        return ours;
    }
    if (covered()) {
        // The camera must not make up for it later.
        if (held != _fingers.end()) {
            held->second.place = event.screen_position;
        }
        return false;
    }
    if (event.left_press() && !Ui::main().at(event.screen_position)) {
        Ui::main().set_focus(nullptr);  // who touches the world writes no longer
    }
    if (event.device == PointerDevice::MOUSE && held == _fingers.end()) {
        return take_mouse(event, *world);
    }
    if (event.kind == PointerKind::PRESS) {
        return press(event);
    }
    move(event, *world);
    return _fingers.contains(number_of(event));
}

int TouchInput::number_of(const PointerEvent& event) {
    return event.device == PointerDevice::MOUSE ? MOUSE - event.finger : event.finger;
}

// ---- fingers

bool TouchInput::press(const PointerEvent& event) {
    Vec2 place = event.screen_position;
    if (Ui::main().at(place)) {
        return false;
    }
    std::optional<HudHit> button = _phone->hit_at(place);
    Role role = button ? Role::BUTTON : role_of(place);
    bool is_meant = Ui::main().is_meant(place, event.time);
    _fingers[number_of(event)] = {role, place, place, event.time, is_meant};
    if (button && is_meant) {
        _phone->press(*button);
    } else if (role == Role::STICK) {
        stick_move(place);
    }
    return true;
}

TouchInput::Role TouchInput::role_of(Vec2 place) {
    constexpr float REACH = 1.25f;
    for (const auto& [number, finger] : _fingers) {
        if (finger.role == Role::STICK) {
            return Role::CAMERA;
        }
    }
    const WalkStick& stick = _phone->stick;
    bool near = distance(place, stick.centre_on_screen()) <= REACH * stick.radius_on_screen();
    return near ? Role::STICK : Role::CAMERA;
}

void TouchInput::release(const PointerEvent& event) {
    constexpr double TAP = 0.6;
    auto found = _fingers.find(number_of(event));
    if (found == _fingers.end()) {
        return;
    }
    Finger finger = found->second;
    _fingers.erase(found);
    if (finger.role == Role::STICK) {
        set_joy({});
    }
    bool tapped = finger.role == Role::CAMERA && finger.is_meant && !finger.moved && event.time - finger.since < TAP;
    if (tapped && event.kind == PointerKind::RELEASE && !covered() && !Ui::main().at(event.screen_position)) {
        _now.world->picking.tap(event.screen_position);
    }
}

void TouchInput::move(const PointerEvent& event, World& world) {
    constexpr float PIXELS = 14, UNITS = 11;
    auto found = _fingers.find(number_of(event));
    if (found == _fingers.end()) {
        return;
    }
    Finger& finger = found->second;
    Vec2 place = event.screen_position;
    finger.moved |= distance(place, finger.start) > std::max(PIXELS, UNITS * _phone->k);
    if (finger.role == Role::STICK) {
        stick_move(place);
    } else if (finger.role == Role::CAMERA) {
        if (const Finger* other = other_camera_finger(number_of(event))) {
            pinch(finger, *other, place, world);
        } else {
            Vec2 turn = (place - finger.place) / _phone->k;
            world.camera.rotate_cam(turn.x, turn.y);
        }
    }
    finger.place = place;
}

const TouchInput::Finger* TouchInput::other_camera_finger(int than) const {
    const Finger* last = nullptr;
    for (const auto& [number, finger] : _fingers) {
        if (number != than && finger.role == Role::CAMERA && (!last || finger.since >= last->since)) {
            last = &finger;
        }
    }
    return last;
}

void TouchInput::pinch(const Finger& finger, const Finger& other, Vec2 to, World& world) const {
    constexpr float LEAST = 8;
    float before = distance(finger.place, other.place), after = distance(to, other.place);
    if (before > LEAST && after > LEAST) {
        world.camera.zoom_cam(std::clamp(before / after, 0.8f, 1.25f));
    }
}

void TouchInput::stick_move(Vec2 place) {
    Vec2 away = place - _phone->stick.centre_on_screen();
    set_joy(away / std::max({length(away), _phone->stick.radius_on_screen(), 1.f}));
}

void TouchInput::set_joy(Vec2 joy) {
    _phone->stick.set_stick(joy);
    if (_now.world) {
        _now.world->movement.joy = joy;
    }
}

// ---- the mouse

bool TouchInput::take_mouse(const PointerEvent& event, World& world) {
    Vec2 place = event.screen_position;
    if (event.kind == PointerKind::MOTION && event.button == MouseButton::RIGHT) {
        Vec2 turn = event.screen_movement / _phone->k;
        world.camera.rotate_cam(turn.x, turn.y);
        return false;
    }
    if (Ui::main().at(place)) {
        return false;
    }
    if (event.kind == PointerKind::WHEEL && event.wheel.y != 0) {
        world.camera.zoom_cam(event.wheel.y < 0 ? 0.9f : 1.1f);
    }
    return event.left_press() && click(event, world);
}

// What it opens lies under the mouse at once, and must not get the same click.
bool TouchInput::click(const PointerEvent& event, World& world) {
    Vec2 place = event.screen_position;
    std::optional<HudHit> button = _phone->hit_at(place);
    if (!button && role_of(place) == Role::STICK) {
        return press(event);
    }
    if (!Ui::main().is_meant(place, event.time)) {
        return true;
    }
    if (button) {
        _phone->press(*button);
    } else {
        world.picking.tap(place);
    }
    return true;
}

// ---- the keyboard of a phone

void TouchInput::kb_tick() {
    Ui::main().lay_out();  // the field may be a new one, in a window that was just built anew
    float height = _root->size().y;
    float keyboard = Device::main().keyboard_height();
    float wanted = 0;
    if (keyboard > 0 && Ui::main().typing()) {
        constexpr float ROOM = 10;
        float bottom = Ui::main().focus()->seen_rect().bottom() + _lift + ROOM;
        wanted = std::clamp(bottom - (height - keyboard), 0.f, 0.7f * height);
    }
    float way = wanted - _lift;
    if (std::abs(way) > 0.5f) {
        _lift = std::abs(way) <= 2 ? wanted : _lift + way / 2;
        _root->set_anchors({0, 0, 1, 1, 0, -_lift, 0, -_lift});
    }
}

}  // namespace velkor
