// Grows by one with each call of settle_scenes: what was asked for in an earlier turn has been done by now.
#pragma once

#include <cstdint>

namespace engine {

inline uint64_t frame_turn = 1;

}  // namespace engine
