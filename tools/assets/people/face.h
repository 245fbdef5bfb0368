// Heads with their faces.
#pragma once

#include "assets/people/body.h"

namespace assets {

constexpr int FACES = 3;

// The left eye, as seen from the front.
constexpr Vec2 EYE{0.93f, 14.2f};

// With neck and ears. The eyes have bones of their own, by which they blink.
Shape face(const Body& body, int number);

}  // namespace assets
