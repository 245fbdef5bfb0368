// What heroes wear.
#pragma once

#include "gateway/world/hero.h"

#include <string>

namespace gateway {

// The whole piece, with its upgrades; empty when nothing is worn there.
Record worn(Hero& hero, const std::string& slot);

}  // namespace gateway
