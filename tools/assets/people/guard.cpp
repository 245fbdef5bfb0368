// Fighters: a padded vest, one round plate on the shoulder, a sash, wide trousers.
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/outfits.h"
#include "assets/people/skeletons.h"
#include "assets/people/tailor.h"

namespace assets {
namespace {

const Paint VEST = dye(0), LINEN = dye(1), METAL = dye(2);
const Paint LEATHER = cloth(color::DARK_WOOD);

// Thick rolls, one above the other.
Shape vest(const Body& body) {
    // This first turn lies at the same height as the next but closer to the body, which closes the
    // lower edge.
    std::vector<Turn> rolls{{.at = {0, 7.2f, 0}, .lift = 0.1f}};
    // None below the sash.
    for (float height : {7.2f, 7.5f, 7.8f, 9.1f, 9.4f, 9.7f, 10.f, 10.3f, 10.6f}) {
        // One turn is there already, so the first height gets a thin one and thick and thin
        // alternate: 0.34 at 7.2, 0.54 at 7.5, 0.34 at 7.8. The gap up to 9.1 is hidden by the
        // sash.
        bool thin = rolls.size() % 2 == 1;
        rolls.push_back({.at = {0, height, 0}, .lift = thin ? 0.34f : 0.54f});
    }
    // The egg widens the trunk to the hips of this body, so the lower rolls lie over them.
    Solid trunk =
        body.torso.blend(Solid::egg({0, 7.5f, 0}, {body.size.hips.x + 0.15f, 1.5f, body.size.hips.z + 0.15f}));
    Shape shape = wrap(trunk, rolls, 15).crease(60);
    // Smaller than the arms, which leave them when they are lifted.
    Solid holes = body.arms.grown(-0.25f).blend(round_neck(body, 0.3f));
    // Starts at 10.55, just under the last roll at 10.6, so that no slit opens between them.
    Shape top = cut_out(body.torso.grown(0.42f), above(10.55f).cut(holes), 0.78f);
    return shape.add(hem(top, above(10.8f), 0.25f, 0)).paint(VEST);
}

Shape shirt(const Body& body) {
    Solid sleeves = body.arms.grown(0.17f).blend(body.torso.grown(0.12f), 0.3f);
    // Nothing of it lies below the vest, where it could show through.
    Solid region = above(9.6f).within(up_to_hands(body, -2.4f)).cut(body.torso.grown(0.2f));
    Shape shape = cut_out(sleeves, region, 0.75f);
    // The same -2.4 at which the sleeve is cut off: the cuff has to cover that raw edge, so both
    // numbers change together.
    Vec3 end = body.hand * Vec3{-2.4f, 0, 0}, along = body.hand.x;
    // The last two turns share one place and differ only in lift, 0.34 and 0.02, which closes the
    // end of the cuff with a flat ring.
    Shape cuff = wrap(body.arm,
                      {{end - along * 0.4f, along, 0.17f},
                       {end - along * 0.35f, along, 0.32f},
                       {end + along * 0.2f, along, 0.34f},
                       {end + along * 0.2f, along, 0.02f}},
                      9);
    // Where an arm pushes through the vest, nobody sees it.
    return shape.add(cuff.mirror()).paint(LINEN).paint(VEST, body.torso.grown(0.5f));
}

// Dome, rim and boss; a strap across the chest holds it.
Shape plate(const Body& body) {
    Shape dome = lathe({{1.4f, -0.25f},
                        {1.62f, -0.2f},
                        {1.62f, 0},
                        {1.42f, 0.1f},
                        {1.15f, 0.62f},
                        {0.5f, 1},
                        {0.42f, 1.16f},
                        {0, 1.24f}},
                       12);
    float size = body.woman() ? 0.88f : 1;
    // Tilted around its own centre before it goes to the shoulder, by 36 degrees outwards. The
    // offset shrinks with the plate, and as nothing is mirrored there is only the left one.
    dome.crease(35).scale(size).turn({0, 0, -36}).move(body.shoulder + Vec3{0.22f, 0.22f, 0} * size);
    return dome.paint(METAL);
}

Shape strap(const Body& body) {
    // The direction across the strap; the strap itself climbs at right angles to it, towards the
    // left shoulder with the plate. Its lift of 0.6 clears the thickest rolls at 0.54.
    Vec3 across = normalized(Vec3{-0.62f, 0.78f, 0}), middle{0, 10.25f, 0};
    Shape band = wrap(body.torso,
                      {{middle - across * 0.3f, across, 0.42f},
                       {middle - across * 0.28f, across, 0.6f},
                       {middle + across * 0.28f, across, 0.6f},
                       {middle + across * 0.3f, across, 0.42f}},
                      12);
    return band.paint(LEATHER);
}

Shape sash(const Body& body) {
    auto turn = [](float height, float lift) { return Turn{.at = {0, height, 0}, .lift = lift}; };
    Shape sash =
        wrap(body.torso, {turn(7.95f, 0.4f), turn(8, 0.62f), turn(8.5f, 0.64f), turn(9, 0.6f), turn(9.05f, 0.35f)}, 14);
    Vec3 knot{1.15f, 8.45f, 1.62f};
    sash.add(ball(0.42f, 2).scale({1, 0.85f, 0.7f}).move(knot));
    Shape ends;
    // The side shifts each end and changes its length too: one hangs 2.44 below the knot, the
    // other 2.9.
    for (float side : {-0.16f, 0.3f}) {
        std::vector<Vec3> line{knot, knot + Vec3{side, -1.2f, 0.16f}, knot + Vec3{side * 1.7f, -2.6f - side, 0.2f}};
        ends.add(ribbon(curve(line, 4), {0.3f, 0.55f, 0.7f}, {0.15f, 0, 1}, 1).thicken(0.1f));
    }
    // Band and knot follow the body, while the ends swing as cloth, so they are joined only after
    // each has its binding.
    body.bind(sash);
    hang(ends, body, Cloth::SASH);
    return sash.add(ends).paint(LINEN);
}

Shape top(const Body& body) {
    // Shirt and trunk stay apart until both are bound: the sleeves follow the arms, but the vest
    // and its strap only the trunk.
    Shape shape = shirt(body), trunk = vest(body).add(strap(body));
    body.bind(shape);
    leave_forearms(shape, body);
    body.bind_to_trunk(trunk);
    shape.add(trunk);
    Shape shoulder = plate(body);
    bind(shoulder, body.bones, "Bip01_L_UpperArm");
    // Gives the collarbone a share of 0.45, so the plate doesn't tip as far as the arm when that
    // is lifted.
    pull(shoulder, body.bones, "Bip01_L_Clavicle", [](Vec3) { return 0.45f; });
    shape.add(sash(body)).add(shoulder);
    // Between the cuff, which ends at about -2.2, and the bracer, which begins at -1.55, the
    // forearm is bare. The skin added here runs on under both, and the block keeps the trunk out
    // of it.
    return finish(body, shape)
        .add(skin_within(body,
                         up_to_hands(body, 0.1f).cut(up_to_hands(body, -3.6f)).cut(Solid::block({}, {4.6f, 40, 40}))));
}

Shape bracers(const Body& body) {
    auto turn = [&](float x, float lift) { return Turn{body.hand * Vec3{x, 0, 0}, body.hand.x, lift}; };
    // Slim at the elbow end, then flaring to 0.2 over the wrist and closing again, so the edge
    // doesn't stand open.
    Shape shape = wrap(body.arm,
                       {turn(-1.55f, 0.02f), turn(-1.5f, layer::GLOVES), turn(-0.3f, layer::GLOVES - 0.02f),
                        turn(0.22f, 0.2f), turn(0.42f, 0.06f)},
                       9);
    shape.mirror().paint(LEATHER);
    body.bind(shape);
    return hands(body, Glove{LEATHER, 0.75f}).add(finish(body, shape));
}

}  // namespace

// The trousers swap the paints of shirt and vest, linen first, so the dyes chosen for the top
// appear below as well.
Outfit guard(const Body& body) {
    return {.body = top(body),
            .leg = baggy_trousers(body, LINEN, VEST),
            .hand = bracers(body),
            .foot = shoes(body, {LEATHER, METAL, 1.7f})};
}

}  // namespace assets
