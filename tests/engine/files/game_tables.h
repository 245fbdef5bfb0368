// For tests that need the game's tables before there is a game, or without one: whoever includes this has them.
#pragma once

#include "engine/files/resources.h"

#include <memory>

namespace engine {

inline const bool HAS_TABLES = [] {
    resources().add_packaged(std::make_unique<PackagedFolder>(PACKAGED));
    return true;
}();

}  // namespace engine
