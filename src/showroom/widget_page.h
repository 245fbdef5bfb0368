// Every control in all its states.
#pragma once

#include "engine/ui/control.h"

namespace showroom {

void build_widget_page(engine::Control& into);

}  // namespace showroom
