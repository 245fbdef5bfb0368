// Heads with their faces.
#pragma once

#include "assets/people/body.h"

namespace assets {

constexpr int FACES = 3;

// With neck and ears, bound to its bones; the eyes have bones of their own, by which they blink.
Shape face(const Body& body, int number);

}  // namespace assets
