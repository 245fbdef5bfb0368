#include "assets/people/outfits.h"

#include "assets/kit/light.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/tailor.h"

namespace assets {

Shape skin_within(const Body& body, const Solid& region) { return Shape(body.bare).keep(region); }

Shape legs_below(const Body& body, const Paint& skirt, float down_to) {
    Shape legs = skin_within(body, below(7.2f));
    legs.paint(skirt, above(down_to));
    for (Face& face : legs.faces) {
        for (Corner& corner : face.corners) {
            corner.light = face.paint == skirt ? 0.93f : corner.light;
        }
    }
    return legs.tone([](Vec3, Vec3) { return 0.5f; });
}

Shape& finish(const Body& body, Shape& clothes) {
    shade(clothes);
    light(clothes, {.reach = 3.5f, .corners = 0.7f, .from_above = 0.12f}, body.shadow);
    return clothes;
}

Solid shirt_form(const Body& body, float hem) {
    Vec3 hips = body.size.hips + Vec3{1, 0, 1} * (layer::SHIRTS + 0.06f);
    Solid form =
        body.torso.grown(0.25f).blend(Solid::egg({0, std::min(7.6f, hem + 0.5f), 0}, {hips.x, 1.9f, hips.z}), 0.5f);
    if (hem < 7) {
        form = form.blend(body.legs.grown(layer::SHIRTS), 0.4f);
    }
    return form.blend(body.arms.grown(layer::SLEEVES), 0.35f);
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
