// A fighting cock who has not been contradicted since he hatched: chest out, comb like a flame.
#include "assets/beasts/beasts.h"
#include "assets/beasts/blades.h"
#include "assets/beasts/creature.h"

namespace beasts {
namespace {

const Paint CHEST{"#8f3b33"_color, "#e07a45"_color};
const Paint MANE{"#e08a3a"_color, "#ffd87a"_color};
const Paint COMB{"#b8303c"_color, "#ffae48"_color};
const Paint BEAK{"#d98a3a"_color, "#ffd98a"_color};
const Paint LEGS{"#b9803f"_color, "#f2c66e"_color};
const Paint WING{"#7d3440"_color, "#d9703f"_color};
const Paint TEAL{"#235a66"_color, "#66bfa6"_color};
const Paint INDIGO{"#35406f"_color, "#8093c4"_color};

constexpr Vec2 EYE{1.08f, 10.5f};

// As birds do, they bend their legs backwards.
const std::vector<Foot> FEET{{"foot_L", {0, 0, -1}}, {"foot_R", {0, 0, -1}, 0.5f}};

// Starts with the belly and melts chest, neck, head, tail stump and thighs into it one after
// another. Only the thighs lie off the middle, so only their limb is mirrored.
Solid trunk() {
    return Solid::egg({0, 6, -0.1f}, {2.8f, 2.5f, 3})
        .blend(Solid::egg({0, 6.8f, 1.7f}, {2.7f, 2.6f, 2.5f}), 1)
        .blend(Solid::limb({0, 7.6f, 1.2f}, {0, 9.4f, 1.7f}, 2, 1.5f), 1.2f)
        .blend(Solid::egg({0, 10.2f, 2}, {1.85f, 1.8f, 1.8f}), 0.5f)
        .blend(Solid::limb({0, 6.4f, -2}, {0, 7.8f, -3.4f}, 1.7f, 1), 1.2f)
        .blend(Solid::limb({1.4f, 5, 0}, {1.55f, 3.2f, -0.7f}, 1.35f, 0.75f).mirrored(), 0.5f);
}

Rig make_rig(const Solid& skin) {
    Rig rig;
    rig.add("root", "", {});
    rig.add("body", "root", {0, 5, 0}, Vec3{0, 6.4f, -2.4f});
    rig.add("chest", "body", {0, 6.2f, 0.6f});
    rig.add("neck", "chest", {0, 7.8f, 1.3f});
    rig.add("head", "neck", {0, 9.4f, 1.7f}, Vec3{0, 11.4f, 2.1f});
    add_eyes(rig, "head", skin, EYE);
    rig.add("jaw", "head", {0, 9.65f, 3.1f}, Vec3{0, 9.3f, 4.8f});
    rig.add("comb", "head", {0, 11.3f, 1.9f}, Vec3{0, 13.6f, 0.6f});
    rig.add("lobe_L", "head", {0.45f, 9.2f, 3.1f}, Vec3{0.5f, 7.7f, 3.3f});
    // The wings hang from chest, so they go along when add_stay swells it. Side bones are given
    // for the left only; mirror() supplies the right ones, which FEET, spread_wings and
    // make_rooster ask for by name.
    rig.add("wing_L", "chest", {2.4f, 7.7f, 0.9f}, Vec3{3.4f, 5.6f, -1.6f});
    rig.add("quill_L", "wing_L", {3.4f, 5.6f, -1.4f}, Vec3{3.3f, 4.6f, -3.8f});
    rig.add("tail", "body", {0, 7.2f, -2.9f}, Vec3{0, 10.6f, -4.9f});
    rig.add("plume", "tail", {0, 10.6f, -4.9f}, Vec3{0, 9.6f, -8.4f});
    rig.add("thigh_L", "body", {1.4f, 5, 0});
    rig.add("shin_L", "thigh_L", {1.6f, 2.9f, -0.9f});
    rig.add("foot_L", "shin_L", {1.6f, 0.7f, 0.2f}, Vec3{1.6f, 0.3f, 1.8f});
    rig.mirror();
    return rig;
}

Shape tail() {
    struct Plume {
        float side, up, back, width;
        Paint paint;
    };
    Shape shape;
    for (const Plume& p : {Plume{0.3f, 12.6f, -9.2f, 2.5f, TEAL},
                           {-1.1f, 11.5f, -9, 2.3f, INDIGO},
                           {1.5f, 10.9f, -8.6f, 2.3f, INDIGO},
                           {-2, 9.6f, -8, 2.1f, TEAL},
                           {2.4f, 9, -7.4f, 2, TEAL}}) {
        // side is scaled up from root to tip, so the feathers leave nearly the same place and fan
        // out: for side -2, x runs -0.4, -1.6, -2.6. The tip hangs 4 below the top of the arc.
        Vec3 root{p.side * 0.2f, 6.7f, -2.2f}, top{p.side * 0.8f, p.up, -5}, end{p.side * 1.3f, p.up - 4, p.back};
        Vec3 out{p.side * 0.2f, 1, -0.8f};
        auto line = curve({root, mix(root, top, 0.6f) + out * 0.5f, top, mix(top, end, 0.55f) + out * 1.2f, end}, 11);
        std::vector<float> widths{1, 1.4f, p.width * 0.85f, p.width * 0.95f, p.width * 0.75f, 0.2f};
        shape.add(blade(line, widths, 0.6f, {p.side < 0 ? -1.f : 1.f, 0.5f, 0.4f}).paint(p.paint));
    }
    return shape;
}

// Flames that lean back.
Shape comb() {
    // Drawn flat, with x forward and y up. The quarter turn lays x along z, so the tallest point,
    // (-0.9, 3.1), ends at height 11.6 + 3.1 = 14.7 and z = 1.5 - 0.9 = 0.6. The lower edge, at
    // 10.7, is sunk into the head.
    std::vector<Vec2> outline{{2.9f, -0.3f}, {3.05f, 0.9f},  {2.5f, 1.7f},   {2.15f, 0.95f}, {1.75f, 1.3f},
                              {1.1f, 2.9f},  {0.75f, 1.45f}, {0.3f, 1.5f},   {-0.9f, 3.1f},  {-0.85f, 1.3f},
                              {-1.2f, 1},    {-2.3f, 1.7f},  {-1.9f, -0.1f}, {-1.1f, -0.9f}, {1.5f, -0.9f}};
    Shape shape = plate(outline, 0.8f, 0.22f).turn({0, -90, 0}).move({0, 11.6f, 1.5f});
    return shape.paint(COMB).tone_along({0, 11.3f, 0}, {0, 14.3f, 0});
}

// A cape of pointed feathers round the neck.
Shape mane() {
    // Keep it even: the hem draws down each second point, and an odd number would put two alike
    // side by side where the ring closes.
    constexpr int POINTS = 18;
    std::vector<std::vector<Vec3>> rings;
    // Here x is the height of a ring, y its radius and z its middle. Only the last lies below 7.5,
    // so only the hem gets points.
    for (Vec3 ring : {Vec3{9.9f, 1.6f, 1.7f}, {8.9f, 2.15f, 1.5f}, {7.9f, 2.9f, 1.35f}, {7, 3.45f, 1.2f}}) {
        auto& points = rings.emplace_back();
        for (int i = 0; i < POINTS; ++i) {
            float angle = TAU * float(i) / POINTS, tip = ring.x < 7.5f && i % 2 ? 0.9f : 0;
            // The last term tilts the ring: at the front of the hem 0.35 * (7 - 9) = -0.7 lowers
            // it over the chest, and the back rises by as much. Above height 9 the tilt turns
            // round.
            points.push_back({std::sin(angle) * ring.y, ring.x - tip + 0.35f * std::cos(angle) * (ring.x - 9),
                              ring.z + std::cos(angle) * ring.y});
        }
    }
    std::reverse(rings.begin(), rings.end());
    Shape shape = loft(rings, false).crease(60).thicken(0.25f).paint(MANE);
    // Runs against the height: 1.1 at 6 and about 0.23 at 9.9, so the points are light and the
    // collar dark.
    return shape.tone([](Vec3 at, Vec3 n) { return 1.1f - (at.y - 6) / 4.5f + 0.15f * n.y; });
}

Shape wing() {
    Shape shape = ball(1, 4).scale({0.75f, 1.7f, 2.2f}).turn({-30, 0, 12}).move({2.95f, 6.7f, -0.1f});
    shape.paint(WING).tone_along({0, 4.6f, 0}, {0, 8.4f, 0});
    // Each feather sits lower and ends nearer the body, at z -4.6, -3.7 and -2.8, so they lie in
    // steps.
    for (int i = 0; i < 3; ++i) {
        float down = float(i);
        auto line = curve({{3.1f, 7.2f - 0.8f * down, 0.2f},
                           {3.65f, 6.5f - 0.9f * down, -2},
                           {3.3f, 6.3f - 0.95f * down, -4.6f + 0.9f * down}},
                          6);
        shape.add(blade(line, {1.3f, 1.7f, 1.6f, 0.5f}, 0.55f, {1, 0.2f, 0}).paint(i == 2 ? MANE : WING));
    }
    return shape;
}

Shape leg() {
    // Begins at 3.6, inside the thigh from trunk(), which runs down to 3.2, so the joint does not
    // show.
    Shape shape =
        tube(curve({{1.55f, 3.6f, -0.6f}, {1.6f, 2.8f, -0.9f}, {1.6f, 0.7f, 0.1f}}, 7), {0.55f, 0.5f, 0.42f}, 7);
    // Three toes forward and a shorter one back. Each is made at the origin and turned there
    // before it moves to the foot; turned afterwards, it would swing round the middle of the bird.
    for (float turn : {-32.f, 0.f, 32.f, 180.f}) {
        float reach = turn == 180 ? 1.2f : 2.1f;
        Shape toe =
            tube(curve({{0, 0.55f, 0}, {0, 0.62f, reach * 0.5f}, {0, 0.3f, reach}}, 5), {0.45f, 0.45f, 0.38f, 0.2f}, 6);
        shape.add(toe.turn({0, turn, 0}).move({1.6f, 0, 0.15f}));
    }
    return shape.crease(180).paint(LEGS).tone_along({0, 0, 0}, {0, 3, 0});
}

// ---- clips

// 0 folded, 1 spread out.
void spread_wings(Pose& pose, float open, float flap = 0) {
    // flap is multiplied by open, so folded wings do not beat. With open 0.5 and flap 1 the last
    // angle is (72 + 34) * 0.5 = 53 degrees.
    pose.turn_both("wing_L", {-20 * open, 30 * open, (72 + 34 * flap) * open});
    pose.turn_both("quill_L", {0, 20 * open, (18 + 24 * flap) * open});
    for (const char* wing : {"wing_L", "wing_R"}) {
        pose.size(wing, Vec3{1, 1, 1} * (1 + 0.35f * open));
    }
}

void open_beak(Pose& pose, float open) { pose.turn("jaw", {26 * open, 0, 0}); }

// Scratches the ground, throws out his chest and lets everybody know.
void add_stay(Creature& rooster) {
    ClipOptions clip{.name = "stay", .length = 5, .loops = true};
    rooster.clip(clip, [=](Pose& pose, float t) {
        // With its edges swapped, the second smooth_step falls from 1 to 0, so crow is 1 from 0.6
        // to 0.78, and 0 before 0.52 and after 0.86.
        float crow = smooth_step(0.52f, 0.6f, t) * smooth_step(0.86f, 0.78f, t), shake = crow * wave(t, 0, 30);
        float look = through(t, {{0, 0}, {0.03f, 26}, {0.12f, 26}, {0.15f, -24}, {0.24f, -24}, {0.27f, 0}, {0.5f, 0}});
        float scratch = bump(t, 0.28f, 0.38f) + bump(t, 0.37f, 0.47f);
        pose.move("body", {0, 0.1f * wave(t, 0, 4) + 0.3f * crow, 0});
        pose.turn("body", {-10 * crow, 0, -4 * smooth_step(0.26f, 0.3f, t) * smooth_step(0.5f, 0.45f, t)});
        pose.size("chest", {1 + 0.08f * crow + 0.015f * wave(t, 0, 4), 1, 1 + 0.1f * crow});
        pose.turn("neck", {-16 * crow, 0.4f * look, 0});
        pose.turn("head", {-16 * crow + 2 * shake, 0.6f * look, 0});
        open_beak(pose, crow * (0.9f + 0.2f * wave(t, 0, 15)));
        pose.turn("comb", {4 * shake, 0, 0});
        spread_wings(pose, 0.35f * crow + 0.03f * wave(t, 0, 4), 0);
        // Comes after the body has moved, as the legs must bend to where the hips are now. The
        // scratching foot is lifted off again below.
        stand_on(pose, FEET);
        Vec3 raised{
            1.6f, 0.8f + 1.1f * scratch,
            0.2f + through(t, {{0.28f, 0}, {0.32f, 1.8f}, {0.36f, -1.4f}, {0.41f, 1.8f}, {0.45f, -1.4f}, {0.5f, 0}})};
        // At both ends of this span scratch and the sweep are 0, so the target is (1.6, 0.8, 0.2),
        // close to where foot_L rests, and the foot is picked up and put down with hardly a jump.
        if (t > 0.28f && t < 0.5f) {
            pose.reach("foot_L", raised, Vec3{0, 0, -1});
            pose.stand("foot_L", {25 * scratch, 0, 0});
        }
        open_eyes(pose, std::min(blink(t, clip, {0.14f, 0.4f, 0.95f}), 1 - 0.8f * crow));
    });
}

// The head stays behind until the next step, then hurries after.
void add_steps(Creature& rooster, const ClipOptions& clip, const Stride& stride, float strength) {
    rooster.clip(clip, [=](Pose& pose, float t) {
        float nod = through(t, {{0, 1}, {0.36f, -1}, {0.5f, 1}, {0.86f, -1}});
        pose.move("body", {0, -0.15f - 0.25f * strength + 0.3f * strength * wave(t, 0.1f, 2), 0});
        pose.turn("body", {7 * strength - 3, 5 * wave(t, 0.25f), 4 * wave(t, 0.05f)});
        // Neck and head turn equally in opposite ways, so the face stays level while it goes back
        // and forth. nod swings twice in the clip, once for each foot.
        pose.turn("neck", {13 * nod, -5 * wave(t, 0.25f), 0});
        pose.turn("head", {-13 * nod, 0, -4 * wave(t, 0.05f)});
        pose.move("head", {0, 0, 0.35f * nod});
        // A walk passes strength 0.6, which leaves the wings folded; a run passes 1.2, which opens
        // them 0.48. The beak below starts from 0.8, and max keeps a walk from turning the jaw the
        // wrong way.
        spread_wings(pose, (strength - 0.6f) * 0.8f, 0.5f * wave(t, 0, 2));
        open_beak(pose, std::max(0.f, strength - 0.8f) * (0.6f + 0.4f * wave(t, 0, 2)));
        walk_on(pose, FEET, stride, t);
        open_eyes(pose, blink(t, clip, {0.4f}));
    });
}

void add_peck(Creature& rooster) {
    rooster.clip({.name = "att01", .length = 0.8f}, [](Pose& pose, float t) {
        // Below 0 he draws back, above 0 he lunges: back at 0.26, the blow at 0.45, and a weaker
        // second peck at 0.7.
        float strike =
            through(t, {{0, 0}, {0.26f, -1}, {0.45f, 1}, {0.52f, 0.9f}, {0.6f, 0.3f}, {0.7f, 0.75f}, {1, 0}}, false);
        pose.turn("body", {22 * strike, 0, 0});
        pose.move("body", {0, -0.3f * std::abs(strike), 1.5f * strike});
        pose.turn("neck", {34 * strike, 0, 0});
        pose.turn("head", {strike < 0 ? 10 * strike : 24 * strike, 0, 0});
        pose.move("neck", {0, 0, 0.8f * std::max(0.f, strike)});
        spread_wings(pose, 0.6f * bump(t, 0.05f, 0.85f), strike);
        open_beak(pose, bump(t, 0.1f, 0.46f));
        stand_on(pose, FEET);
    });
}

// Jumps up with both feet first.
void add_kick(Creature& rooster) {
    rooster.clip({.name = "att02", .length = 1}, [](Pose& pose, float t) {
        float up = flight(t, 0.2f, 0.76f),
              kick = through(t, {{0, 0}, {0.3f, 0}, {0.45f, 1}, {0.54f, 0.8f}, {0.7f, 0}, {1, 0}}, false);
        pose.move("root", {0, 4.2f * up, 3 * bump(t, 0.2f, 0.95f)});
        // Crouches before the leap and again on landing; the two dips slightly overlap the ends of
        // the flight, 0.2 and 0.76.
        pose.move("body", {0, -0.9f * (bump(t, 0, 0.24f) + bump(t, 0.7f, 0.95f)), 0});
        pose.turn("body", {14 * bump(t, 0, 0.3f) - 40 * kick, 0, 0});
        pose.turn("neck", {22 * kick, 0, 0});
        spread_wings(pose, smooth_step(0.05f, 0.25f, t) * smooth_step(0.9f, 0.7f, t), wave(t, 0.05f, 5));
        open_beak(pose, bump(t, 0.3f, 0.75f));
        stand_on(pose, FEET);
        for (float side : {1.f, -1.f}) {
            std::string foot = side > 0 ? "foot_L" : "foot_R";
            float late = side > 0 ? 0 : 0.6f;
            // The target is given relative to root, so it travels with the leap. The right foot
            // strikes 0.6 lower and 0.6 shorter, at 3 and 4.3.
            Vec3 there = pose.at("root", {1.3f * side, 3.6f - late, 4.9f - late});
            // At kick 0 the mix gives back the place the foot already has from stand_on, so that
            // call must come first.
            pose.reach(foot, mix(pose.at(foot), there, kick), Vec3{0, -0.4f, -1});
            pose.stand(foot, {-75 * kick + 30 * up * (1 - kick), 0, 0});
        }
    });
}

void add_shock(Creature& rooster) {
    rooster.clip({.name = "shock", .length = 0.5f}, [](Pose& pose, float t) {
        float hit = through(t, {{0, 0}, {0.16f, 1}, {0.5f, -0.2f}, {0.75f, 0.1f}, {1, 0}}, false);
        pose.move("body", {0, -0.5f * hit, -0.9f * hit});
        pose.turn("body", {-15 * hit, 0, 0});
        pose.turn("neck", {-14 * hit, 0, 7 * hit});
        pose.size("comb", {1, 1 + 0.25f * hit, 1});
        // hit swings below 0 on the rebound. abs keeps the wings opening outwards then, while the
        // flap still follows the sign.
        spread_wings(pose, 0.5f * std::abs(hit), hit);
        open_beak(pose, bump(t, 0, 0.7f));
        stand_on(pose, FEET);
        open_eyes(pose, 1 + 0.25f * bump(t, 0, 0.8f));
    });
}

// Staggers, cannot believe it, and falls on his back with his feet in the air.
void add_die(Creature& rooster) {
    rooster.clip({.name = "die", .length = 1.5f}, [](Pose& pose, float t) {
        // Reaches 1 at 0.56, springs back to 0.93 and settles, so he bounces once.
        float falls = through(t, {{0, 0}, {0.3f, 0.08f}, {0.56f, 1}, {0.64f, 0.93f}, {0.74f, 1}, {1, 1}}, false);
        float dizzy = smooth_step(0, 0.12f, t) * smooth_step(0.45f, 0.3f, t);
        // The turn goes round root, at ground level, so the rump, up to 4.4 behind it, would sink
        // into the ground. The lift grows along with the fall, to 5.3, which is more than that.
        pose.move("root", {0, 5.3f * falls, 1.5f * falls});
        pose.turn("root", {-88 * falls, 0, 10 * dizzy * wave(t, 0, 5)});
        pose.turn("neck", {14 * falls, 26 * dizzy * wave(t, 0.05f, 5), 0});
        pose.turn("head", {0, 0, 20 * dizzy * wave(t, 0.1f, 5) + 18 * smooth_step(0.6f, 0.8f, t)});
        pose.turn("tail", {84 * falls, 0, 0});
        spread_wings(pose, 0.7f * falls + 0.5f * dizzy, 0.4f * dizzy * wave(t, 0, 6) - 0.5f * falls);
        pose.turn_both("thigh_L", {34 * falls, 0, 6 * falls});
        pose.turn_both("shin_L",
                       {-40 * falls + 9 * smooth_step(0.6f, 0.7f, t) * smooth_step(1, 0.8f, t) * wave(t, 0, 9), 0, 0});
        pose.turn_both("foot_L", {46 * falls, 0, 0});
        open_beak(pose, 0.8f * dizzy + 0.35f * falls);
        open_eyes(pose, 1 - 0.88f * smooth_step(0.3f, 0.5f, t));
    });
}

}  // namespace

void make_rooster(const std::filesystem::path& folder) {
    Solid skin = trunk();
    Creature rooster("mob_rooster", make_rig(skin));
    rooster.sways = {{"comb", 4.5f, 0.3f},
                     {"lobe_L", 3.5f, 0.25f},
                     {"lobe_R", 3.5f, 0.25f},
                     {"tail", 3, 0.35f},
                     {"plume", 2.4f, 0.3f}};

    Shape body = surface(skin, {.edge = 1.2f, .finest = 0.55f});
    body.paint(CHEST).tone([](Vec3 at, Vec3 n) { return (at.y - 3) / 7 + 0.2f * n.y + 0.08f * at.z; });
    // Recolours the head, so it has to come after CHEST.
    body.paint(MANE, Solid::egg({0, 10.6f, 1.9f}, {2.2f, 2.1f, 2.2f}));
    rooster.cover(body, {"body", "chest", "neck", "head", "thigh_L", "shin_L"});
    rooster.dress(mane());
    rooster.cover(leg().add(leg().scale({-1, 1, 1})), {"thigh_L", "shin_L", "foot_L"}, 0.5f);
    rooster.hang(tail(), {"tail", "plume"}, 2);
    rooster.hang(wing(), {"wing_L", "quill_L"});
    rooster.hang(wing().scale({-1, 1, 1}), {"wing_R", "quill_R"});
    rooster.stick(comb(), "comb");
    Shape upper = tube(curve({{0, 10, 3}, {0, 10.1f, 4.2f}, {0, 9.4f, 5.3f}}, 6), {0.95f, 0.7f, 0.12f}, 8).crease(180);
    rooster.stick(upper.paint(BEAK).tone_along({0, 9.2f, 0}, {0, 10.8f, 0}), "head");
    Shape lower =
        tube(curve({{0, 9.55f, 2.9f}, {0, 9.4f, 3.9f}, {0, 9.1f, 4.7f}}, 5), {0.75f, 0.5f, 0.1f}, 8).crease(180);
    rooster.stick(lower.paint(BEAK).tone_along({0, 8.8f, 0}, {0, 12, 0}), "jaw");
    for (float side : {1.f, -1.f}) {
        // The tone is stretched down to 5 while the lobe ends at 7.45, so it gets only to about
        // 0.46 and stays in the darker half.
        Shape lobe = ball(1, 3)
                         .scale({0.45f, 0.95f, 0.4f})
                         .move({side * 0.5f, 8.4f, 3.25f})
                         .paint(COMB)
                         .tone_along({0, 9.5f, 0}, {0, 5, 0});
        rooster.stick(lobe, side > 0 ? "lobe_L" : "lobe_R");
    }
    rooster.shade();

    rooster.see(skin, EYE, {.size = {0.56f, 0.68f}, .lid = 0.33f, .lid_paint = "#d9772f"_color, .slant = -24});
    add_stay(rooster);
    // Stride and clip length belong together: 7.2 / 0.6 = 12 here and 11.56 / 0.34 = 34 for the
    // run. Changing one alone changes the pace.
    add_steps(rooster, {.name = "walk", .length = 0.6f, .loops = true},
              {.length = 7.2f, .lift = 1.5f, .ground = 0.56f, .roll = 30}, 0.6f);
    add_steps(rooster, {.name = "run", .length = 0.34f, .loops = true},
              {.length = 11.56f, .lift = 2.2f, .ground = 0.38f, .roll = 45}, 1.2f);
    add_peck(rooster);
    add_kick(rooster);
    add_shock(rooster);
    add_die(rooster);
    rooster.save(folder / "data/crow");
}

}  // namespace beasts
