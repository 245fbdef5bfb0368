// Kapok fluff that rolled off its tree and woke up: a ball of wool on two small feet, with a leaf worn like a feather.
#include "assets/beasts/beasts.h"
#include "assets/beasts/creature.h"
#include "assets/kit/forms.h"

namespace beasts {
namespace {

const Paint WOOL{"#d9b7a8"_color, "#fffaee"_color};
const Paint FEET{"#a86f55"_color, "#d39a72"_color};
const Paint BLUSH{"#f5b3a0"_color};
const Paint LEAF{"#5b8f45"_color, "#b4cf66"_color};
const Paint STALK{"#7d6a3c"_color, "#93a552"_color};

constexpr Vec3 MIDDLE{0, 4.4f, 0};
// Gives only across and up; the depth comes from the skin. make_rig and make_puff pass the same
// skin and EYE, so the eyes and their bones agree. Keep it within the smooth face, clear of the
// tufts.
constexpr Vec2 EYE{1.25f, 4.75f};

// Tufts all around, in rows like those of a cloud, and a smooth face between them.
Solid wool() {
    struct Row {
        float up;  // degrees above the middle
        int tufts;
        float size;
    };
    std::vector<std::pair<Vec3, float>> tufts;
    for (Row row : {Row{90, 1, 1.1f}, {50, 5, 1.35f}, {10, 8, 1.4f}, {-30, 7, 1.35f}, {-66, 4, 1.1f}}) {
        for (int i = 0; i < row.tufts; ++i) {
            float around = TAU * (float(i) + 0.5f) / float(row.tufts), up = radians(row.up);
            Vec3 way{std::sin(around) * std::cos(up), std::sin(up), std::cos(around) * std::cos(up)};
            // Drops the tufts that would cover the face, which looks along +z. In the row at 10
            // degrees the first of eight stands 22.5 degrees round, so way.z is 0.92 * 0.98 = 0.91
            // and it goes; the next has 0.38 and stays. The first in the row at -30 has 0.7803,
            // barely over the limit, so a small change can bring tufts back to the cheeks.
            if (way.z < 0.78f) {
                tufts.emplace_back(MIDDLE + way * 2.95f, row.size);
            }
        }
    }
    // A soft minimum of the distances to a core ball and the tufts: the nearest rules, and where
    // two are equally near the result drops by ln 2 / 8, about 0.09, which rounds the crease. The
    // tufts are copied in, because the solid is returned and outlives the local vector.
    auto far = [tufts](Vec3 p) {
        constexpr float SHARP = 8;  // how deep the creases between them are
        float sum = std::exp(-SHARP * (distance(p, MIDDLE) - 2.9f));
        for (const auto& [at, size] : tufts) {
            sum += std::exp(-SHARP * (distance(p, at) - size));
        }
        // Far away the exponentials sink to zero, and the logarithm of zero would make the
        // distance infinite. The floor caps it at about 69 / 8 = 8.6.
        return -std::log(std::max(sum, 1e-30f)) / SHARP;
    };
    // The tufts reach at most 2.95 + 1.4 = 4.35 from MIDDLE, so 4.6 leaves a little room for the
    // soft union. Larger or farther tufts need a larger box.
    Solid ball(far, Box{MIDDLE, MIDDLE}.grown(4.6f));
    return ball.blend(Solid::egg({0, 4.3f, 0.6f}, {2.9f, 2.7f, 3.1f}), 0.4f);
}

Rig make_rig(const Solid& skin) {
    Rig rig;
    rig.add("root", "", {});
    rig.add("body", "root", {0, 0.9f, 0});
    rig.add("top", "body", {0, 2, 0}, Vec3{0, 7.5f, 0});
    // Only the left foot is listed. mirror() supplies foot_R, which make_puff asks for by name, so
    // new side bones belong above that call.
    rig.add("foot_L", "root", {1.35f, 0.7f, 0.5f});
    add_eyes(rig, "top", skin, EYE);
    rig.add("stalk", "top", {0, 7.9f, -0.2f});
    rig.add("leaf", "stalk", {0.3f, 9, -0.3f}, Vec3{2.8f, 10.7f, -0.4f});
    rig.mirror();
    return rig;
}

Shape leaf() {
    // Starts at 7.4, inside the wool, whose top tuft reaches 4.4 + 4.05 = 8.45, so the lower end
    // stays hidden.
    Shape stalk = tube(curve({{0, 7.4f, -0.2f}, {0, 8.4f, -0.2f}, {0.35f, 9.1f, -0.3f}}, 4), {0.24f, 0.16f}, 6);
    stalk.paint(STALK).tone_along({0, 7.4f, 0}, {0, 9, 0});
    auto line = curve({{0.2f, 8.9f, -0.3f}, {1.1f, 10.2f, -0.2f}, {2.8f, 10.7f, -0.4f}, {4.6f, 9.9f, -0.8f}}, 9);
    Shape blade = ribbon(line, {0.2f, 2.3f, 3.4f, 3.1f, 1.8f, 0.05f}, {-0.35f, 1, 0.5f}, 4);
    // Folded along the middle.
    return stalk.add(blade.thicken(0.14f).paint(LEAF));
}

// ---- clips

// Looks around, and shakes its wool into shape.
void add_stay(Creature& puff) {
    ClipOptions clip{.name = "stay", .length = 5, .loops = true};
    puff.clip(clip, [=](Pose& pose, float t) {
        float shake = bump(t, 0.62f, 0.82f);
        squash(pose, "body", 1 + 0.025f * wave(t, 0, 3) + 0.07f * shake);
        pose.turn("top", {0, through(t, {{0, 0}, {0.12f, 24}, {0.26f, 24}, {0.36f, -20}, {0.5f, -20}, {0.6f, 0}}), 0});
        pose.turn("top", {-5 * shake, 13 * shake * wave(t, 0, 20), 0});
        pose.turn("stalk", {0, 0, 5 * wave(t, 0.1f, 3)});
        // The smaller value wins, so at the height of the shake the eyes are open 0.15 at most,
        // whatever the blink says.
        open_eyes(pose, std::min(blink(t, clip, {0.1f, 0.34f, 0.9f}), 1 - 0.85f * shake));
    });
}

// Crouches, stretches, flies, and lands softly.
void add_hops(Creature& puff, const ClipOptions& clip, const Hop& way, float strength) {
    puff.clip(clip, [=](Pose& pose, float t) {
        // The keys below are shares of the time on the ground and in the air, so they keep to the
        // hop when way changes. At a walk, the stretch after take-off comes at 0.52 + 0.48 * 0.08
        // = 0.56.
        float g = way.ground, air = 1 - g;
        pose.move("root", hop(way, clip, t));
        float height = through(t, {{0, 0.02f},
                                   {g * 0.22f, -0.2f},
                                   {g * 0.5f, -0.04f},
                                   {g * 0.78f, -0.2f},
                                   {g + air * 0.08f, 0.24f},
                                   {g + air * 0.5f, 0.02f},
                                   {g + air * 0.85f, 0.12f}});
        // strength scales the departure from 1: the deepest crouch, -0.2, gives 0.84 at a walk and
        // 0.76 at a run.
        squash(pose, "body", 1 + height * strength);
        float lean = through(t, {{0, -7}, {g * 0.3f, 8}, {g * 0.8f, 14}, {g + air * 0.2f, 4}, {g + air * 0.7f, -10}});
        pose.turn("body", {lean * strength, 0, 0});
        float dangle = bump(t, g, 1);
        pose.turn_both("foot_L", {through(t, {{0, 0}, {g, 0}, {g + air * 0.25f, 42}, {g + air * 0.8f, -20}}), 0, 0});
        pose.move_both("foot_L", {0, -0.1f * dangle, -0.5f * dangle});
        open_eyes(pose, blink(t, clip, {0}));
    });
}

// Bumps into somebody, head first.
void add_bump(Creature& puff) {
    puff.clip({.name = "att01", .length = 0.8f}, [](Pose& pose, float t) {
        bool there = t < 0.45f;
        // Two arcs that meet at 0.47, one out and one back, so it touches down just after the
        // farthest point, z = 6 at 0.45.
        pose.move("root", {0, 1.6f * flight(t, 0.27f, 0.47f) + 1.2f * flight(t, 0.47f, 0.74f),
                           through(t, {{0, 0}, {0.24f, -1.4f}, {0.45f, 6}, {0.74f, 0}, {1, 0}}, false)});
        squash(pose, "body",
               through(t, {{0, 1}, {0.2f, 0.7f}, {0.32f, 1.25f}, {0.43f, 1.1f}, {0.6f, 1.06f}, {0.78f, 0.8f}, {1, 1}},
                       false));
        float flat = bump(t, 0.4f, 0.6f);
        pose.size("top", {1 + 0.2f * flat, 1 + 0.16f * flat, 1 - 0.35f * flat});
        pose.turn("body",
                  {through(t, {{0, 0}, {0.2f, -16}, {0.42f, 34}, {0.62f, -14}, {0.8f, 6}, {1, 0}}, false), 0, 0});
        pose.turn_both("foot_L", {(there ? 40.f : -30.f) * bump(t, there ? 0.25f : 0.42f, there ? 0.5f : 0.76f), 0, 0});
        open_eyes(pose, 1 - 0.88f * bump(t, 0.3f, 0.66f));
    });
}

// Swells with indignation until it bursts forward.
void add_swell(Creature& puff) {
    puff.clip({.name = "att02", .length = 1}, [](Pose& pose, float t) {
        float size = through(
            t, {{0, 1}, {0.1f, 0.9f}, {0.36f, 1.42f}, {0.43f, 1.46f}, {0.52f, 0.84f}, {0.7f, 1.08f}, {1, 1}}, false);
        // The same factor on three axes, so the whole ball grows, up to 1.46 at 0.43, and has
        // shrunk to 0.84 in the middle of the leap.
        pose.size("body", {size, size, size});
        float strain = bump(t, 0.12f, 0.5f);
        pose.turn("body", {through(t, {{0, 0}, {0.36f, -18}, {0.5f, 26}, {0.75f, -4}, {1, 0}}, false), 0,
                           3 * strain * wave(t, 0, 14)});
        pose.move("root", {0, 1.8f * flight(t, 0.42f, 0.62f), 3.2f * bump(t, 0.38f, 0.86f)});
        open_eyes(pose, 1 - 0.85f * bump(t, 0.1f, 0.56f));
    });
}

void add_shock(Creature& puff) {
    puff.clip({.name = "shock", .length = 0.5f}, [](Pose& pose, float t) {
        // One value drives both squeeze and tilt, so they swing together and die out together. At
        // 1 the top is 0.7 deep, on the rebound of -0.3 it is 1.09.
        float hit = through(t, {{0, 0}, {0.16f, 1}, {0.45f, -0.3f}, {0.7f, 0.1f}, {1, 0}}, false);
        pose.size("top", {1 + 0.14f * hit, 1 + 0.1f * hit, 1 - 0.3f * hit});
        pose.turn("body", {-24 * hit, 0, 5 * hit});
        pose.move("root", {0, flight(t, 0.06f, 0.5f), -1.3f * bump(t, 0, 1)});
        open_eyes(pose, 1 - 0.88f * bump(t, 0, 0.9f));
    });
}

// Turns round once, out of breath, sits down and dozes off, with the leaf for a blanket.
void add_die(Creature& puff) {
    puff.clip({.name = "die", .length = 1.4f}, [](Pose& pose, float t) {
        // sits, and droop further down, rise to 1 and stay there, so the clip ends in the sleeping
        // pose and does not return to the start.
        float sits = smooth_step(0.34f, 0.48f, t);
        pose.move("root", {0, 2.2f * flight(t, 0.03f, 0.38f), -2 * smooth_step(0, 0.4f, t)});
        pose.turn("root", {0, 360 * smooth_step(0, 0.42f, t), 0});
        float height = through(
            t, {{0, 1}, {0.08f, 1.18f}, {0.3f, 1.1f}, {0.46f, 0.66f}, {0.58f, 0.98f}, {0.76f, 0.8f}, {1, 0.84f}},
            false);
        squash(pose, "body", height);
        pose.move("body", {0, -0.55f * sits, 0});
        float droop = smooth_step(0.5f, 0.95f, t);
        pose.turn("body", {-14 * sits + 10 * droop, 0, 0});
        pose.turn("top", {9 * droop, 0, -7 * droop});
        pose.turn("stalk", {52 * droop, 0, 10 * droop});
        pose.turn("leaf", {30 * droop, 50 * droop, 0});
        pose.move_both("foot_L", {0.5f * sits, 0.35f * sits, 2.3f * sits});
        pose.turn_both("foot_L", {-62 * sits, 24 * sits, 0});
        open_eyes(pose, 1 - 0.88f * smooth_step(0, 0.12f, t));
    });
}

}  // namespace

void make_puff(const std::filesystem::path& folder) {
    Solid skin = wool();
    Creature puff("mob_puff", make_rig(skin));
    puff.sways = {{"top", 4, 0.35f}, {"stalk", 4.5f, 0.35f}, {"leaf", 3.2f, 0.3f}};

    Shape fluff = surface(skin, {.edge = 0.8f, .finest = 0.5f});
    fluff.paint(WOOL).tone([](Vec3 at, Vec3 normal) {
        // Lighter away from the middle, so the creases stay dark. At height 4.4 on the side, 4.35
        // out gives 0.3 + 0.47 + 0.22 = 0.99, and 3.5 out gives 0.52.
        return 0.3f + 0.55f * (distance(at, MIDDLE) - 3.5f) + 0.3f * normal.y + 0.05f * at.y;
    });
    // Has to come after WOOL, which would paint over it. mirrored() gives the second cheek.
    fluff.paint(BLUSH, Solid::egg({2.15f, 3.85f, 3.2f}, {0.62f, 0.42f, 1.5f}).mirrored());
    puff.cover(fluff, {"body", "top"}, 1.2f);
    Shape foot =
        ball(1, 4).scale({0.95f, 0.62f, 1.3f}).move({1.4f, 0.62f, 0.9f}).paint(FEET).tone_along({}, {0, 1.3f, 0});
    puff.stick(foot, "foot_L");
    puff.stick(foot.scale({-1, 1, 1}), "foot_R");
    puff.stick(leaf(), "leaf");
    puff.shade();

    puff.see(skin, EYE, {.size = {0.56f, 0.74f}, .lid = 0.3f, .lid_paint = "#efd6c4"_color, .slant = 8});
    // Stuck to top, the bone that carries the eyes, so the face moves as one.
    puff.stick(line_on(skin, {{-0.45f, 3.95f}, {-0.22f, 3.76f}, {0, 3.9f}, {0.22f, 3.76f}, {0.45f, 3.95f}}, 0.09f),
               "top");

    add_stay(puff);
    add_hops(puff, {.name = "walk", .length = 0.8f, .loops = true}, {.speed = 8, .height = 1.8f, .ground = 0.52f},
             0.8f);
    add_hops(puff, {.name = "run", .length = 0.6f, .loops = true}, {.speed = 22, .height = 3.4f, .ground = 0.38f},
             1.2f);
    add_bump(puff);
    add_swell(puff);
    add_shock(puff);
    add_die(puff);
    puff.save(folder / "data/crow");
}

}  // namespace beasts
