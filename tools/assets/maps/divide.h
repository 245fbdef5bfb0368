// Smaller faces for large walls, so that their corners can carry soft shadows.
#pragma once

#include "assets/kit/shape.h"

namespace maps {

using namespace assets;

// Cuts faces until no edge is longer than this. Neighbours stay joined; places in pictures are lost.
void divide(Shape& shape, float longest);

}  // namespace maps
