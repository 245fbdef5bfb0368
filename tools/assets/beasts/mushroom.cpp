// A mushroom that would rather sleep: its cap is a nightcap too, and falls over its eyes whenever nobody looks.
#include "assets/beasts/beasts.h"
#include "assets/beasts/creature.h"
#include "assets/kit/forms.h"

namespace beasts {
namespace {

const Paint FLESH{"#cf9f78"_color, "#fdf0d6"_color};
const Paint CAP{"#a8404a"_color, "#ee8a55"_color};
const Paint GILLS{"#c99a7c"_color, "#f0d3b0"_color};
const Paint DOTS{"#f3dcc0"_color, "#fff6e0"_color};
const Paint BLUSH{"#ef9d84"_color};
const Paint MOUTH{"#8c3f44"_color, "#4a2a33"_color};

constexpr Vec2 EYE{1.15f, 5.75f};

// With no bend, set_foot() moves the foot bones directly, without a leg to solve. The right foot
// is half a cycle late, so the two take turns.
const std::vector<Foot> FEET{{"foot_L", {}}, {"foot_R", {}, 0.5f}};

// The cap sits on the back of the head, or nobody would see the face from above.
Placement worn() { return Placement::turned(Vec3{radians(-24), 0, 0}).at({0, 7.1f, -0.3f}); }

Solid body() {
    // One arm is enough here, as mirrored() gives the other when it is blended in. Its far end is
    // also the tip of the arm_L bone.
    Solid arm = Solid::limb({2.3f, 4.3f, 0.6f}, {3.8f, 3, 1.1f}, 0.8f, 0.85f);
    return Solid::egg({0, 3.1f, 0}, {2.9f, 2.7f, 2.7f})
        .blend(Solid::egg({0, 6, 0.1f}, {2.95f, 2.9f, 2.7f}), 1.4f)
        .blend(arm.mirrored(), 0.7f);
}

// A hat whose tip hangs to the side. Its brim is at the origin.
Solid cap() {
    auto tip = curve({{0, 2.6f, 0}, {0.4f, 4.6f, 0.2f}, {2.3f, 5.8f, 0.7f}, {4.6f, 4.6f, 1.3f}}, 9);
    // The tip is blended on first, then the inside is hollowed out, and last all below y = -0.3 is
    // cut away to make the brim. The hollow reaches up to 1.7 and the outside to 4.4, which leaves
    // a thick crown.
    return Solid::egg({0, 0.5f, 0}, {5.4f, 3.9f, 5.2f})
        .blend(Solid::hose(tip, {2.8f, 1.9f, 1.15f, 0.5f}), 1.6f)
        .cut(Solid::egg({0, -0.9f, 0}, {4.6f, 2.6f, 4.4f}), 0.7f)
        .cut(Solid::behind({0, -0.3f, 0}, {0, 1, 0}), 0.8f);
}

Rig make_rig(const Solid& skin) {
    Rig rig;
    rig.add("root", "", {});
    rig.add("body", "root", {0, 0.8f, 0});
    rig.add("head", "body", {0, 3.6f, 0}, Vec3{0, 7, 0});
    rig.add("arm_L", "body", {2, 4.5f, 0.5f}, Vec3{3.8f, 3, 1.1f});
    rig.add("foot_L", "root", {1.35f, 0.75f, 0.2f});
    add_eyes(rig, "head", skin, EYE);
    rig.add("mouth", "head", on_skin(skin, {0, 4.85f}).origin);
    // The cap is modelled with its brim at the origin, so its bones go through worn() just as its
    // skin does. A bone placed without it would miss the tilted hat.
    rig.add("cap", "head", worn().origin);
    rig.add("tip", "cap", worn() * Vec3{0.4f, 4, 0.2f});
    rig.add("tail", "tip", worn() * Vec3{2.1f, 5.7f, 0.6f}, worn() * Vec3{4.6f, 4.6f, 1.3f});
    // Doubles the arm and the foot. Tip and tail have no side in their names and stay single, as
    // the hat hangs one way.
    rig.mirror();
    return rig;
}

Shape cap_skin() {
    Solid skin = cap();
    // The tip hangs to one side, so the skin cannot be built as a half and its mirror image.
    Shape shape = surface(skin, {.edge = 1.15f, .finest = 0.5f, .symmetric = false});
    shape.paint(CAP).tone([](Vec3 at, Vec3 normal) { return at.y / 7.5f + 0.35f * normal.y; });
    // The same egg that hollows the cap in cap(), grown a little so that it takes in the surface
    // it left. Change one and the other has to follow.
    shape.paint(GILLS, Solid::egg({0, -0.9f, 0}, {4.6f, 2.6f, 4.4f}).grown(0.35f));
    // Seen from the middle: around, up, and their size.
    for (Vec3 dot : {Vec3{-22, 34, 1.25f},
                     {34, 20, 0.95f},
                     {78, 14, 1},
                     {-80, 24, 1},
                     {-128, 40, 1.2f},
                     {160, 30, 1.3f},
                     {118, 16, 0.8f},
                     {8, 58, 0.8f},
                     {-52, 8, 0.7f}}) {
        // Around 0 and up 0 point straight to the front. The angle up is negated because a
        // positive turn about x tips the front down; 34 thus points 34 degrees upwards.
        Vec3 way = Placement::turned(Vec3{radians(-dot.y), radians(dot.x), 0}).direction({0, 0, 1});
        // A ball centred on the surface colours a round patch where it meets the skin, so a dot
        // follows the curve of the cap.
        shape.paint(DOTS, Solid::ball(outermost(skin, way), dot.z));
    }
    // Comes last, since the gills and dots above are given in the cap's own space.
    return shape.place(worn());
}

// ---- clips

// The hat slides over the eyes (1) or back up.
void slide_cap(Pose& pose, float down) {
    // Tilts the brim forward as it moves down and out over the brow. Strengths a little outside 0
    // to 1 are used too: add_butt() goes to 1.15, which is 34.5 degrees.
    pose.turn("cap", {30 * down, 0, 0});
    pose.move("cap", {0, -0.9f * down, 0.9f * down});
}

void yawn(Pose& pose, float strength) {
    pose.size("mouth", {1 + 1.1f * strength, 1 + 2.4f * strength, 1 + strength});
    pose.move("mouth", {0, -0.3f * strength, 0});
}

// Yawns, nods off under its cap, and wakes up with a start.
void add_stay(Creature& mushroom) {
    ClipOptions clip{.name = "stay", .length = 6, .loops = true};
    mushroom.clip(clip, [=](Pose& pose, float t) {
        squash(pose, "body", 1 + 0.018f * wave(t, 0, 3));
        float yawning = bump(t, 0.06f, 0.3f);
        yawn(pose, yawning);
        // The yawn is over at 0.3, before the first nod begins at 0.38. The dip to -0.4 right
        // after the deepest nod is the start with which it wakes.
        float nods = through(
            t, {{0, 0}, {0.38f, 0}, {0.5f, 0.45f}, {0.54f, 0.35f}, {0.7f, 1}, {0.76f, 1}, {0.79f, -0.4f}, {0.86f, 0}});
        pose.turn("head", {13 * nods - 13 * yawning, 0, 5 * wave(t, 0.1f)});
        pose.turn("body", {0, 0, 2.5f * wave(t)});
        // Without the cut at 0, the start would push the cap up off the head. The same dip, with
        // its sign turned, throws the arms out by another 12 degrees two lines below.
        slide_cap(pose, std::max(0.f, nods));
        pose.turn_both("arm_L", {-35 * yawning, 0, 22 * yawning + 5 * wave(t, 0.2f, 3) + 30 * std::max(0.f, -nods)});
        // Yawning and nodding both shut the eyes, and the stronger one counts. They are nearly
        // closed by the first nod already, long before the cap comes down.
        open_eyes(pose, std::min(blink(t, clip, {0.8f, 0.86f}),
                                 1 - 0.88f * std::max(yawning, smooth_step(0.1f, 0.5f, nods))));
    });
}

// Waddles: leans over the foot that stands, and swings the other one round.
void add_steps(Creature& mushroom, const ClipOptions& clip, const Stride& stride, float strength) {
    mushroom.clip(clip, [=](Pose& pose, float t) {
        walk_on(pose, FEET, stride, t);
        float side = wave(t, 0.05f);  // the left foot stands in the first half
        // The feet hang from root and not from body, so the body can sway and bob above them
        // without pulling them off the ground.
        pose.move("body", {0.35f * side, 0.35f * strength * wave(t, 0.1f, 2) + 0.1f, 0});
        pose.turn("body", {4 * strength, 9 * wave(t, 0.25f), -10 * side});
        pose.turn("head", {0, -7 * wave(t, 0.25f), 7 * wave(t, 0.1f)});
        squash(pose, "body", 1 + 0.06f * strength * wave(t, 0.07f, 2));
        slide_cap(pose, 0.12f + 0.14f * strength * wave(t, 0.2f, 2));
        for (float left : {1.f, -1.f}) {
            // The arms swing against each other. In the last angle left * left is 1, so the spread
            // of 16 * strength is mirrored while 6 * side tips both the same way: walking gives
            // 11.2 - 6 * side on the left and -11.2 - 6 * side on the right.
            pose.turn(left > 0 ? "arm_L" : "arm_R",
                      {left * 28 * strength * wave(t, 0.27f), 0, left * (16 * strength - 6 * side * left)});
        }
        open_eyes(pose, blink(t, clip, {0.3f}));
    });
}

// Pulls the cap down and butts.
void add_butt(Creature& mushroom) {
    mushroom.clip({.name = "att01", .length = 0.9f}, [](Pose& pose, float t) {
        float bow = through(t, {{0, 0}, {0.26f, -24}, {0.45f, 44}, {0.54f, 38}, {0.76f, -8}, {1, 0}}, false);
        // The head hangs from the body, so the two turns add up: a bow of 44 makes 26.4 + 30.8 =
        // 57.2 degrees at the head.
        pose.turn("body", {bow * 0.6f, 0, 0});
        pose.turn("head", {bow * 0.7f, 0, 0});
        pose.move("root",
                  {0, 1.3f * flight(t, 0.3f, 0.48f),
                   through(t, {{0, 0}, {0.28f, -0.9f}, {0.46f, 3.6f}, {0.6f, 3.4f}, {0.9f, 0}, {1, 0}}, false)});
        // Crouches before the jump, stretches at 0.36 in the air, and is pressed flat again at
        // 0.48, when flight() comes down.
        squash(pose, "body",
               through(t, {{0, 1}, {0.24f, 0.86f}, {0.36f, 1.12f}, {0.48f, 0.86f}, {0.66f, 1.05f}, {1, 1}}, false));
        slide_cap(pose, through(t, {{0, 0}, {0.22f, 0.5f}, {0.45f, 1}, {0.6f, 1.15f}, {0.85f, -0.1f}, {1, 0}}, false));
        pose.turn_both("arm_L", {through(t, {{0, 0}, {0.25f, -60}, {0.45f, 50}, {0.75f, 10}, {1, 0}}, false), 0,
                                 14 * bump(t, 0, 1)});
        open_eyes(pose, 1 - 0.88f * bump(t, 0.2f, 0.75f));
    });
}

// A sneeze that lifts its hat.
void add_sneeze(Creature& mushroom) {
    mushroom.clip({.name = "att02", .length = 1}, [](Pose& pose, float t) {
        // Above 0 it draws breath and leans back, below 0 it sneezes and is thrown forward. The
        // small step back at 0.18 breaks the breath in two.
        float in = through(t,
                           {{0, 0},
                            {0.12f, 0.5f},
                            {0.18f, 0.4f},
                            {0.36f, 1},
                            {0.42f, 1},
                            {0.48f, -1},
                            {0.66f, -0.7f},
                            {0.85f, 0.15f},
                            {1, 0}},
                           false);
        pose.turn("body", {-13 * in, 0, 0});
        pose.turn("head", {-17 * in, 0, 0});
        squash(pose, "body", 1 + 0.13f * in);
        // The first part opens the mouth for the breath. It is 0 once the sneeze turns the value
        // negative, so the second part has to hold the mouth open through the burst.
        yawn(pose, std::max(0.f, in) * 0.7f + 0.5f * bump(t, 0.42f, 0.62f));
        // Outside 0.44 to 0.74 this is 0, so the cap leaves and lands exactly where it is worn.
        float flies = flight(t, 0.44f, 0.74f);
        pose.move("cap", {0, 3.4f * flies, -1.4f * flies});
        pose.turn("cap", {-26 * flies, 70 * flies, 0});
        pose.move("root", {0, 0, -1.4f * bump(t, 0.44f, 0.95f)});
        pose.turn_both("arm_L", {-30 * in, 0, 25 * std::abs(in)});
        open_eyes(pose, 1 - 0.88f * bump(t, 0.05f, 0.72f));
    });
}

void add_shock(Creature& mushroom) {
    mushroom.clip({.name = "shock", .length = 0.5f}, [](Pose& pose, float t) {
        float hit = through(t, {{0, 0}, {0.18f, 1}, {0.5f, -0.25f}, {0.75f, 0.08f}, {1, 0}}, false);
        pose.turn("body", {-17 * hit, 0, 5 * hit});
        pose.turn("head", {-12 * hit, 0, 0});
        pose.move("root", {0, 0, -1.1f * bump(t, 0, 0.9f)});
        pose.move("cap", {0, 1.8f * flight(t, 0.05f, 0.55f), 0});
        pose.turn("cap", {12 * flight(t, 0.05f, 0.55f), 0, 0});
        pose.turn_both("arm_L", {-40 * hit, 0, 35 * hit});
        yawn(pose, 0.4f * bump(t, 0, 0.8f));
        // Goes above 1, to 1.25, for eyes wider than at rest; the other clips go down from 1.
        open_eyes(pose, 1 + 0.25f * bump(t, 0, 0.8f));
    });
}

// Lies down at last, and its cap sinks over it like a blanket.
void add_die(Creature& mushroom) {
    mushroom.clip({.name = "die", .length = 1.4f}, [](Pose& pose, float t) {
        float falls = through(t, {{0, 0}, {0.16f, -0.12f}, {0.5f, 1}, {0.6f, 0.93f}, {0.7f, 1}, {1, 1}}, false);
        // It falls on its back around a point on the ground, which would put much of its back
        // below the floor, so it is raised by 2.3 on the way. The cut at 0 keeps it from sinking
        // during the small lean forward at the start.
        pose.move("root", {0, 2.3f * std::max(0.f, falls), 2 * falls});
        pose.turn("root", {-84 * falls, 0, 0});
        pose.turn_both("foot_L", {18 * falls, 0, 0});
        squash(pose, "body", 1 - 0.12f * bump(t, 0.46f, 0.64f));
        yawn(pose, 0.8f * bump(t, 0, 0.5f));
        float covers = smooth_step(0.3f, 0.8f, t), up = flight(t, 0.2f, 0.8f);
        // Read after root is posed and before the cap is touched: this is where the falling head
        // carries it.
        Vec3 on_head = pose.at("cap");
        // Begins with the same -84 * falls that the cap gets from root, so it does not jump when
        // it comes loose.
        pose.stand("cap", {mix(-84 * falls, 26.f, covers), 40 * covers, 0});
        // Goes from the head to a fixed spot over the body, in an arc that is 5 units high at its
        // top at 0.5.
        put(pose, "cap", mix(on_head, Vec3{0, 2.1f, -3.6f}, covers) + Vec3{0, 5 * up, 0});
        pose.turn_both("arm_L", {0, 0, 35 * falls - 85 * covers});
        open_eyes(pose, 1 - 0.88f * smooth_step(0.05f, 0.4f, t));
    });
}

}  // namespace

void make_mushroom(const std::filesystem::path& folder) {
    Solid skin = body();
    Creature mushroom("mob_mushroom", make_rig(skin));
    mushroom.sways = {{"tip", 3, 0.35f}, {"tail", 2.6f, 0.3f}};

    Shape flesh = surface(skin, {.edge = 1, .finest = 0.5f});
    flesh.paint(FLESH).tone([](Vec3 at, Vec3 normal) { return 0.1f + at.y / 8 + 0.15f * normal.y; });
    flesh.paint(BLUSH, Solid::egg({2.1f, 4.85f, 2}, {0.58f, 0.38f, 1.3f}).mirrored());
    mushroom.cover(flesh, {"body", "head", "arm_L"});
    Shape foot =
        ball(1, 4).scale({1.05f, 0.72f, 1.45f}).move({1.4f, 0.72f, 0.5f}).paint(FLESH).tone_along({}, {0, 3, 0});
    mushroom.stick(foot, "foot_L");
    mushroom.stick(foot.scale({-1, 1, 1}), "foot_R");
    mushroom.shade();
    // The skin has already been placed on the head, so the point is taken back into the cap's own
    // space. Below 2.4 there the result is 1, above 3.8 it is 0, with a soft change between.
    mushroom.cover(cap_skin(), {"cap", "tip", "tail"}, 1.5f,
                   [](Vec3 at) { return smooth_step(3.8f, 2.4f, (worn().inverse() * at).y); });
    Shape ball_on_top =
        ball(0.95f, 4).move(worn() * Vec3{4.8f, 4.1f, 1.4f}).paint(DOTS).tone_along({0, 9, 0}, {0, 12, 0});
    mushroom.stick(ball_on_top, "tail");
    mushroom.shade();

    mushroom.see(skin, EYE, {.size = {0.66f, 0.86f}, .lid = 0.42f, .lid_paint = "#e9c7a4"_color, .slant = 9});
    Shape lips = ball(1, 3).scale({0.24f, 0.2f, 0.12f}).paint(MOUTH).tone_along({0, -0.2f, 0}, {0, 0.2f, 0});
    // Modelled around the origin and then set on the skin at the same spot as the mouth bone in
    // make_rig(), so that yawn() opens the lips from their middle.
    mushroom.stick(lips.place(on_skin(skin, {0, 4.85f})), "mouth");

    add_stay(mushroom);
    // With 0.58 of the cycle on the ground, the feet overlap and one is always down. The run below
    // has 0.44, less than half, so both are in the air for 0.06 of the cycle twice.
    add_steps(mushroom, {.name = "walk", .length = 1, .loops = true},
              {.length = 6, .lift = 1, .ground = 0.58f, .roll = 22, .sole = 1}, 0.7f);
    add_steps(mushroom, {.name = "run", .length = 0.5f, .loops = true},
              {.length = 9, .lift = 1.7f, .ground = 0.44f, .roll = 30, .sole = 1}, 1.3f);
    add_butt(mushroom);
    add_sneeze(mushroom);
    add_shock(mushroom);
    add_die(mushroom);
    mushroom.save(folder / "data/crow");
}

}  // namespace beasts
