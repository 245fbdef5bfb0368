// A tree stump so old that one day it stood up. The bird on top has seen no reason to move out.
#include "assets/beasts/beasts.h"
#include "assets/beasts/blades.h"
#include "assets/beasts/creature.h"

namespace beasts {
namespace {

const Paint BARK{"#58404f"_color, "#cb9a6c"_color};
const Paint CUT{"#b98a5c"_color, "#f0cf96"_color};
const Paint MOSS{"#47704f"_color, "#aecb78"_color};
const Paint STRAW{"#a77d45"_color, "#e8cd85"_color};
const Paint EGG{"#a9c8c4"_color, "#e9f4ea"_color};
const Paint BIRD{"#2f7f8b"_color, "#8fd6cf"_color};
const Paint BEAK{"#e8923c"_color, "#ffc765"_color};
const Paint CAPS{"#b5453f"_color, "#f08a58"_color};
const Paint STEMS{"#dcc09a"_color, "#fff0d4"_color};

constexpr float TOP = 35;
constexpr Vec2 EYE{3.3f, 27.2f};
// The left foot comes first, and add_die picks them by that index. The 0.5 sets the right foot
// half a cycle behind.
const std::vector<Foot> FEET{{"foot_L", {0.4f, 0, 1}}, {"foot_R", {-0.4f, 0, 1}, 0.5f}};

// Ridges from the roots to the top.
float ridge(Vec3 at) {
    // Taking x without its sign makes the angle run from 0 in front to half a turn behind on
    // either side, so the ridges are mirrored. The sine of the height lets them wind a little. The
    // noise below is not mirrored and breaks the pattern.
    float around = std::atan2(std::abs(at.x), at.z) + 0.25f * std::sin(at.y * 0.13f);
    return std::sin(around * 5.5f + 1) + 0.6f * noise(at * Vec3{0.2f, 0.07f, 0.2f}, 5);
}

Solid trunk() {
    // The hose goes 3 beyond TOP, so that the tilted cut takes off its round end and leaves a flat
    // top. The 1.2 goes with the bumps: 0.75 times a ridge of at most 1.6, if the noise stays
    // within 1. Raise both together.
    Solid body = Solid::hose({{0, 15, 0}, {0, 24, 0.4f}, {0, TOP + 3, -0.6f}}, {8.8f, 8.6f, 7.8f})
                     .bumped([](Vec3 p) { return -0.75f * ridge(p); }, 1.2f)
                     .cut(Solid::behind({0, TOP, 0}, {0.05f, -1, 0.12f}), 0.6f);
    // Its bends lie close to the thigh, shin and foot bones in make_rig, and those of the arm
    // below close to the arm bones. Move one without the other and the limbs bend in the wrong
    // places.
    Solid leg = Solid::hose({{4.8f, 13.5f, 0}, {6.3f, 7.4f, 2}, {6.2f, 2.6f, 0}}, {4.4f, 3.2f, 2.7f});
    Solid arm = Solid::hose({{7.5f, 29, 0}, {14.2f, 22.5f, 0.5f}, {15.4f, 13.4f, 3.2f}}, {3.4f, 2.1f, 3});
    // A broken branch.
    Solid stub = Solid::limb({6, 32, -2}, {11.5f, 36.5f, -3.2f}, 1.7f, 1);
    // The eye sockets are cut last; a limb blended in afterwards could fill them again.
    return body.blend(leg.mirrored(), 2)
        .blend(arm.mirrored(), 1.6f)
        .blend(stub, 1)
        .cut(Solid::egg({EYE.x, EYE.y, 10}, {2.7f, 2.6f, 2.7f}).mirrored(), 1);
}

// Fingers and toes: roots that bend once on their way.
Shape roots(Vec3 from, const std::vector<Vec3>& tips, Vec3 bend, float thick) {
    Shape shape;
    for (Vec3 tip : tips) {
        // Tips are given from the root's start, not from the origin: the first finger starts at
        // {15.4, 12.6, 3.5} and ends at {18, 7.6, 2.9}. The bend is added a little past half way,
        // while the thickness falls to three tenths.
        auto line = curve({from, from + tip * 0.55f + bend, from + tip}, 4);
        shape.add(tube(line, {thick, thick * 0.85f, thick * 0.7f, thick * 0.3f}, 6));
    }
    return shape.crease(180).paint(BARK).tone([](Vec3 at, Vec3 n) { return 0.2f + at.y / 55 + 0.3f * n.y; });
}

Shape hand() {
    return roots({15.4f, 12.6f, 3.5f},
                 {{2.6f, -5, -0.6f}, {1.2f, -5.8f, 2}, {-1.2f, -5.2f, 3.2f}, {-3.4f, -2.6f, 2.2f}}, {0.8f, 0, 0.5f},
                 1.5f);
}

Shape foot() {
    // Three toes forward and one back. They end at y 0.8 with a radius of 0.54, so they lie just
    // above the ground.
    return roots({6.2f, 2.3f, 0.3f}, {{5.6f, -1.5f, 2}, {2.2f, -1.5f, 6.4f}, {-2.4f, -1.5f, 5.6f}, {2, -1.5f, -5}},
                 {0, 0.5f, 0}, 1.8f);
}

// The legs hang on the body, while arms, beard, face and bird hang on the chest, so the chest can
// turn without dragging the legs. Paired bones are given for the left only, and mirror() at the
// end makes the right ones.
Rig make_rig(const Solid& skin) {
    Rig rig;
    rig.add("root", "", {});
    rig.add("body", "root", {0, 13.5f, 0});
    rig.add("chest", "body", {0, 21, 0}, Vec3{0, TOP, 0});
    add_eyes(rig, "chest", skin, EYE);
    rig.add("brow_L", "chest", {3.3f, 29.8f, 8.4f});
    rig.add("beard1", "chest", {0, 22.6f, 8.6f});
    rig.add("beard2", "beard1", {0, 18, 10.2f}, Vec3{0, 11, 9.8f});
    rig.add("bird", "chest", {0, TOP + 1, -1}, Vec3{0, 40, -1});
    rig.add("upper_arm_L", "chest", {8, 28.6f, 0});
    rig.add("lower_arm_L", "upper_arm_L", {14.2f, 22.5f, 0.3f});
    rig.add("hand_L", "lower_arm_L", {15.4f, 14, 3}, Vec3{15.6f, 8, 4.4f});
    rig.add("thigh_L", "body", {4.8f, 13.2f, 0});
    rig.add("shin_L", "thigh_L", {6.3f, 7.4f, 2.4f});
    rig.add("foot_L", "shin_L", {6.2f, 2.2f, 0}, Vec3{6.4f, 1, 5});
    rig.mirror();
    return rig;
}

Shape bark(const Solid& skin) {
    // Not symmetric, because the broken branch is on one side only and the noise in the ridges
    // differs from side to side.
    Shape shape = surface(skin, {.edge = 3.4f, .finest = 0.6f, .symmetric = false});
    // The same ridge() that shapes the bark also lightens it, so light and form stay together.
    shape.paint(BARK).tone([](Vec3 at, Vec3 n) { return 0.12f + at.y / 50 + 0.22f * n.y + 0.13f * ridge(at); });
    // Later paints lie over earlier ones: first the bark, then the cut wood on top and at the end
    // of the branch, then the moss, which may grow over both.
    shape.paint(CUT, Solid::drum({0, TOP + 2.4f, -0.5f}, 7.2f, 6));
    shape.paint(CUT, Solid::ball({11.7f, 36.9f, -3.3f}, 1.15f));
    shape.paint(
        MOSS,
        Solid::egg({8.6f, 32, -1.5f}, {4.6f, 2.8f, 5}).bumped([](Vec3 p) { return 0.7f * noise(p * 0.5f); }, 0.7f));
    return shape.paint(
        MOSS, Solid::egg({-9.6f, 30.8f, 2}, {4.5f, 2, 4}).bumped([](Vec3 p) { return 0.7f * noise(p * 0.5f); }, 0.7f));
}

// A moustache, and what hangs from it.
Shape beard() {
    Solid hair =
        Solid::hose({{0, 22.6f, 9}, {2.6f, 22.2f, 9.4f}, {5.4f, 20.2f, 8.8f}}, {1.5f, 1.7f, 0.5f}).mirrored(0.5f);
    // Here x is how far to the side a lock hangs, y the height where it ends and z its size, so
    // this is no place in space. The outer locks are shorter and thinner.
    for (Vec3 lock : {Vec3{0, 10.6f, 1}, {2.4f, 13, 0.85f}, {4.4f, 16, 0.7f}}) {
        Solid strand = Solid::hose({{lock.x * 0.8f, 22, 8.8f}, {lock.x, 17.5f, 10.3f}, {lock.x * 0.9f, lock.y, 9.8f}},
                                   {1.6f * lock.z, 2.3f * lock.z, 0.4f});
        // The middle lock has x 0 and is its own mirror image, so only the side locks are
        // mirrored.
        hair = hair.blend(lock.x > 0 ? strand.mirrored() : strand, 0.6f);
    }
    Shape shape = surface(hair, {.edge = 2.1f, .finest = 0.6f}).paint(MOSS);
    return shape.tone([](Vec3 at, Vec3 n) { return 0.25f + 0.35f * n.y + 0.3f * n.z + (at.y - 16) / 40; });
}

Shape brow() {
    auto line = curve({{1.2f, 29, 9}, {3.3f, 30.5f, 8.9f}, {6, 29.4f, 7.4f}}, 6);
    return tube(line, {0.5f, 1.15f, 1, 0.3f}, 7).crease(180).paint(MOSS).tone([](Vec3, Vec3 n) {
        return 0.5f + 0.5f * n.y;
    });
}

Shape nest() {
    Shape shape = ring(4, 1.35f, 15, 6).move({0, TOP + 1, -1}).rough(0.5f, 1.1f, 3).crease(30);
    // Every twig draws its numbers from these dice one after the other, so one more draw anywhere
    // in the loop changes all the twigs that follow.
    Dice dice("nest");
    for (int i = 0; i < 14; ++i) {
        float turn = dice.real(0, 360), up = dice.real(-0.5f, 1.4f);
        Shape twig = tube({{-2.4f, 0, 0}, {2.4f, dice.real(0, 0.8f), 0.3f}}, {0.22f, 0.16f}, 4)
                         .turn({0, turn, dice.real(-12, 12)});
        // The twig is built along x and turned by the same angle that sets its place, so it lies
        // along the rim: at 0 degrees it is at the rim's front and points sideways.
        shape.add(twig.move({std::sin(radians(turn)) * 4.6f, TOP + 1 + up, -1 + std::cos(radians(turn)) * 4.6f}));
    }
    // The straw has to be painted before the eggs are added, or it would cover them.
    shape.paint(STRAW).tone([](Vec3 at, Vec3 n) { return 0.45f + 0.3f * n.y + 0.25f * noise(at); });
    // An egg's middle is 1.3 above TOP and it is 1.2 high to each side before it is tilted, so it
    // rests close to the cut wood.
    for (Vec3 at : {Vec3{-1.8f, 0.9f, 0}, {1.5f, 0.9f, 1}}) {
        shape.add(ball(1, 3)
                      .scale({0.95f, 1.2f, 0.95f})
                      .turn({0, 0, 20})
                      .move(at + Vec3{0, TOP + 0.4f, -1})
                      .paint(EGG)
                      .tone_along({0, TOP, 0}, {0, TOP + 2.4f, 0}));
    }
    return shape;
}

Shape bird() {
    // Its lower side is at about 36.1, just above the bird bone at 36, so it turns and tips around
    // the place where it sits.
    Solid body = Solid::egg({0, 37.6f, -1.6f}, {1.5f, 1.5f, 1.8f})
                     .blend(Solid::ball({0, 39.3f, -0.7f}, 1.2f), 0.5f)
                     .blend(Solid::limb({0, 38, -3}, {0, 39.4f, -4.6f}, 0.6f, 0.35f), 0.4f);
    Shape shape =
        surface(body, {.edge = 1.4f}).paint(BIRD).tone([](Vec3 at, Vec3 n) { return (at.y - 36) / 5 + 0.3f * n.y; });
    shape.paint(STEMS, Solid::egg({0, 37.7f, 0.3f}, {1.1f, 1.3f, 1}));
    shape.add(tube({{0, 39.2f, 0.2f}, {0, 39.1f, 1.4f}}, {0.4f, 0.08f}, 6).paint(BEAK));
    for (float side : {1.f, -1.f}) {
        shape.add(ball(0.26f, 2).move({side * 0.75f, 39.6f, 0.15f}).paint("#3b2a30"_color));
    }
    return shape;
}

// On its right shoulder.
Shape mushrooms() {
    Shape shape;
    for (Vec3 at : {Vec3{-10, 31.6f, 2.6f}, {-12.2f, 30.3f, 0.6f}, {-8.6f, 32.6f, 0}}) {
        // The size follows from the place: -10 is the big one with 1.15, -12.2 gets 0.9 and -8.6
        // gets 0.75. Move a mushroom across -9 or -11 and its size changes too.
        float size = at.x > -9 ? 0.75f : at.x > -11 ? 1.15f : 0.9f;
        // The stem starts 1 below its place, so that it still reaches into the bark when it is
        // tilted.
        Shape one = tube({{0, -1, 0}, {0, 1.4f, 0}}, {0.55f, 0.42f}, 7).paint(STEMS);
        one.add(lathe({{0, 1}, {1.5f, 0.9f}, {1.35f, 1.6f}, {0.75f, 2.2f}, {0, 2.4f}}, 10)
                    .crease(60)
                    .paint(CAPS)
                    .tone_along({0, 0.9f, 0}, {0, 2.4f, 0}));
        shape.add(one.scale(size).turn({6, 0, 18}).move(at));
    }
    return shape;
}

// ---- clips

void frown(Pose& pose, float strength) {
    pose.turn_both("brow_L", {0, 0, 16 * strength});
    pose.move_both("brow_L", {0, -0.7f * strength, 0});
}

// The bird jumps when it gets rough.
void flutter(Pose& pose, float height) {
    // A height of 1 is a jump of 3.4 with a tilt of 10 degrees; callers give how high and when.
    pose.move("bird", {0, 3.4f * height, 0});
    pose.turn("bird", {-10 * height, 0, 0});
}

// Breathes slowly, scratches its side, and keeps still while the bird looks around.
void add_stay(Creature& stump) {
    ClipOptions clip{.name = "stay", .length = 8, .loops = true};
    stump.clip(clip, [=](Pose& pose, float t) {
        // Scratching comes in from 0.45 to 0.56 and goes out from 0.76 to 0.88, where the edges
        // are swapped to make it fall. Everything about it is multiplied by this, so outside that
        // time the arm just hangs.
        float breath = wave(t, 0, 3), scratches = smooth_step(0.45f, 0.56f, t) * smooth_step(0.88f, 0.76f, t);
        pose.move("body", {0.3f * wave(t), 0.15f * breath - 0.3f, 0});
        pose.turn("body", {1.5f, 0, 1.2f * wave(t) - 3 * scratches});
        pose.turn("chest",
                  {1.2f * breath, through(t, {{0, 0}, {0.1f, 10}, {0.22f, 10}, {0.34f, -9}, {0.42f, -9}, {0.55f, 4}}),
                   -4 * scratches});
        pose.size("chest", {1 + 0.012f * breath, 1, 1 + 0.018f * breath});
        pose.turn_both("upper_arm_L", {0, 0, 2.5f * breath});
        // The place is given from the chest, so it has to be asked for after the chest is turned.
        // 32 waves in 8 seconds are four strokes a second.
        Vec3 side = pose.at("chest", {-9.8f, -3.6f + 1.4f * scratches * wave(t, 0, 32), 4.5f});
        // At 0 the mix gives the place where the hand already is, so the reach comes and goes
        // without a jump.
        pose.reach("hand_R", mix(pose.at("hand_R"), side, scratches), Vec3{-1, -0.2f, -0.4f});
        pose.turn(
            "bird",
            {0,
             through(
                 t,
                 {{0, 0}, {0.04f, 50}, {0.16f, 50}, {0.18f, -40}, {0.3f, -40}, {0.32f, 120}, {0.5f, 120}, {0.53f, 0}}),
             0});
        // Each hop falls together with one of its quick turns, so it does not spin on the spot.
        pose.move("bird", {0, 0.7f * (bump(t, 0.02f, 0.05f) + bump(t, 0.3f, 0.33f) + bump(t, 0.51f, 0.54f)), 0});
        // Comes after the body is moved, since the legs have to bend to whatever place it has by
        // then. The other clips that stand keep the same order.
        stand_on(pose, FEET);
        open_eyes(pose, blink(t, clip, {0.12f, 0.4f, 0.7f, 0.73f}));
    });
}

// Every step is felt, up to the nest.
void add_steps(Creature& stump, const ClipOptions& clip, const Stride& stride, float strength) {
    stump.clip(clip, [=](Pose& pose, float t) {
        // The weight shifts from side to side once in a cycle, but it drops twice, once for each
        // foot.
        float side = wave(t, 0.04f), falls = wave(t, 0.16f, 2);
        pose.move("body", {0.9f * side, -0.9f - 0.4f * strength + 0.6f * strength * falls, 0});
        pose.turn("body", {4 * strength + 1.5f * falls, 6 * wave(t, 0.25f), -5 * side});
        // The chest turns 11 against the body's 6, so the shoulders go 5 degrees the other way
        // from the hips.
        pose.turn("chest", {2 * strength * wave(t, 0.1f, 2), -11 * wave(t, 0.25f), 4 * side});
        for (float left : {1.f, -1.f}) {
            std::string end = left > 0 ? "_L" : "_R";
            // `left` turns the sign round, so the arms swing against each other. Forearm and hand
            // use the later wave and drag behind the upper arm.
            float swing = left * wave(t, 0.27f), late = left * wave(t, 0.34f);
            pose.turn("upper_arm" + end, {24 * strength * swing, 0, left * 5 * strength});
            pose.turn("lower_arm" + end, {-10 * strength + 14 * strength * late, 0, 0});
            pose.turn("hand" + end, {10 * late, 0, 0});
        }
        // Only the upper half of the wave lifts the bird, so it is not pushed down into the nest.
        // It jumps about 0.5 at a walk and 0.9 at a run.
        flutter(pose, 0.2f * strength * std::max(0.f, wave(t, 0.06f, 2)));
        walk_on(pose, FEET, stride, t);
        open_eyes(pose, blink(t, clip, {0.3f}));
    });
}

// Both fists from above.
void add_slam(Creature& stump) {
    stump.clip({.name = "att01", .length = 1.2f}, [](Pose& pose, float t) {
        // The lift goes out from 0.36 to 0.46, exactly while the blow comes in, so one passes into
        // the other without a stop. From 0.46 to 0.62 the fists stay down.
        float lift = smooth_step(0.02f, 0.26f, t) * smooth_step(0.46f, 0.36f, t),
              down = smooth_step(0.36f, 0.46f, t) * smooth_step(0.92f, 0.62f, t);
        pose.move("body", {0, 0.4f * lift - 3.4f * down, -1.2f * lift + 2.2f * down});
        pose.turn("body", {-7 * lift + 16 * down, 0, 0});
        pose.turn("chest", {-13 * lift + 20 * down, 0, 0});
        for (float side : {1.f, -1.f}) {
            std::string hand = side > 0 ? "hand_L" : "hand_R";
            // The raised place moves with the chest, but the place of the blow is fixed, so the
            // fists land on the same spot however the body leans.
            Vec3 up = pose.at("chest", {8 * side, 21, 6}), ground{5.5f * side, 5.2f, 17.5f};
            // The blow is mixed in last and wins: with `down` at 1 the target is the ground,
            // whatever the lift says. With both at 0 the hand stays where the pose has it.
            pose.reach(hand, mix(mix(pose.at(hand), up, lift), ground, down), Vec3{side, 0.2f, -0.4f});
            pose.turn(hand, {-40 * lift + 10 * down, 0, 0});
        }
        frown(pose, std::max(lift, down));
        // The bird leaves the nest at 0.4, while the fists are still coming down, and is back at
        // 0.8.
        flutter(pose, flight(t, 0.4f, 0.8f) * 1.5f);
        stand_on(pose, FEET);
        open_eyes(pose, 1 - 0.4f * bump(t, 0.36f, 0.7f));
    });
}

// One long arm, from its right to its left.
void add_sweep(Creature& stump) {
    stump.clip({.name = "att02", .length = 1.2f}, [](Pose& pose, float t) {
        // It winds up to its right until 0.3 and swings across by 0.54. The 1.05 lets it run on a
        // little before it comes back.
        float swing = through(t, {{0, 0}, {0.3f, -1}, {0.54f, 1}, {0.64f, 1.05f}, {1, 0}}, false),
              bend = bump(t, 0.05f, 0.95f);
        pose.move("body", {0.8f * swing, -1.6f * bend, 0});
        pose.turn("body", {7 * bend, 16 * swing, 0});
        pose.turn("chest", {10 * bend, 34 * swing, -5 * swing});
        // Given from the chest, so the target is carried round with it: body and chest together
        // turn 50 degrees to each side, and the arm itself only has to stay stretched out.
        Vec3 low = pose.at("chest", {-15, -12, 9.5f});
        pose.reach("hand_R", mix(pose.at("hand_R"), low, smooth_step(0.1f, 0.34f, t) * smooth_step(0.95f, 0.68f, t)),
                   Vec3{-1, 0.3f, -0.6f});
        pose.turn("upper_arm_L", {18 * swing, 0, 12 * bend});
        frown(pose, bend);
        flutter(pose, flight(t, 0.34f, 0.74f));
        stand_on(pose, FEET);
    });
}

void add_shock(Creature& stump) {
    stump.clip({.name = "shock", .length = 0.5f}, [](Pose& pose, float t) {
        // The blow is strongest at 0.18, swings back a little past the middle and has died away at
        // the end.
        float hit = through(t, {{0, 0}, {0.18f, 1}, {0.55f, -0.15f}, {0.8f, 0.05f}, {1, 0}}, false);
        pose.move("body", {0, -0.6f * hit, -0.9f * hit});
        pose.turn("body", {-3 * hit, 0, 2 * hit});
        pose.turn("chest", {-7 * hit, 0, 3 * hit});
        pose.turn_both("upper_arm_L", {-8 * hit, 0, 7 * hit});
        flutter(pose, flight(t, 0.05f, 0.9f));
        stand_on(pose, FEET);
        open_eyes(pose, 1 - 0.7f * bump(t, 0, 0.8f));
    });
}

// Sways, sits down, and is a stump again. The bird stays.
void add_die(Creature& stump) {
    stump.clip({.name = "die", .length = 2.4f}, [](Pose& pose, float t) {
        // The swaying has faded out by 0.4, before it lands at 0.5; the waves below are multiplied
        // by it and stop with it.
        float sways = smooth_step(0, 0.1f, t) * smooth_step(0.4f, 0.26f, t);
        // Slow to give way, then it drops, comes up again by a twentieth and settles. It holds 1
        // to the end, so it stays seated.
        float sits = through(t, {{0, 0}, {0.24f, 0.06f}, {0.5f, 1}, {0.56f, 0.95f}, {0.63f, 1}, {1, 1}}, false);
        float rests = smooth_step(0.42f, 0.8f, t);
        pose.move("body", {0, -7.5f * sits, -1.5f * sits});
        pose.turn("body", {5 * sways * wave(t, 0.1f, 5), 0, 7 * sways * wave(t, 0, 5)});
        pose.turn("chest", {-5 * bump(t, 0.4f, 0.6f) + 7 * rests, 0, -5 * sways * wave(t, 0.03f, 5) - 3 * rests});
        for (float side : {1.f, -1.f}) {
            std::string end = side > 0 ? "_L" : "_R";
            // The hands go to fixed places on the ground and hold there from 0.62 on, while the
            // body still settles between them.
            pose.reach("hand" + end,
                       mix(pose.at("hand" + end), Vec3{side * 15.5f, 4.6f, 9}, smooth_step(0.34f, 0.62f, t)),
                       Vec3{side, 0.5f, -0.4f});
            pose.turn("hand" + end, {-55 * rests, 0, 0});
            // The feet slide 9.5 forward and 2.2 apart as the body drops by 7.5, so the legs end
            // up stretched out in front. The max keeps them from sliding backwards should `sits`
            // dip below 0.
            set_foot(pose, FEET[side > 0 ? 0 : 1], Vec3{side * 2.2f, 0, 9.5f} * std::max(0.f, sits), -24 * sits);
        }
        // The bird goes up shortly before the stump hits the ground and comes down when it is
        // quiet again.
        flutter(pose, 1.6f * flight(t, 0.44f, 0.72f));
        pose.turn("bird", {0, 60 * smooth_step(0.8f, 0.84f, t), 0});
        open_eyes(pose, 1 - 0.88f * smooth_step(0.5f, 0.8f, t));
    });
}

}  // namespace

// One solid serves for rig, bark and eyes. The rig comes first, because everything after it names
// its bones.
void make_stump(const std::filesystem::path& folder) {
    Solid skin = trunk();
    Creature stump("mob_stump", make_rig(skin));
    stump.sways = {{"beard1", 1.6f, 0.4f}, {"beard2", 1.4f, 0.35f}};
    // Only the left bones are named for the limbs; the right ones come from the mirrored rig.
    // Hands and feet of roots are stuck on separately below, each built anew for the right side
    // and then mirrored.
    stump.cover(bark(skin), {"body", "chest", "upper_arm_L", "lower_arm_L", "hand_L", "thigh_L", "shin_L", "foot_L"},
                2.6f);
    stump.stick(hand(), "hand_L");
    stump.stick(hand().scale({-1, 1, 1}), "hand_R");
    stump.stick(foot(), "foot_L");
    stump.stick(foot().scale({-1, 1, 1}), "foot_R");
    // The beard hangs over two bones, the same two that sway, so its lower end can swing more
    // freely than the moustache.
    stump.hang(beard(), {"beard1", "beard2"}, 3);
    stump.stick(brow(), "brow_L");
    stump.stick(brow().scale({-1, 1, 1}), "brow_R");
    Shape nose = ball(1, 4).scale({1.7f, 1.5f, 2}).move({0, 24.7f, 9.9f}).paint(BARK).tone([](Vec3, Vec3 n) {
        return 0.75f + 0.3f * n.y;
    });
    stump.stick(nose, "chest");
    stump.stick(nest().add(mushrooms()), "chest");
    stump.shade({.reach = 11});
    // The bird comes after the first shade, so that pass is made without it, and it gets one of
    // its own with a shorter reach and no ground.
    stump.stick(bird(), "bird");
    stump.shade({.reach = 3, .ground = false});
    stump.see(skin, EYE, {.size = {1.95f, 2.2f}, .lid = 0.36f, .lid_paint = "#8f6a5a"_color, .slant = 10, .deep = 1});
    add_stay(stump);
    // Stride and time belong together: 12.8 in 1.6 seconds is 8 a second, and the run's 19.8 in
    // 0.9 is 22. Change only one of them and the feet no longer suit the speed at which the stump
    // is moved.
    add_steps(stump, {.name = "walk", .length = 1.6f, .loops = true},
              {.length = 12.8f, .lift = 3, .ground = 0.6f, .roll = 16, .sole = 4}, 0.8f);
    add_steps(stump, {.name = "run", .length = 0.9f, .loops = true},
              {.length = 19.8f, .lift = 4.5f, .ground = 0.5f, .roll = 24, .sole = 4}, 1.3f);
    add_slam(stump);
    add_sweep(stump);
    add_shock(stump);
    add_die(stump);
    stump.save(folder / "data/crow");
}

}  // namespace beasts
