// A small form: two fields, a tick and a button.
#pragma once

#include "engine/ui/control.h"

namespace showroom {

void build_sign_in_card(engine::Control& into);

}  // namespace showroom
