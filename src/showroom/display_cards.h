// What only shows something: texts and pictures.
#pragma once

#include "engine/ui/control.h"

namespace showroom {

void build_text_card(engine::Control& into);
void build_picture_card(engine::Control& into);

}  // namespace showroom
