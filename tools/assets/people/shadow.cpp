// Those who come unseen: a wrapped tunic, a long scarf, bound calves.
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/outfits.h"
#include "assets/people/skeletons.h"
#include "assets/people/tailor.h"

namespace assets {
namespace {

// Three dyes, while BANDS has a fixed colour that calves, wrists and gloves share.
const Paint TUNIC = dye(0), SCARF = dye(1), DARK = dye(2);
const Paint BANDS = cloth("#e6d6ba"_color);

Shape tunic(const Body& body, const Solid& form) {
    Solid region = above(6.3f).within(up_to_hands(body, -1.6f)).cut(round_neck(body, 0.12f));
    Shape shape = cut_out(form, region, 0.78f);
    hem(shape, below(7.8f)).paint(TUNIC);
    // Crosses the chest from one shoulder to the other side. With a lift of 0.14 it lies over the
    // other strip, which has 0.09 and ends near the middle, where this one passes.
    std::vector<Vec3> lap{{-0.95f, 12, 0.3f}, {-0.55f, 11.4f, 1}, {0.2f, 10.3f, 1.5f}, {0.95f, 9.2f, 1.4f}};
    std::vector<Vec3> other{{0.95f, 12, 0.3f}, {0.55f, 11.4f, 1}, {-0.05f, 10.5f, 1.5f}};
    shape.add(strip(form, curve(other, 5), {0.45f}, 0.09f).paint(DARK));
    return shape.add(strip(form, curve(lap, 7), {0.45f}, 0.14f).paint(DARK));
}

Shape girdle(const Body& body) {
    auto turn = [](float height, float lift) { return Turn{.at = {0, height, 0}, .lift = lift}; };
    // The lift dips from 0.5 to 0.42 and back around height 8.5, which makes a groove between two
    // folds. The outer turns draw in towards the body, so the edges don't stand open.
    Shape girdle = wrap(body.torso,
                        {turn(7.95f, 0.3f), turn(7.98f, 0.46f), turn(8.45f, 0.5f), turn(8.5f, 0.42f), turn(8.55f, 0.5f),
                         turn(9, 0.44f), turn(9.02f, 0.25f)},
                        16);
    return girdle.paint(DARK);
}

// Twice around the neck, its ends fly behind.
Shape scarf(const Body& body) {
    std::vector<std::vector<Vec3>> rings;
    constexpr int AROUND = 14, SECTION = 7;
    // Counts to AROUND inclusive: the ring at 360 degrees repeats the one at 0, and the weld below
    // joins the two into a closed loop.
    for (int i = 0; i <= AROUND; ++i) {
        // Is 1 in front and 0 behind, so the scarf hangs lower, wider and thicker in front.
        float angle = 360 * float(i) / AROUND, front = 0.5f + 0.5f * std::cos(radians(angle));
        Vec3 out = direction(angle, 0),
             middle = out * mix(1.25f, 1.42f, front) + Vec3{0, mix(12.1f, 11.85f, front), -0.15f};
        float thick = mix(0.5f, 0.6f, front), high = mix(0.55f, 0.66f, front);
        auto& ring = rings.emplace_back();
        for (int k = 0; k < SECTION; ++k) {
            float turn = -TAU * float(k) / SECTION;
            ring.push_back(middle + out * (std::cos(turn) * thick) + Vec3{0, std::sin(turn) * high, 0});
        }
    }
    Shape round = loft(rings, false).weld(0.01f).crease(180);
    // The chest holds the loop first, then the neck takes a share that grows with height: none at
    // 11.3, a quarter at 11.85, half from 12.4 upwards.
    bind(round, body.bones, "Bip01_Spine2");
    pull(round, body.bones, "Bip01_Neck", [](Vec3 at) { return 0.5f * smooth_step(11.3f, 12.4f, at.y); });

    Shape ends;
    // Both ends follow the scarf chains in skeletons.cpp closely, three bones on the left and two
    // on the right. If one is moved the other has to follow, or the weights go to the wrong bones.
    std::vector<Vec3> left{{0.4f, 11.8f, -1.6f}, {0.68f, 9.9f, -1.85f}, {0.8f, 8, -2.05f}, {0.8f, 5.9f, -2.05f}};
    std::vector<Vec3> right{{-0.3f, 11.8f, -1.6f}, {-0.5f, 10, -1.85f}, {-0.6f, 8, -2.05f}};
    ends.add(ribbon(curve(left, 7), {0.6f, 1, 1.15f, 1.25f}, {0, 0, -1}, 1).thicken(0.12f));
    ends.add(ribbon(curve(right, 5), {0.6f, 0.95f, 1.1f}, {0, 0, -1}, 1).thicken(0.12f));
    // Done before the ends join the loop, since hang() replaces the weights of all points in its
    // shape.
    hang(ends, body, Cloth::SCARF);
    return round.add(ends).paint(SCARF);
}

Shape top(const Body& body) {
    Solid form = shirt_form(body, 6.3f);
    Shape shape = tunic(body, form).add(girdle(body));
    // The scarf has its own weights already, so it is added after this call; only the finish
    // covers both.
    body.bind(shape);
    return finish(body, shape.add(scarf(body)));
}

// Bands: each turn lies on the one before.
Shape bound(const Solid& limb, Vec3 from, Vec3 to, int turns, float lift) {
    // Starts flat on the limb. Each turn then begins 0.09 higher than it ends and covers 92
    // percent of its stretch: of five turns, the second runs from 0.2 to 0.384, and the next one
    // steps up at 0.4.
    std::vector<Turn> rings{{from, to - from, 0}};
    for (int i = 0; i < turns; ++i) {
        Vec3 begin = mix(from, to, float(i) / float(turns)), end = mix(from, to, (float(i) + 0.92f) / float(turns));
        rings.push_back({begin, to - from, lift + 0.09f});
        rings.push_back({end, to - from, lift});
    }
    rings.push_back({to, to - from, 0});
    return wrap(limb, rings, 9).crease(40);
}

Shape trousers(const Body& body) {
    const Measures& m = body.size;
    Vec3 end = mix(body.knee, body.ankle, 0.4f) + Vec3{0.06f, 0, -0.05f};
    // Adds 0.34 at the lower end but only 0.16 at the hip, so the legs are loose above the bands.
    Solid leg = Solid::limb(body.hip, end, m.thigh_radius + 0.16f, m.knee_radius + 0.34f).mirrored();
    Shape shape = cut_out(body.torso.grown(layer::TROUSERS).blend(leg, 0.3f), above(3.7f).within(below(8.3f)), 0.78f);
    hem(shape, below(4.5f), 0.2f, 0).paint(DARK);
    Shape bands = bound(body.leg, mix(body.ankle, body.knee, 0.04f), mix(body.ankle, body.knee, 0.92f), 5, 0.14f);
    shape.add(bands.mirror().paint(BANDS));
    body.bind(shape);
    return finish(body, shape);
}

Shape wrists(const Body& body) {
    // Winds from the hand up the forearm, past the -1.6 at which tunic() ends the sleeves, so that
    // no bare skin shows between them.
    Shape bands = bound(body.arm, body.hand * Vec3{0.02f, 0, 0}, body.hand * Vec3{-1.9f, 0, 0}, 4, 0.05f);
    bands.mirror().paint(BANDS);
    body.bind(bands);
    return hands(body, Glove{BANDS, 0.8f}).add(finish(body, bands));
}

}  // namespace

Outfit shadow(const Body& body) {
    return {.body = top(body), .leg = trousers(body), .hand = wrists(body), .foot = shoes(body, {DARK, BANDS, 0})};
}

}  // namespace assets
