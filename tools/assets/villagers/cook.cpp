// The cook: round, quick, and the only one who may taste.
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/limbs.h"
#include "assets/people/tailor.h"
#include "assets/villagers/villager.h"
#include "assets/villagers/villagers.h"
#include "assets/villagers/wardrobe.h"

namespace villagers {
namespace {

const Color HAIR = "#5a3d38"_color;
const Paint APRON = cloth(color::CLOTH);
const Paint SCARF{"#a83c3c"_color, "#ef7f5e"_color};

// Tied over the hair, with a knot on top.
Shape headscarf(const Body& body) {
    Shape shape = drape(body.head, {0, 14.8f, -0.1f}, 18, 5, [](float around, float along) {
        float front = 0.5f + 0.5f * std::cos(radians(around));
        float end = mix(-34.f, 36.f, smooth_step(0.25f, 0.8f, front));
        return Spot{mix(90.f, end, std::pow(along, 0.85f)), along < 1 ? 0.42f : 0.05f};
    });
    for (float side : {1.f, -1.f}) {
        shape.add(ball(1, 3).scale({0.95f, 0.5f, 0.4f}).turn({0, 0, side * 28}).move({side * 0.95f, 17.5f, 1.3f}));
    }
    shape.add(ball(0.48f, 3).move({0, 17.2f, 1.4f})).crease(180).paint(SCARF);
    return shape.tone([](Vec3 at, Vec3 n) { return 0.35f + 0.4f * n.y + 0.03f * (at.y - 14); });
}

// All that looks out from under it.
Shape fringe(const Body& body) {
    Shape shape;
    for (Vec3 lock : {Vec3{0.75f, 16.05f, -24}, {-0.6f, 16.2f, 22}, {1.75f, 15.3f, -62}, {-1.75f, 15.4f, 60}}) {
        Vec3 at = on_front(body.head, {lock.x, lock.y}, 0.05f);
        shape.add(ball(1, 3).scale({0.95f, 0.42f, 0.3f}).turn({0, lock.x * 25, lock.z}).move(at));
    }
    return shape.paint(cloth(HAIR)).tone([](Vec3, Vec3 n) { return 0.45f + 0.4f * n.y; });
}

Shape ladle() {
    Shape shape =
        tube(curve({{0, 0, -1}, {0, 0, 3.6f}, {0, 0.25f, 4.9f}}, 6), {0.2f, 0.17f}, 6).paint(cloth(color::WOOD));
    Shape bowl =
        lathe({{0, -0.75f}, {0.75f, -0.5f}, {1.05f, 0.1f}, {0.9f, 0.1f}, {0.6f, -0.3f}, {0, -0.45f}}, 12).crease(50);
    return shape.add(bowl.turn({90, 0, 0}).move({0, 0.1f, 5.7f}).paint(cloth(color::SILVER)).tone([](Vec3, Vec3 n) {
        return 0.5f + 0.4f * n.x;
    }));
}

}  // namespace

void make_cook(const std::filesystem::path& folder) {
    Villager she("npc_cook", Sex::WOMAN,
                 {.size = 0.95f,
                  .hips = {1.5f, 1, 1.5f},
                  .belly = {1.65f, 1, 1.7f},
                  .chest = {1.3f, 1, 1.35f},
                  .upper_arm = {0.95f, 1.4f},
                  .forearm = {0.95f, 1.3f},
                  .thigh = {0.84f, 1.2f},
                  .calf = {0.84f, 1.2f},
                  .hand = 1.1f});
    she.wear(top(she.body, {.paint = cloth(color::ORANGE), .sleeves = 0.5f}));
    she.wear(skirt(she.body,
                   {.paint = cloth("#7b6a96"_color), .border = cloth(color::LAVENDER), .until = 2.6f, .apron = APRON}));
    she.wear(apron(she.body, APRON, 10.8f, 8.2f));
    she.wear(shoes(she.body, {cloth(color::DARK_WOOD), cloth(color::STRAW)}));
    she.wear(hands(she.body));
    she.head({.face = 1, .hair = -1, .hair_color = HAIR});
    she.wear(headscarf(she.body).add(fringe(she.body)), "Bip01_Head");
    she.hold(Side::RIGHT, ladle());

    // Stirs, tastes, and thinks about it.
    she.stay(6, [](Actor& they, float t) {
        stand(they, t);
        float tastes = smooth_step(0.48f, 0.56f, t) * smooth_step(0.82f, 0.74f, t), stirs = 1 - tastes,
              turn = TAU * t * 5;
        Vec3 pot{-1.6f + 0.8f * std::sin(turn), 9.6f, 5.2f + 0.7f * std::cos(turn)};
        they.spine({5 * stirs - 3 * tastes, 3 * stirs * std::sin(turn), 0});
        they.head({9 * stirs - 8 * tastes, 4 * tastes, 7 * tastes * wave(t, 0, 4)});
        they.blink(smooth_step(0.6f, 0.64f, t) * smooth_step(0.74f, 0.7f, t));
        they.arm(Side::LEFT, {.forward = -12, .aside = 42, .elbow = 96, .twist = -30, .fist = 0.6f});  // on her hip
        they.hold(Side::RIGHT, {.at = mix(pot, {-4.6f, 11.4f, 4.6f}, tastes),
                                .ahead = mix(Vec3{0.25f, -1, 0.35f}, {1, 0.3f, 0.25f}, tastes),
                                .edge = mix(Vec3{0, 0, 1}, {0, -1, 0}, tastes),
                                .elbow = {-1, -0.8f, 0}});
    });
    she.go(9, 22,
           [](Actor& they, float, const Arms& arms, float swing) {
               they.arm(Side::LEFT, arms.left);
               they.hold(Side::RIGHT, {.at = {-4, 10 + 0.3f * swing, 3},
                                       .ahead = {-0.2f, 1, 0.25f},
                                       .edge = {0, 0, 1},
                                       .elbow = {-1, -1, 0}});
           },
           {.sway = 2});
    she.save(folder);
}

}  // namespace villagers
