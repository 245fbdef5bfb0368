// When a window is built anew, finds for each freed control that held something of the player's (a finger, the focus,
// a typed text) the new one that took its place. A part of the Ui.
#pragma once

#include "engine/ui/control.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {

class Heirs {
public:
    // While the control leaves; its memory must last until `forget`.
    void leave(Control& old);
    bool waiting() const { return !_estates.empty(); }
    // Looks for new controls, which must have their places by now.
    void settle(Control& root, const std::function<void(Control& old, Control& heir)>& hand_over);
    void forget() { _estates.clear(); }

private:
    struct Estate {
        Control* old;
        std::string key;
        Rect place;  // on the screen
        uint64_t frame;
    };
    static bool fits(const Estate& estate, const Control& control);

    std::vector<Estate> _estates;
};

}  // namespace engine
