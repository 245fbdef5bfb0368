// How far a place lies outside (positive) or inside (negative) of a flat outline.
#pragma once

#include "engine/base/math.h"

#include <vector>

namespace assets {

using namespace engine;

float outline_distance(const std::vector<Vec2>& corners, Vec2 at);
// To a line with a width that changes from its beginning to its end.
float stroke_distance(const std::vector<Vec2>& line, const std::vector<float>& widths, Vec2 at);

}  // namespace assets
