// Shows what a control has to say for itself when a mouse rests on it. A part of the Ui.
#pragma once

#include "engine/ui/control.h"

namespace engine {

class Hints {
public:
    // The mouse moved over a control, or over none.
    void follow(Control* control, Vec2 mouse);
    void hide();

private:
    void show();

    Ref<Control> _source;  // the control whose hint it is
    Ref<Control> _bubble;
    Vec2 _mouse;
    Life _waiting;
};

}  // namespace engine
