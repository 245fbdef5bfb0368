// The teacher: young, with round glasses, and always two pages ahead.
#include "assets/kit/forms.h"
#include "assets/people/colors.h"
#include "assets/people/face.h"
#include "assets/people/limbs.h"
#include "assets/people/tailor.h"
#include "assets/villagers/villager.h"
#include "assets/villagers/villagers.h"
#include "assets/villagers/wardrobe.h"

namespace villagers {
namespace {

// Builds a woman with glasses and an open book. The helpers return shapes without weights: the
// glasses are worn on the head bone and get her proportions when she is saved, while the book is
// held, at its own size, in the hand of the finished figure. One grip serves both the standing
// motion and the walking ones, so a change to it shows in all her clips.
const Paint FRAME{"#7a4a33"_color, "#d9a05c"_color}, PAGES{"#e2cfae"_color, "#fffaea"_color};

Shape glasses(const Body& body) {
    Shape shape;
    for (float side : {1.f, -1.f}) {
        Vec3 eye = on_front(body.head, {EYE.x * side, EYE.y}, 0.28f);
        shape.add(ring(0.74f, 0.075f, 16, 5).turn({90, side * 16, 0}).move(eye));
        // Starts near the outer rim, 0.72 from the middle of a ring of 0.74, and runs back to the
        // side of the head at z 0.
        shape.add(tube({eye + Vec3{side * 0.72f, 0.1f, -0.2f}, {side * 2.3f, EYE.y + 0.1f, 0}}, {0.07f}, 4));
    }
    Vec3 bridge = on_front(body.head, {0, EYE.y + 0.05f}, 0.3f);
    shape.add(tube({bridge + Vec3{-0.3f, 0, 0}, bridge + Vec3{0, 0.1f, 0.05f}, bridge + Vec3{0.3f, 0, 0}}, {0.07f}, 4));
    return shape.crease(180).paint(FRAME).tone([](Vec3, Vec3 n) { return 0.5f + 0.5f * n.y; });
}

// Open, its pages towards z.
Shape book() {
    Shape shape;
    for (float side : {1.f, -1.f}) {
        Shape cover = box({2.5f, 3.4f, 0.16f}, 0.05f).move({side * 1.25f, 0, 0}).paint(cloth(color::BRICK));
        cover.add(box({2.3f, 3.15f, 0.35f}, 0.1f).move({side * 1.2f, 0, 0.22f}).paint(PAGES));
        for (float line : {1.f, 0.5f, 0.f, -0.5f, -1.f}) {
            // The pages end at z 0.395 (0.22 and half of 0.35) and the lines at 0.42, so these
            // stand out by 0.025 and don't flicker in the paper.
            cover.add(box({1.6f, 0.11f, 0.04f}).move({side * 1.2f, line, 0.4f}).paint(cloth("#a08a86"_color)));
        }
        // Turned only when pages and lines are on it, so they tilt along. The opposite signs make
        // the halves mirror each other at the spine.
        shape.add(cover.turn({0, side * -16, 0}));
    }
    return shape;
}

}  // namespace

void make_teacher(const std::filesystem::path& folder) {
    Villager she("npc_teacher", Sex::WOMAN, {.hips = {0.98f, 1, 0.98f}, .thigh = {1.04f, 1}, .calf = {1.04f, 1}});
    she.wear(top(she.body, {.paint = cloth("#8fc0d8"_color), .sleeves = 0.85f, .border = cloth(color::CLOTH)}));
    // The top lies 0.24 off the body, so a lift of 0.3 keeps the buttons in front of its cloth.
    she.wear(buttons(she.body, cloth(color::CLOTH), 0.3f));
    she.wear(skirt(she.body, {.paint = cloth(color::INDIGO), .border = cloth("#8fc0d8"_color), .until = 2.2f}));
    she.wear(belt(she.body, cloth(color::CLOTH), 8.7f, 0.45f));
    she.wear(shoes(she.body, {cloth(color::BRICK), cloth(color::WOOD)}));
    she.wear(hands(she.body));
    she.head({.face = 0, .hair = 3, .hair_color = "#4f4468"_color});
    she.wear(glasses(she.body), "Bip01_Head");
    // Lies on the palm; the hand holds its lower edge.
    she.hold(Side::LEFT, book().turn({0, 0, 180}).turn({-90, 0, 0}).move({0, 0, 1.4f}));

    constexpr Actor::Grip READING{
        .at = {1.2f, 9.3f, 4.2f}, .ahead = {-0.1f, 0.85f, 0.55f}, .edge = {0, 0.55f, -0.85f}, .elbow = {1, -1, 0}};
    // Reads, pushes her glasses up, and looks who has not understood.
    she.stay(6, [=](Actor& they, float t) {
        Arms arms = stand(they, t);
        float reads = smooth_step(0.96f, 0.86f, t) * smooth_step(0.42f, 0.5f, t) + smooth_step(0.2f, 0.12f, t),
              pushes = smooth_step(0.2f, 0.28f, t) * smooth_step(0.44f, 0.38f, t);
        they.head({mix(-3.f, 17.f, reads), through(t, {{0, -3}, {0.25f, 0}, {0.4f, 14}, {0.5f, -3}, {0.7f, 3}}), 0});
        they.hold(Side::LEFT, READING);
        they.arm(Side::RIGHT, arms.right);
        // Asked of the head bone after head() has turned it, so that the hand finds the glasses
        // wherever she looks.
        Vec3 nose = they.pose.at("Bip01_Head", {-1.3f, 1.2f, 3.1f});
        they.pose.reach("Bip01_R_Hand", mix(they.pose.at("Bip01_R_Hand"), nose, pushes), Vec3{-1, -0.7f, 0});
        they.pose.turn("Bip01_R_Hand", {0, 0, -50 * pushes});
    });
    // With a function for the arms, go() sets neither of them itself, so both are set here.
    she.go(11, 28, [=](Actor& they, float, const Arms& arms, float swing) {
        Actor::Grip closed = READING;
        closed.at += Vec3{0, 0.15f * swing, -0.4f};
        they.hold(Side::LEFT, closed);
        they.arm(Side::RIGHT, arms.right);
    });
    she.save(folder);
}

}  // namespace villagers
