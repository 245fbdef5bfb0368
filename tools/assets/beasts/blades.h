// Flat things that have grown: feathers, leaves, petals. Thin at the edge, thick in the middle, round at the end.
#pragma once

#include "assets/kit/forms.h"

namespace beasts {

using namespace assets;

// Along the line, so wide on the way, its flat side towards `up`. The tone goes from 0 at the root to 1 at the tip.
Shape blade(const std::vector<Vec3>& line, const std::vector<float>& widths, float thickness, Vec3 up);

// Round, with a notch towards -z and a wavy rim; pale lines run out from the middle, which is the origin.
Shape lotus_leaf(float radius, const Paint& paint, const Paint& rim);

}  // namespace beasts
