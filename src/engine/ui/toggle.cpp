#include "engine/ui/toggle.h"

namespace engine {

void Toggle::set_on(bool on) {
    if (_on != on) {
        _on = on;
        state_changed();
    }
}

void Toggle::clicked() {
    set_on(!_on);
    changed(_on);
}

}  // namespace engine
