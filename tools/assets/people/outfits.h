// What people wear, in pieces that go with those of any other outfit. All is dyed later, see colors.h.
#pragma once

#include "assets/people/body.h"

namespace assets {

struct Outfit {
    Shape body, leg, hand, foot;
};

Outfit bare(const Body& body);
Outfit school(const Body& body);
Outfit guard(const Body& body);
Outfit trail(const Body& body);
Outfit mystic(const Body& body);
Outfit shadow(const Body& body);
Outfit festival(const Body& body);

// ---- for those who make them
// The skin within a region, where clothes leave it free.
Shape skin_within(const Body& body, const Solid& region);
// To above the knees, with the legs in them.
Shape shorts(const Body& body, const Paint& paint);
// Wide down to the bands around the ankles.
Shape baggy_trousers(const Body& body, const Paint& cloth, const Paint& bands);
// From the elbows on, open like bells; nobody sees through.
Shape bell_sleeves(const Body& body, const Paint& cloth, const Paint& trim);
// One side lies over the other, down to the belt.
Shape crossed_collar(const Solid& form, const Paint& paint);
// Legs below a skirt, down to there in its colour: should a knee be faster than the cloth, nobody sees it.
Shape legs_below(const Body& body, const Paint& skirt, float down_to);
// Light and shade of what is worn. Comes before the skin is added, which has its own.
Shape& finish(const Body& body, Shape& clothes);
// Of a jacket, a shirt or a tunic with sleeves: covers everybody's trousers and gloves down to its hem.
Solid shirt_form(const Body& body, float hem);

}  // namespace assets
