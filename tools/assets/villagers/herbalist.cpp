// The herbalist: tiny, bent, and older than the flame tree. So she says.
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/tailor.h"
#include "assets/villagers/villager.h"
#include "assets/villagers/villagers.h"
#include "assets/villagers/wardrobe.h"

namespace villagers {
namespace {

const Color WHITE = "#f1e8ea"_color;
const Paint CANE{"#9c6c3c"_color, "#eac886"_color}, LEAVES{"#4c7c4a"_color, "#b2cd6e"_color};

// With a leaf and its stalk.
Shape herb(Vec3 root, Vec3 way, const Paint& paint) {
    // The stalk is painted as a leaf whatever paint is asked for; only the balls below take that
    // one.
    Shape shape = tube({root, root + way * 0.5f, root + way}, {0.1f, 0.07f}, 4).paint(LEAVES);
    for (float along : {0.45f, 0.75f, 1.f}) {
        // Two balls sit opposite each other, 0.8 to either side of the stalk, at 0.45 and 0.75 of
        // its length. At 1 the side is nothing, so both meet on the tip. The way must not run
        // along {0.3, 1, 0.8}, or the cross product has no length to normalize.
        Vec3 at = root + way * along, side = normalized(cross(way, {0.3f, 1, 0.8f})) * (along == 1 ? 0.f : 0.8f);
        shape.add(ball(1, 2).scale({0.42f, 0.6f, 0.2f}).turn({20, along * 300, 0}).move(at + side).paint(paint));
        shape.add(ball(1, 2).scale({0.38f, 0.55f, 0.2f}).turn({-20, along * 200, 0}).move(at - side).paint(paint));
    }
    return shape.tone([](Vec3, Vec3 n) { return 0.5f + 0.5f * n.y; });
}

// On her back, higher than her head.
Shape basket() {
    // Each pair is a radius and a height. The line climbs the outside to the rim at 4 and comes
    // down inside to a floor at 2.2, so the herbs, rooted at 2.5, stand in a hollow.
    Shape shape = lathe({{0, 0}, {1.5f, 0}, {2, 1.8f}, {2.35f, 4}, {2.05f, 4}, {1.8f, 2.4f}, {0, 2.2f}}, 12)
                      .crease(30)
                      .paint(CANE);
    // Bands about 0.7 high, for the weave: at a height of 0.5 the floor gives 0 and adds nothing,
    // at 1 it gives 1 and adds 0.2.
    shape.tone([](Vec3 at, Vec3 n) { return 0.35f + 0.2f * n.y + (int(std::floor(at.y * 1.4f)) % 2 ? 0.2f : 0); });
    shape.add(ring(2.2f, 0.25f, 14, 5).move({0, 4, 0}).paint(CANE));
    shape.add(herb({0.5f, 2.5f, 0.3f}, {0.9f, 4.4f, 0.2f}, LEAVES))
        .add(herb({-0.8f, 2.5f, 0}, {-1.3f, 3.8f, -0.3f}, LEAVES));
    shape.add(herb({0, 2.5f, -0.7f}, {0.1f, 5, -0.9f}, cloth(color::LAVENDER)))
        .add(herb({-0.2f, 2.5f, 0.9f}, {-0.4f, 3.4f, 0.8f}, cloth(color::OCHRE)));
    return shape;
}

Shape bun() {
    return ball(1.05f, 4)
        .scale({1, 0.8f, 1})
        .move({0, 17.1f, -1})
        .paint({WHITE * Color{0.75f, 0.7f, 0.8f}, WHITE})
        .tone([](Vec3, Vec3 n) { return 0.5f + 0.5f * n.y; });
}

}  // namespace

void make_herbalist(const std::filesystem::path& folder) {
    // The factors multiply: her head comes to 0.78 * 1.14, about 0.89 of the usual one, but her
    // legs only to 0.78 * 0.72, about 0.56 in length.
    Villager she("npc_herbalist", Sex::WOMAN,
                 {.size = 0.78f,
                  .hips = {1.12f, 1, 1.1f},
                  .belly = {1.12f, 0.9f, 1.15f},
                  .neck = 0.9f,
                  .head = 1.14f,
                  .thigh = {0.72f, 1},
                  .calf = {0.72f, 1},
                  .hand = 1.15f,
                  .foot = 1.1f});
    she.wear(top(she.body, {.paint = cloth("#8fae6a"_color), .sleeves = 0.8f, .border = cloth("#e8ddb2"_color)}));
    she.wear(skirt(she.body, {.paint = cloth(color::OCHRE), .border = cloth(color::BRICK), .until = 2}));
    she.wear(belt(she.body, cloth("#e8ddb2"_color), 8.7f, 0.5f));
    she.wear(shoes(she.body, {cloth(color::WOOD), cloth(color::STRAW)}));
    she.wear(hands(she.body));
    she.head({.face = 0, .hair = 0, .hair_color = WHITE, .skin = {0.95f, 0.88f, 0.84f}});
    she.wear(bun(), "Bip01_Head");
    Vec3 back = she.place("Bip01_Spine2");
    she.carry(basket().turn({-14, 0, 0}).move(back + Vec3{0, -2.6f, -3.1f}), "Bip01_Spine2");
    she.hold(Side::RIGHT, herb({0, 0, -0.6f}, {0, 0.2f, 2.6f}, LEAVES));

    auto bent = [](Actor& they) {
        // The head goes back nearly as far as the spine goes forward, so that her face still looks
        // ahead, only 5 degrees down.
        they.spine({30, 0, 0});
        they.head({-25, 0, 0});
    };
    // Smells what she has found, and knows what it is good for.
    she.stay(6, [=](Actor& they, float t) {
        Arms arms = stand(they, t);
        bent(they);
        // Up between 0.25 and 0.36, down between 0.62 and 0.72, and nothing at either end, so the
        // loop closes without a jump. The nods carry the same factor and stop with it.
        float smells = smooth_step(0.25f, 0.36f, t) * smooth_step(0.72f, 0.62f, t), nods = smells * wave(t, 0, 8);
        they.head({8 * smells + 4 * nods, 7 * wave(t, 0.1f) * (1 - smells), 0});
        they.blink(std::max(0.35f, smells));
        they.arm(Side::LEFT, arms.left);
        they.hold(Side::RIGHT, {.at = mix(Vec3{-2.6f, 5.2f, 3.8f}, {-1, 7.6f, 5.6f}, smells),
                                .ahead = {0.5f, 1, 0.1f},
                                .edge = {0, 0, 1},
                                .elbow = {-1, -1, 0}});
    });
    she.go(6, 12,
           [=](Actor& they, float, const Arms& arms, float swing) {
               bent(they);
               they.arm(Side::LEFT, arms.left);
               they.hold(Side::RIGHT, {.at = {-2.7f, 5.2f + 0.2f * swing, 3.6f + 0.3f * swing},
                                       .ahead = {0.3f, 1, 0.2f},
                                       .edge = {0, 0, 1},
                                       .elbow = {-1, -1, 0}});
           },
           {.lean = 4, .sway = 1.6f});
    she.save(folder);
}

}  // namespace villagers
