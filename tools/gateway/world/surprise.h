// Boxes that surprise whoever throws them on the ground.
#pragma once

#include "gateway/world/hero.h"

namespace gateway {

bool is_surprise(const Value& item);
void open_surprise(Hero& hero, const Value& item);

}  // namespace gateway
