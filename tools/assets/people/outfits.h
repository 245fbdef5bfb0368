// What people wear, in pieces that go with those of any other outfit. All is dyed later, see colors.h.
#pragma once

#include "assets/people/body.h"

namespace assets {

struct Outfit {
    Shape body, leg, hand, foot;
};

Outfit bare(const Body& body);
Outfit school(const Body& body);

// The skin within a region, where clothes leave it free.
Shape skin_within(const Body& body, const Solid& region);

}  // namespace assets
