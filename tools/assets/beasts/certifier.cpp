// An old computer with an official post. It swallows discs, thinks about them for a long time, and stamps them.
#include "assets/beasts/beasts.h"
#include "assets/beasts/creature.h"
#include "assets/kit/forms.h"

namespace beasts {
namespace {

const Paint CASE{"#bfa98c"_color, "#fbf0da"_color};
const Paint TRIM{"#8a6f58"_color, "#c7ab88"_color};
const Paint SCREEN{"#1d5a63"_color, "#59c0ad"_color};
const Paint DARK{"#3b2a30"_color, "#5a3a40"_color};
const Paint WOOD{"#6d4831"_color, "#b27d4e"_color};
const Paint STONE{"#93887a"_color, "#d2c7b2"_color};
const Paint SILVER{"#9fb3c9"_color, "#f6fbff"_color};
const Paint GOLD{"#c98a35"_color, "#ffd877"_color};
const Paint LAMP{"#ff7d55"_color, "#ffe0a0"_color};

// Side and height of the left eye on the glass; the right eye takes the same with x negated.
constexpr Vec2 EYE{1.5f, 12.3f};

Solid monitor() { return Solid::block({0, 12, 0}, {8.6f, 7, 6.6f}, 0.9f); }
// The one surface for everything on the screen: it places the eye bones, is drawn itself, and
// seats the eyes and the mouth, so these stay together when its size or place changes.
Solid glass() { return Solid::block({0, 12.1f, 3.1f}, {6.6f, 4.9f, 1}, 0.45f); }

Rig make_rig() {
    Rig rig;
    rig.add("root", "", {});
    rig.add("body", "root", {0, 3, 0});
    rig.add("top", "body", {0, 8.4f, 0}, Vec3{0, 15, 0});
    add_eyes(rig, "top", glass(), EYE);
    rig.add("tray", "body", {0, 6.6f, 1.5f}, Vec3{0, 6.6f, 4.4f});
    rig.add("lamp", "top", {2.6f, 15.5f, -0.5f}, Vec3{2.6f, 18, -0.5f});
    return rig;
}

// Light from below to above. A level top at the height high gets 0.2 + 0.5 + 0.3 = 1, an underside
// at low gets -0.1; low and high must differ.
Shape shaded(Shape shape, float low, float high) {
    return shape.tone([=](Vec3 at, Vec3 n) { return 0.2f + 0.5f * (at.y - low) / (high - low) + 0.3f * n.y; });
}

Shape desk() {
    Shape shape = shaded(box({9, 0.9f, 7}, 0.3f).move({0, 0.45f, 0}).paint(STONE), 0, 1);
    shape.add(shaded(box({6.4f, 4.4f, 5}, 0.3f).move({0, 3, 0}).paint(WOOD), 1, 5));
    for (float side : {1.f, -1.f}) {
        shape.add(box({0.4f, 3.4f, 0.3f}, 0.1f).move({side * 2.4f, 3, 2.5f}).paint(GOLD));
    }
    // A seal, so that everybody sees how official it is.
    return shape.add(ball(0.95f, 4).scale({1, 1, 0.3f}).move({0, 3.1f, 2.55f}).paint(GOLD).tone([](Vec3, Vec3 n) {
        return 0.5f + 0.5f * n.y;
    }));
}

Shape drive() {
    Shape shape = shaded(box({8, 2.7f, 6.2f}, 0.35f).move({0, 6.6f, 0}).paint(CASE), 5, 8);
    shape.add(box({4.6f, 0.55f, 0.4f}, 0.12f).move({-0.6f, 6.6f, 3.05f}).paint(DARK));
    return shape.add(ball(0.28f, 2).move({2.9f, 6.6f, 3.15f}).paint(LAMP));
}

Shape tray() {
    Shape shape = box({4, 0.24f, 3.4f}, 0.08f).move({-0.6f, 6.5f, 1.6f}).paint(TRIM);
    Shape disc = lathe({{0.4f, 0}, {1.6f, 0}, {1.6f, 0.12f}, {0.4f, 0.12f}}, 18).move({-0.6f, 6.66f, 1.6f});
    return shape.add(
        disc.paint(SILVER).tone([](Vec3 at, Vec3) { return 0.5f + 0.5f * std::sin(3 * at.x + 2 * at.z); }));
}

Shape lamp() {
    Shape shape = tube({{2.6f, 15.2f, -0.5f}, {2.6f, 16.4f, -0.5f}}, {0.3f}, 6).paint(TRIM);
    return shape.add(ring(0.62f, 0.16f, 12, 5).move({2.6f, 16.4f, -0.5f}).paint(GOLD));
}

}  // namespace

void make_certifier(const std::filesystem::path& folder) {
    Creature machine("npc_certifier", make_rig());
    // Has to be set before clip(), which works the sway into the motion as it stands then.
    machine.sways = {{"lamp", 5, 0.3f}};
    Shape head = surface(monitor(), {.edge = 1.9f, .finest = 0.35f}).paint(CASE).tone([](Vec3 at, Vec3 n) {
        return (at.y - 8) / 12 + 0.25f * n.y + 0.15f * n.z;
    });
    machine.stick(head, "top");
    machine.stick(surface(glass(), {.edge = 1.5f}).paint(SCREEN).tone([](Vec3 at, Vec3) {
        // Each half unit of height switches the tone by 0.07, which draws level lines: y 12 gives
        // 64, even, and y 12.5 gives 65, odd.
        return 0.15f + 0.12f * (at.y - 9.6f) + (int(std::floor(at.y * 2 + 40)) % 2 ? 0.07f : 0);
    }),
                  "top");
    machine.stick(lamp(), "lamp");
    machine.stick(drive(), "body");
    machine.stick(desk(), "root");
    // Lights only what is stuck so far. The tray, which slides out in the clip, the eyes and the
    // mouth come later and go in without this light.
    machine.shade({.reach = 5});
    machine.stick(tray(), "tray");
    machine.shine(
        ball(0.62f, 3).move({2.6f, 17, -0.5f}).paint(LAMP).tone([](Vec3, Vec3 n) { return 0.5f + 0.5f * n.y; }),
        {"lamp"});
    machine.see(glass(), EYE, {.size = {0.6f, 0.9f}, .iris = {"#eafff2"_color, "#a8f0d4"_color}, .deep = 0.12f});
    machine.stick(line_on(glass(), {{-0.8f, 11}, {-0.3f, 10.7f}, {0.3f, 10.7f}, {0.8f, 11}}, 0.14f, "#c8ffe6"_color),
                  "top");

    // Shows its disc, draws it in, and hums over it.
    ClipOptions clip{.name = "stay", .length = 7, .loops = true};
    machine.clip(clip, [=](Pose& pose, float t) {
        // In seconds of the 7: the tray is out from 0.84 to 2.38 and back in at 2.94, just when
        // the work begins, so the hum never runs with the disc outside.
        float out = smooth_step(0.05f, 0.12f, t) * smooth_step(0.42f, 0.34f, t), works = bump(t, 0.42f, 0.8f);
        pose.move("tray", {0, 0, 2.7f * out});
        // Two slow breaths over the clip, and a fast tremble of 28 waves that works lets in.
        squash(pose, "body", 1 + 0.008f * wave(t, 0, 2) + 0.012f * works * wave(t, 0, 28));
        pose.turn("top",
                  {1.2f * wave(t, 0.2f), through(t, {{0, 0}, {0.14f, -7}, {0.32f, -7}, {0.42f, 0}, {0.85f, 5}}), 0});
        pose.turn("lamp", {0, 0, 6 * works * wave(t, 0, 14)});
        // At work the eyes narrow to 0.4; the smaller value wins, so a blink still shuts them
        // further.
        open_eyes(pose, std::min(blink(t, clip, {0.2f, 0.9f}), 1 - 0.6f * works));
    });
    // There was no finish(), so save() closes the single mesh under the machine's own name.
    machine.save(folder / "data/crow");
}

}  // namespace beasts
