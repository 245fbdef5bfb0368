// A settings window in small: rows made from the settings, which change them at once.
#pragma once

#include "engine/ui/control.h"

namespace showroom {

void build_settings_card(engine::Control& into);

}  // namespace showroom
