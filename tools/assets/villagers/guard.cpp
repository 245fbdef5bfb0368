// The guard: lanky, brave, and equipped for somebody else.
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/tailor.h"
#include "assets/villagers/villager.h"
#include "assets/villagers/villagers.h"
#include "assets/villagers/wardrobe.h"

namespace villagers {
namespace {

const Paint IRON{"#76708a"_color, "#dcd8dc"_color}, BRASS{"#b27a30"_color, "#ffd978"_color},
    PLUME{"#a8323a"_color, "#f5805c"_color};

Shape helmet() {
    Shape shape = lathe({{2.75f, -0.5f},
                         {3.9f, -0.8f},
                         {3.95f, -0.6f},
                         {3.05f, 0.1f},
                         {2.95f, 1.2f},
                         {2.3f, 2.6f},
                         {1, 3.5f},
                         {0, 3.7f}},
                        18)
                      .crease(40)
                      .paint(IRON);
    shape.tone([](Vec3 at, Vec3 n) { return 0.35f + 0.3f * n.y + 0.15f * n.z + 0.04f * at.y; });
    shape.add(
        ring(3.02f, 0.2f, 18, 5).move({0, 0.3f, 0}).paint(BRASS).tone([](Vec3, Vec3 n) { return 0.5f + 0.4f * n.y; }));
    Shape plume = tube(curve({{0, 3.5f, 0}, {0, 5.2f, -0.4f}, {0, 5.3f, -1.9f}, {0, 3.9f, -3}}, 7),
                       {0.25f, 0.65f, 0.8f, 0.1f}, 7);
    return shape.add(plume.crease(180).paint(PLUME).tone([](Vec3, Vec3 n) { return 0.5f + 0.5f * n.y; }));
}

// Ends in a broad leaf, with a ribbon below it.
Shape spear() {
    Shape shape = tube({{0, 0, -9.5f}, {0, 0, 9}}, {0.24f, 0.22f}, 7).paint(cloth(color::DARK_WOOD));
    Shape blade =
        ball(1, 3).scale({0.28f, 0.85f, 1.9f}).form([](Vec3 p) { return Vec3{p.x, p.y * (1 - 0.28f * p.z), p.z}; });
    shape.add(blade.move({0, 0, 10.6f}).crease(50).paint(IRON).tone([](Vec3, Vec3 n) { return 0.55f + 0.4f * n.x; }));
    shape.add(ring(0.34f, 0.16f, 8, 5).turn({90, 0, 0}).move({0, 0, 8.9f}).paint(PLUME));
    return shape.add(
        tube(curve({{0, 0.3f, 8.9f}, {0, 0.8f, 7.9f}, {0, 0.6f, 6.7f}}, 5), {0.2f, 0.42f, 0.1f}, 6).paint(PLUME));
}

}  // namespace

void make_guard(const std::filesystem::path& folder) {
    Villager he("npc_guard", Sex::MAN,
                {.size = 1.06f,
                 .hips = {0.86f, 1, 0.86f},
                 .belly = {0.84f, 1.12f, 0.84f},
                 .chest = {0.95f, 1, 0.88f},
                 .neck = 1.15f,
                 .head = 0.88f,
                 .upper_arm = {1.15f, 0.78f},
                 .forearm = {1.15f, 0.78f},
                 .thigh = {1.18f, 0.78f},
                 .calf = {1.2f, 0.78f},
                 .hand = 1.05f,
                 .foot = 1.15f});
    he.wear(top(he.body, {.paint = cloth(color::BRICK), .sleeves = 0.5f, .border = cloth(color::OCHRE)}));
    he.wear(skirt(he.body,
                  {.paint = cloth(color::BRICK), .border = cloth(color::OCHRE), .until = 5.2f, .over_trousers = true}));
    he.wear(belt(he.body, cloth(color::DARK_WOOD), 8.5f, 0.8f));
    he.wear(trousers(he.body, {.paint = cloth("#e2d5ba"_color), .until = 2.3f, .in_boots = true}));
    he.wear(shoes(he.body, {cloth(color::DARK_WOOD), cloth(color::WOOD), 2.9f}));
    he.wear(hands(he.body, Glove{cloth(color::WOOD), 0.8f}));
    he.head({.face = 0, .hair = 3, .hair_color = "#8a5636"_color});
    Vec3 head = he.place("Bip01_Head"), crown = head + Vec3{0, 3.3f, -0.1f};
    he.add_bone("helmet", "Bip01_Head", crown, crown + Vec3{0, 3, 0});
    he.carry(helmet().move(crown), "helmet");
    he.hold(Side::RIGHT, spear());

    constexpr Vec3 GRIP{-3.9f, 10.6f, 1.6f};
    // Stands to attention until the helmet is over his eyes.
    he.stay(7, [=](Actor& they, float t) {
        Arms arms = stand(they, t);
        float falls = through(t, {{0, 0},
                                  {0.28f, 0.1f},
                                  {0.34f, 1},
                                  {0.38f, 0.85f},
                                  {0.42f, 1},
                                  {0.58f, 1},
                                  {0.66f, -0.1f},
                                  {0.74f, 0}}),
              pushes = smooth_step(0.48f, 0.57f, t) * smooth_step(0.8f, 0.7f, t);
        they.spine({-3, 0, 0});
        they.head({4 * falls - 4 * pushes, 6 * wave(t, 0.1f) * (1 - std::abs(falls)), 0});
        they.pose.turn("helmet", {19 * falls, 0, 0});
        they.pose.move("helmet", {0, -1.1f * falls, 0.25f * falls});
        lean_on(they, Side::RIGHT, GRIP);
        they.arm(Side::LEFT, arms.left);
        Vec3 brim = they.pose.at("helmet", {1.7f, -0.3f, 3.5f});
        they.pose.reach("Bip01_L_Hand", mix(they.pose.at("Bip01_L_Hand"), brim + Vec3{0.3f, -0.9f, 0.3f}, pushes),
                        Vec3{1, -0.4f, 0.1f});
        they.pose.turn("Bip01_L_Hand", {0, 0, 70 * pushes});
    });
    he.go(12, 32, [=](Actor& they, float t, const Arms& arms, float swing) {
        they.arm(Side::LEFT, arms.left);
        they.pose.move("helmet", {0, 0.14f * wave(t, 0.1f, 2), 0});
        they.hold(Side::RIGHT, {.at = {-3.3f, 10 + 0.2f * swing, 2.4f},
                                .ahead = {-0.1f, 1, 0.35f},
                                .edge = {0, -0.35f, 1},
                                .elbow = {-1, -1, 0}});
    });
    he.save(folder);
}

}  // namespace villagers
