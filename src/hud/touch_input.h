// What the player's fingers mean, and where the user interface must go to stay out of the keyboard's way.
#pragma once

#include "engine/ui/control.h"

namespace velkor {

using namespace engine;

class TouchInput {
public:
    // `root` is what moves up.
    void build(Control& root) { _root = &root; }

    // Once a frame: the field that is being written into glides above the keyboard, and back.
    void kb_tick();

private:
    Control* _root = nullptr;
    float _lift = 0;  // pixels
};

}  // namespace velkor
