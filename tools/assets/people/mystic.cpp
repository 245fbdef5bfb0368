// Spirits and magicians: a robe to the calves, wide sleeves, a rope belt with a charm.
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/outfits.h"
#include "assets/people/skeletons.h"
#include "assets/people/tailor.h"

namespace assets {
namespace {

// Numbers into the list of dyes that comes with each coloring: for mystic1 the robe is straw, the
// trim green and the charm glows. The rope is no dye and looks the same in each.
const Paint ROBE = dye(0), TRIM = dye(1), CHARM = dye(2);
const Paint ROPE = cloth(color::STRAW);

// Top and belt are both made on this form, so that the rope lies on the cloth whatever the body
// measures.
Solid trunk(const Body& body) {
    Vec3 hips = body.size.hips;
    Solid hem = Solid::egg({0, 7.4f, 0}, {hips.x + 0.38f, 1.6f, hips.z + 0.38f});
    return body.torso.grown(0.25f).blend(hem, 0.5f);
}

Shape belt(const Body& body) {
    Solid form = trunk(body);
    std::vector<Vec3> round;
    // Seventeen points for sixteen steps: the last, at 360, falls on the first and closes the
    // rope.
    for (int i = 0; i <= 16; ++i) {
        Vec3 out = direction(360 * float(i) / 16, 0);
        // Looks from 5 outside back towards the middle, finds the cloth there and stays 0.1 off
        // it.
        round.push_back(meet(form, Vec3{0, 8.45f, 0} + out * 5, -out) + out * 0.1f);
    }
    Shape rope = tube(round, {0.2f}, 5).crease(180);
    Vec3 knot = on_front(form, {-1, 8.4f}, 0.15f);
    rope.add(ball(0.36f, 2).move(knot)).paint(ROPE);
    // Before the charm is added, which hangs as cloth of its own and must not be bound like the
    // rope.
    body.bind(rope);

    Shape charm = tube({knot, knot + Vec3{-0.02f, -0.9f, 0.15f}}, {0.09f}, 5).paint(ROPE);
    // Its string ends 0.9 below the knot, while the top of the charm is at -1.15 + 0.42 = -0.73,
    // so the end is hidden inside.
    Vec3 end = knot + Vec3{-0.03f, -1.15f, 0.18f};
    charm.add(lathe({{0, -0.42f}, {0.3f, -0.3f}, {0.4f, 0}, {0.3f, 0.3f}, {0, 0.42f}}, 7).move(end).paint(CHARM));
    charm.add(cone(0.2f, 0.6f, 6).move(end + Vec3{0, -0.85f, 0}).paint(TRIM));
    hang(charm, body, Cloth::CHARM);
    return rope.add(charm);
}

Shape top(const Body& body) {
    Solid form = trunk(body).blend(body.arms.grown(layer::SLEEVES), 0.4f);
    // Open below, at the neck and towards the hands. The bell sleeves go over the ends of the
    // arms.
    Solid region = above(7.4f).within(up_to_hands(body, -2.3f)).cut(round_neck(body, 0.15f));
    Shape shape = cut_out(form, region, 0.78f);
    hem(shape, below(7.8f)).paint(ROBE);
    shape.add(bell_sleeves(body, ROBE, TRIM)).add(crossed_collar(form, TRIM));
    body.bind(shape);
    return finish(body, shape.add(belt(body)));
}

// Falls in soft folds. The first rings are its lining.
Shape skirt(const Body& body) {
    struct Ring {
        float height, wide, deep, fold;
    };
    // Four points for each of the five folds, so the cosine becomes 1, 0, -1, 0. With another
    // number the folds would come out uneven.
    constexpr int AROUND = 20;
    std::vector<std::vector<Vec3>> rings;
    for (Ring ring :
         {Ring{7.5f, 1.6f, 1.25f, 0}, Ring{5, 2, 1.75f, 0}, Ring{3, 2.2f, 1.95f, 0}, Ring{2.45f, 2.4f, 2.15f, 0.07f},
          Ring{2.5f, 2.52f, 2.28f, 0.07f}, Ring{3.3f, 2.42f, 2.15f, 0.07f}, Ring{4.7f, 2.22f, 1.95f, 0.06f},
          Ring{6.2f, 2, 1.7f, 0.03f}, Ring{7.5f, 1.82f, 1.45f, 0}, Ring{8.35f, 1.5f, 1.14f, 0}}) {
        auto& points = rings.emplace_back();
        for (int i = 0; i < AROUND; ++i) {
            // The outer ring at 3.3 is 2.42 * 0.93 = 2.25 wide where a fold goes in, still outside
            // the lining, which is 2.2 at 3. Deeper folds would let the lining through.
            float angle = TAU * float(i) / AROUND, out = 1 + ring.fold * std::cos(angle * 5);
            points.push_back({std::sin(angle) * ring.wide * out, ring.height, std::cos(angle) * ring.deep * out});
        }
    }
    Shape skirt = loft(rings, false).crease(70).paint(ROBE);
    // Just above the ring at 3.3, so that the border ends along an edge of the mesh.
    skirt.paint(TRIM, below(3.32f));
    hang(skirt, body, Cloth::SKIRT);
    return finish(body, skirt).add(legs_below(body, ROBE, 0));
}

Shape beads(const Body& body) {
    Shape beads;
    for (int i = 0; i < 9; ++i) {
        // The frame of the hand is scaled by its size, so the radius of the wrist is divided by
        // that first. The nine beads lie 40 degrees apart.
        float angle = TAU * float(i) / 9, far = body.size.wrist_radius / body.size.hand + 0.02f;
        beads.add(ball(0.17f, 1).move(body.hand * Vec3{-0.1f, std::cos(angle) * far, std::sin(angle) * far}));
    }
    beads.crease(180).paint(CHARM);
    // Bound to the left hand before mirroring, which gets the bones to make the right side from
    // it.
    bind(beads, body.bones, "Bip01_L_Hand");
    mirror(beads, body.bones);
    return hands(body).add(finish(body, beads));
}

}  // namespace

Outfit mystic(const Body& body) {
    return {
        .body = top(body), .leg = skirt(body), .hand = beads(body), .foot = shoes(body, {TRIM, cloth(color::WOOD), 0})};
}

}  // namespace assets
