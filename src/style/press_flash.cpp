/*
 * Sets scale and light on a control at once and puts both back to 1 after 0.15 seconds. Whatever
 * scale or light it had before isn't restored; only its alpha is kept.
 */
#include "style/press_flash.h"

namespace velkor {
namespace {

constexpr double LENGTH = 0.15;

struct Flashes {
    int count = 0;
};

void set_light(Control& control, float light) { control.set_tint({light, light, light, control.tint().a}); }

Task<> rest_after(Ref<Control> control) {
    int mine = ++control->attached<Flashes>().count;
    co_await seconds(LENGTH);
    // With presses at 0 and 0.1 s, the first task wakes at 0.15, finds a newer count than its own
    // and leaves the end to the second at 0.25.
    if (control->attached<Flashes>().count == mine) {
        control->set_scale(1);
        set_light(*control, 1);
    }
}

}  // namespace

void press_flash(Control& control, float scale, float light) {
    control.set_scale(scale);
    set_light(control, light);
    control.life.start(rest_after(&control));
}

}  // namespace velkor
