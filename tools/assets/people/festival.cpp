// For the night of the lanterns: a coat of silk with gold along its hems, a sash that is tied behind, wide trousers,
// and boots whose toes look at the sky. Everybody looks the same in it, whatever he plays.
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/outfits.h"
#include "assets/people/skeletons.h"
#include "assets/people/tailor.h"

namespace assets {
namespace {

// Sleeves, sash, trousers, gloves and boots all draw on these few paints, so a change of one shows
// on several garments at once.
const Paint SILK = dye(0), SASH = dye(1), GOLD = dye(2);
const Paint CREAM = cloth(color::CLOTH), PETALS{"#e88aa8"_color, "#ffd9e4"_color};
const Paint LIGHT{"#ff9f3f"_color, "#fff0b4"_color};

// Small ones get along with fewer corners.
Shape flower(float size) {
    // The blossom on the glove, at 0.5, gets detail 1, and the one on the coat, at 1, gets 2.
    int detail = size < 0.8f ? 1 : 2;
    Shape shape;
    for (int i = 0; i < 5; ++i) {
        float turn = TAU * float(i) / 5;
        Vec3 out{std::sin(turn), 0, std::cos(turn)};
        // Petal centres lie 0.52 from the axis and so about 0.61 from each other, less than a
        // petal's width of 0.84: neighbours overlap and leave no gaps.
        shape.add(ball(1, detail).scale({0.42f, 0.14f, 0.42f}).move(out * 0.52f + Vec3{0, 0.08f, 0}));
    }
    // The tone is the distance from the axis, taken before the scaling, so a small flower runs
    // through the same tones as a large one. The golden heart comes later and keeps clear of both
    // paint and tone.
    shape.paint(PETALS).tone([](Vec3 at, Vec3) { return length(Vec3{at.x, 0, at.z}); });
    return shape.add(ball(0.26f, detail).scale({1, 0.7f, 1}).move({0, 0.2f, 0}).paint(GOLD)).scale(size);
}

// Expects a shape built around its own origin with y as its up axis: that axis is turned into the
// normal before the origin goes to the given place. The normal may have any length but zero.
Shape lying(Shape shape, Vec3 at, Vec3 normal) {
    return shape.place(Placement::turned(Quat::between({0, 1, 0}, normalized(normal))).at(at));
}

// The skirts of the coat: they swing, and open a bit in front.
Shape tails(const Body& body) {
    struct Ring {
        float height, wide, deep, fold;
    };
    constexpr int AROUND = 22;
    std::vector<std::vector<Vec3>> rings;
    // The rings run down the inside from 7.9, turn at the bottom at 5, and climb the outside to
    // 8.4. So the cloth has two sides and a thickness without being thickened.
    for (Ring ring : {Ring{7.9f, 1.62f, 1.27f, 0}, Ring{6.3f, 2.25f, 1.95f, 0}, Ring{5.05f, 2.6f, 2.35f, 0.05f},
                      Ring{5, 2.8f, 2.55f, 0.05f}, Ring{5.5f, 2.72f, 2.44f, 0.05f}, Ring{6.4f, 2.45f, 2.12f, 0.04f},
                      Ring{7.6f, 2.14f, 1.72f, 0.01f}, Ring{8.4f, 1.72f, 1.3f, 0}}) {
        auto& points = rings.emplace_back();
        for (int i = 0; i < AROUND; ++i) {
            // Angle 0 looks to the front. The cosine of seven times the angle makes seven folds
            // around the skirt, and a fold of 0.05 moves a point in and out by a twentieth of its
            // radius.
            float angle = TAU * float(i) / AROUND, out = 1 + ring.fold * std::cos(angle * 7);
            // Shorter in front.
            float lift = ring.fold > 0.03f ? 0.55f * smooth_step(0.6f, 1, std::cos(angle)) : 0;
            // The foremost point of the lowest ring has out = 1.05 and a lift of 0.55, so it ends
            // at height 5.55 and depth 2.68. The lift fades to nothing about 53 degrees to either
            // side, and rings that hardly fold stay level.
            points.push_back(
                {std::sin(angle) * ring.wide * out, ring.height + lift, std::cos(angle) * ring.deep * out});
        }
    }
    Shape shape = loft(rings, false).crease(60).paint(SILK);
    for (Face& face : shape.faces) {
        // Relies on points being numbered ring after ring, so that dividing by AROUND gives the
        // ring: point 50 is in ring 2. Rings 2 to 4 lead around the bottom edge, and a face must
        // have all its corners there to turn gold. Adding or moving a ring above means changing
        // these bounds.
        bool hem = std::ranges::all_of(std::span(face.corners).first(size_t(face.size())), [&](const Corner& corner) {
            int ring = corner.point / AROUND;
            return ring >= 2 && ring <= 4;
        });
        face.paint = hem ? GOLD : face.paint;
    }
    hang(shape, body, Cloth::SKIRT);
    return shape;
}

// Wide, with a bow behind whose ends fall down to the knees.
Shape sash(const Body& body) {
    auto turn = [](float height, float lift) { return Turn{.at = {0, height, 0}, .lift = lift}; };
    // The outermost turns have the smallest lift, 0.4 and 0.35, so the edges of the band bend in
    // towards the body and don't stand open.
    Shape band =
        wrap(body.torso,
             {turn(7.85f, 0.4f), turn(7.9f, 0.66f), turn(8.5f, 0.62f), turn(9.1f, 0.58f), turn(9.15f, 0.35f)}, 16);
    band.paint(SASH);
    // Two golden cords along the edges. Their lift of 0.74 exceeds the band's largest, 0.66, or
    // they would vanish in it.
    for (float height : {8.02f, 8.95f}) {
        band.add(wrap(body.torso,
                      {turn(height - 0.1f, 0.6f), turn(height - 0.08f, 0.74f), turn(height + 0.08f, 0.74f),
                       turn(height + 0.1f, 0.6f)},
                      16)
                     .paint(GOLD));
    }
    Vec3 knot{0, 8.6f, -1.95f};
    // Heights are multiplied by about 0.42 at the inner end, x = -1.15, and by about 1.35 at the
    // outer one: the loop is pinched at the knot and swells away from it.
    Shape loop = ball(1, 2).scale({1.15f, 0.72f, 0.42f}).form([](Vec3 p) {
        return Vec3{p.x, p.y * (0.4f + std::abs(p.x + 1.1f) * 0.42f), p.z};
    });
    // Only the loop is mirrored, here within the call; the knot, added next, sits in the middle
    // and needs no twin.
    band.add(loop.turn({0, -14, 16}).move(knot + Vec3{1.15f, 0.25f, -0.1f}).mirror().paint(SASH));
    band.add(ball(0.42f, 2).scale({1, 1.1f, 0.8f}).move(knot - Vec3{0, 0, 0.12f}).paint(GOLD));
    // Must come before the ends are added: they are hung as a scarf instead of following the
    // trunk.
    body.bind_to_trunk(band);
    Shape ends;
    for (float side : {-1.f, 1.f}) {
        // The side also enters the length: one end drops by 3.5 and the other by 4.5, so they
        // don't look like copies.
        std::vector<Vec3> line{knot, knot + Vec3{side * 0.5f, -1.6f, -0.42f},
                               knot + Vec3{side * 0.85f, -4 - 0.5f * side, -0.85f}};
        ends.add(ribbon(curve(line, 5), {0.45f, 0.8f, 1}, {side * 0.2f, 0, -1}, 1).thicken(0.12f).paint(SASH));
    }
    hang(ends, body, Cloth::SCARF);
    return band.add(ends);
}

// A small lantern at the hip. It burns.
Shape lantern(const Body& body) {
    // Searches the torso's surface from outside on the left. At this height the sash lies about
    // 0.65 off the body, so 0.75 more brings the cord out in front of it. The lantern's middle is
    // 1.9 below and 0.25 further out.
    Vec3 top = meet(body.torso, {5, 8, 1}, {-1, 0, -0.2f}) + Vec3{0.75f, 0, 0.1f}, middle = top - Vec3{-0.25f, 1.9f, 0};
    // The cord ends 0.6 above the middle, just where the profile of the lantern closes.
    Shape shape = tube({top, middle + Vec3{0, 0.6f, 0}}, {0.07f}, 4).paint(GOLD);
    shape.add(lathe({{0, -0.6f}, {0.42f, -0.5f}, {0.62f, 0}, {0.42f, 0.5f}, {0, 0.6f}}, 8).move(middle).paint(LIGHT));
    for (float high : {-0.58f, 0.58f}) {
        shape.add(cylinder(0.36f, 0.16f, 8).move(middle + Vec3{0, high - 0.08f, 0}).paint(GOLD));
    }
    shape.add(cone(0.22f, 0.8f, 5).turn({180, 0, 0}).move(middle - Vec3{0, 0.6f, 0}).paint(SASH));
    hang(shape, body, Cloth::CHARM);
    return shape;
}

Shape top(const Body& body) {
    Solid form = shirt_form(body, 7.7f);
    // The coat's upper part starts at the waist, stops short of the hands and leaves a hole for
    // the neck.
    Solid region = above(7.7f).within(up_to_hands(body, -2.3f)).cut(round_neck(body, 0.15f));
    Shape shape = cut_out(form, region, 0.78f);
    // Silk has to go on before the cream, since the later paint covers the earlier one where both
    // apply.
    hem(shape, below(7.8f)).paint(SILK);
    // The shirt below shows between the lapels.
    shape.paint(CREAM, Solid::limb({0, 12.3f, 0.9f}, {0.1f, 10.4f, 1.7f}, 0.95f, 0.15f));
    shape.add(bell_sleeves(body, SILK, GOLD)).add(crossed_collar(form, GOLD));
    shape.add(lying(flower(1), on_front(form, {-1.05f, 10.25f}, 0.06f), {-0.35f, 0.2f, 1}));
    // Binds only what has been added so far. Sash, skirts and lantern bring bindings of their own
    // and must therefore be added after this call.
    body.bind(shape);
    shape.add(sash(body)).add(tails(body)).add(lantern(body));
    return finish(body, shape);
}

Shape gloves(const Body& body) {
    // Places are measured along the hand's own x axis, with negative ones up the forearm, so the
    // cuff fits however the arm is posed in the model.
    auto turn = [&](float x, float lift) { return Turn{body.hand * Vec3{x, 0, 0}, body.hand.x, lift}; };
    Shape cuff = wrap(body.arm, {turn(-0.9f, 0.05f), turn(-0.85f, 0.2f), turn(0.1f, 0.17f), turn(0.16f, 0)}, 9);
    cuff.paint(SILK).paint(GOLD, Solid::behind(body.hand * Vec3{-0.5f, 0, 0}, body.hand.x));
    // First moved in the hand's own axes, then placed on the hand. The other way round, the offset
    // would count in the axes of the body.
    Shape blossom = flower(0.5f).move({0.45f, 0.3f, 0}).place(body.hand);
    // Mirrored before the binding, so that both cuffs are bound in one go.
    cuff.add(blossom).mirror();
    body.bind(cuff);
    return hands(body, Glove{CREAM, 2}).add(finish(body, cuff));
}

// Short, as wide trousers end above them.
Shape boots(const Body& body) {
    // The turns are centred on the ankle, not on the middle of the body, so they go around one
    // leg.
    auto turn = [&](float height, float lift) { return Turn{.at = {body.ankle.x, height, -0.12f}, .lift = lift}; };
    Shape shaft = wrap(body.leg, {turn(0.8f, 0.2f), turn(0.95f, 0.42f), turn(1.4f, 0.44f), turn(1.45f, 0.1f)}, 10);
    shaft.paint(CREAM);
    Vec3 toe{body.ankle.x + 0.16f, 0.5f, 1.9f};
    // The toe runs forward by 1.05 and up by 0.75 while it thins from 0.5 to 0.14; the golden ball
    // sits 0.2 above its end.
    shaft.add(
        tube(curve({toe, toe + Vec3{0.02f, 0.05f, 0.7f}, toe + Vec3{0.04f, 0.75f, 1.05f}}, 5), {0.5f, 0.34f, 0.14f}, 7)
            .crease(180)
            .paint(SILK));
    shaft.add(ball(0.24f, 2).move(toe + Vec3{0.04f, 0.95f, 1.05f}).paint(GOLD));
    // Each on its own side: what reaches across would hang on the other leg.
    shaft.form([](Vec3 p) { return Vec3{std::max(p.x, 0.06f), p.y, p.z}; }).mirror();
    // Needs both boots, so it follows the clamping and mirroring: at x below 0.06 a point of the
    // left boot would come too near the right leg.
    body.bind(shaft);
    return shoes(body, {SILK, GOLD, 0}).add(finish(body, shaft));
}

}  // namespace

Outfit festival(const Body& body) {
    return {.body = top(body), .leg = baggy_trousers(body, SASH, SILK), .hand = gloves(body), .foot = boots(body)};
}

}  // namespace assets
