// The user interface as a whole: it lays out, routes input, keeps the focus and puts the picture together.
// The main loop owns the one that there is.
//
//     Ui::main().hook(life, [this](InputEvent& e) { return steer(e); });   // sees everything first
#pragma once

#include "engine/os/input.h"
#include "engine/render/sheet.h"
#include "engine/ui/control.h"

#include <functional>
#include <memory>

namespace engine {

class Ui {
public:
    static Ui& main();

    // All controls hang below it. Its units are pixels; it has the size of the window.
    Control& root();
    Event<Vec2> resized;  // in pixels, also on rotation

    // ---- the global hook sees every event before any control, in the order of connecting, those of `first` before
    // all others. Every finger comes twice: as touch, then as pointer (as a mouse would). Returning true consumes
    // the event: a consumed touch changes nothing for the pointer that follows; a consumed press keeps its whole
    // stream from the controls, while the hooks go on seeing it.
    void hook(Life& life, std::function<bool(const InputEvent&)> sees, bool first = false);

    // ---- focus
    Control* focus() const;
    void set_focus(Control* control);

    // ---- hit tests
    Control* at(Vec2 pixel) const;

    // ---- steps of a frame, for the main loop
    void take_input(const InputEvent& event);
    void lay_out();
    void draw(Vec2 window_size);
    int draw_calls() const;

private:
    Ui();
    ~Ui();
    struct Data;
    std::unique_ptr<Data> _data;
};

}  // namespace engine
