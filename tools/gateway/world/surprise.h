// Boxes that surprise whoever picks them up, or throws them on the ground.
#pragma once

#include "gateway/world/hero.h"

namespace gateway {

bool is_surprise(const Value& item);
// Ends what the last one did.
void open_surprise(Hero& hero, const Value& item);
// A kind of box, as chance will have it.
Value some_surprise();

}  // namespace gateway
