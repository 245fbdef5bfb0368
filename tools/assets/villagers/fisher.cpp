// The fisherman: thin as his rod, and as patient.
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/tailor.h"
#include "assets/villagers/villager.h"
#include "assets/villagers/villagers.h"
#include "assets/villagers/wardrobe.h"

namespace villagers {
namespace {

const Paint PALM{"#b58c48"_color, "#f0d790"_color}, BAMBOO{"#a3803c"_color, "#e2c878"_color},
    FISH{"#4f8c9c"_color, "#cfe6dc"_color};

// Of palm leaf, on a frame that leaves air above the hair.
Shape hat() {
    Shape shape =
        lathe({{2.7f, -0.15f}, {4.1f, -0.75f}, {4.2f, -0.6f}, {2.9f, 0.25f}, {2.1f, 1.5f}, {1.7f, 2.1f}, {0, 2.35f}},
              18)
            .crease(40)
            .paint(PALM);
    shape.tone([](Vec3 at, Vec3 n) {
        int leaf = int(std::lround(std::atan2(at.x, at.z) / TAU * 18));
        return 0.3f + 0.35f * n.y + (leaf % 2 ? 0 : 0.16f);
    });
    return shape.turn({-17, 0, 5}).move({0, 16.5f, -0.6f});
}

constexpr float ROD = 15;

Shape rod() {
    return tube(curve({{0, 0, -3}, {0, 0, 5}, {0, -0.3f, 11}, {0, -1.4f, ROD}}, 7), {0.26f, 0.18f, 0.07f}, 6)
        .crease(180)
        .paint(BAMBOO);
}

// What he has caught so far.
Shape catch_of_the_day(Vec3 tip) {
    Shape shape = tube({tip, tip + Vec3{0, -4, 0}}, {0.05f}, 4).paint(PALM);
    Shape fish =
        ball(1, 4).scale({0.42f, 1.15f, 0.7f}).form([](Vec3 p) { return Vec3{p.x, p.y, p.z * (1 + 0.25f * p.y)}; });
    fish.add(ball(1, 2).scale({0.15f, 0.55f, 0.75f}).move({0, -1.4f, 0}));
    return shape.add(fish.move(tip + Vec3{0, -5, 0}).paint(FISH).tone([](Vec3, Vec3 n) { return 0.5f + 0.5f * n.z; }));
}

}  // namespace

void make_fisher(const std::filesystem::path& folder) {
    Villager he("npc_fisher", Sex::MAN,
                {.hips = {0.88f, 1, 0.85f},
                 .belly = {0.82f, 1.08f, 0.78f},
                 .chest = {0.88f, 1, 0.8f},
                 .neck = 1.05f,
                 .head = 0.93f,
                 .upper_arm = {1.05f, 0.75f},
                 .forearm = {1.08f, 0.75f},
                 .thigh = {1.08f, 0.8f},
                 .calf = {1.1f, 0.78f}});
    he.wear(top(he.body, {.paint = cloth("#7d9fae"_color), .sleeves = 0.45f, .border = cloth(color::CLOTH)}));
    he.wear(trousers(he.body, {.paint = cloth(color::INDIGO), .until = 3.4f, .wide = 0.42f}));
    he.wear(belt(he.body, cloth(color::BRICK), 8.5f, 0.8f));
    he.wear(bare_feet(he.body));
    he.wear(hands(he.body));
    he.head({.face = 2, .hair = 0, .hair_color = "#8d8088"_color, .skin = {0.9f, 0.8f, 0.74f}});
    he.wear(hat(), "Bip01_Head");
    he.hold(Side::RIGHT, rod());
    Vec3 tip = he.place("slot_rhand") + Vec3{0, -1.4f, ROD};
    he.add_bone("line", "slot_rhand", tip, tip - Vec3{0, 4, 0});
    he.carry(catch_of_the_day(tip), "line");
    he.hanging = {"line"};

    constexpr Vec3 GRIP{-2.1f, 9.3f, 2.9f}, OVER_SHOULDER{-0.3f, 1, -0.62f};
    auto shoulder = [=](Actor& they, float up) {
        they.hold(Side::RIGHT,
                  {.at = GRIP + Vec3{0, up, 0}, .ahead = OVER_SHOULDER, .edge = {0, 0.62f, 1}, .elbow = {-1, -1, 0}});
    };
    // Looks what the clouds are up to.
    he.stay(7, [=](Actor& they, float t) {
        Arms arms = stand(they, t);
        float looks = smooth_step(0.3f, 0.4f, t) * smooth_step(0.8f, 0.7f, t);
        they.spine({-4 * looks, 0, 0});
        they.head({-12 * looks, through(t, {{0, 0}, {0.4f, 0}, {0.5f, 22}, {0.6f, -10}, {0.7f, -10}, {0.8f, 0}}), 0});
        they.arm(Side::LEFT, arms.left);
        Vec3 brow = they.pose.at("Bip01_Head", {1.6f, 2.6f, 2.6f});
        they.pose.reach("Bip01_L_Hand", mix(they.pose.at("Bip01_L_Hand"), brow, looks), Vec3{1, -0.2f, 0.2f});
        they.pose.turn("Bip01_L_Hand", {0, 0, 90 * looks});
        shoulder(they, 0.1f * wave(t, 0.1f, 2));
        they.pose.turn("line", {0, 0, 7 * wave(t, 0, 2)});
    });
    he.go(8, 20, [=](Actor& they, float t, const Arms& arms, float swing) {
        they.arm(Side::LEFT, arms.left);
        shoulder(they, 0.15f * swing);
        they.pose.turn("line", {12 * wave(t, 0.2f, 2), 0, 8 * wave(t, 0.1f)});
    });
    he.save(folder);
}

}  // namespace villagers
