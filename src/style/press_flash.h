// Answers a press with a short change of size and light, for controls that don't take the finger themselves.
//
//     press_flash(slot, 0.92f, 1.25f);
#pragma once

#include "engine/ui/control.h"

namespace velkor {

using namespace engine;

// `light` is a factor on the colours. Called again while it lasts, it begins anew.
void press_flash(Control& control, float scale, float light);

}  // namespace velkor
