// A fox that carries its own light. It knows how well that suits it.
#include "assets/beasts/beasts.h"
#include "assets/beasts/blades.h"
#include "assets/beasts/creature.h"

namespace beasts {
namespace {

const Paint COAT{"#b0482f"_color, "#f4a45c"_color};
const Paint CREAM{"#e9c9a0"_color, "#fff3dc"_color};
const Paint SOCKS{"#45304f"_color, "#7a4a5e"_color};
const Paint INK{"#3b2a30"_color};
const Paint FRAME{"#6d4831"_color, "#b98250"_color};
const Paint LIGHT{"#ff9a2a"_color, "#ffe07a"_color};

// Both the eye bones and the eyes themselves are placed from this; they have to agree, or the eyes
// would close about the wrong point.
constexpr Vec2 EYE{1.02f, 8.75f};
// The knees of hind legs look back, the wrists of forelegs forward.
const std::vector<Foot> WALK{
    {"paw_L", {0, 0, 1}}, {"toe_R", {0, 0, -1}, 0.25f}, {"paw_R", {0, 0, 1}, 0.5f}, {"toe_L", {0, 0, -1}, 0.75f}};
// The hind paws follow each other closely, then the forepaws. With each paw down for 0.29 of the
// clip, as the run has it, the pairs cover 0.38 and 0.39 of it, and the fox is in the air for the
// rest.
const std::vector<Foot> GALLOP{
    {"toe_L", {0, 0, -1}}, {"toe_R", {0, 0, -1}, 0.09f}, {"paw_L", {0, 0, 1}, 0.44f}, {"paw_R", {0, 0, 1}, 0.54f}};
// From the hips to the tip. The bones, the skin of the tail and the lantern are all built from
// these points, so a change here moves them together.
const std::vector<Vec3> TAIL{{0, 6.2f, -3.6f}, {0, 5.6f, -5.8f}, {0, 6.9f, -7.8f}, {0, 9.2f, -8}, {0, 10.9f, -6.7f}};

// Legs and ears are made on the left, where x is above 0, and mirrored. The higher the last number
// of a blend, the softer the joint: 1 where the neck grows out of the back, 0.35 at the ears.
Solid trunk() {
    Solid fore = Solid::hose({{1, 5.1f, 1.8f}, {1.1f, 2.8f, 2.2f}, {1.1f, 0.85f, 1.9f}}, {1.05f, 0.6f, 0.5f})
                     .blend(Solid::egg({1.1f, 0.5f, 2.2f}, {0.62f, 0.5f, 0.85f}), 0.3f);
    Solid hind = Solid::hose({{1.05f, 5.1f, -2.3f}, {1.2f, 2.7f, -3.1f}, {1.2f, 0.85f, -2.6f}}, {1.35f, 0.65f, 0.5f})
                     .blend(Solid::egg({1.2f, 0.5f, -2.3f}, {0.62f, 0.5f, 0.85f}), 0.3f);
    Solid head = Solid::egg({0, 8.6f, 3.9f}, {2.05f, 1.75f, 1.75f})
                     .blend(Solid::limb({0, 8.1f, 4.6f}, {0, 7.75f, 6.5f}, 1.05f, 0.45f), 0.9f)
                     .blend(Solid::limb({1.3f, 8, 3.9f}, {2.5f, 7.7f, 3.6f}, 0.9f, 0.25f).mirrored(), 0.5f);
    Solid ear = Solid::hose({{1.1f, 9.6f, 3.5f}, {1.65f, 11.3f, 3.2f}, {1.95f, 12.3f, 3}}, {0.95f, 0.6f, 0.12f});
    return Solid::hose({{0, 5.9f, 1.6f}, {0, 6, -0.4f}, {0, 5.9f, -2.2f}}, {1.75f, 1.4f, 1.65f})
        .blend(Solid::limb({0, 6.2f, 1.9f}, {0, 8, 3.1f}, 1.5f, 1.2f), 1)
        .blend(head, 0.5f)
        .blend(ear.mirrored(), 0.35f)
        .blend(fore.mirrored(), 0.6f)
        .blend(hind.mirrored(), 0.6f);
}

// Parents come before their children, and the eyes after the head that carries them. The mirror
// comes last: it makes the right ear and legs from the left ones, and the clips use both.
Rig make_rig(const Solid& skin) {
    Rig rig;
    rig.add("root", "", {});
    rig.add("body", "root", {0, 5.9f, -0.3f});
    rig.add("chest", "body", {0, 6, 0.2f}, Vec3{0, 6, 2});
    rig.add("neck", "chest", {0, 6.6f, 2.2f});
    rig.add("head", "neck", {0, 8, 3.1f}, Vec3{0, 8.2f, 6});
    add_eyes(rig, "head", skin, EYE);
    rig.add("ear_L", "head", {1.2f, 9.9f, 3.4f}, Vec3{1.95f, 12.3f, 3});
    rig.add("hips", "body", {0, 6, -0.8f}, Vec3{0, 6, -3});
    for (size_t i = 0; i + 1 < TAIL.size(); ++i) {
        std::string number = std::to_string(i + 1);
        // Five points make four bones: tail1 runs from point 0 to 1 and hangs on the hips, tail2
        // from 1 to 2 and hangs on tail1, and so on to the tip.
        rig.add("tail" + number, i ? "tail" + std::to_string(i) : "hips", TAIL[i], TAIL[i + 1]);
    }
    // Begins at the tip and points straight down, just as the frame and the glow are moved there,
    // so the lantern swings about its hook.
    rig.add("lantern", "tail4", TAIL[4], TAIL[4] + Vec3{0, -2, 0});
    rig.add("arm_L", "chest", {1, 5.1f, 1.8f});
    // The wrist lies ahead of the arm and the paw, at z 2.5 against 1.8 and 1.9. The heel lies
    // behind its neighbours, at -3.3 against -2.3 and -2.6. Those are the ways in which WALK and
    // GALLOP bend the legs.
    rig.add("wrist_L", "arm_L", {1.1f, 2.8f, 2.5f});
    rig.add("paw_L", "wrist_L", {1.1f, 0.8f, 1.9f}, Vec3{1.1f, 0.4f, 2.8f});
    rig.add("thigh_L", "hips", {1.05f, 5.1f, -2.3f});
    rig.add("heel_L", "thigh_L", {1.2f, 2.7f, -3.3f});
    rig.add("toe_L", "heel_L", {1.2f, 0.8f, -2.6f}, Vec3{1.2f, 0.4f, -1.7f});
    rig.mirror();
    return rig;
}

Shape coat(const Solid& skin) {
    Shape shape = surface(skin, {.edge = 0.95f, .finest = 0.5f});
    // Dark at the feet and light at the ears: on skin that faces sideways the tone is 0 at height
    // 2.5 and 1 at 11.5. The paints below go over this coat, each just inside its solid, so the
    // coat has to come first.
    shape.paint(COAT).tone([](Vec3 at, Vec3 n) { return (at.y - 2.5f) / 9 + 0.25f * n.y; });
    // Throat and chest, muzzle and cheeks.
    shape.paint(CREAM, Solid::limb({0, 4.9f, 3.4f}, {0, 6.9f, 3.6f}, 1.1f, 1.2f));
    shape.paint(
        CREAM,
        Solid::egg({0, 7.1f, 5.6f}, {2.2f, 0.95f, 2}).blend(Solid::ball({2.3f, 7.5f, 3.9f}, 0.95f).mirrored(), 0.5f));
    shape.paint(CREAM, Solid::hose({{1.2f, 9.9f, 4.3f}, {1.75f, 11.5f, 3.8f}}, {0.45f, 0.2f}).mirrored());
    shape.paint(SOCKS, Solid::block({0, 1.2f, 0}, {6, 2.9f, 12}));
    return shape;
}

Shape tail() {
    Shape shape = tube(curve(TAIL, 13), {0.7f, 1.25f, 1.55f, 1.2f, 0.45f}, 9).crease(180);
    return shape.paint({"#c25a35"_color, "#ffd9a0"_color}).tone([](Vec3 at, Vec3 n) {
        return (at.y - 5) / 7 + 0.15f * n.y;
    });
}

// Hangs from the tip of the tail.
Shape frame() {
    Shape shape = tube({{0, 0.2f, 0}, {0, -0.7f, 0}}, {0.12f}, 6);
    // The outline of the roof runs from top to bottom, that of the base below it from bottom to
    // top. Hence the roof alone is flipped, to face outwards like the rest.
    shape.add(lathe({{0, -0.45f}, {0.2f, -0.5f}, {0.85f, -0.95f}, {0.8f, -1.2f}, {0, -1.2f}}, 12).flip());
    shape.add(lathe({{0, -3.6f}, {0.5f, -3.6f}, {0.75f, -3.3f}, {0, -3.3f}}, 12));
    return shape.paint(FRAME).tone([](Vec3, Vec3 n) { return 0.5f + 0.4f * n.y; }).move(TAIL[4]);
}

Shape glow() {
    // Reaches from -3.35 to -1.15, a little into the base, whose top is at -3.3, and into the
    // roof, whose underside is at -1.2, so that no gap shows.
    Shape shape = lathe({{0.7f, -3.35f}, {1.2f, -2.9f}, {1.42f, -2.25f}, {1.2f, -1.6f}, {0.72f, -1.15f}}, 14)
                      .crease(180)
                      .paint(LIGHT);
    // Brightest in the middle, at -2.3, and almost 0 at both ends. The tone reads heights below
    // the hook, so it must come before the move to the tip.
    return shape.tone([](Vec3 at, Vec3) { return 1 - std::abs(at.y + 2.3f) / 1.2f; }).move(TAIL[4]);
}

// ---- clips

// Bends the whole tail: up and to its left.
void curl_tail(Pose& pose, float up, float left = 0) {
    // Each bone hangs on the one before, so the turns add up: 3 degrees here lift the tip by 12.
    for (const char* bone : {"tail1", "tail2", "tail3", "tail4"}) {
        pose.turn(bone, {up, left, 0});
    }
}

// Whatever the tail does.
void hang_lantern(Pose& pose) { pose.stand("lantern", {0, 0, 0}); }

// Lifts a paw, and turns to see how its light shines today.
void add_stay(Creature& fox) {
    ClipOptions clip{.name = "stay", .length = 6, .loops = true};
    fox.clip(clip, [=](Pose& pose, float t) {
        // A smooth step with its limits swapped falls instead of rising. The product is a window:
        // up from 0.34 to 0.44, 1 until 0.66, down to 0 at 0.78. The paw's window ends at 0.32,
        // before this one opens.
        float admires = smooth_step(0.34f, 0.44f, t) * smooth_step(0.78f, 0.66f, t);
        float lifts = smooth_step(0.05f, 0.12f, t) * smooth_step(0.32f, 0.26f, t);
        // Three breaths in six seconds. The waves in a looping clip run a whole number of times,
        // or it would jump where it starts again.
        pose.move("body", {0, 0.07f * wave(t, 0, 3), 0});
        pose.size("chest", Vec3{1, 1, 1} * (1 + 0.015f * wave(t, 0, 3)));
        pose.turn("chest", {0, 7 * admires, -3 * lifts});
        // Chest, neck and head share the look back: 7, 34 and 42 degrees make 83, more than one
        // joint could bend without tearing the skin.
        pose.turn("neck", {-4 * admires, 34 * admires - 8 * lifts, 0});
        pose.turn("head", {3 * wave(t, 0.1f, 2) - 8 * admires + 6 * lifts, 42 * admires - 10 * lifts, -8 * admires});
        curl_tail(pose, 3 * wave(t, 0.1f, 2), 7 * wave(t, 0, 2) + 9 * admires);
        pose.turn("ear_L", {0, 0, -16 * (bump(t, 0.2f, 0.23f) + bump(t, 0.56f, 0.59f))});
        pose.turn("ear_R", {0, 0, 16 * bump(t, 0.86f, 0.89f)});
        // Plants all four paws after the body has moved. The lifted paw is set afterwards, since
        // this would put it back on the ground.
        stand_on(pose, WALK);
        set_foot(pose, WALK[0], {0, 1.5f * lifts, 0.9f * lifts}, 45 * lifts);
        // Whichever shuts the eyes more wins: a blink still closes them while he admires his light
        // with eyes 0.6 open.
        open_eyes(pose, std::min(blink(t, clip, {0.06f, 0.36f, 0.7f, 0.9f}), 1 - 0.4f * admires));
        // Comes after all turns of the body and the tail, because it sets the lantern upright
        // against whatever they add up to.
        hang_lantern(pose);
    });
}

void add_walk(Creature& fox) {
    ClipOptions clip{.name = "walk", .length = 0.56f, .loops = true};
    fox.clip(clip, [=](Pose& pose, float t) {
        pose.move("body", {0, -0.25f + 0.13f * wave(t, 0.1f, 2), 0});
        pose.turn("body", {1.5f * wave(t, 0.05f, 2), 0, 2 * wave(t)});
        // Hips and chest turn against each other, 6 degrees against 5, so the spine winds with the
        // steps while the head stays nearly straight.
        pose.turn("hips", {0, 6 * wave(t, 0.1f), 3 * wave(t, 0.1f)});
        pose.turn("chest", {0, -5 * wave(t, 0.1f), 0});
        pose.turn("neck", {3 * wave(t, 0.15f, 2), 4 * wave(t, 0.1f), 0});
        pose.turn("head", {-5 - 3 * wave(t, 0.2f, 2), 0, -2 * wave(t)});
        curl_tail(pose, 2 * wave(t, 0.2f, 2), -6 * wave(t, 0.3f));
        // A cycle of 7.28 in 0.56 seconds makes a pace of 13 a second; change one number alone and
        // the pace changes. With the paws a quarter apart and down for 0.56 of the time, at least
        // two of them carry him.
        walk_on(pose, WALK, {.length = 7.28f, .lift = 1.3f, .ground = 0.56f, .roll = 40, .sole = 0.6f}, t);
        open_eyes(pose, blink(t, clip, {0.2f}));
        hang_lantern(pose);
    });
}

// The back bends and stretches, and the tail flies behind.
void add_run(Creature& fox) {
    ClipOptions clip{.name = "run", .length = 0.4f, .loops = true};
    fox.clip(clip, [=](Pose& pose, float t) {
        float gathers = wave(t, 0.62f);  // hind legs come forward, forelegs go back
        pose.move("body", {0, -0.2f + 0.55f * wave(t, 0.05f, 2), 0});
        pose.turn("body", {-7 * wave(t, 0.1f), 0, 0});
        // Hips and chest turn opposite ways. Gathered, they stand at -18 and 10 degrees and the
        // back is round; stretched, at 12 and -10, and it is hollow.
        pose.turn("hips", {-15 * gathers - 3, 0, 0});
        pose.turn("chest", {10 * gathers, 0, 0});
        pose.turn("neck", {14 - 8 * gathers, 0, 0});
        pose.turn("head", {-14 + 5 * wave(t, 0.2f), 0, 0});
        pose.turn_both("ear_L", {-28, 0, 0});
        // One after the other these add up to about 64 degrees, which lay the raised end of the
        // tail backwards.
        pose.turn("tail2", {-16, 0, 0});
        pose.turn("tail3", {-30, 0, 0});
        pose.turn("tail4", {-18 + 8 * wave(t, 0.3f), 0, 0});
        // Here 15.2 in 0.4 seconds makes 38 a second, almost three times the walk.
        walk_on(pose, GALLOP, {.length = 15.2f, .lift = 2.1f, .ground = 0.29f, .roll = 55, .sole = 0.6f}, t);
        hang_lantern(pose);
    });
}

// Crouches, wiggles, and lands with both paws.
void add_pounce(Creature& fox) {
    fox.clip({.name = "att01", .length = 0.9f}, [](Pose& pose, float t) {
        // The crouch is released between 0.27 and 0.34, while the leap begins at 0.28, so he
        // pushes off as he rises. A second, lower hop from 0.58 to 0.78 takes him home.
        float crouch = smooth_step(0, 0.16f, t) * smooth_step(0.34f, 0.27f, t), air = flight(t, 0.28f, 0.46f),
              back = flight(t, 0.58f, 0.78f);
        float stretch = through(t, {{0, 0}, {0.27f, 0}, {0.37f, 1}, {0.47f, 0.2f}, {0.6f, 0}, {1, 0}}, false);
        // He shifts back by 1, is 4.6 ahead just when the leap ends at 0.46, stays there for the
        // blow, and is back at 0 when the second hop lands.
        pose.move("root", {0, 2.6f * air + 1.1f * back,
                           through(t, {{0, 0}, {0.22f, -1}, {0.46f, 4.6f}, {0.57f, 4.6f}, {0.78f, 0}, {1, 0}}, false)});
        // The wiggle is multiplied by the crouch, so it dies away as he jumps. The second dip,
        // from 0.44 to 0.66, takes up the landing.
        pose.move("body", {0.2f * crouch * wave(t, 0, 16), -1.7f * crouch - 1.2f * bump(t, 0.44f, 0.66f), 0});
        pose.turn("body", {9 * crouch - 16 * stretch + 14 * bump(t, 0.4f, 0.62f), 0, 0});
        pose.turn("hips", {0, 0, 6 * crouch * wave(t, 0.02f, 16)});
        pose.turn("neck", {-10 * crouch + 20 * bump(t, 0.38f, 0.6f), 0, 0});
        pose.turn("head", {-6 * crouch, 0, 0});
        pose.turn_both("ear_L", {-34 * (crouch + stretch), 0, 0});
        stand_on(pose, WALK);
        for (const Foot& foot : WALK) {
            bool fore = foot.bone.starts_with("paw");
            // At full stretch the forepaws reach 2.4 ahead and 1.7 up, the hind ones 2 back. As
            // the stretch returns to 0, all of them are on their places again.
            set_foot(pose, foot, fore ? Vec3{0, 1.7f * stretch, 2.4f * stretch} : Vec3{0, 0.5f * stretch, -2 * stretch},
                     (fore ? -30.f : 50.f) * stretch);
        }
        open_eyes(pose, 1 - 0.4f * crouch);
        hang_lantern(pose);
    });
}

// Whirls round, and the lantern hits.
void add_swing(Creature& fox) {
    fox.clip({.name = "att02", .length = 1}, [](Pose& pose, float t) {
        // Ends at 360, which looks like 0, so the next clip can start without a turn back. Most of
        // the way is made in two hops; between them, from 0.5 to 0.62, he turns by just 30
        // degrees.
        float turn = through(t, {{0, 0}, {0.18f, -28}, {0.5f, 205}, {0.62f, 235}, {0.9f, 360}, {1, 360}}, false);
        float up = flight(t, 0.22f, 0.5f) + 0.6f * flight(t, 0.62f, 0.9f);
        pose.move("root", {0, 1.5f * up, 2 * bump(t, 0.2f, 0.95f)});
        pose.turn("root", {0, turn, 0});
        pose.move("body", {0, -0.7f * (bump(t, 0, 0.24f) + bump(t, 0.46f, 0.64f)), 0});
        pose.turn("chest", {0, 14 * bump(t, 0.2f, 0.6f), 0});
        pose.turn("hips", {0, -14 * bump(t, 0.2f, 0.6f), 0});
        float hits = bump(t, 0.3f, 0.66f);
        // Three bones with 26 degrees each swing the end of the tail out by 78, and the lantern
        // with it.
        for (const char* bone : {"tail2", "tail3", "tail4"}) {
            pose.turn(bone, {-26 * hits, 0, 0});
        }
        pose.size("lantern", Vec3{1, 1, 1} * (1 + 0.7f * bump(t, 0.38f, 0.62f)));
        stand_on(pose, WALK);
        open_eyes(pose, 1 - 0.5f * hits);
        hang_lantern(pose);
    });
}

void add_shock(Creature& fox) {
    fox.clip({.name = "shock", .length = 0.5f}, [](Pose& pose, float t) {
        // Thrown back to 1 at once, then past rest to -0.2 and 0.1 before it settles, like a
        // spring. All that is multiplied by it ends at 0.
        float hit = through(t, {{0, 0}, {0.16f, 1}, {0.5f, -0.2f}, {0.75f, 0.1f}, {1, 0}}, false);
        pose.move("body", {0, -0.7f * hit, -1 * hit});
        pose.turn("body", {-7 * hit, 0, 0});
        pose.turn("neck", {-16 * hit, 0, 8 * hit});
        pose.turn_both("ear_L", {-40 * hit, 0, -18 * hit});
        curl_tail(pose, 8 * hit);
        stand_on(pose, WALK);
        open_eyes(pose, 1 - 0.88f * bump(t, 0, 0.8f));
        hang_lantern(pose);
    });
}

// Lies down, lays its tail round itself, and turns the light low.
void add_die(Creature& fox) {
    fox.clip({.name = "die", .length = 1.6f}, [](Pose& pose, float t) {
        // The three overlap: he is still sinking when his head begins to turn at 0.3, and sighs
        // once he nearly lies. The first two stay at 1, so the clip ends in this pose and does not
        // return.
        float knees = smooth_step(0.08f, 0.4f, t), rests = smooth_step(0.3f, 0.8f, t), sighs = bump(t, 0.72f, 1);
        // Brings the body from 5.9 down to 2.8.
        pose.move("body", {0, -3.1f * knees, 0});
        pose.turn("body", {10 * bump(t, 0.05f, 0.45f), 0, 7 * rests});
        squash(pose, "chest", 1 + 0.05f * sighs);
        pose.turn("chest", {0, 16 * rests, 0});
        pose.turn("hips", {0, -22 * rests, 0});
        pose.turn("neck", {-14 * bump(t, 0, 0.35f) + 40 * rests, 34 * rests, 0});
        pose.turn("head", {8 * rests, 36 * rests, 10 * rests});
        pose.turn_both("ear_L", {-20 * rests, 0, -26 * rests});
        const Vec3 round[]{{1.9f, 1.7f, -5.2f}, {4.1f, 1.4f, -4.5f}, {4.9f, 1.2f, -2.2f}, {4.5f, 1.1f, 0.2f}};
        for (int i = 0; i < 4; ++i) {
            // From the root of the tail to its end, since each bone aims from where the one before
            // has left it. The places lead round his left side to the front, ever closer to the
            // ground.
            point(pose, "tail" + std::to_string(i + 1), round[i], rests);
        }
        // The lantern lies down here, so it is aimed like the tail and not hung upright as in the
        // other clips.
        point(pose, "lantern", {3, 0.9f, 3.4f}, rests);
        pose.size("lantern", Vec3{1, 1, 1} * (1 - 0.3f * rests));
        for (const Foot& foot : WALK) {
            bool fore = foot.bone.starts_with("paw");
            // The paws slide forward while the body sinks, and the legs fold under it. This sets
            // all four, so no call to plant them is needed.
            set_foot(pose, foot, Vec3{0, 0, fore ? 1.6f * knees : 1.9f * knees}, 0);
        }
        open_eyes(pose, 1 - 0.88f * smooth_step(0.2f, 0.6f, t));
    });
}

}  // namespace

// One solid serves for the eye bones, the coat and the eyes, so they fit. The order matters: what
// is to be shaded is added before `shade`, while glow, eyes and nose come after it and keep clear
// of its shadows.
void make_fox(const std::filesystem::path& folder) {
    Solid skin = trunk();
    Creature fox("mob_fox", make_rig(skin));
    fox.sways = {{"ear_L", 5, 0.35f},   {"ear_R", 5, 0.35f},   {"tail1", 2.6f, 0.4f},  {"tail2", 2.4f, 0.4f},
                 {"tail3", 2.3f, 0.4f}, {"tail4", 2.2f, 0.4f}, {"lantern", 1.8f, 0.2f}};
    fox.cover(
        coat(skin),
        {"body", "chest", "neck", "head", "ear_L", "hips", "arm_L", "wrist_L", "paw_L", "thigh_L", "heel_L", "toe_L"},
        0.8f);
    // Covered apart from the body, so that the tail bends with its own bones and does not pull at
    // the skin of the hips.
    fox.cover(tail(), {"tail1", "tail2", "tail3", "tail4"}, 1.2f);
    fox.stick(frame(), "lantern");
    fox.shade();
    fox.shine(glow(), {"lantern"});

    fox.see(skin, EYE, {.size = {0.56f, 0.7f}, .lid = 0.3f, .lid_paint = "#c9683c"_color, .slant = -8});
    fox.stick(ball(0.36f, 3).scale({1.1f, 0.85f, 0.8f}).move({0, 7.95f, 6.85f}).paint(INK), "head");
    add_stay(fox);
    add_walk(fox);
    add_run(fox);
    add_pounce(fox);
    add_swing(fox);
    add_shock(fox);
    add_die(fox);
    fox.save(folder / "data/crow");
}

}  // namespace beasts
