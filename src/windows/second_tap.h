// The second of two quick taps is meant for what the first one closed, or covered with something else. It would hit
// what lies there by now: a button of the window below, or of the dialog that has just come. So that place takes no tap
// for a moment.
//
//     _second_tap.build(layer);                               // above all that can be tapped
//     _second_tap.tick();                                     // once a frame
//     _second_tap.keep_off();                                 // something else lies under the finger now
//     _second_tap.look_again();                               // maybe it does: a list has closed up, or hasn't
#pragma once

#include "engine/base/event.h"
#include "engine/ui/control.h"

#include <string>

namespace velkor {

using namespace engine;

class SecondTap {
public:
    SecondTap();
    void build(Control& layer) { _layer = &layer; }
    void tick();
    // Does nothing unless a finger has just brought it about.
    void keep_off() const;
    // At the next tick. Answers of the server take longer than frames, and the player may still be tapping.
    void look_again() { _looks_again = true; }

private:
    void cover() const;

    Control* _layer = nullptr;
    Vec2 _place;  // in pixels
    int _frames_since = 1000;
    double _time = -1000;
    std::string _tapped;  // what lay there
    bool _is_down = false;
    bool _looks_again = false;
    Life _life;
};

}  // namespace velkor
