// An elephant calf with lotus leaves for ears, and what it likes to wear.
#include "assets/beasts/beasts.h"
#include "assets/beasts/blades.h"
#include "assets/beasts/creature.h"

namespace beasts {
namespace {

const Paint SKIN{"#7a6a9c"_color, "#d3c1dd"_color};
const Paint PALE{"#d9b0b5"_color, "#f6dcd4"_color};
const Paint NAILS{"#e5cfae"_color, "#fff1d8"_color};
const Paint LEAF{"#4c7c4a"_color, "#b6d272"_color};
const Paint RIM{"#c4cf80"_color, "#f3efb6"_color};
const Paint HAIR{"#5b4866"_color, "#7d6688"_color};
const Paint RED{"#a23a3c"_color, "#d9604a"_color};
const Paint BRASS{"#b27a30"_color, "#ffd978"_color};
const Paint OCHRE{"#b97a2c"_color, "#f2bd58"_color};
const Paint PETALS{"#f07a5e"_color, "#ffd0b0"_color};

// What it looks like without clothes. Patterns lie on its back and sides.
struct Coat {
    // Names the mesh, and for the coats in MORE_COATS also the model and its file.
    std::string name;
    Paint skin, leaf, rim, pattern;
    std::vector<Vec3> spots;  // where, on the left
    float size = 0;
};
// Has no spots, so its pattern is never painted and just repeats the skin.
const Coat LOTUS{"chang_body", SKIN, LEAF, RIM, SKIN, {}};
const std::vector<Coat> MORE_COATS{
    {"chang_dapple",
     {"#b08a6a"_color, "#fbe9cf"_color},
     {"#b05a3a"_color, "#f2a85c"_color},
     {"#d98a4a"_color, "#ffd9a0"_color},
     {"#96603f"_color, "#c98d5c"_color},
     {{1.5f, 5.2f, -0.4f}, {2.1f, 3.9f, -1.7f}, {0.9f, 5.3f, -2.3f}, {2, 3.6f, 0.4f}, {1, 7, 2.4f}, {1.3f, 4.4f, -3}},
     0.72f},
    {"chang_night",
     {"#33386e"_color, "#7d8fd0"_color},
     {"#5a3f8a"_color, "#b08ad8"_color},
     {"#d9b04a"_color, "#fff0b0"_color},
     {"#e0ac3f"_color, "#fff2b8"_color},
     {{0, 5.8f, -0.6f},
      {1.4f, 5.2f, -1.4f},
      {2.2f, 4, -0.6f},
      {1.6f, 4.4f, -2.7f},
      {2, 3.2f, -1.8f},
      {0.7f, 7.3f, 2.4f},
      {0.2f, 5.5f, -2.6f},
      {1.9f, 4.6f, 0.5f}},
     0.36f}};

constexpr Vec2 EYE{1.25f, 5.35f};
// From the face to the tip. head() lays the flesh along these points, make_rig() makes a bone
// between each two neighbours, and hide() paints the last one pale. Five points give trunk1 to
// trunk4, and those names are written out in put_on() and the clips, so a change in number has to
// be made there too.
const std::vector<Vec3> TRUNK{{0, 4.7f, 4.2f}, {0, 3.6f, 5.2f}, {0, 2.6f, 5.7f}, {0, 2.2f, 6.5f}, {0, 2.7f, 7.2f}};
// The foot bones are the front feet, the toe bones the hind ones. They follow each other a quarter
// of the cycle apart, so no two do the same at once.
const std::vector<Foot> WALK{
    {"foot_L", {0, 0, 1}}, {"toe_R", {0, 0, 1}, 0.25f}, {"foot_R", {0, 0, 1}, 0.5f}, {"toe_L", {0, 0, 1}, 0.75f}};
// Here the feet go in pairs: the hind ones 0.1 apart, then the front ones from 0.45 on.
const std::vector<Foot> GALLOP{
    {"toe_L", {0, 0, 1}}, {"toe_R", {0, 0, 1}, 0.1f}, {"foot_L", {0, 0, 1}, 0.45f}, {"foot_R", {0, 0, 1}, 0.55f}};

// Around the neck, a bit slanted.
Placement neck() { return Placement::turned(Vec3{radians(52), 0, 0}).at({0, 4.2f, 1.35f}); }
// In the middle of the left ear, which looks forward.
Placement ear() {
    // The two cross products take from the outward direction whatever part runs along front, so
    // the axes stand square to each other. The leaf's face looks along front, and its notch, at
    // -z, points back to the head.
    Vec3 front = normalized(Vec3{0.34f, 0.2f, 0.9f}),
         out = normalized(cross(front, cross({0.92f, 0.16f, -0.3f}, front)));
    return {cross(front, out), front, out, Vec3{1.7f, 5.7f, 2} + out * 2.1f};
}

Solid head() {
    return Solid::egg({0, 5.1f, 2.9f}, {2.2f, 2.05f, 2})
        .blend(Solid::ball({0, 6.2f, 2.7f}, 1.35f), 0.8f)
        .blend(Solid::hose(curve(TRUNK, 9), {1.05f, 0.85f, 0.68f, 0.58f, 0.62f}), 0.7f);
}

// The whole body and not the nose, which belongs to head(). Legs are made on the left and mirrored
// before they are blended in; the egg and the head lie across the middle and need no mirror.
Solid trunk() {
    Solid fore = Solid::limb({1.2f, 2.7f, 0.8f}, {1.3f, 0.85f, 1}, 1.15f, 0.95f)
                     .blend(Solid::drum({1.3f, 0.7f, 1.1f}, 1, 1, 0.35f), 0.3f);
    Solid hind = Solid::limb({1.2f, 2.7f, -2.2f}, {1.3f, 0.85f, -2.2f}, 1.25f, 0.95f)
                     .blend(Solid::drum({1.3f, 0.7f, -2.1f}, 1, 1, 0.35f), 0.3f);
    return Solid::egg({0, 3.7f, -0.8f}, {2.3f, 2.05f, 2.7f})
        .blend(fore.mirrored(), 0.5f)
        .blend(hind.mirrored(), 0.5f)
        .blend(head(), 0.5f);
}

Rig make_rig(const Solid& skin) {
    Rig rig;
    rig.add("root", "", {});
    rig.add("Bip01", "root", {0, 3.4f, -0.7f});
    rig.add("Bip01_Spine", "Bip01", {0, 3.7f, -0.4f}, Vec3{0, 4, 1});
    rig.add("Bip01_Neck", "Bip01_Spine", {0, 4.2f, 1});
    rig.add("Bip01_Head", "Bip01_Neck", {0, 4.6f, 1.7f}, Vec3{0, 5.2f, 4});
    add_eyes(rig, "Bip01_Head", skin, EYE);
    // The first bone hangs on the head, each other on the one before it, so a turn of trunk1
    // carries the rest along.
    for (size_t i = 0; i + 1 < TRUNK.size(); ++i) {
        rig.add("trunk" + std::to_string(i + 1), i ? "trunk" + std::to_string(i) : "Bip01_Head", TRUNK[i],
                TRUNK[i + 1]);
    }
    rig.add("ear_L", "Bip01_Head", {1.75f, 5.7f, 2.5f}, ear().origin + ear().z * 2);
    rig.add("Bip01_Pelvis", "Bip01", {0, 3.6f, -1}, Vec3{0, 3.6f, -3});
    rig.add("tail", "Bip01_Pelvis", {0, 4.2f, -3.2f}, Vec3{0, 2.6f, -4.2f});
    rig.add("bell", "Bip01_Neck", neck() * Vec3{0, 0, 2}, Vec3{0, 1.4f, 3});
    rig.add("arm_L", "Bip01_Spine", {1.2f, 2.9f, 0.8f});
    rig.add("wrist_L", "arm_L", {1.25f, 1.75f, 1.15f});
    rig.add("foot_L", "wrist_L", {1.3f, 0.55f, 1}, Vec3{1.3f, 0.2f, 1.6f});
    rig.add("thigh_L", "Bip01_Pelvis", {1.2f, 2.9f, -2.2f});
    rig.add("heel_L", "thigh_L", {1.25f, 1.75f, -1.85f});
    rig.add("toe_L", "heel_L", {1.3f, 0.55f, -2.2f}, Vec3{1.3f, 0.2f, -1.6f});
    // Only left limbs are added above. The right ones that the feet, the ears and the sways ask
    // for come from here, so a new left bone has to go before this line.
    rig.mirror();
    return rig;
}

Shape hide(const Solid& skin, const Coat& coat) {
    Shape shape = surface(skin, {.edge = 0.85f, .finest = 0.55f});
    shape.paint(coat.skin);
    for (Vec3 spot : coat.spots) {
        shape.paint(coat.pattern, Solid::ball(spot, coat.size).mirrored());
    }
    // Height and the way the surface faces add up: the back at 5.75 gets about 0.98, the belly at
    // 1.65 about 0.08.
    shape.tone([](Vec3 at, Vec3 n) { return at.y / 9 + 0.22f * n.y + 0.12f; });
    shape.paint(PALE, Solid::ball(TRUNK.back() + Vec3{0, 0.3f, 0.2f}, 0.55f));
    for (float z : {1.05f, -2.15f}) {
        for (float turn : {-38.f, 0.f, 38.f}) {
            Vec3 way = Placement::turned(Vec3{0, radians(turn), 0}).direction({0, 0, 1});
            shape.paint(NAILS, Solid::ball(Vec3{1.3f, 0.28f, z} + way * 1.05f, 0.32f).mirrored());
        }
    }
    return shape.paint("#eba39a"_color, Solid::egg({1.75f, 4.6f, 4}, {0.5f, 0.34f, 1}).mirrored());
}

Shape tail(const Paint& skin) {
    Shape shape = tube(curve({{0, 4.3f, -3}, {0, 3.8f, -3.8f}, {0, 2.9f, -4.1f}}, 5), {0.3f, 0.2f}, 6)
                      .paint(skin)
                      .tone_along({0, 0, 0}, {0, 7, 0});
    return shape.add(tube({{0, 3, -4.1f}, {0, 2.6f, -4.2f}, {0, 2.1f, -4.3f}}, {0.16f, 0.38f, 0.05f}, 6).paint(HAIR))
        .crease(180);
}

Shape tuft() {
    Shape shape;
    for (float side : {-0.35f, 0.f, 0.4f}) {
        shape.add(tube(curve({{side * 0.5f, 7.3f, 2.9f}, {side, 7.9f, 3}, {side * 1.8f, 8.2f, 3.4f}}, 4),
                       {0.2f, 0.16f, 0.04f}, 5));
    }
    return shape.paint(HAIR).crease(180).tone_along({0, 7.2f, 0}, {0, 8.3f, 0});
}

Shape collar() {
    // Toned before it is tilted, so the light falls on the ring's own upper side.
    Shape shape =
        ring(2, 0.24f, 20, 6).scale({1, 1, 0.95f}).paint(RED).tone([](Vec3, Vec3 n) { return 0.5f + 0.5f * n.y; });
    return shape.place(neck());
}

Shape bell() {
    Shape shape =
        lathe({{0, 0}, {0.5f, -0.15f}, {0.85f, -0.3f}, {0.7f, 0.1f}, {0.6f, 0.6f}, {0.32f, 0.95f}, {0, 1}}, 12)
            .crease(50);
    shape.add(ball(0.24f, 2).move({0, -0.3f, 0})).paint(BRASS).tone([](Vec3 at, Vec3 n) {
        return 0.3f + 0.4f * at.y + 0.3f * n.z;
    });
    return shape.move(neck() * Vec3{0, 0, 2.15f} + Vec3{0, -0.95f, 0.15f});
}

// A thick ring of cloth with two ends.
Shape scarf() {
    Shape shape = ring(2.05f, 0.55f, 20, 8).scale({1, 1, 0.95f}).rough(0.12f, 0.9f);
    shape.place(neck());
    for (float side : {0.3f, 1.f}) {
        // 1.2 and 1.6 make a distance of 2, so both ends start on the ring. From there they part:
        // side 0.3 ends at height 1.1, side 1 at 1.45 and further out.
        auto line = curve({neck() * Vec3{1.2f, 0, 1.6f}, Vec3{1.5f + 0.4f * side, 2.2f, 2.9f},
                           Vec3{1.5f + 0.9f * side, 0.95f + side * 0.5f, 2.6f}},
                          6);
        shape.add(blade(line, {0.7f, 1.1f, 1.25f, 1.2f}, 0.3f, {0.3f, 0.2f, 1}));
    }
    return shape.crease(70).paint(OCHRE).tone([](Vec3 at, Vec3 n) { return 0.35f + 0.4f * n.y + 0.08f * at.y; });
}

// Behind the ear.
Shape flower() {
    Shape shape;
    for (int i = 0; i < 10; ++i) {
        // Odd petals are long and low, even ones short and steep: tips at 1.35 out and 0.25 up
        // against 0.97 and 0.75.
        float out = i % 2 ? 1.f : 0.72f, up = i % 2 ? 0.25f : 0.75f;
        auto line = curve({{0, 0, 0.1f}, {0, 0.1f + up * 0.4f, 0.7f * out}, {0, up, 1.35f * out}}, 4);
        shape.add(blade(line, {0.3f, 0.85f, 0.8f, 0.1f}, 0.16f, {0, 1, 0}).turn({0, 36 * float(i), 0}));
    }
    shape.paint(PETALS).add(ball(0.36f, 3).scale({1, 0.7f, 1}).move({0, 0.35f, 0}).paint(BRASS));
    return shape.turn({34, 0, -32}).move({1.5f, 7, 3.1f});
}

// ---- clips

void curl_trunk(Pose& pose, float up) {
    // Each bone turns on top of the one before, so 34 makes 136 degrees at the tip.
    for (const char* bone : {"trunk1", "trunk2", "trunk3", "trunk4"}) {
        pose.turn(bone, {-up, 0, 0});
    }
}

void flap_ears(Pose& pose, float forward) { pose.turn_both("ear_L", {0, -forward, 0}); }

// Sniffs here and there.
void add_stay(Creature& chang) {
    ClipOptions clip{.name = "stay", .length = 5, .loops = true};
    chang.clip(clip, [=](Pose& pose, float t) {
        // Every wave in this clip runs a whole number of times, so that the last frame meets the
        // first.
        pose.move("Bip01", {0, 0.06f * wave(t, 0, 3), 0});
        pose.turn("Bip01_Head",
                  {3 * wave(t, 0.1f, 2),
                   through(t, {{0, 0}, {0.12f, 20}, {0.3f, 20}, {0.42f, -18}, {0.6f, -18}, {0.74f, 0}}), 0});
        for (const char* bone : {"trunk1", "trunk2", "trunk3"}) {
            pose.turn(bone, {5 * wave(t, 0.1f, 3), 7 * wave(t, 0.05f, 2), 0});
        }
        pose.turn("trunk4", {-14 * wave(t, 0.3f, 6), 0, 0});
        flap_ears(pose, 16 * (bump(t, 0.3f, 0.42f) + bump(t, 0.76f, 0.86f) + bump(t, 0.84f, 0.94f)));
        pose.turn("tail", {0, 0, 22 * wave(t, 0, 3)});
        // The feet come after the body, here and in the other clips: they hang on its bones, and a
        // later move of the body would carry them off the ground.
        stand_on(pose, WALK);
        open_eyes(pose, blink(t, clip, {0.13f, 0.44f, 0.8f}));
    });
}

void add_walk(Creature& chang) {
    ClipOptions clip{.name = "walk", .length = 0.5f, .loops = true};
    chang.clip(clip, [=](Pose& pose, float t) {
        pose.move("Bip01", {0.12f * wave(t), -0.12f + 0.12f * wave(t, 0.05f, 2), 0});
        pose.turn("Bip01", {0, 0, 4 * wave(t)});
        // Takes back 3 of the body's 4 degrees of roll, so that the head stays nearly level.
        pose.turn("Bip01_Neck", {4 * wave(t, 0.15f, 2), 0, -3 * wave(t)});
        pose.turn("Bip01_Head", {-3, 4 * wave(t, 0.2f), 0});
        pose.turn("trunk1", {5 * wave(t, 0.2f, 2), 9 * wave(t, 0.3f), 0});
        pose.turn("trunk2", {0, 8 * wave(t, 0.4f), 0});
        flap_ears(pose, 6 * wave(t, 0.1f, 2));
        pose.turn("tail", {-20, 0, 20 * wave(t, 0.1f)});
        walk_on(pose, WALK, {.length = 7, .lift = 0.8f, .ground = 0.5f, .roll = 18, .sole = 0.5f}, t);
        open_eyes(pose, blink(t, clip, {0.3f}));
    });
}

// Gallops with its ears for sails.
void add_run(Creature& chang) {
    ClipOptions clip{.name = "run", .length = 0.3f, .loops = true};
    chang.clip(clip, [=](Pose& pose, float t) {
        pose.move("Bip01", {0, 0.45f + 0.5f * wave(t, 0.1f, 2), 0});
        pose.turn("Bip01", {-9 * wave(t, 0.12f), 0, 0});
        // Almost half a cycle away from the turn of the whole body, so hips and chest go opposite
        // ways and the back bends.
        pose.turn("Bip01_Pelvis", {-9 * wave(t, 0.6f), 0, 0});
        pose.turn("Bip01_Neck", {6 * wave(t, 0.2f), 0, 0});
        pose.turn("Bip01_Head", {-8, 0, 0});
        curl_trunk(pose, 15 + 7 * wave(t, 0.25f));
        flap_ears(pose, -14 + 16 * wave(t, 0.15f));
        pose.turn("tail", {-62, 0, 0});
        walk_on(pose, GALLOP, {.length = 13.8f, .lift = 1.3f, .ground = 0.22f, .roll = 34, .sole = 0.5f}, t);
    });
}

// Sits down, trumpets, and is pleased with itself.
void add_idle(Creature& chang) {
    ClipOptions clip{.name = "idle", .length = 4, .loops = true};
    chang.clip(clip, [=](Pose& pose, float t) {
        // Calling lies wholly inside sitting: it sits fully from 0.18 to 0.84 and calls between
        // 0.26 and 0.78, so sits is 1 whenever calls isn't 0.
        float sits = smooth_step(0.04f, 0.18f, t) * smooth_step(0.96f, 0.84f, t),
              calls = smooth_step(0.26f, 0.36f, t) * smooth_step(0.78f, 0.66f, t);
        pose.move("Bip01", {0, -0.5f * sits + 0.12f * calls * wave(t, 0, 8), -0.3f * sits});
        pose.turn("Bip01", {-33 * sits, 0, 2 * calls * wave(t, 0, 8)});
        // Neck and head give back 28 of the 33 degrees that the body leans, so that it sits
        // looking ahead; a call takes 18 of them away and the face goes up.
        pose.turn("Bip01_Neck", {18 * sits - 8 * calls, 0, 0});
        pose.turn("Bip01_Head", {10 * sits - 10 * calls, 0, 4 * calls * wave(t, 0, 4)});
        curl_trunk(pose, 34 * calls + 4 * calls * wave(t, 0, 12));
        flap_ears(pose, 26 * calls * wave(t, 0, 8));
        pose.turn("tail", {24 * sits, 0, 24 * wave(t, 0, 4)});
        stand_on(pose, WALK);
        for (const Foot& foot : WALK) {
            bool fore = foot.bone.starts_with("foot");
            // Eight waves in the clip; the right foot is half a wave, 0.5 / 8, apart from the
            // left, so the hind feet kick in turn. Front feet don't use it.
            float kick = calls * wave(t, foot.bone.ends_with("L") ? 0 : 0.5f / 8, 8);
            // Goes over what stand_on() has set. Shift and turn are multiplied by sits, so they
            // are gone at both ends of the clip and the loop closes.
            set_foot(pose, foot,
                     fore ? Vec3{0, 0, 0.2f} * sits : Vec3{0.3f * foot.bend.x, 0.3f + 0.2f * kick, 1.7f} * sits,
                     fore ? 0 : -50 * sits);
        }
        // 1 - 0.88 leaves 0.12, as far shut as blink() goes.
        open_eyes(pose, std::min(blink(t, clip, {0.2f}), 1 - 0.88f * calls));
    });
}

void put_on(Creature& chang, const Solid& skin, const Coat& coat) {
    // Of the limbs only the left bones are named; cover() takes in the right ones. Ears, tail,
    // bell and eyes are left out because their shapes are stuck whole to one bone each.
    chang.cover(hide(skin, coat),
                {"Bip01_Spine", "Bip01_Neck", "Bip01_Head", "trunk1", "trunk2", "trunk3", "trunk4", "Bip01_Pelvis",
                 "arm_L", "wrist_L", "foot_L", "thigh_L", "heel_L", "toe_L"},
                0.8f);
    Shape leaf = lotus_leaf(2.4f, coat.leaf, coat.rim).place(ear());
    chang.stick(leaf, "ear_L");
    // The left ear has its copy before the leaf is turned over to the other side.
    chang.stick(leaf.scale({-1, 1, 1}), "ear_R");
    chang.stick(tail(coat.skin), "tail");
    chang.stick(tuft(), "Bip01_Head");
    chang.shade({.reach = 3});
    chang.see(skin, EYE, {.size = {0.5f, 0.68f}, .lid = 0.2f, .lid_paint = coat.skin.at(0.5f), .slant = 4});
    chang.finish(coat.name);
}

}  // namespace

void make_chang(const std::filesystem::path& folder) {
    Solid skin = trunk();
    // One skin and one rig for all that follows, so that coats, scarf and flower fit the bones
    // that the clips of pet_chang move.
    Rig rig = make_rig(skin);
    Creature chang("pet_chang", rig);
    chang.sways = {{"ear_L", 2.8f, 0.35f}, {"ear_R", 2.8f, 0.35f}, {"trunk2", 3, 0.4f}, {"trunk3", 2.8f, 0.4f},
                   {"trunk4", 2.6f, 0.4f}, {"tail", 2.5f, 0.3f},   {"bell", 3, 0.2f}};
    // Ends with finish(), so the collar and the bell below are lit apart from the body and become
    // a second mesh of the same model.
    put_on(chang, skin, LOTUS);
    chang.stick(collar(), "Bip01_Neck");
    chang.stick(bell(), "bell");
    chang.shade({.reach = 2, .ground = false});
    chang.finish("chang_bell");
    add_stay(chang);
    add_walk(chang);
    add_run(chang);
    add_idle(chang);
    chang.save(folder / "data/crow");

    // These have no clips of their own, and neither have the scarf and the flower.
    for (const Coat& coat : MORE_COATS) {
        Creature coated(coat.name, rig);
        put_on(coated, skin, coat);
        coated.save(folder / "data/petparts");
    }
    Creature in_scarf("pp_scarf", rig);
    in_scarf.stick(scarf(), "Bip01_Neck");
    in_scarf.shade({.reach = 2, .ground = false});
    in_scarf.save(folder / "data/petparts");
    Creature in_blossom("pp_flower", rig);
    in_blossom.stick(flower(), "Bip01_Head");
    in_blossom.shade({.reach = 1.5f, .ground = false});
    in_blossom.save(folder / "data/petparts");
}

}  // namespace beasts
