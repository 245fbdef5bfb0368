// A paper lantern that came loose at some feast and has been too shy to ask for the way back.
#include "assets/beasts/beasts.h"
#include "assets/beasts/creature.h"
#include "assets/kit/forms.h"

namespace beasts {
namespace {

const Paint LIGHT{"#e8641c"_color, "#ffd65c"_color};
const Paint PAPER{"#e8b48a"_color, "#fff3da"_color};
const Paint RED{"#a23a3c"_color, "#e2684a"_color};
const Paint WOOD{"#5f3d33"_color, "#b37a4c"_color};
const Paint BLUSH{"#f07a4a"_color};
const Paint GOLD{"#c98a35"_color, "#ffd877"_color};

// Bottom and top ring of the paper. The rig, the lid and the foot are measured from these, but
// belly() has its centre typed in as 9.3, halfway between them, and must be moved by hand if they
// change.
constexpr float LOW = 5.2f, HIGH = 13.4f;
// Shared by the arm's bones and its paper strip, so that the strip folds where the bones bend.
constexpr Vec3 SHOULDER{4.2f, 9.4f, 0.6f}, ELBOW{6.1f, 6.7f, 1.2f}, WRIST{6.3f, 3.8f, 2.4f};
constexpr Vec2 EYE{1.45f, 9.8f};

// The paper as if it were smooth.
Solid belly() { return Solid::egg({0, 9.3f, 0}, {4.65f, 5.4f, 4.65f}); }

Rig make_rig() {
    Rig rig;
    rig.add("root", "", {});
    rig.add("frame", "root", {0, LOW, 0});
    // Starts at the bottom ring, so that fold() lowers the paper towards its foot and not towards
    // its middle. The foot itself hangs from frame and keeps its size.
    rig.add("paper", "frame", {0, LOW, 0});
    rig.add("face", "paper", {0, 8, 0}, Vec3{0, HIGH, 0});
    rig.add("lid", "face", {0, HIGH, 0}, Vec3{0, 15.6f, 0});
    add_eyes(rig, "face", belly(), EYE);
    rig.add("mouth", "face", on_skin(belly(), {0, 9}).origin);
    rig.add("arm_L", "paper", SHOULDER);
    rig.add("elbow_L", "arm_L", ELBOW);
    rig.add("hand_L", "elbow_L", WRIST, WRIST + Vec3{0, -1.3f, 0.5f});
    rig.add("tail1", "frame", {0, 4.6f, 0});
    rig.add("tail2", "tail1", {0, 3.4f, 0});
    rig.add("tail3", "tail2", {0, 2.2f, 0}, Vec3{0, 0.9f, 0});
    // Needs the left arm to be complete: arm_R, elbow_R and hand_R, which the clips and
    // make_lantern name, are entered nowhere else.
    rig.mirror();
    return rig;
}

// Folds from ring to ring.
Shape paper() {
    constexpr int FOLDS = 8;
    std::vector<Vec2> outline{{0, LOW}};
    std::vector<float> tones{0};
    for (int i = 0; i <= 2 * FOLDS; ++i) {
        // Even steps are valleys, drawn in by 0.24 and darker by 0.28; odd ones are ridges. At i =
        // 8 the angle is 0, so the radius is 4.2 + 0.45 - 0.24 = 4.41 at height 9.3, the widest
        // valley. The angle stops at 0.86 of a quarter turn, which leaves an opening of about 1.13
        // at both ends for lid and foot to cover.
        float up = float(i) / (2 * FOLDS), angle = mix(-0.86f, 0.86f, up) * PI / 2, valley = i % 2 ? 0.f : 1.f;
        outline.push_back({4.2f * std::cos(angle) + 0.45f - 0.24f * valley, mix(LOW, HIGH, up)});
        tones.push_back(0.05f + std::cos(angle) * std::cos(angle) - 0.28f * valley);
    }
    outline.push_back({0, HIGH});
    tones.push_back(0);
    Shape shape = lathe(outline, 20).crease(25).paint(LIGHT);
    return shape.tone([&](Vec3 at, Vec3) {
        // The first and last of the 19 tones belong to the middle points that close the ends, at
        // the same heights as the outer rings. So LOW maps to 1/18, the second tone, and HIGH to
        // 17/18, the last but one. Height 9.3 gives 0.5, the tone of the middle valley. Without
        // this shift the shadows would slip off the folds.
        return spread(tones,
                      1 / float(tones.size() - 1) + (at.y - LOW) / (HIGH - LOW) * (1 - 2 / float(tones.size() - 1)));
    });
}

Shape lid() {
    Shape shape = lathe({{0, HIGH - 0.3f},
                         {2.1f, HIGH - 0.3f},
                         {3, HIGH - 0.15f},
                         {2.95f, HIGH + 0.15f},
                         {1.6f, HIGH + 0.75f},
                         {0.75f, HIGH + 1.5f},
                         {0, HIGH + 1.6f}},
                        8);
    shape.crease(35).paint(RED).tone([](Vec3 at, Vec3 n) { return 0.15f + 0.3f * n.y + (at.y - HIGH) * 0.4f; });
    // Painted and toned before it joins the lid, so that it keeps its gold. The ring's centre line
    // comes down to HIGH + 1.48, below the lid's top at HIGH + 1.6, so the handle is rooted in the
    // lid.
    Shape handle = ring(0.62f, 0.16f, 14, 6).turn({90, 0, 0}).move({0, HIGH + 2.1f, 0}).paint(GOLD);
    return shape.add(handle.tone([](Vec3, Vec3 n) { return 0.5f + 0.5f * n.y; }));
}

Shape foot() {
    // The upper edge reaches 0.1 into the paper and is wider than its lowest ring, which hides the
    // open end.
    Shape shape =
        lathe({{0, LOW - 0.75f}, {1.3f, LOW - 0.75f}, {1.9f, LOW - 0.45f}, {2, LOW + 0.1f}, {0, LOW + 0.1f}}, 12);
    return shape.crease(35).paint(WOOD).tone([](Vec3, Vec3 n) { return 0.45f + 0.4f * n.y; });
}

Shape tails() {
    Shape shape;
    for (int i = 0; i < 5; ++i) {
        // Odd strips are short, pale and further out; even ones are long and red. As five is odd,
        // the last strip and the first are both red neighbours.
        float turn = TAU * float(i) / 5, out = i % 2 ? 0.9f : 0.75f;
        Vec3 way{std::sin(turn), 0, std::cos(turn)}, low = way * (out + 0.35f);
        auto line = curve(
            {way * out + Vec3{0, 4.6f, 0}, way * (out + 0.2f) + Vec3{0, 3, 0}, low + Vec3{0, i % 2 ? 1.3f : 0.5f, 0}},
            6);
        shape.add(ribbon(line, {0.8f, 1, 1.15f}, way, 1).thicken(0.09f).paint(i % 2 ? PAPER : RED));
    }
    return shape;
}

// A folded strip of paper with a mitten at its end.
Shape arm() {
    std::vector<Vec3> line;
    for (int i = 0; i <= 14; ++i) {
        float along = float(i) / 14;
        // At i = 7 along is exactly 0.5, and the second half begins at ELBOW itself, so the two
        // halves meet without a gap.
        Vec3 at = along < 0.5f ? mix(SHOULDER, ELBOW, along * 2) : mix(ELBOW, WRIST, along * 2 - 1);
        // Every other point is pushed outwards and the rest inwards, by 0.21 in x, which makes the
        // zigzag. The ends, 0 and 14, are both even and go inwards.
        line.push_back(at + Vec3{0.75f, 0.35f, 0} * (i % 2 ? 0.28f : -0.28f));
    }
    Shape shape = ribbon(line, {1.35f}, {0.9f, 0.4f, 0}, 1).thicken(0.1f).crease(20).paint(PAPER);
    return shape.tone([](Vec3 at, Vec3 n) { return 0.5f + 0.5f * n.x + 0.03f * at.y; });
}

Shape mitten() {
    Shape shape = ball(1, 4).scale({0.55f, 1.1f, 1}).move(WRIST + Vec3{0, -0.8f, 0.3f});
    shape.add(ball(1, 3).scale({0.3f, 0.55f, 0.36f}).turn({40, 0, 0}).move(WRIST + Vec3{-0.1f, -0.4f, 1.1f}));
    return shape.paint(PAPER).tone([](Vec3 at, Vec3 n) { return 0.7f + 0.3f * n.y + 0.1f * (at.y - 4); });
}

// ---- clips

// As lanterns are put away: ring on ring. 1 is as tall as it can be.
void fold(Pose& pose, float height) {
    // Gets wider as it gets lower: a height of 0.3 gives a width of 1.175. The lid is a descendant
    // of paper and would be flattened with it, so it is stretched by 1 / 0.3 to keep its
    // thickness. Height must therefore stay above 0; the lowest used here is 0.3, in add_die.
    pose.size("paper", {1 + 0.25f * (1 - height), height, 1 + 0.25f * (1 - height)});
    pose.size("lid", {1, 1 / height, 1});
}

void raise_hands(Pose& pose, Vec3 left, float share, Vec3 bend = {1, -0.6f, 0.3f}) {
    for (float side : {1.f, -1.f}) {
        std::string hand = side > 0 ? "hand_L" : "hand_R";
        // Blends from where the hand is now, so root, frame and paper have to be posed first, and
        // a second call goes on from the result of the first. The target is given for the left
        // hand; the right one gets it with x flipped.
        pose.reach(hand, mix(pose.at(hand), {left.x * side, left.y, left.z}, share),
                   Vec3{bend.x * side, bend.y, bend.z});
    }
}

// Over the eyes; a bit lower, and it can look.
void hide_face(Pose& pose, float share, float peeps = 0) {
    // A full peep lowers the hands from 1.1 above the face bone to 0.2 below it, which frees the
    // eyes while the hands stay in front.
    raise_hands(pose, pose.at("face", {1.5f, 1.1f - 1.3f * peeps, 5.7f}), share, {0.8f, -0.6f, 0.9f});
    for (const char* hand : {"hand_L", "hand_R"}) {
        // The sixth letter of the name is the side, and the two hands turn opposite ways about y.
        pose.stand(hand, {-160 * share, hand[5] == 'L' ? 80 * share : -80 * share, 0});
        pose.size(hand, Vec3{1, 1, 1} * (1 + 0.35f * share));
    }
}

void drift(Pose& pose, float t, int times) {
    // For clips that loop, times has to be a whole number, or the end would not meet the
    // beginning.
    pose.move("root", {0, 0.5f * wave(t, 0, times), 0});
    fold(pose, 1 + 0.025f * wave(t, 0.1f, times));
}

// Hides whenever it believes that it is seen, and peeps whether you still look.
void add_stay(Creature& lantern) {
    ClipOptions clip{.name = "stay", .length = 6, .loops = true};
    lantern.clip(clip, [=](Pose& pose, float t) {
        drift(pose, t, 2);
        // A smooth_step with its edges swapped falls instead of rising. In this clip of 6 seconds
        // the hands are fully up from 3 s to 4.8 s, and the peep lies wholly within that time.
        float hides = smooth_step(0.42f, 0.5f, t) * smooth_step(0.88f, 0.8f, t),
              peeps = smooth_step(0.62f, 0.67f, t) * smooth_step(0.78f, 0.74f, t);
        pose.turn("frame", {3 * wave(t, 0.1f) + 6 * hides,
                            through(t, {{0, 0},
                                        {0.08f, 22},
                                        {0.18f, 22},
                                        {0.28f, -20},
                                        {0.36f, -20},
                                        {0.44f, 0},
                                        {0.5f, -9},
                                        {0.8f, -9},
                                        {0.9f, 0}}),
                            3 * wave(t, 0.2f)});
        pose.turn_both("arm_L", {6 * wave(t, 0.1f, 2), 0, 7 + 5 * wave(t, 0.15f, 2)});
        hide_face(pose, hides, peeps);
        // The lower value wins, so a blink still shows while the eyes are open. Hidden eyes shut
        // to 0.12, and a full peep brings them back to 1.
        open_eyes(pose, std::min(blink(t, clip, {0.09f, 0.3f, 0.92f}), 1 - 0.88f * hides * (1 - peeps)));
    });
}

// Leans into the way it goes; its arms and tails come after.
void add_glide(Creature& lantern, const ClipOptions& clip, float lean) {
    lantern.clip(clip, [=](Pose& pose, float t) {
        drift(pose, t, 1);
        pose.turn("frame", {lean + 4 * wave(t, 0.2f), 0, 5 * wave(t, 0.1f)});
        for (const char* tail : {"tail1", "tail2", "tail3"}) {
            // The three tails are chained, so their turns add up: with a lean of 9 they bend 6.3
            // degrees each, 18.9 at the last one, on top of the frame. The later phases make them
            // trail the body.
            pose.turn(tail, {lean * 0.7f + 7 * wave(t, 0.3f), 0, 6 * wave(t, 0.35f)});
        }
        pose.turn_both("arm_L", {lean * 1.6f + 8 * wave(t, 0.25f), 0, 12 + 6 * wave(t, 0.2f)});
        pose.turn_both("elbow_L", {lean * 0.8f, 0, 8 * wave(t, 0.35f)});
        open_eyes(pose, blink(t, clip, {0.4f}));
    });
}

// Shuts its eyes and claps at whatever is there.
void add_clap(Creature& lantern) {
    lantern.clip({.name = "att01", .length = 0.9f}, [](Pose& pose, float t) {
        float back = bump(t, 0, 0.42f), claps = smooth_step(0.32f, 0.45f, t) * smooth_step(0.85f, 0.6f, t);
        pose.move("root",
                  {0, 0.7f * back, through(t, {{0, 0}, {0.26f, -1.6f}, {0.45f, 3.4f}, {0.6f, 3}, {1, 0}}, false)});
        pose.turn("frame", {-16 * back + 20 * claps, 0, 0});
        fold(pose, 1 + 0.1f * back - 0.12f * bump(t, 0.4f, 0.62f));
        raise_hands(pose, pose.at("frame", {8.5f, 6.5f, 0.5f}), smooth_step(0.02f, 0.24f, t) * smooth_step(1, 0.75f, t),
                    {1, 0, -0.5f});
        // Takes over from the line above: the hands first go wide to 8.5, then sweep in to 0.7
        // from the middle. Swapping the two calls would pull them apart at the moment of the clap.
        raise_hands(pose, pose.at("frame", {0.7f, 4.2f, 9}), claps, {1, 0, -0.2f});
        open_eyes(pose, 1 - 0.88f * bump(t, 0.16f, 0.74f));
    });
}

// Takes a deep breath, and all its light comes out at once.
void add_burst(Creature& lantern) {
    lantern.clip({.name = "att02", .length = 1.1f}, [](Pose& pose, float t) {
        // Breath in is above 0 and breath out below. A small puff out comes first, the chest is
        // full from 0.4 to 0.45, and the burst follows at 0.52.
        float air =
            through(t, {{0, 0}, {0.1f, -0.25f}, {0.4f, 1}, {0.45f, 1}, {0.52f, -0.8f}, {0.72f, 0.2f}, {1, 0}}, false);
        float wide = 1 + 0.26f * air;
        pose.size("paper", {wide, 1 + 0.1f * air, wide});
        // Undoes the width that the lid inherits from the paper: at full breath the paper is 1.26
        // wide and the lid is scaled by about 0.79. The stretch in height is left in.
        pose.size("lid", {1 / wide, 1, 1 / wide});
        pose.move("lid", {0, 1.6f * flight(t, 0.44f, 0.7f), 0});
        // Cut off at 0, so that breathing out does not push the lantern below its resting height.
        pose.move("root", {0, 1.2f * std::max(0.f, air), 1.8f * bump(t, 0.4f, 0.9f)});
        pose.turn("frame", {-12 * air, 0, 3 * bump(t, 0.2f, 0.48f) * wave(t, 0, 18)});
        pose.turn_both("arm_L", {0, 0, 55 * std::abs(air)});
        pose.size("mouth", Vec3{1, 1, 1} * (1 + 1.2f * bump(t, 0.42f, 0.7f)));
        open_eyes(pose, 1 - 0.88f * bump(t, 0.12f, 0.75f));
    });
}

void add_shock(Creature& lantern) {
    lantern.clip({.name = "shock", .length = 0.5f}, [](Pose& pose, float t) {
        float hit = through(t, {{0, 0}, {0.16f, 1}, {0.5f, -0.2f}, {0.75f, 0.1f}, {1, 0}}, false);
        pose.move("root", {0, 0.8f * hit, -1.6f * hit});
        pose.turn("frame", {-20 * hit, 0, 8 * hit});
        fold(pose, 1 - 0.2f * hit);
        // Comes after the frame is turned and the paper folded, because it aims at where the face
        // is by then.
        hide_face(pose, bump(t, 0.02f, 0.98f));
        open_eyes(pose, 1 - 0.88f * bump(t, 0, 0.9f));
    });
}

// Sinks down and folds up, ring on ring, with its hat on top.
void add_die(Creature& lantern) {
    lantern.clip({.name = "die", .length = 1.5f}, [](Pose& pose, float t) {
        float sinks = through(t, {{0, 0}, {0.12f, -0.2f}, {0.55f, 1}, {1, 1}}, false),
              folds = smooth_step(0.42f, 0.85f, t);
        // Lands the foot just above the floor: its underside is at 5.2 - 0.75 = 4.45, and 4.4 is
        // taken away. The dip to -0.2 at the start lifts it by 0.88 first.
        pose.move("root", {0, -4.4f * sinks, 0});
        pose.turn("frame", {0, 0, 7 * wave(t, 0, 2) * (1 - smooth_step(0.3f, 0.6f, t))});
        fold(pose, 1 - 0.7f * folds + 0.05f * bump(t, 0.82f, 1));
        pose.turn("lid", {0, 0, -11 * folds});
        float lies = smooth_step(0.2f, 0.55f, t);
        // The tails would hang through the floor once the body is down, so they are raised a
        // little and laid nearly flat.
        pose.move("tail1", {0, 1.2f * lies, 0});
        pose.turn("tail1", {84 * lies, 0, 0});
        pose.turn("tail3", {6 * lies, 0, 0});
        // The target is a fixed spot near the floor and not one carried by the frame, so the hands
        // stay there while the body folds.
        raise_hands(pose, {7.4f, 0.85f, 2.6f}, smooth_step(0.12f, 0.5f, t), {1, 1, 0});
        pose.turn_both("hand_L", {-60 * folds, 0, 0});
        open_eyes(pose, 1 - 0.88f * smooth_step(0.05f, 0.35f, t));
    });
}

}  // namespace

void make_lantern(const std::filesystem::path& folder) {
    Creature lantern("mob_lantern", make_rig());
    lantern.sways = {{"tail1", 2.2f, 0.35f}, {"tail2", 2, 0.3f}, {"tail3", 1.8f, 0.3f}, {"lid", 4, 0.3f}};
    lantern.stick(lid(), "lid");
    lantern.stick(foot(), "frame");
    lantern.hang(tails(), {"tail1", "tail2", "tail3"}, 0.6f);
    lantern.hang(arm(), {"arm_L", "elbow_L"}, 0.5f);
    lantern.hang(arm().scale({-1, 1, 1}), {"arm_R", "elbow_R"}, 0.5f);
    lantern.stick(mitten(), "hand_L");
    lantern.stick(mitten().scale({-1, 1, 1}), "hand_R");
    lantern.shade({.reach = 3, .from_above = 0.2f, .ground = false});

    Shape light = paper();
    for (float side : {1.f, -1.f}) {
        light.paint(BLUSH, Solid::egg({side * 2.5f, 8.9f, 3.7f}, {0.7f, 0.4f, 1.8f}));
    }
    lantern.shine(light, {"paper", "face"}, 1.5f);
    // Must use the same belly() and EYE as make_rig(), or the eyes would sit off their bones.
    lantern.see(belly(), EYE, {.size = {0.66f, 0.9f}, .lid = 0.22f, .lid_paint = "#f0a444"_color, .slant = 16});
    lantern.stick(line_on(belly(), {{-0.32f, 8.75f}, {0, 8.62f}, {0.32f, 8.75f}}, 0.1f), "mouth");
    add_stay(lantern);
    add_glide(lantern, {.name = "walk", .length = 1.6f, .loops = true}, 9);
    add_glide(lantern, {.name = "run", .length = 0.8f, .loops = true}, 24);
    add_clap(lantern);
    add_burst(lantern);
    add_shock(lantern);
    add_die(lantern);
    lantern.save(folder / "data/crow");
}

}  // namespace beasts
