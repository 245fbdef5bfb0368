// A user interface of 1000 x 500 pixels without a window, and fingers for it.
#pragma once

#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/os/fake_device.h"
#include "engine/tree/tree.h"
#include "engine/ui/scroll.h"
#include "engine/ui/ui.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <string>
#include <vector>

namespace engine {

// A box with a fixed least size.
class Brick : public Control {
public:
    Brick(float width, float height) { set_least_size({width, height}); }
};

// The smallest possible button: it counts the taps and tells what it hears.
class Knob : public Brick {
public:
    explicit Knob(std::string its_name = "", float width = 100, float height = 40) : Brick(width, height) {
        name = std::move(its_name);
    }

    Event<> clicked;
    int clicks = 0;
    bool down = false;
    std::vector<PointerKind> heard;

protected:
    void pointer(PointerEvent& event) override {
        heard.push_back(event.kind);
        if (event.kind == PointerKind::PRESS) {
            down = true;
        } else if (event.kind == PointerKind::CANCEL) {
            down = false;
        } else if (event.kind == PointerKind::RELEASE && std::exchange(down, false) && covers(event.position)) {
            ++clicks;
            clicked();
        }
    }
    void take_over(Control& old) override { down = static_cast<Knob&>(old).down; }
};

class UiTest : public testing::Test {
protected:
    UiTest() { ui.resize({1000, 500}); }
    ~UiTest() override {
        for (auto& [finger, at] : _fingers) {
            input(Touch{Touch::RELEASE, finger, at, {}, true});
        }
        Tree::main().clear();
    }

    // One frame of the main loop, and what happens in it.
    void frame(double seconds = 1.0 / 64) {
        step_clock(seconds);
        Timers::main().run();
        Tree::main().update(seconds);
        ui.lay_out();
        Tree::main().end_frame();
    }
    void pass(double seconds) {
        for (double left = seconds; left > 0; left -= 1.0 / 64) {
            frame();
        }
    }

    void input(InputEvent::What what) { ui.take_input({std::move(what), now()}); }
    void press(Vec2 at, int finger = 0) {
        _fingers[finger] = at;
        input(Touch{Touch::PRESS, finger, at});
    }
    void drag(Vec2 to, int finger = 0) {
        Vec2 moved = to - std::exchange(_fingers[finger], to);
        input(Touch{Touch::DRAG, finger, to, moved});
    }
    void release(int finger = 0) {
        input(Touch{Touch::RELEASE, finger, _fingers[finger]});
        _fingers.erase(finger);
    }
    void tap(Vec2 at, int finger = 0) {
        press(at, finger);
        release(finger);
    }
    void tap(const Control& control) {
        ui.lay_out();
        see(control.screen_rect().centre());
        tap(control.screen_rect().centre());
    }
    // What has just come there takes no press.
    void see(Vec2 place) {
        for (int frames = 30; !ui.is_meant(place, now()) && frames > 0; --frames) {
            frame();
        }
    }

    Ui& ui = Ui::main();
    Control& root = ui.root();
    FakeDevice device;
    Life life;

private:
    std::map<int, Vec2> _fingers;
};

inline std::ostream& operator<<(std::ostream& out, const Rect& r) {
    return out << "{" << r.x << ", " << r.y << ", " << r.w << ", " << r.h << "}";
}
inline std::ostream& operator<<(std::ostream& out, Vec2 v) { return out << "(" << v.x << ", " << v.y << ")"; }

}  // namespace engine
