// The second of two quick taps is meant for what the first one did. Where that closed something, or covered it with
// something else, it would hit what lies there by now: a button of the window below, or of the dialog that has just
// come. Where it asked the server for something, it would ask again: use up another card, buy another sword. So that
// place takes no tap for a moment.
//
//     _second_tap.build(layer);                               // above all that can be tapped
//     _second_tap.tick();                                     // once a frame
//     _second_tap.keep_off();                                 // something else lies under the finger now
//     _second_tap.look_again();                               // maybe it does: a list has closed up, or hasn't
//     _second_tap.let_through();                              // this button may be tapped as quickly as one likes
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
    // What happens now is what the player has just done, with a finger or a key. Answers come later.
    bool player_acts() const { return _frames_since <= AT_ONCE || _frames_since_key <= AT_ONCE; }
    // In pixels, of the last tap.
    Vec2 place() const { return _place; }
    // Does nothing unless a finger has just brought it about.
    void keep_off() const;
    // At the next tick. Answers of the server take longer than frames, and the player may still be tapping.
    void look_again() { _looks_again = true; }
    // What this tap asks for may be wanted again at once, such as the next page of a list.
    void let_through() { _is_let_through = true; }

private:
    static constexpr int AT_ONCE = 2;  // frames: some things open, or are sent, at the end of one

    void take(const PointerEvent& event);
    bool has_asked_for_something() const;
    void cover_what_is_new();
    void cover(double length) const;

    Control* _layer = nullptr;
    Vec2 _place;  // in pixels
    int _frames_since = 1000, _frames_since_key = 1000;
    double _time = -1000;
    std::string _tapped;  // what lay there
    bool _is_on_control = false, _is_down = false;
    bool _is_let_through = false, _has_asked = false;
    bool _looks_again = false;
    Life _life;
};

}  // namespace velkor
