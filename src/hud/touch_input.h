// What the player's fingers mean in the world: a press on a button of the HUD, a step of the stick, a turn of the
// camera, or a tap on something there. Also where the user interface must go to stay out of the keyboard's way.
//
// Whatever takes the finger by itself, such as a window or the chat, lies above the world and is left alone.
#pragma once

#include "engine/ui/control.h"
#include "engine/ui/pointer.h"

#include <map>

namespace velkor {

using namespace engine;

class Phone;
class Revive;
class WinLayer;
class World;
struct CurrentWorld;

class TouchInput {
public:
    TouchInput(const CurrentWorld& now, const Revive& revive, WinLayer& winl)
        : _now(now), _revive(revive), _winl(winl) {}

    // `root` is what moves up.
    void build(Control& root, Phone& phone);

    // The player has left the world, or something has opened under his fingers: none means anything any more.
    void let_go();
    // The system's way back: closes what is open. False when nothing is.
    bool go_back();
    // Once a frame, behind the windows: one that opens without a finger takes the stick out of the player's hand, or he
    // would run on unseen.
    void tick();
    // Once a frame: the field that is being written into glides above the keyboard, and back.
    void kb_tick();

private:
    enum class Role { BUTTON, STICK, CAMERA };
    // A mouse can hold the stick as well, by its left button; the others have the numbers below.
    static constexpr int MOUSE = -1;
    struct Finger {
        Role role;
        Vec2 start, place;  // in pixels
        double since;
        bool is_meant;  // see Ui
        bool moved = false;
    };

    // True keeps it from the controls.
    bool take(const PointerEvent& event);
    static int number_of(const PointerEvent& event);
    // Something lies over the world and wants an answer first.
    bool covered() const;

    bool press(const PointerEvent& event);
    Role role_of(Vec2 place);
    void move(const PointerEvent& event, World& world);
    void release(const PointerEvent& event);
    void pinch(const Finger& finger, const Finger& other, Vec2 to, World& world) const;
    const Finger* other_camera_finger(int than) const;
    bool take_mouse(const PointerEvent& event, World& world);
    bool click(const PointerEvent& event, World& world);
    void stick_move(Vec2 place);
    void set_joy(Vec2 joy);

    const CurrentWorld& _now;
    const Revive& _revive;
    WinLayer& _winl;
    Phone* _phone = nullptr;
    std::map<int, Finger> _fingers;
    bool _is_below = false;  // a window or a dialog, by the last frame
    Life _life;

    Control* _root = nullptr;
    float _lift = 0;  // pixels
};

}  // namespace velkor
