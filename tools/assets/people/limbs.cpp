/*
 * Models hands, bare feet and shoes, binds them to the body's bones and lights them. A hand is
 * built once, as the left one and in units of its own, with separate bones for palm, fingers and
 * thumb; then it is placed on the body and mirrored. Feet and shoes are shaped directly where they
 * belong on the body.
 */
#include "assets/people/limbs.h"

#include "assets/kit/forms.h"
#include "assets/kit/light.h"
#include "assets/people/colors.h"
#include "assets/people/tailor.h"

namespace assets {
namespace {

// An oval across the hand, rather a box than a circle.
std::vector<Vec3> slice(float x, float thick, float wide) {
    constexpr int AROUND = 8;
    // A power below 1 pushes the values outwards, 0.38 to 0.49, which makes the oval boxier.
    // copysign restores the sign that abs took away.
    auto full = [](float v) { return std::copysign(std::pow(std::abs(v), 0.75f), v); };
    std::vector<Vec3> ring;
    for (int i = 0; i < AROUND; ++i) {
        float angle = TAU * (float(i) + 0.5f) / AROUND;
        ring.push_back({x, full(std::cos(angle)) * thick, full(std::sin(angle)) * wide});
    }
    return ring;
}

Shape palm(float wrist) {
    return loft({slice(-1, wrist * 0.8f, wrist * 0.8f), slice(-0.05f, wrist * 0.82f, wrist * 0.86f),
                 slice(0.4f, 0.32f, 0.52f), slice(0.85f, 0.3f, 0.6f), slice(1.12f, 0.2f, 0.55f)})
        .crease(180);
}

Shape finger(float z, float length) {
    float apart = z * 1.12f;
    // The root at 0.95 lies inside the palm, which reaches to 1.12, so no gap shows.
    std::vector<Vec3> line{{0.95f, 0.04f, z}, {1.08f + length * 0.5f, 0, apart}, {1.05f + length, -0.26f, apart}};
    return tube(curve(line, 2), {0.17f, 0.19f, 0.1f}, 5).crease(180);
}

Shape thumb() {
    std::vector<Vec3> line{{0.22f, -0.08f, 0.34f}, {0.62f, -0.16f, 0.76f}, {1.02f, -0.26f, 0.8f}};
    return tube(curve(line, 2), {0.2f, 0.22f, 0.12f}, 5).crease(180);
}

}  // namespace

Shape hands(const Body& body, const std::optional<Glove>& glove) {
    Shape hand = palm(body.size.wrist_radius / body.size.hand);
    bind(hand, body.bones, "Bip01_L_Hand");
    Shape fingers;
    for (Vec2 place_and_length : {Vec2{0.42f, 0.72f}, {0.14f, 0.82f}, {-0.14f, 0.78f}, {-0.42f, 0.62f}}) {
        fingers.add(finger(place_and_length.x, place_and_length.y));
    }
    bind(fingers, body.bones, "Bip01_L_Finger2");
    Shape first = thumb();
    bind(first, body.bones, "Bip01_L_Finger0");
    hand.add(fingers).add(first).paint(color::SKIN);
    if (glove) {
        // Has to come before place(), because until is measured along the hand's own x.
        hand.paint(glove->paint, Solid::behind({glove->until, 0, 0}, {1, 0, 0}));
    }
    hand.place(body.hand);
    mirror(hand, body.bones);
    shade(hand);
    light(hand, {.reach = 2});
    return hand;
}

Shape bare_feet(const Body& body) {
    Shape feet = surface(body.feet, {.edge = 0.55f}).paint(color::SKIN);
    body.bind(feet);
    light(feet, {.reach = 4}, body.shadow);
    return feet;
}

Shape shoes(const Body& body, const Shoe& shoe) {
    Vec3 a = body.ankle;
    // The cut at 0.02 makes the underside flat; the heel alone would reach down to 0.66 - 0.76 =
    // -0.1.
    Solid form = Solid::limb({a.x, 0.66f, -0.2f}, {a.x + 0.14f, 0.5f, 1.5f}, 0.76f, 0.66f).within(above(0.02f), 0.25f);
    Shape shape = surface(form, {.edge = 0.62f, .finest = 0.8f, .symmetric = false}).paint(shoe.upper);
    shape.paint(shoe.sole, below(0.3f));
    if (shoe.height > 0) {
        auto turn = [&](float height, float lift) { return Turn{.at = {a.x, height, -0.12f}, .lift = lift}; };
        // The third turn has the same height but no lift, which closes the rim against the leg. A
        // shaft has to be higher than 0.8, where it starts.
        Shape shaft = wrap(body.leg, {turn(0.8f, 0.14f), turn(shoe.height, 0.12f), turn(shoe.height, 0)}, 9);
        shape.add(shaft.paint(shoe.upper));
    }
    shape.mirror();
    body.bind(shape);
    shade(shape);
    light(shape, {.reach = 4}, body.shadow);
    return shape;
}

}  // namespace assets
