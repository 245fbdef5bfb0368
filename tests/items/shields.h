// For tests that open something by a call and touch it at once: players would have waited until it was awake.
#pragma once

#include "engine/ui/ui.h"

namespace velkor {

inline void lift_shields() {
    for (engine::Control* control : engine::Ui::main().root().all<engine::Control>()) {
        if (control->name == "shield") {
            control->free();
        }
    }
}

}  // namespace velkor
