// A frog of good manners, who never goes out without his lotus leaf: against the sun, the rain, and impolite people.
#include "assets/beasts/beasts.h"
#include "assets/beasts/blades.h"
#include "assets/beasts/creature.h"

namespace beasts {
namespace {

const Paint SKIN{"#2c6f7c"_color, "#7fd0b4"_color};
const Paint BELLY{"#e9cfa0"_color, "#fff3d2"_color};
const Paint BLUSH{"#f0a08c"_color};
const Paint LEAF{"#3d6b3f"_color, "#a9c765"_color};
const Paint RIM{"#b5c474"_color, "#f0eeb0"_color};
const Paint STEM{"#5a7a45"_color, "#93a866"_color};
const Paint TONGUE{"#c95a60"_color, "#f29a8e"_color};
const Paint INK{"#3b2a30"_color};

constexpr Vec3 FOOT{2.4f, 0.8f, 0.1f};
// Knees bend outwards and forwards. The right foot follows half a cycle after the left.
const std::vector<Foot> FEET{{"foot_L", {1, 0.2f, 0.7f}}, {"foot_R", {-1, 0.2f, 0.7f}, 0.5f}};
constexpr Vec2 EYE{1.85f, 9.15f};
// Where the right fist holds the stalk. The hand, its bone, the stem's bone, and the stalk itself
// all use it, so the leaf swings about the fist.
constexpr Vec3 GRIP{-3.9f, 5.7f, 2.1f};

// In the middle of the leaf, which leans back so that the face can be seen.
Placement shade_of_leaf() { return Placement::turned(Vec3{radians(-20), 0, radians(5)}).at({-0.9f, 12.2f, -1}); }

// Arms are missing here because they are not alike: the right one holds the leaf. They are tubes
// of their own; the legs are mirrored.
Solid trunk() {
    Solid leg = Solid::hose({{1.7f, 3, 0.3f}, {2.9f, 2.1f, 1}, {2.4f, 0.8f, 0.2f}}, {1.35f, 1.1f, 0.6f});
    return Solid::egg({0, 3.9f, 0}, {2.9f, 2.9f, 2.6f})
        .blend(Solid::egg({0, 7.1f, 0.6f}, {3.15f, 2, 2.8f}), 1.4f)
        .blend(Solid::ball({1.75f, 8.9f, 0.8f}, 1.2f).mirrored(), 0.7f)
        .blend(leg.mirrored(), 0.4f);
}

Rig make_rig(const Solid& skin) {
    Rig rig;
    rig.add("root", "", {});
    rig.add("body", "root", {0, 2.6f, 0});
    rig.add("head", "body", {0, 5.4f, 0}, Vec3{0, 8, 0.4f});
    add_eyes(rig, "head", skin, EYE);
    rig.add("throat", "head", {0, 5.9f, 1.9f}, Vec3{0, 5.7f, 3});
    rig.add("tongue", "head", {0, 6.9f, 1.2f}, Vec3{0, 6.9f, 2.6f});
    // Both arms are written out, the left one hanging and the right one bent to the grip. The legs
    // below get their right side from the mirror.
    rig.add("upper_arm_L", "body", {2.2f, 5.1f, 0.2f});
    rig.add("lower_arm_L", "upper_arm_L", {3.7f, 4, 0.1f});
    rig.add("hand_L", "lower_arm_L", {4.2f, 2.7f, 1}, Vec3{4.4f, 1.7f, 1.5f});
    rig.add("upper_arm_R", "body", {-2.2f, 5.1f, 0.2f});
    rig.add("lower_arm_R", "upper_arm_R", {-3.9f, 4, 0.5f});
    rig.add("hand_R", "lower_arm_R", GRIP, GRIP + Vec3{0, 0.8f, 0.3f});
    rig.add("stem", "hand_R", GRIP, Vec3{-3.6f, 9, 1.6f});
    // Stands in the middle of the leaf and points along the leaf's own up, tilted as it is, which
    // is also the axis of its twirl.
    rig.add("leaf", "stem", shade_of_leaf().origin, shade_of_leaf() * Vec3{0, 3, 0});
    // The thighs hang on the root and not on the body, so he can lean and sway without dragging
    // his legs along.
    rig.add("thigh_L", "root", {1.5f, 2.9f, 0.2f});
    rig.add("shin_L", "thigh_L", {2.9f, 2.1f, 1});
    rig.add("foot_L", "shin_L", FOOT, Vec3{2.8f, 0.3f, 1.8f});
    rig.mirror();
    return rig;
}

Shape fingers(Vec3 hand, Vec3 way, float size) {
    Shape shape = ball(size, 3).move(hand);
    for (float turn : {-34.f, 0.f, 34.f}) {
        // Scaled by the size of the hand, so fingers and palm keep their proportions. With 0.62 a
        // finger ends 1.24 from the middle of the hand, in a pad of radius 0.34.
        Vec3 out = Placement::turned(Vec3{0, radians(turn), 0}).direction(way) * size;
        shape.add(tube({hand, hand + out * 1.2f, hand + out * 2}, {size * 0.5f, size * 0.42f, size * 0.62f}, 6));
        shape.add(ball(size * 0.55f, 2).move(hand + out * 2));
    }
    return shape;
}

Shape arm(Vec3 shoulder, Vec3 elbow, Vec3 hand) {
    Shape shape = tube(curve({shoulder, elbow, hand}, 7), {0.95f, 0.75f, 0.6f}, 8);
    // The tone follows height alone, on the same scale for both arms, so they match although they
    // are bent differently.
    return shape.crease(180).paint(SKIN).tone_along({0, 0, 0}, {0, 8, 0});
}

Shape foot() {
    Shape shape = ball(1, 4).scale({1, 0.55f, 1.1f}).move({2.5f, 0.55f, 0.4f});
    // The toes fan out around 12 degrees and not around 0, so the left foot points a little
    // outwards; the right one is made by mirroring the shape. Tips lie at 0.38, lower than the
    // ankle at 0.55.
    for (float turn : {-20.f, 12.f, 44.f}) {
        Vec3 way = Placement::turned(Vec3{0, radians(turn), 0}).direction({0, 0, 1});
        Vec3 tip = Vec3{2.5f, 0.38f, 0.4f} + way * 2.2f;
        shape.add(tube({{2.5f, 0.55f, 0.4f}, tip}, {0.5f, 0.36f}, 6)).add(ball(0.48f, 2).scale({1, 0.8f, 1}).move(tip));
    }
    return shape.crease(180).paint(SKIN).tone_along({0, -0.5f, 0}, {0, 3, 0});
}

Shape stem() {
    // Starts below the fist, so that an end sticks out under it, passes through the grip, and runs
    // 0.4 into the leaf along the leaf's own axis.
    auto line = curve({{-3.95f, 3.6f, 2.4f}, GRIP, {-3.5f, 9.3f, 1.5f}, shade_of_leaf() * Vec3{0, 0.4f, 0}}, 9);
    return tube(line, {0.3f, 0.28f, 0.22f}, 7).crease(180).paint(STEM).tone_along({0, 4, 0}, {0, 12, 0});
}

// ---- clips

void twirl_leaf(Pose& pose, float degrees) { pose.turn_by("leaf", Quat::around(shade_of_leaf().y, radians(degrees))); }

void croak(Pose& pose, float strength) {
    // At strength 0 the throat's front is at z 2.8, about level with the skin, so it hardly shows.
    // At 1 it is 2.1 times as big and pushed forward, which brings the front to about 4.5.
    float size = 1 + 1.1f * strength;
    pose.size("throat", {size, size, size});
    pose.move("throat", {0, -0.35f * strength, 0.7f * strength});
}

// Croaks twice, and twirls his leaf.
void add_stay(Creature& frog) {
    ClipOptions clip{.name = "stay", .length = 5, .loops = true};
    frog.clip(clip, [=](Pose& pose, float t) {
        // The first croak ends at 0.2, where the second begins, so the throat empties between
        // them. The twirl starts at 0.5, well after both.
        float sings = bump(t, 0.08f, 0.2f) + bump(t, 0.2f, 0.34f), twirls = smooth_step(0.5f, 0.85f, t);
        squash(pose, "body", 1 + 0.02f * wave(t, 0, 3) + 0.03f * sings);
        pose.turn("body", {0, 0, 2.5f * wave(t)});
        pose.turn("head", {-6 * sings, through(t, {{0, 0}, {0.42f, 0}, {0.52f, -18}, {0.78f, -18}, {0.9f, 0}}),
                           -2.5f * wave(t)});
        // The small part swings between 0 and 0.16, so the throat flutters without shrinking below
        // its rest size.
        croak(pose, sings + 0.08f + 0.08f * wave(t, 0.1f, 6));
        // Ends after a whole turn, which looks the same as none, so the loop closes without a
        // jump.
        twirl_leaf(pose, 360 * twirls);
        pose.turn("lower_arm_R", {3 * wave(t, 0.1f), 0, 0});
        pose.turn("upper_arm_L", {-8 * sings, 0, 5 + 4 * wave(t, 0.2f)});
        stand_on(pose, FEET);
        // The sum of the croaks is capped at 1, so they leave the eyes at least 0.4 open. A blink
        // can shut them further.
        open_eyes(pose, std::min(blink(t, clip, {0.45f, 0.93f}), 1 - 0.6f * std::min(1.f, sings)));
    });
}

void add_walk(Creature& frog) {
    ClipOptions clip{.name = "walk", .length = 0.8f, .loops = true};
    frog.clip(clip, [=](Pose& pose, float t) {
        float side = wave(t, 0.03f);
        // The weight goes over to one side and back in each cycle; body and head tilt by the same
        // wave, against each other, and the head stays nearly level.
        pose.move("root", {0.25f * side, 0, 0});
        pose.move("body", {0, 0.25f * wave(t, 0.1f, 2), 0});
        pose.turn("body", {3, 8 * wave(t, 0.25f), -6 * side});
        pose.turn("head", {0, -6 * wave(t, 0.25f), 4 * side});
        pose.turn("upper_arm_L", {-24 * wave(t, 0.25f), 0, 8});
        pose.turn("lower_arm_R", {4 * wave(t, 0.2f, 2), 0, 0});
        croak(pose, 0.1f);
        // A cycle of 7.2 in 0.8 seconds is a pace of 9 a second. The feet are half a cycle apart
        // and down for 0.56 of it, so both carry him for a moment at each change.
        walk_on(pose, FEET, {.length = 7.2f, .lift = 1.3f, .ground = 0.56f, .roll = 12, .sole = 1.3f}, t);
        open_eyes(pose, blink(t, clip, {0.2f}));
    });
}

// Great leaps, in which the leaf carries him.
void add_run(Creature& frog) {
    ClipOptions clip{.name = "run", .length = 0.6f, .loops = true};
    constexpr Hop LEAP{.speed = 28, .height = 4.6f, .ground = 0.34f};
    frog.clip(clip, [=](Pose& pose, float t) {
        // The share of the loop on the ground and the share in the air. All keys below are built
        // from the two, so they keep their place in the leap when `ground` changes: the deepest
        // crouch is at 0.136, the take-off at 0.34.
        constexpr float G = LEAP.ground, AIR = 1 - G;
        pose.move("root", hop(LEAP, clip, t));
        // Deep on the ground, and below 0 at the take-off, which stretches him. There is no key at
        // 1: the last one, just before landing, runs on into the 0.25 of the next landing.
        float crouch = through(t, {{0, 0.25f},
                                   {G * 0.4f, 1},
                                   {G * 0.75f, 0.75f},
                                   {G, -0.35f},
                                   {G + AIR * 0.4f, 0.2f},
                                   {G + AIR * 0.85f, -0.1f}});
        // At full crouch he sinks by 1.1 and is squashed to 0.88 of his height. At the take-off,
        // with -0.35, he rises by 0.39 and is 1.04 times as tall.
        pose.move("body", {0, -1.1f * crouch, 0});
        pose.turn("body", {through(t, {{0, -4}, {G * 0.7f, 16}, {G + AIR * 0.25f, 14}, {G + AIR * 0.8f, -10}}), 0, 0});
        pose.turn("head", {-8 * crouch, 0, 0});
        squash(pose, "body", 1 - 0.12f * crouch);
        float flies = bump(t, G, 1);
        pose.turn("upper_arm_L", {-30 * flies, 0, 40 * flies});
        pose.turn("upper_arm_R", {0, 0, -14 * flies});
        croak(pose, 0.1f);
        // The feet trail by 1.8 after the take-off and swing 1.2 ahead before the landing.
        float back = through(t, {{0, 0}, {G, 0}, {G + AIR * 0.22f, -1.8f}, {G + AIR * 0.7f, 1.2f}});
        for (const Foot& foot : FEET) {
            // The sign makes the feet tip with their swing: 43 degrees while they trail, -18 when
            // they reach forward. Both halves meet at 0, so nothing jumps.
            set_foot(pose, foot, {0, -0.5f * flies, back}, -back * (back < 0 ? 24.f : 15.f));
        }
    });
}

// The leaf comes down on somebody's head.
void add_swat(Creature& frog) {
    frog.clip({.name = "att01", .length = 0.9f}, [](Pose& pose, float t) {
        // One value drives the whole blow: -1 with the leaf drawn back, held briefly, then 1 at
        // 0.46 when it strikes. It slips just past 0 before it rests.
        float swing =
            through(t, {{0, 0}, {0.28f, -1}, {0.33f, -1}, {0.46f, 1}, {0.58f, 0.9f}, {0.85f, -0.05f}, {1, 0}}, false);
        float down = std::max(0.f, swing);
        pose.turn("body", {16 * swing, swing * (swing < 0 ? 26.f : 22.f), 0});
        pose.move("body", {0, -0.3f * std::abs(swing), 0.9f * swing});
        pose.turn("head", {-8 * swing, -12 * swing, 0});
        // Both cases turn the arm the same way, by 34 degrees when he draws back and 38 when he
        // strikes. Each is a multiple of the swing, so they meet at 0.
        pose.turn("upper_arm_R", {swing < 0 ? 34 * swing : -38 * swing, 0, 0});
        pose.turn("lower_arm_R", {20 * swing, 0, 0});
        // The stem does the hitting: a mere 4 degrees back, but 84 forward.
        pose.turn("stem", {swing < 0 ? 4 * swing : 84 * swing, 0, 0});
        pose.turn("leaf", {16 * down, 0, 0});
        pose.turn("upper_arm_L", {24 * swing, 0, 30 * std::abs(swing)});
        croak(pose, 0.5f * bump(t, 0.1f, 0.4f));
        stand_on(pose, FEET);
        open_eyes(pose, 1 - 0.6f * bump(t, 0.36f, 0.7f));
    });
}

// The other thing that he can do.
void add_lick(Creature& frog) {
    frog.clip({.name = "att02", .length = 0.8f}, [](Pose& pose, float t) {
        float lean = through(t, {{0, 0}, {0.28f, -1}, {0.45f, 0.9f}, {0.65f, 0.1f}, {1, 0}}, false);
        // Shoots out within 0.11 of the clip, stays for 0.05, and takes 0.16 to come back.
        float out = smooth_step(0.34f, 0.45f, t) * smooth_step(0.66f, 0.5f, t);
        pose.turn("body", {12 * lean, 0, 0});
        pose.turn("head", {10 * lean, 0, 0});
        // Stretched along its length alone, from its root at z 1.2. The tip goes from 2.5, hidden
        // inside the head, whose front is near 3.4, to about 9.8.
        pose.size("tongue", {1, 1, 1 + 5.6f * out});
        pose.turn("tongue", {-12 + 8 * wave(t, 0, 3), 0, 0});
        croak(pose, bump(t, 0.05f, 0.42f));
        pose.turn("upper_arm_L", {-20 * lean, 0, 26 * std::abs(lean)});
        stand_on(pose, FEET);
        open_eyes(pose, 1 + 0.15f * out - 0.6f * bump(t, 0.1f, 0.36f));
    });
}

void add_shock(Creature& frog) {
    frog.clip({.name = "shock", .length = 0.5f}, [](Pose& pose, float t) {
        // Struck back at once, then past rest and back in smaller swings. The ending at 0 brings
        // body, arm and stem to where they started.
        float hit = through(t, {{0, 0}, {0.16f, 1}, {0.5f, -0.2f}, {0.75f, 0.1f}, {1, 0}}, false);
        squash(pose, "body", 1 - 0.1f * hit);
        pose.move("body", {0, -0.3f * hit, -0.8f * hit});
        pose.turn("body", {-16 * hit, 0, 4 * hit});
        pose.turn("head", {-8 * hit, 0, 0});
        pose.turn("upper_arm_L", {-30 * hit, 0, 40 * hit});
        // The stem tips back by itself, on top of what the body gives it, so the leaf is thrown
        // further than he is.
        pose.turn("stem", {-14 * hit, 0, 0});
        croak(pose, 0.7f * bump(t, 0, 0.9f));
        stand_on(pose, FEET);
        open_eyes(pose, 1 - 0.88f * bump(t, 0, 0.8f));
    });
}

// Falls flat on his belly; the leaf sails down and covers him.
void add_die(Creature& frog) {
    frog.clip({.name = "die", .length = 1.5f}, [](Pose& pose, float t) {
        // Rocks back a little first, falls by 0.38, bounces to 0.9 and stays at 1, so the clip
        // ends with him on the ground.
        float falls = through(t, {{0, 0}, {0.1f, -0.14f}, {0.38f, 1}, {0.45f, 0.9f}, {0.54f, 1}, {1, 1}}, false);
        pose.move("body", {0, -1.4f * falls, -1.5f * falls});
        pose.turn("body", {76 * falls, 0, 0});
        // Takes back 46 of the body's 76 degrees, so the face does not end in the ground.
        pose.turn("head", {-46 * falls, 0, 14 * smooth_step(0.4f, 0.6f, t)});
        squash(pose, "body", 1 - 0.1f * bump(t, 0.34f, 0.5f));
        for (float side : {1.f, -1.f}) {
            std::string end = side > 0 ? "_L" : "_R";
            // The share is kept at 0 or above, because the first rocking back is negative and
            // would push the hands away from their goal. It starts from where the body has just
            // carried the hand, so the body must be posed before.
            pose.reach("hand" + end, mix(pose.at("hand" + end), {side * 5, 0.7f, 4.2f}, std::max(0.f, falls)),
                       Vec3{side, 1, 0});
            pose.reach("foot" + end,
                       mix(Vec3{side * FOOT.x, FOOT.y, FOOT.z}, {side * 3.6f, 0.7f, -3}, std::max(0.f, falls)),
                       Vec3{side, 0.6f, 0.3f});
            // Set after the reach, which turns the leg above the foot and would tilt it again.
            pose.stand("foot" + end, {70 * falls, side * 30 * falls, 0});
        }
        float sails = smooth_step(0.12f, 0.92f, t);
        // The stem hangs on the right hand, so its place is read after the arm has moved. The
        // drift is 0 at both ends of the flight and reaches 1.95 at most, so the leaf neither
        // starts nor lands askew.
        Vec3 held = pose.at("stem"), drift{2.6f * wave(t, 0.1f, 2) * sails * (1 - sails) * 3, 0, 0};
        // The stalk bends away below it.
        float stalk = mix(1.f, 0.4f, sails);
        pose.size("stem", {1, stalk, 1});
        // The leaf hangs on the stem and would shrink with it. A stalk of 0.4 needs 2.5 here, and
        // the two make 1.
        pose.size("leaf", {1, 1 / stalk, 1});
        // The way from the leaf to the grip, {-3, -6.5, 3.1}, with its height shortened like the
        // stalk. At 0.4 that is -2.6, so a leaf that is to land at {0, 5.3, -2.6} needs its stem
        // at {-3, 2.7, 0.5}.
        Vec3 leaf_to_stem = (GRIP - shade_of_leaf().origin) * Vec3{1, stalk, 1};
        // Lifts the leaf out of the hand and lets it down. One factor is 0 at the start and the
        // other at the end, so the height adds nothing to either.
        float leaves = smooth_step(0.1f, 0.4f, t), high = 8.4f * (1 - sails) * smooth_step(0.1f, 0.35f, t);
        // Has to follow the reaching hands, as it overrides the place that the right one gave to
        // the stem.
        put(pose, "stem", mix(held, Vec3{0, 5.3f, -2.6f} + leaf_to_stem, leaves) + drift + Vec3{0, high, 0});
        pose.stand("stem", {14 * sails, 0, 16 * wave(t, 0.2f, 2) * sails * (1 - sails) * 3});
        open_eyes(pose, 1 - 0.88f * smooth_step(0.05f, 0.3f, t));
    });
}

}  // namespace

// Works in two rounds of light. The first has the body, arms, hands and feet, the second the
// throat, tongue, stem and leaf. Eyes and mouth come after both, and so get no shadows.
void make_frog(const std::filesystem::path& folder) {
    Solid skin = trunk();
    Creature frog("mob_frog", make_rig(skin));
    frog.sways = {{"leaf", 3, 0.45f}};

    Shape body = surface(skin, {.edge = 1.1f, .finest = 0.5f});
    body.paint(SKIN).tone([](Vec3 at, Vec3 n) { return at.y / 13 + 0.25f * n.y + 0.12f; });
    body.paint(BELLY,
               Solid::egg({0, 4.2f, 2.6f}, {2.1f, 2.9f, 2}).blend(Solid::egg({0, 6.1f, 2.8f}, {2.5f, 0.85f, 2}), 0.4f));
    // Ends at the shins: the feet are stiff pieces on their own bones. The arms get covers of
    // their own, so the belly does not bend with them.
    frog.cover(body, {"body", "head", "thigh_L", "shin_L"});
    frog.cover(arm({2, 5.2f, 0.2f}, {3.7f, 4, 0.1f}, {4.2f, 2.7f, 1}), {"upper_arm_L", "lower_arm_L"}, 0.6f);
    // Goes on 0.5 below the grip, so that the end of the tube is buried in the fist.
    frog.cover(arm({-2, 5.2f, 0.2f}, {-3.9f, 4, 0.5f}, GRIP + Vec3{0, -0.5f, 0}), {"upper_arm_R", "lower_arm_R"}, 0.6f);
    Shape left = fingers({4.2f, 2.6f, 1.05f}, normalized(Vec3{0.3f, -0.7f, 0.5f}), 0.62f);
    frog.stick(left.crease(180).paint(SKIN).tone_along({0, 0, 0}, {0, 7, 0}), "hand_L");
    Shape right = ball(0.78f, 4).scale({1, 0.9f, 1}).move(GRIP);
    frog.stick(right.paint(SKIN).tone_along({0, 0, 0}, {0, 9, 0}), "hand_R");
    frog.stick(foot(), "foot_L");
    // The left foot with x turned over, just as the mirror made its bone.
    frog.stick(foot().scale({-1, 1, 1}), "foot_R");
    // Closes the first round before the leaf exists, so the leaf does not darken his face, nor the
    // body the throat and tongue that rest inside it.
    frog.shade();
    Shape throat = ball(0.9f, 4).move({0, 5.9f, 1.9f}).paint(BELLY).tone_along({0, 5, 0}, {0, 6.6f, 0});
    frog.stick(throat, "throat");
    Shape tongue =
        tube({{0, 6.9f, 1.2f}, {0, 6.9f, 2}, {0, 6.9f, 2.3f}, {0, 6.9f, 2.5f}}, {0.34f, 0.3f, 0.3f, 0.75f, 0.2f}, 8);
    frog.stick(tongue.crease(180).paint(TONGUE).tone([](Vec3, Vec3 n) { return 0.5f + 0.5f * n.y; }), "tongue");
    frog.stick(stem(), "stem");
    frog.stick(lotus_leaf(4.7f, LEAF, RIM).place(shade_of_leaf()), "leaf");
    // Lights the second round by itself, with a shorter reach and without the ground, from which
    // the leaf is far away.
    frog.shade({.reach = 3, .ground = false});

    frog.see(skin, EYE, {.size = {0.8f, 0.88f}, .lid = 0.34f, .lid_paint = "#4f9a92"_color, .slant = 8});
    frog.stick(line_on(skin, {{-2.3f, 7.2f}, {-1.2f, 6.75f}, {0, 6.9f}, {1.2f, 6.75f}, {2.3f, 7.2f}}, 0.1f), "head");
    add_stay(frog);
    add_walk(frog);
    add_run(frog);
    add_swat(frog);
    add_lick(frog);
    add_shock(frog);
    add_die(frog);
    frog.save(folder / "data/crow");
}

}  // namespace beasts
