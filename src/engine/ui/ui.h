// The user interface as a whole: it lays out, routes input, keeps the focus and puts the picture together.
//
//     Ui::main().hook(life, [this](const InputEvent& e) { return touches.take(e); });   // sees everything first
//     Ui::main().hook_pointer(life, [this](const PointerEvent& e) { return saver.saver_touch(e); });
//
// A frame of the main loop: `take_input` for each event, `lay_out`, `draw`. Layout and input need no window and no
// graphics card.
#pragma once

#include "engine/ui/control.h"

#include <functional>

namespace engine {

class Ui {
public:
    static Ui& main();

    // All controls hang below it. Its units are pixels and it has the size of the window.
    Control& root();
    void resize(Vec2 pixels);
    Event<Vec2> resized;  // in pixels, also on rotation; before anything is laid out

    // ---- hooks see events before any control does, in the order in which they were connected. True consumes: the
    // event goes no further.
    // First everything comes as it left the window, in its one order. Consumed keys and texts are lost to the
    // controls; consumed touches and clicks are not, for every finger and mouse comes once more, as a pointer...
    void hook(Life& life, std::function<bool(const InputEvent&)> sees);
    // ... and that can be kept from the controls. A consumed press keeps its whole stream from them, while the hooks
    // go on seeing it. Positions are in pixels.
    void hook_pointer(Life& life, std::function<bool(const PointerEvent&)> sees);

    // ---- focus; a tap where nothing acts ends it
    Control* focus() const;
    void set_focus(Control* control);
    // Keys now belong to a text.
    bool typing() const;
    // What was searched for lies below a phone's keyboard, which goes. With a real one he writes on.
    void uncover();

    // ---- what is where; laid out first, when something changed
    // The topmost control that would take a press there.
    Control* at(Vec2 pixel);
    // The control on which a mouse rests.
    Control* hovered() const;
    // What takes a press there, or nobody, had been the same for a blink by then: so the player can mean it. Buttons
    // and whatever else acts when it is tapped hear of no other press.
    bool is_meant(Vec2 pixel, double pressed_at);
    // He moves what lies there himself, and follows it with his eyes.
    void follows();
    // What he has just tapped did something that one may not see: the second of two quick taps doesn't do it again.
    void has_done_it();
    // A finger, the mouse or a key has just done something; what opens now was asked for.
    bool player_acts() const;
    // The last press was the second of two quick ones in one place: a double tap. The third of three is none, and who
    // goes on hammering has none either, as he looks at nothing.
    bool taps_twice() const;
    // A finger is down that this control hears.
    bool holds(const Control& control) const;
    // Any finger is down, or a button of the mouse.
    bool touched() const;

    // ---- steps of a frame
    void take_input(const InputEvent& event);
    // Also for anyone who needs sizes right after a change.
    void lay_out();
    void draw();
    int draw_calls() const;

private:
    friend class Control;

    Ui();
    void take_keyboard(const InputEvent& event);
    void update_keyboard();
    void settle_layout();
    void look();
    void tell_resized(Control& control);
    void departed(Control& control);
    void hand_over(Control& old, Control& heir);
    void finish_frame();

    struct Data;
    Data& _data;
};

}  // namespace engine
