/*
 * The pieces that outfits share, and the plainest outfit, which is mostly made of them. Trousers
 * and shirts follow one path: a solid is grown around the body, the wanted region cut out of it,
 * painted, bound to the bones and lit, and the bare skin added last. Sleeves and collar come back
 * unbound and unlit, so that the caller can add them to a garment and do both for the whole.
 */
#include "assets/people/outfits.h"

#include "assets/kit/forms.h"
#include "assets/kit/light.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/tailor.h"

namespace assets {

// Cuts a copy, so the skin of the body stays whole for the next piece.
Shape skin_within(const Body& body, const Solid& region) { return Shape(body.bare).keep(region); }

Shape legs_below(const Body& body, const Paint& skirt, float down_to) {
    Shape legs = skin_within(body, below(7.2f));
    legs.paint(skirt, above(down_to));
    for (Face& face : legs.faces) {
        for (Corner& corner : face.corners) {
            // Needs the paint from above to tell skirt from skin. What has the colour of the skirt
            // gets one even light, the skin below keeps its own.
            corner.light = face.paint == skirt ? 0.93f : corner.light;
        }
    }
    return legs.tone([](Vec3, Vec3) { return 0.5f; });
}

// Changes the shape it is given and returns that same one, so that whatever is added to the result
// ends up in it as well.
Shape& finish(const Body& body, Shape& clothes) {
    shade(clothes);
    light(clothes, {.reach = 3.5f, .corners = 0.7f, .from_above = 0.12f}, body.shadow);
    return clothes;
}

Solid shirt_form(const Body& body, float hem) {
    Vec3 hips = body.size.hips + Vec3{1, 0, 1} * (layer::SHIRTS + 0.06f);
    // The egg follows the hem down but never sits above 7.6: a hem at 6 puts it at 6.5, one at 8
    // leaves it at 7.6.
    Solid form =
        body.torso.grown(0.25f).blend(Solid::egg({0, std::min(7.6f, hem + 0.5f), 0}, {hips.x, 1.9f, hips.z}), 0.5f);
    // From here down the cloth has to go around each leg, which the egg alone doesn't do.
    if (hem < 7) {
        form = form.blend(body.legs.grown(layer::SHIRTS), 0.4f);
    }
    return form.blend(body.arms.grown(layer::SLEEVES), 0.35f);
}

Shape shorts(const Body& body, const Paint& paint) {
    const Measures& m = body.size;
    // So far outside that there is air between the legs.
    Vec3 knee = body.knee + Vec3{0.25f, 0, 0};
    Solid leg = Solid::limb(body.hip, knee, m.thigh_radius + 0.2f, m.knee_radius + 0.34f).mirrored();
    Shape shape = cut_out(body.torso.grown(layer::TROUSERS).blend(leg, 0.3f), above(4.9f).within(below(8.3f)), 0.75f);
    hem(shape, below(5.5f)).paint(paint);
    body.bind(shape);
    // The cloth begins at 4.9 and the skin goes up to 5.4, so they overlap by 0.5 and leave no gap
    // when the leg bends.
    return finish(body, shape).add(skin_within(body, below(5.4f)));
}

Shape bell_sleeves(const Body& body, const Paint& cloth, const Paint& trim) {
    // Radius and height, from the narrow upper end to the rim at 2.6 and back inside as a lining.
    // The last point has radius 0 and closes it at 1.5.
    Shape bell = lathe(
        {{0.7f, 0}, {0.86f, 0.15f}, {1, 1.4f}, {1.22f, 2.45f}, {1.28f, 2.6f}, {1.14f, 2.58f}, {0.85f, 1.6f}, {0, 1.5f}},
        12);
    bell.crease(70).paint(cloth).paint(trim, Solid::behind({0, 2.1f, 0}, {0, -1, 0}));
    // Hangs down a bit more.
    bell.form([](Vec3 p) { return Vec3{p.x * (1 + 0.05f * p.y), p.y, p.z * 0.92f}; });
    // Divided by the size of the hand to get plain directions, so the bell isn't scaled with it.
    // Its place still is, as that goes through the whole frame.
    Vec3 along = body.hand.x / body.size.hand, up = body.hand.y / body.size.hand;
    bell.place({-up, along, {0, 0, 1}, body.hand * Vec3{-2.65f, 0, 0}});
    return bell.mirror();
}

Shape crossed_collar(const Solid& form, const Paint& paint) {
    std::vector<Vec3> over{{-1.05f, 11.9f, -0.75f}, {-1.05f, 12, 0.1f},  {-0.6f, 11.5f, 1},
                           {0.15f, 10.2f, 1.5f},    {0.75f, 8.9f, 1.5f}, {0.95f, 8, 1.5f}};
    std::vector<Vec3> under{
        {0, 12.1f, -1.1f}, {1.05f, 11.9f, -0.75f}, {1.05f, 12, 0.1f}, {0.6f, 11.5f, 1}, {-0.1f, 10.4f, 1.5f}};
    // Both strips start at the same point beside the neck. This one first runs around behind it
    // and then down the other side.
    under.insert(under.begin(), over.front());
    Shape shape = strip(form, curve(under, 11), {0.55f}, 0.1f);
    // Lifted by 0.15 against 0.1, so that the upper strip clears the lower one where they cross.
    return shape.add(strip(form, curve(over, 10), {0.55f}, 0.15f)).paint(paint);
}

Shape baggy_trousers(const Body& body, const Paint& cloth, const Paint& bands) {
    Vec3 hip = body.hip + Vec3{0.16f, 0, 0}, knee = body.knee + Vec3{0.3f, -0.4f, -0.05f}, ankle = body.ankle;
    Solid leg = Solid::limb(hip, knee, 1.08f, 1.12f)
                    .blend(Solid::limb(knee, ankle + Vec3{0.1f, 1.5f, 0}, 1.12f, 0.98f), 0.3f)
                    .blend(Solid::limb(ankle + Vec3{0, 1.5f, 0}, ankle + Vec3{0, 0.5f, 0}, 0.8f, 0.62f), 0.3f);
    Solid form = body.torso.grown(layer::TROUSERS).blend(leg.mirrored());
    Shape shape = cut_out(form, above(1.55f).within(below(8.3f)), 0.75f).paint(cloth);
    // The lifts start on the leg, stand out by 0.1 and end 0.1 inside it, so that no open edge
    // shows at the top of the band.
    Shape band = wrap(leg,
                      {{.at = ankle + Vec3{0, 0.42f, 0}, .lift = 0},
                       {.at = ankle + Vec3{0, 0.45f, 0}, .lift = 0.1f},
                       {.at = ankle + Vec3{0, 0.95f, 0}, .lift = 0.06f},
                       {.at = ankle + Vec3{0, 1, 0}, .lift = -0.1f}},
                      9);
    shape.add(band.mirror().paint(bands));
    body.bind(shape);
    return finish(body, shape);
}

// An undershirt with short sleeves, tucked into the shorts.
Outfit bare(const Body& body) {
    constexpr float SLEEVE = -3.1f;
    Solid form = body.torso.grown(0.1f).blend(body.arms.grown(0.14f), 0.35f);
    Solid region = above(7.3f).within(up_to_hands(body, SLEEVE)).cut(round_neck(body, 0.2f));
    Shape shirt = cut_out(form, region, 0.75f);
    hem(shirt, above(8), 0.1f).paint(cloth(color::CLOTH));
    body.bind(shirt);
    // The result is the shirt itself, so the skin of the neck goes right into it. It is kept
    // narrow, to leave out the arms.
    finish(body, shirt).add(skin_within(body, above(11.2f).within(Solid::block({}, {2.6f, 40, 40}))));
    // The skin of the arms starts 0.3 inside the sleeves, so that no gap opens at their ends. The
    // block takes away the trunk, which the shirt covers.
    shirt.add(skin_within(body, above(6).cut(up_to_hands(body, SLEEVE - 0.3f)).cut(Solid::block({}, {4.6f, 40, 40}))));
    return {.body = shirt, .leg = shorts(body, cloth("#7f93ad"_color)), .hand = hands(body), .foot = bare_feet(body)};
}

}  // namespace assets
