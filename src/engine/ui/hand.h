// A hand for tests: it finds what a player would find on the screen, and touches it as a player would.
//
//     Hand hand([&](InputEvent::What what) { window->push(std::move(what)); });
//     hand.failed.connect([](const std::string& why) { ADD_FAILURE() << why; });
//     life.start([](Hand& hand) -> Task<> {
//         co_await hand.type("user", "somchai");
//         co_await hand.press("เข้าสู่ระบบ");
//         co_await hand.see("เลือกเซิร์ฟเวอร์");
//     }(hand));
//
// Things are named by the text that stands on them, or by their `name`. Each step waits until it can be done. After
// the first failure no step does anything, so that a test ends soon and with one message.
#pragma once

#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/os/input.h"
#include "engine/ui/control.h"
#include "engine/ui/finger.h"

#include <functional>
#include <string>

namespace engine {

class Hand {
public:
    // `push` puts an event into the queue of the window.
    explicit Hand(std::function<void(InputEvent::What)> push) : _push(std::move(push)), _finger(_push) {}

    // Taps its middle; waits until it has been there for a moment, at rest, covered by nothing, and can be pressed.
    // Lists are moved until they show it.
    Task<> press(std::string what);
    // Taps the field and types into it, behind what it holds.
    Task<> type(std::string field, std::string text);
    Task<> press_key(Key key);
    // From its middle, so many pixels within that time.
    Task<> drag(std::string what, Vec2 by, double seconds = 0.25);
    // Waits until a text or name is on the screen; part of a text is enough.
    Task<> see(std::string what);

    // All that can be read on the screen, a line for each control.
    static std::string screen_text();
    // The first one that can be reached, or else any.
    static Control* find(std::string_view what);

    double patience = 10;  // seconds that a step waits at most
    Event<const std::string&> failed;
    bool has_failed() const { return _has_failed; }

private:
    Task<Vec2> reach(std::string what);
    void fail(const std::string& why);

    std::function<void(InputEvent::What)> _push;
    Finger _finger;
    bool _has_failed = false;
};

}  // namespace engine
