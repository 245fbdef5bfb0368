// Hair. It keeps within a cap over the head, so that every hat fits; what is long hangs below.
#pragma once

#include "assets/people/body.h"

namespace assets {

constexpr int HAIRS = 4;

// Nearly white: the material gives it its colour.
Shape hair(const Body& body, int number);

}  // namespace assets
