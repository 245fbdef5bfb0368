// The fingers and the mouse, each on its way from press to release. A part of the Ui.
#pragma once

#include "engine/ui/control.h"
#include "engine/ui/hints.h"

#include <functional>
#include <vector>

namespace engine {

class Pointers {
public:
    void hook(Life& life, std::function<bool(const PointerEvent&)> sees);

    void take(const Touch& touch, double time);
    void take(const MouseClick& click, double time);
    void take(const MouseMotion& motion, double time);

    // The topmost control at a point, given in units of the parent, that is not to be ignored.
    static Control* topmost(Control& branch, Vec2 point);
    Control* hovered() const { return _hovered.get(); }
    // Something may have moved under the mouse.
    void update_hover();

    // The last press was the second of two quick ones.
    bool press_is_second() const { return _is_second; }
    // Where a finger comes down again that taps in one place.
    static bool is_one_place(Vec2 a, Vec2 b);

    // A finger is down that this control hears.
    bool hold(const Control& control) const;
    bool any_down() const { return !_streams.empty(); }
    // What a freed control heard now goes to the one that took its place.
    void replace(uint64_t old_id, Control& heir);

private:
    struct Hearer {
        Ref<Control> control;
        uint64_t id = 0;
    };
    // One finger, from press to release.
    struct Stream {
        PointerEvent press;
        std::vector<Hearer> hearers;  // from the inside out
        bool captured = false;        // it is a swipe and no tap
    };
    struct Hooked {
        const PointerEvent& event;
        bool consumed = false;
    };

    void take(PointerEvent event);
    bool consumed(const PointerEvent& event);
    Stream* stream_of(const PointerEvent& event);
    bool mouse_is_down() const;
    void press(const PointerEvent& event);
    void offer(Control* target, PointerEvent event, bool is_meant);
    void count(const PointerEvent& press, bool is_meant);
    void go_on(const PointerEvent& event);
    void capture(const PointerEvent& event, const Control& taker);
    void leave(const PointerEvent& event, uint64_t id);
    static void leave_text(Vec2 tapped);
    void turn_wheel(PointerEvent event);
    void hover(PointerEvent event, Control* now);
    static Control* interceptor(Control* at, const PointerEvent& event);
    static void send(Control& control, PointerEvent& event);

    Event<Hooked&> _hooks;
    std::vector<Stream> _streams;  // of those that are down
    PointerEvent _mouse;
    Ref<Control> _hovered;
    Hints _hints;
    bool _has_mouse = false;
    PointerEvent _last_press{.time = -1};
    bool _is_first = false, _is_second = false;  // in one place, after a rest
};

}  // namespace engine
