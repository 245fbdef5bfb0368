// What the schools fight for in the power plant: an old stone which the current has made its own.
#include "assets/beasts/beasts.h"
#include "assets/beasts/creature.h"
#include "assets/kit/chance.h"
#include "assets/kit/forms.h"

namespace beasts {
namespace {

// Builds a standing stone with a glowing crystal above it and a ring of insulators around it, and
// saves it with three clips. make_rig sets the bones, the shape functions give the parts, and
// make_base_stone ties each part to a bone by name before the clips move those bones. The ring and
// the crystal are shaped around the origin and then moved to where their bones are, so a bone and
// its part have to be moved together.
const Paint ROCK{"#5c5a6e"_color, "#b9b2ac"_color};
const Paint PLINTH{"#6d6258"_color, "#cdbfa8"_color};
const Paint BRASS{"#9a6428"_color, "#ffd978"_color};
const Paint CURRENT{"#49c8e8"_color, "#e8ffff"_color};

constexpr float TOP = 27;  // of the stone

Rig make_rig() {
    Rig rig;
    rig.add("root", "", {});
    rig.add("body", "root", {0, 3, 0});
    rig.add("ring", "root", {0, 15, 0});
    rig.add("crystal", "root", {0, TOP + 7, 0});
    return rig;
}

Solid rock() {
    Solid tall = Solid::block({0, 14, 0}, {8.6f, 26, 7}, 2.2f).blend(Solid::egg({0.6f, 23, 0}, {3.2f, 5, 2.8f}), 2);
    // A niche on each side, in which the current shows.
    for (float side : {1.f, -1.f}) {
        // The stone's face is at z = 3.5 and the niche's floor at 3.9 - 0.8 = 3.1. The glowing
        // vein in make_base_stone ends at 3.45, so it stands out of the floor but not out of the
        // face.
        tall = tall.cut(Solid::block({0, 17, side * 3.9f}, {3.2f, 12, 1.6f}, 0.7f), 0.3f);
    }
    return tall;
}

Shape plinth() {
    Shape steps =
        lathe({{0, 0}, {9.4f, 0}, {9.4f, 1.2f}, {8.6f, 1.8f}, {7.4f, 1.9f}, {7.2f, 3}, {6.4f, 3.5f}, {0, 3.5f}}, 8);
    return steps.turn({0, 22.5f, 0}).crease(25).paint(PLINTH).tone([](Vec3 at, Vec3 n) {
        return 0.25f + at.y / 8 + 0.4f * n.y + 0.12f * noise(at * 0.8f);
    });
}

// Insulators around it, held by a ring of brass.
Shape coil() {
    Shape all = ring(8.2f, 0.5f, 28, 7).paint(BRASS).tone([](Vec3, Vec3 n) { return 0.5f + 0.45f * n.y; });
    for (int i = 0; i < 4; ++i) {
        float angle = 90.f * float(i) + 45;
        Shape bell = lathe(
            {{0, -1.7f}, {0.5f, -1.7f}, {1.3f, -1.1f}, {0.7f, -0.6f}, {1.3f, 0}, {0.7f, 0.5f}, {1, 1.1f}, {0, 1.8f}},
            9);
        bell.paint({"#a05a3c"_color, "#f2b988"_color}).tone_along({0, -1.7f, 0}, {0, 1.8f, 0});
        all.add(bell.move({8.2f, 0, 0}).turn({0, angle, 0}));
    }
    return all;
}

Shape crystal() {
    Shape shape = lathe({{0, -3.6f}, {1.9f, 0}, {1.3f, 2}, {0, 4.4f}}, 6);
    return shape.crease(10).paint(CURRENT).tone([](Vec3 at, Vec3 n) { return 0.45f + at.y / 12 + 0.3f * n.x; });
}

}  // namespace

void make_base_stone(const std::filesystem::path& folder) {
    Creature stone("mob_base_stone", make_rig());
    Shape body = surface(rock(), {.edge = 1.9f, .finest = 0.5f}).paint(ROCK).tone([](Vec3 at, Vec3 n) {
        return at.y / 34 + 0.25f * n.y + 0.2f * noise(at * 0.35f) + 0.12f;
    });
    stone.stick(body, "body");
    stone.stick(plinth(), "root");
    stone.stick(coil().move({0, 15, 0}), "ring");
    stone.shade({.reach = 6});
    // The glowing parts come after shade, which so far has the stone, the plinth and the ring to
    // work on.
    for (float side : {1.f, -1.f}) {
        Shape vein = box({1.7f, 10, 0.5f}, 0.2f).move({0, 17, side * 3.2f}).paint(CURRENT);
        stone.shine(vein.tone_along({0, 11, 0}, {0, 23, 0}), {"body"});
    }
    stone.shine(crystal().move({0, TOP + 7, 0}), {"crystal"});

    stone.clip({.name = "stay", .length = 6, .loops = true}, [](Pose& pose, float t) {
        // A quarter turn closes the loop, because the four insulators stand 90 degrees apart. The
        // crystal has six sides, so 60 degrees do the same for its outline. Another count of
        // either needs another angle.
        pose.turn("ring", {3 * wave(t, 0, 1), 90 * t, 3 * wave(t, 0.25f, 1)});
        pose.move("ring", {0, 0.8f * wave(t, 0, 2), 0});
        pose.turn("crystal", {0, 60 * t, 0});
        pose.move("crystal", {0, 1.1f * wave(t, 0.3f, 1), 0});
    });
    stone.clip({.name = "att01", .length = 1.2f}, [](Pose& pose, float t) {
        float push = std::sin(PI * t);
        pose.turn("ring", {0, 360 * smooth_step(0, 1, t), 0});
        pose.move("crystal", {0, 2.5f * push, 0});
    });
    // Its current goes out.
    stone.clip({.name = "die", .length = 1.6f}, [](Pose& pose, float t) {
        // The square makes the fall start slowly and speed up. The ring sinks from 15 to 4.5, just
        // over the plinth's 3.5; the crystal sinks from 34 to 30.5, which brings its lower tip to
        // about the stone's top.
        float falls = t * t;
        pose.turn("ring", {0, 0, 14 * falls});
        pose.move("ring", {0, -10.5f * falls, 0});
        pose.move("crystal", {0, -3.5f * falls, 0});
        pose.turn("crystal", {28 * falls, 0, 0});
    });
    stone.save(folder / "data/crow");
}

}  // namespace beasts
