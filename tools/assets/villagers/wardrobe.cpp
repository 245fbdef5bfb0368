/*
 * Makes clothes as shapes around a given body, ready to be worn. Tops and trousers are cut out of
 * solids grown from the body, skirts are built from rings, and belts, buttons and aprons are laid
 * on a widened torso. Each is painted, bound to the body or hung as cloth, and then finished.
 * Where a garment leaves skin free, the skin is added after that, reaching a little under the
 * cloth so that no gap shows.
 */
#include "assets/villagers/wardrobe.h"

#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/outfits.h"
#include "assets/people/skeletons.h"
#include "assets/people/tailor.h"

namespace villagers {
namespace {

constexpr float EDGE = 0.85f;

// The common ground for what is worn on the trunk. Layers stay apart by their `wide`: a top has
// 0.24 by default, an apron 0.34.
Solid wide_torso(const Body& body, float wide) {
    Vec3 hips = body.size.hips;
    Solid hem = Solid::egg({0, 7.3f, 0}, {hips.x + wide + 0.15f, 1.9f, hips.z + wide + 0.15f});
    return body.torso.grown(wide).blend(hem, 0.5f);
}

}  // namespace

Shape top(const Body& body, const Top& look) {
    // From the shoulder to the wrist.
    float arm = length(body.wrist - body.shoulder) / body.size.hand, end = -arm * (1 - look.sleeves) - 0.2f;
    Solid form = wide_torso(body, look.wide).blend(body.arms.grown(look.wide * 0.8f), 0.35f);
    // The border of short sleeves would go on through the trunk.
    Solid region = up_to_hands(body, end).blend(wide_torso(body, look.wide + 0.1f));
    region = above(look.hem).within(region).cut(round_neck(body, 0.14f));
    Shape shape = cut_out(form, region, EDGE);
    hem(shape, below(look.hem + 0.3f)).paint(look.paint);
    if (!(look.border == look.paint)) {
        shape.paint(look.border, below(look.hem + 0.45f));
    }
    Vec3 along = body.hand.x, at = body.hand * Vec3{end, 0, 0};
    // Starts flush with the sleeve, which is grown by the same 0.8 of `wide`, steps outward and
    // then closes down to 0.02 above the arm, so one can't look into the sleeve.
    Shape cuff = wrap(body.arm,
                      {{at - along * 0.4f, along, look.wide * 0.8f},
                       {at - along * 0.35f, along, look.wide + 0.08f},
                       {at + along * 0.1f, along, look.wide + 0.1f},
                       {at + along * 0.1f, along, 0.02f}},
                      9);
    shape.add(cuff.mirror().paint(look.border));
    body.bind(shape);
    finish(body, shape);
    if (look.sleeves > 0.95f) {
        return shape;
    }
    // Begins 0.5 further up than the sleeve's end, so the skin goes on beneath the cloth.
    Solid covered = up_to_hands(body, end - 0.5f).blend(wide_torso(body, 0));
    return shape.add(skin_within(body, up_to_hands(body, 0.1f).cut(covered).within(above(6))));
}

Shape trousers(const Body& body, const Trousers& look) {
    const Measures& m = body.size;
    // The share is 0 at a height of 1 and 1 at the knee, 4.2. Trousers until 1.6 get 0.1875, so
    // their end lies on the line from ankle to knee.
    Vec3 end{mix(body.ankle.x, body.knee.x, (look.until - 1) / 3.2f), look.until,
             mix(body.ankle.z, body.knee.z, (look.until - 1) / 3.2f)};
    float low = mix(m.ankle_radius, m.knee_radius, std::clamp((look.until - 1) / 3.2f, 0.f, 1.f));
    // In boots the leg stays tight, whatever `wide` says.
    low += look.in_boots ? 0.12f : look.wide;
    Solid leg =
        Solid::hose({body.hip, body.knee, end}, {m.thigh_radius + look.wide * 0.5f, m.knee_radius + look.wide, low});
    Shape shape = cut_out(body.torso.grown(layer::TROUSERS).blend(leg.mirrored(), 0.3f),
                          above(look.until).within(below(8.4f)), EDGE);
    hem(shape, below(look.until + 0.4f)).paint(look.paint);
    body.bind(shape);
    finish(body, shape);
    // Ends below 1.7 or in boots leave no skin to show. Otherwise the skin overlaps the cloth by
    // 0.4.
    return look.until < 1.7f || look.in_boots ? shape : shape.add(skin_within(body, below(look.until + 0.4f)));
}

Shape skirt(const Body& body, const Skirt& look) {
    struct Ring {
        float down, wide, deep, fold;  // the first from the waist to the hem
    };
    constexpr int AROUND = 18;
    std::vector<std::vector<Vec3>> rings;
    // The first ring lies inside the hem and a little above it, which turns the edge inward. For a
    // skirt until 1.6 it is at 1.876.
    for (Ring ring : {Ring{0.96f, 2.3f, 2.05f, 0},
                      {1, 2.5f, 2.25f, 0.05f},
                      {0.86f, 2.4f, 2.12f, 0.05f},
                      {0.55f, 2.1f, 1.8f, 0.04f},
                      {0.22f, 1.92f, 1.55f, 0.02f},
                      {0, 1.5f, 1.14f, 0}}) {
        auto& points = rings.emplace_back();
        // Full effect at the hem and none at the waist, so a wider skirt still fits under the same
        // belt.
        float wide = mix(1.f, look.wide, ring.down);
        for (int i = 0; i < AROUND; ++i) {
            float angle = TAU * float(i) / AROUND, out = (1 + ring.fold * std::cos(angle * 4 + 0.5f)) * wide;
            points.push_back({std::sin(angle) * ring.wide * out, mix(8.5f, look.until, ring.down),
                              std::cos(angle) * ring.deep * out});
        }
    }
    Shape shape = loft(rings, false).crease(70).paint(look.paint);
    shape.paint(look.border, below(look.until + 0.9f));
    if (look.apron) {
        // Only paint on the front of the skirt, so there is no second layer that could cut through
        // it in motion.
        shape.paint(*look.apron, Solid::block({0, look.until + 6.1f, 3}, {3, 9.4f, 6}, 0.5f));
    }
    hang(shape, body, Cloth::SKIRT);
    finish(body, shape);
    // Reaches at least up to 3: a skirt until 1.6 gets skin below 3.1, one until 1 below 3.
    return look.over_trousers ? shape : shape.add(skin_within(body, below(std::max(look.until + 1.5f, 3.f))));
}

Shape apron(const Body& body, const Paint& paint, float from, float until) {
    // A sheet in front of everything, as if it were drawn over the body.
    Solid under = wide_torso(body, 0.34f).blend(body.legs.grown(0.3f), 0.6f);
    constexpr int ACROSS = 8, DOWN = 9;
    Shape shape = grid({1, 1}, ACROSS, DOWN).form([&](Vec3 p) {
        float down = p.z + 0.5f, height = mix(from, until, down);
        float half =
            height > 9 ? mix(0.95f, 1.5f, smooth_step(from, 8.8f, height)) : 1.75f + 0.15f * smooth_step(8, 4, height);
        float x = p.x * 2 * half;
        // Below the hips it hangs straight.
        Vec3 at = on_front(under, {x, std::max(height, 6.8f)}, 0.1f);
        return Vec3{x, height, at.z + (height < 6.8f ? 0.06f * (6.8f - height) : 0)};
    });
    shape.crease(60).thicken(0.1f).paint(paint);
    body.bind(shape);
    // What hangs before the legs does not part with them.
    Shape low = Shape(shape).keep(below(7));
    shape.keep(above(7));
    hang(low, body, Cloth::SKIRT);
    shape.add(low);
    for (float side : {1.f, -1.f}) {
        // Only an apron that reaches up to the chest gets strings; the two halves meet behind the
        // neck at x 0.
        if (from > 9.5f) {
            Vec3 corner = on_front(under, {side * 0.85f, from - 0.1f}, 0.12f);
            auto line =
                curve({corner, {side * 0.95f, 11.75f, 0.5f}, {side * 0.55f, 12.05f, -0.75f}, {0, 12, -1.15f}}, 7);
            Shape string = tube(line, {0.13f}, 5).paint(paint);
            body.bind(string);
            shape.add(string);
        }
    }
    return finish(body, shape.add(belt(body, paint, 8.7f, 0.35f)));
}

Shape belt(const Body& body, const Paint& paint, float height, float width) {
    // Edges lie on the torso and the band stands 0.16 off it. At a height of 8.7 and a width of
    // 0.5 it spans 8.425 to 8.975, across the skirt's upper edge at 8.5.
    auto turn = [&](float up, float lift) { return Turn{.at = {0, height + up * width, 0}, .lift = lift}; };
    Shape shape =
        wrap(wide_torso(body, 0.24f), {turn(-0.55f, 0), turn(-0.5f, 0.16f), turn(0.5f, 0.16f), turn(0.55f, 0)}, 16);
    body.bind(shape.paint(paint));
    return finish(body, shape);
}

// `lift` has to exceed the `wide` of the top beneath, or the buttons sink into its cloth.
Shape buttons(const Body& body, const Paint& paint, float lift) {
    Shape shape;
    for (float height : {10.7f, 9.8f, 8.9f, 8.f}) {
        shape.add(button(on_front(wide_torso(body, lift), {0, height}), {0, 0.1f, 1}, 0.22f, 0.12f));
    }
    body.bind(shape.paint(paint));
    return finish(body, shape);
}

}  // namespace villagers
