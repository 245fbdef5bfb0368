// Random bytes that nobody can guess, for ids and secrets. Dice and decoration use engine/base/random.h.
#pragma once

#include <cstddef>
#include <string>

namespace engine {

std::string secure_random_bytes(size_t count);

}  // namespace engine
