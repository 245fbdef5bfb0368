// One finger on the glass, for tests and probes that look at what happens while it lies there. To touch what can be
// read on the screen, see Hand.
//
//     Finger thumb([&](InputEvent::What what) { window->push(std::move(what)); });
//     thumb.press(stick.centre_on_screen());
//     thumb.move({0, -60});
//     co_await seconds(1);
//     thumb.lift();
#pragma once

#include "engine/os/input.h"

#include <functional>

namespace engine {

class Finger {
public:
    // `push` puts an event into the queue of the window. Each finger on the glass has a number of its own.
    explicit Finger(std::function<void(InputEvent::What)> push, int number = 0)
        : _push(std::move(push)), _number(number) {}

    void press(Vec2 place) {
        _place = place;
        send(Touch::PRESS);
    }
    void move(Vec2 by) {
        _place += by;
        send(Touch::DRAG, by);
    }
    void lift() { send(Touch::RELEASE); }

    Vec2 place() const { return _place; }

private:
    void send(Touch::Phase phase, Vec2 moved = {}) {
        _push(Touch{.phase = phase, .finger = _number, .position = _place, .moved = moved});
    }

    std::function<void(InputEvent::What)> _push;
    int _number;
    Vec2 _place;
};

}  // namespace engine
