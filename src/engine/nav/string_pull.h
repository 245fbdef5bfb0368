// Pulls a string through a row of gates, seen from above, and lays it on the ground.
#pragma once

#include "engine/nav/path_links.h"

#include <span>
#include <vector>

namespace engine {

// The gates have their left side in `a`.
std::vector<Vec3> pull_string(Vec3 from, Vec3 to, std::span<const Gate> gates);

}  // namespace engine
