// Takes every press in place of what lies below it, for a moment: what has just come may lie under a finger that means
// something else.
//
//     put_to_sleep(dialog);                                   // all of it, and one sees that
//     add_shield(layer, 0.35).set_rect(around_the_finger);    // one doesn't
#pragma once

#include "engine/ui/control.h"

namespace velkor {

using namespace engine;

constexpr double ASLEEP = 0.7;
// For what goes away by itself: a finger on its way to it doesn't mean what lies below.
constexpr double ON_ITS_WAY = 0.35;

Control& add_shield(Control& over, double seconds);
// For what no finger has opened: it is dim until it wakes.
Control& put_to_sleep(Control& what, double seconds = ASLEEP);

// Called right before something below `layer` is built anew: a button that comes to stand where another one stood until
// now takes no press while a finger may be on its way to that.
void keep_off_others(Control& layer);

}  // namespace velkor
