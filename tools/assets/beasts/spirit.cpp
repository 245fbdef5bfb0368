// A will-o'-the-wisp with a garland of marigolds. It comes when it is called, and thinks of itself as a guardian.
#include "assets/beasts/beasts.h"
#include "assets/beasts/creature.h"
#include "assets/kit/forms.h"

namespace beasts {
namespace {

const Paint LIGHT{"#a58be0"_color, "#fbf3ff"_color};
const Paint HANDS{"#b9a2ea"_color, "#fff9ff"_color};
const Paint BLUSH{"#f2a6cf"_color};
const Paint MARIGOLD{"#d9741f"_color, "#ffd257"_color};
const Paint LEAF{"#3f7d4a"_color, "#96c25e"_color};
const Paint SPARK{"#ffd36a"_color, "#fffbe0"_color};

// Only across and up: the depth comes from the skin. The rig and see() both use it, which keeps
// the eyes on their bones.
constexpr Vec2 EYE{1.35f, 9.3f};
// Both the bone and the ball of the hand are put here, so the hand turns around its own middle.
constexpr Vec3 HAND{4.5f, 7.1f, 1.5f};

// Belly, tail and tip melt into one solid, with one radius for each point of a hose. Rig, mesh,
// eyes and mouth are all taken from it, so a change of form carries them along; the other bones
// and the garland have fixed places and need checking.
Solid flame() {
    Solid belly = Solid::egg({0, 8.6f, 0}, {3.7f, 3.9f, 3.5f});
    Solid tail =
        Solid::hose({{0, 6.4f, 0}, {0, 4.2f, -0.3f}, {0, 2.4f, -1.1f}, {0, 1.3f, -2.4f}}, {2.8f, 1.7f, 0.9f, 0.2f});
    Solid tip =
        Solid::hose({{0, 11, -0.2f}, {0, 13, -0.7f}, {0, 14.7f, -2}, {0, 15, -3.2f}}, {2.3f, 1.2f, 0.6f, 0.15f});
    return belly.blend(tail, 1.2f).blend(tip, 1.2f);
}

// Parents are added before their children. Only the left hand is given; mirror() has to come last,
// since it makes hand_R from what is there.
Rig make_rig(const Solid& skin) {
    Rig rig;
    rig.add("root", "", {});
    rig.add("body", "root", {0, 6.2f, 0});
    rig.add("top", "body", {0, 8, 0});
    rig.add("tip", "top", {0, 12, -0.4f}, Vec3{0, 15, -2.8f});
    add_eyes(rig, "top", skin, EYE);
    rig.add("mouth", "top", on_skin(skin, {0, 8.2f}).origin);
    rig.add("hand_L", "body", HAND);
    rig.add("tail1", "body", {0, 4.8f, -0.2f});
    rig.add("tail2", "tail1", {0, 2.7f, -0.9f}, Vec3{0, 1.3f, -2.3f});
    rig.mirror();
    return rig;
}

// Flowers on a string, around the neck that it doesn't have.
Shape garland() {
    constexpr int FLOWERS = 11;
    Shape shape;
    for (int i = 0; i < FLOWERS; ++i) {
        // The half step leaves a gap in front for the pendant: the first and the last flower are
        // 16 degrees to either side of it. The string hangs low in front and high behind, as with
        // flower 5, at half a turn, which lies at y 7.4.
        float turn = TAU * (float(i) + 0.5f) / FLOWERS, low = 0.9f * std::cos(turn);
        Vec3 place{3.55f * std::sin(turn), 6.5f - low, 3.45f * std::cos(turn)};
        // Each flower is shaded from its own centre, so `place` is copied into the function.
        shape.add(ball(0.82f, 3).scale({1, 0.8f, 1}).move(place).paint(MARIGOLD).tone([=](Vec3 at, Vec3 n) {
            return 0.35f + 0.5f * n.y + 0.5f * (at.y - place.y);
        }));
    }
    // The one in front hangs a little lower, between two leaves.
    Shape pendant = ball(1.05f, 3).scale({1, 0.9f, 0.8f}).move({0, 4.6f, 3.5f}).paint(MARIGOLD);
    shape.add(pendant.tone([](Vec3, Vec3 n) { return 0.55f + 0.45f * n.y; }));
    for (float side : {1.f, -1.f}) {
        shape.add(ball(0.8f, 2)
                      .scale({1.1f, 0.32f, 0.5f})
                      .turn({0, 0, side * -28})
                      .move({side * 1.3f, 4.7f, 3.3f})
                      .paint(LEAF));
    }
    return shape;
}

// ---- clips

void drift(Pose& pose, float t, int times) {
    // All clips keep 0.8 as the height of rest. Here it swings between 0.1 and 1.5, so the float
    // does not sink below where the model was built.
    pose.move("root", {0, 0.8f + 0.7f * wave(t, 0, times), 0});
    squash(pose, "top", 1 + 0.03f * wave(t, 0.12f, times));
    // The second joint swings wider and at another moment than the first, which makes the tail
    // ripple instead of wagging like a stick.
    pose.turn("tail1", {0, 0, 8 * wave(t, 0.2f, times)});
    pose.turn("tail2", {0, 0, 14 * wave(t, 0.35f, times)});
    pose.move_both("hand_L", {0, 0.4f * wave(t, 0.3f, times), 0});
}

// Keeps watch to both sides, very seriously.
void add_stay(Creature& spirit) {
    ClipOptions clip{.name = "stay", .length = 4, .loops = true};
    spirit.clip(clip, [=](Pose& pose, float t) {
        drift(pose, t, 2);
        // Times are parts of the clip: of its 4 seconds it looks to one side from 0.48 to 1.2,
        // then to the other. The last key is back at 0, as the loop needs.
        pose.turn("top", {2 * wave(t, 0.1f, 2),
                          through(t, {{0, 0}, {0.12f, 24}, {0.3f, 24}, {0.42f, -22}, {0.62f, -22}, {0.74f, 0}}), 0});
        open_eyes(pose, blink(t, clip, {0.1f, 0.4f, 0.86f}));
    });
}

// `lean` is in degrees and bends the whole spirit. The tail joints add their share to what they
// inherit: at 30 these are 24 and 18 more, so the end trails by 72, while the tip bends back by
// 21.
void add_flight(Creature& spirit, const ClipOptions& clip, float lean) {
    spirit.clip(clip, [=](Pose& pose, float t) {
        drift(pose, t, 1);
        pose.turn("body", {lean, 0, 5 * wave(t, 0.1f)});
        pose.turn("tail1", {lean * 0.8f, 0, 0});
        pose.turn("tail2", {lean * 0.6f, 0, 0});
        pose.turn("tip", {-lean * 0.7f, 0, 6 * wave(t, 0.3f)});
        pose.move_both("hand_L", {-0.4f, -0.4f, -0.06f * lean});
        open_eyes(pose, blink(t, clip, {0.5f}));
    });
}

// Gathers its light in both hands and throws it.
void add_throw(Creature& spirit) {
    spirit.clip({.name = "att01", .length = 0.9f}, [](Pose& pose, float t) {
        // A smooth_step with its edges swapped falls instead of rising. So `gathers` is full from
        // 0.28 to 0.38 and gone at 0.46, while the throw already starts at 0.36 and the two flow
        // into each other.
        float gathers = smooth_step(0.02f, 0.28f, t) * smooth_step(0.46f, 0.38f, t), throws = bump(t, 0.36f, 0.8f);
        pose.move("root", {0, 0.8f + 0.8f * gathers, -1.6f * gathers + 3 * throws});
        pose.turn("body", {-18 * gathers + 24 * throws, 0, 0});
        // Gathering brings each hand from x 4.5 to 1.3, nearly together before the chest; the
        // throw then sends them 5 forward.
        pose.move_both("hand_L",
                       {-3.2f * gathers - 2.4f * throws, 4.2f * gathers + 0.6f * throws, gathers + 5 * throws});
        squash(pose, "top", 1 + 0.14f * gathers - 0.1f * throws);
        pose.size("mouth", Vec3{1, 1, 1} * (1 + 1.4f * throws));
        open_eyes(pose, 1 - 0.7f * gathers);
    });
}

// Whirls round with its hands out.
void add_whirl(Creature& spirit) {
    spirit.clip({.name = "att02", .length = 1}, [](Pose& pose, float t) {
        float out = bump(t, 0.1f, 0.9f);
        pose.move("root", {0, 0.8f + 1.6f * out, 3.4f * bump(t, 0.25f, 0.85f)});
        // Two full turns, so that it ends facing the way it began.
        pose.turn("body", {10 * out, 720 * smooth_step(0.12f, 0.82f, t), 0});
        pose.move_both("hand_L", {2 * out, 0.6f * out, -1.2f * out});
        squash(pose, "top", 1 + 0.1f * out);
        open_eyes(pose, 1 - 0.88f * bump(t, 0.15f, 0.85f));
    });
}

void add_shock(Creature& spirit) {
    spirit.clip({.name = "shock", .length = 0.5f}, [](Pose& pose, float t) {
        // Thrown back within 0.08 seconds, then it swings past the middle twice, less each time,
        // and ends at rest.
        float hit = through(t, {{0, 0}, {0.16f, 1}, {0.5f, -0.2f}, {0.75f, 0.1f}, {1, 0}}, false);
        pose.move("root", {0, 0.8f, -1.8f * hit});
        pose.turn("body", {-22 * hit, 0, 8 * hit});
        squash(pose, "top", 1 - 0.16f * hit);
        open_eyes(pose, 1 - 0.88f * bump(t, 0, 0.9f));
    });
}

// Burns down to a little glow that lies on its flowers.
void add_die(Creature& spirit) {
    // Nothing returns to its start here: the last moment is the pose in which it stays lying.
    spirit.clip({.name = "die", .length = 1.4f}, [](Pose& pose, float t) {
        float sinks = smooth_step(0.1f, 0.7f, t), small = 1 - 0.5f * smooth_step(0.2f, 0.85f, t);
        // From 0.8 above the ground down to 2.6 below the built height, which brings the pendant's
        // lower edge from 3.65 to about 1.
        pose.move("root", {0, 0.8f * (1 - sinks) - 2.6f * sinks, 0});
        pose.turn("body", {0, 200 * sinks, 9 * wave(t, 0, 3) * (1 - sinks)});
        pose.size("top", {1, small, 1});
        // Sunk by 2.6, the tail's end at y 1.3 would be under the ground. Folded back by 62
        // degrees it lies behind the body instead.
        pose.turn("tail1", {62 * sinks, 0, 0});
        pose.move_both("hand_L", {-0.6f * sinks, -2.6f * sinks, 0.8f * sinks});
        open_eyes(pose, 1 - 0.88f * smooth_step(0.05f, 0.4f, t));
    });
}

}  // namespace

void make_spirit(const std::filesystem::path& folder) {
    Solid skin = flame();
    Creature spirit("mob_spirit", make_rig(skin));
    spirit.sways = {{"tip", 2.6f, 0.3f}, {"tail1", 2.2f, 0.35f}, {"tail2", 1.8f, 0.3f}};

    Shape light = surface(skin, {.edge = 0.95f, .finest = 0.5f});
    // Brightest at the height of the belly, y 8.8, and darker by 0.13 for each unit above or
    // below.
    light.paint(LIGHT).tone([](Vec3 at, Vec3 n) { return 1.05f - 0.13f * std::abs(at.y - 8.8f) + 0.2f * n.z; });
    light.paint(BLUSH, Solid::egg({2.3f, 8.1f, 3}, {0.65f, 0.42f, 1.6f}).mirrored());
    // The flame bends over several bones, so it is covered; garland and hands are stiff and stick
    // to one bone each.
    spirit.cover(light, {"body", "top", "tip", "tail1", "tail2"}, 1.4f);
    spirit.stick(garland(), "body");
    Shape hand = ball(0.95f, 4).scale({0.9f, 1, 1.1f}).move(HAND).paint(HANDS).tone([](Vec3, Vec3 n) {
        return 0.6f + 0.4f * n.y;
    });
    spirit.stick(hand, "hand_L");
    // scale() changes `hand` itself, so the left one has to be stuck first. The minus mirrors its
    // place as well, since the hand was already moved to HAND.
    spirit.stick(hand.scale({-1, 1, 1}), "hand_R");
    spirit.shade({.reach = 3, .from_above = 0.15f, .ground = false});

    spirit.shine(
        ball(0.55f, 3).move({0, 15.1f, -3.4f}).paint(SPARK).tone([](Vec3, Vec3 n) { return 0.6f + 0.4f * n.y; }),
        {"tip"});
    spirit.see(skin, EYE,
               {.size = {0.62f, 0.95f},
                .iris = {"#6a4fb0"_color, "#3a2a5e"_color},
                .lid = 0.16f,
                .lid_paint = "#c7b2ee"_color,
                .slant = -6});
    // The corners are 0.2 higher than the middle, a small smile. It lies around the mouth bone at
    // y 8.2, so in the throw it grows from its centre.
    spirit.stick(line_on(skin, {{-0.42f, 8.3f}, {0, 8.1f}, {0.42f, 8.3f}}, 0.1f, "#6a3f7c"_color), "mouth");

    add_stay(spirit);
    add_flight(spirit, {.name = "walk", .length = 1.4f, .loops = true}, 12);
    add_flight(spirit, {.name = "run", .length = 0.8f, .loops = true}, 30);
    add_throw(spirit);
    add_whirl(spirit);
    add_shock(spirit);
    add_die(spirit);
    spirit.save(folder / "data/crow");
}

}  // namespace beasts
