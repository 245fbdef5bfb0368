// Every drawing call of a canvas, once.
#pragma once

#include "engine/ui/control.h"

namespace showroom {

void build_drawing_page(engine::Control& into);

}  // namespace showroom
