#include "assets/people/outfits.h"

#include "assets/kit/light.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/tailor.h"

namespace assets {

Shape skin_within(const Body& body, const Solid& region) { return Shape(body.bare).keep(region).drop_loose_points(); }

Shape& finish(const Body& body, Shape& clothes) {
    shade(clothes);
    light(clothes, {.reach = 4}, body.shadow);
    return clothes;
}

Outfit bare(const Body& body) {
    Outfit outfit;
    outfit.body = skin_within(body, above(7.4f));
    outfit.leg = skin_within(body, below(8.2f));
    outfit.hand = hands(body);
    outfit.foot = bare_feet(body);
    return outfit;
}

}  // namespace assets
