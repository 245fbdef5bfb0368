// Hands and feet.
#pragma once

#include "assets/people/body.h"

namespace assets {

struct Glove {
    Paint paint;
    float until = 2;  // 0 is the wrist, 1 the knuckles, 2 the finger tips
};
// Both hands with their wrists, which end inside of any sleeve.
Shape hands(const Body& body, const std::optional<Glove>& glove = {});

Shape bare_feet(const Body& body);

struct Shoe {
    Paint upper, sole;
    float height = 0;  // of a shaft around the ankle, if any
};
Shape shoes(const Body& body, const Shoe& shoe);

}  // namespace assets
