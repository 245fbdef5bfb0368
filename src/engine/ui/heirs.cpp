#include "engine/ui/heirs.h"

#include "engine/base/time.h"

#include <algorithm>
#include <typeinfo>

namespace engine {

// One that came in the place of another, and goes again before it was laid out, hasn't inherited yet: what there is
// goes to the next.
void Heirs::leave(Control& old) {
    if (std::ranges::any_of(_estates, [&old](const Estate& estate) { return fits(estate, old); })) {
        return;
    }
    _estates.push_back({&old, std::string(old.key()), old.screen_rect(), frame_number()});
}

void Heirs::settle(Control& root, const std::function<void(Control&, Control&)>& hand_over) {
    auto walk = [&](auto& self, Control& at) -> void {
        for (size_t i = 0; i < _estates.size(); ++i) {
            if (fits(_estates[i], at)) {
                Control& old = *_estates[i].old;
                _estates.erase(_estates.begin() + ptrdiff_t(i));
                hand_over(old, at);
                break;
            }
        }
        for (Control& child : at.shown()) {
            self(self, child);
        }
    };
    if (waiting()) {
        walk(walk, root);
    }
}

bool Heirs::fits(const Estate& estate, const Control& control) {
    // Ids grow: what is older than the freed control, or was there before that frame, did not come in its place.
    bool is_new = control._entered_in >= estate.frame && control.id() > estate.old->id();
    if (!is_new || typeid(control) != typeid(*estate.old) || control.key() != estate.key) {
        return false;
    }
    if (control._keeps_state && !estate.key.empty()) {
        return true;
    }
    Rect now = control.screen_rect(), then = estate.place;
    auto near = [](float a, float b) { return std::abs(a - b) < 1; };
    return near(now.x, then.x) && near(now.y, then.y) && near(now.w, then.w) && near(now.h, then.h);
}

}  // namespace engine
