// A letter box that likes its work.
#include "assets/beasts/beasts.h"
#include "assets/beasts/creature.h"
#include "assets/kit/forms.h"

namespace beasts {
namespace {

const Paint BRICK{"#8e3237"_color, "#dc6a50"_color};
const Paint ROOF{"#a8502f"_color, "#ee9a60"_color};
const Paint CREAM{"#dcc39c"_color, "#fff3da"_color};
const Paint WOOD{"#6d4831"_color, "#b27d4e"_color};
const Paint DARK{"#3b2a30"_color, "#5a3a40"_color};
const Paint BRASS{"#b27a30"_color, "#ffd978"_color};
const Paint TEAL{"#1f6a6c"_color, "#5fbfae"_color};

constexpr Vec2 EYE{1.5f, 10.05f};

Solid wall() { return Solid::block({0, 8, 0}, {6, 9, 4.6f}, 0.6f); }

Rig make_rig() {
    Rig rig;
    rig.add("root", "", {});
    rig.add("body", "root", {0, 2.6f, 0});
    rig.add("top", "body", {0, 6, 0}, Vec3{0, 12, 0});
    add_eyes(rig, "top", wall(), EYE);
    rig.add("letter", "top", {0.5f, 8, 1.6f}, Vec3{0.6f, 8.2f, 3.6f});
    rig.add("flag", "top", {3.2f, 8, -0.6f}, Vec3{3.2f, 11, -0.6f});
    return rig;
}

Shape roof() {
    Shape shape;
    // Each slope runs from the ridge at 15.3 down to 12.6 at x = 4.3, well past the wall, whose
    // side is at x = 3.
    for (float side : {1.f, -1.f}) {
        auto line = curve({{0, 15.3f, 0}, {side * 2, 13.8f, 0}, {side * 4.3f, 12.6f, 0}}, 5);
        shape.add(ribbon(line, {6.4f}, {side * 0.5f, 1, 0}, 4).thicken(0.55f).paint(ROOF));
    }
    shape.tone([](Vec3 at, Vec3 n) {
        // The last term lays bands across the roof, each 1 / 0.8 = 1.25 units deep: z = 0 gives
        // 20, even and plain, while z = 1.25 gives 21, odd and brighter by 0.1.
        return (at.y - 12) / 5 + 0.35f * n.y + (int(std::floor(at.z * 0.8f + 20)) % 2 ? 0.1f : 0);
    });
    // Added after the toning, so that the ridge stays free of the bands.
    return shape.add(tube({{0, 15.4f, -3.5f}, {0, 15.4f, 3.5f}}, {0.45f}, 7).paint(CREAM));
}

Shape letter() {
    Shape shape = box({2.6f, 0.14f, 2}).move({0.4f, 8.05f, 2.7f}).paint(CREAM).tone([](Vec3, Vec3 n) {
        return 0.7f + 0.3f * n.y;
    });
    return shape.add(ball(0.28f, 2).scale({1, 0.5f, 1}).move({0.4f, 8.15f, 3.2f}).paint(BRICK));
}

}  // namespace

void make_mailbox(const std::filesystem::path& folder) {
    Creature mailbox("npc_mailbox", make_rig());
    Shape house = surface(wall(), {.edge = 1.7f, .finest = 0.35f}).paint(BRICK).tone([](Vec3 at, Vec3 n) {
        return (at.y - 2) / 13 + 0.2f * n.y + 0.1f * n.z;
    });
    // The wall is one skin over two bones, so it bends between body and top instead of breaking
    // when the top turns.
    mailbox.cover(house, {"body", "top"}, 3);
    mailbox.stick(roof(), "top");
    mailbox.stick(box({3.9f, 0.7f, 0.5f}, 0.2f).move({0, 8.05f, 2.25f}).paint(DARK), "top");
    mailbox.stick(box({4.5f, 0.4f, 0.9f}, 0.15f).move({0, 8.7f, 2.45f}).paint(BRASS).tone([](Vec3, Vec3 n) {
        return 0.5f + 0.4f * n.y;
    }),
                  "top");
    // A sign with an envelope.
    Shape sign = box({3, 1.9f, 0.35f}, 0.14f).move({0, 5.4f, 2.35f}).paint(CREAM).tone_along({0, 4, 0}, {0, 6.5f, 0});
    sign.add(tube({{-1.2f, 6, 2.55f}, {0, 5.2f, 2.6f}, {1.2f, 6, 2.55f}}, {0.1f}, 5).paint(BRICK));
    mailbox.stick(sign, "body");
    // Reaches from 0.4 to 3.6: the lower end is hidden in the base, which is 0.9 high, and the
    // upper one in the wall, which begins at 3.5. It hangs from root, so the squashing of the body
    // does not touch it.
    Shape post = box({1.7f, 3.2f, 1.7f}, 0.25f).move({0, 2, 0}).paint(WOOD).tone_along({0, 0, 0}, {0, 4, 0});
    post.add(box({4.2f, 0.9f, 3.6f}, 0.3f)
                 .move({0, 0.45f, 0})
                 .paint({"#93887a"_color, "#d2c7b2"_color})
                 .tone([](Vec3, Vec3 n) { return 0.45f + 0.45f * n.y; }));
    mailbox.stick(post, "root");
    Shape flag = tube({{3.25f, 7.6f, -0.6f}, {3.25f, 11.4f, -0.6f}}, {0.2f}, 6).paint(BRASS);
    mailbox.stick(flag.add(box({0.3f, 1.4f, 1.9f}, 0.1f)
                               .move({3.25f, 10.7f, -1.5f})
                               .paint(TEAL)
                               .tone_along({0, 10, 0}, {0, 11.5f, 0})),
                  "flag");
    mailbox.stick(letter(), "letter");
    mailbox.shade({.reach = 5});
    mailbox.see(wall(), EYE, {.size = {0.72f, 0.95f}, .lid = 0.2f, .lid_paint = "#b04a43"_color});

    ClipOptions clip{.name = "stay", .length = 6, .loops = true};
    mailbox.clip(clip, [=](Pose& pose, float t) {
        // The letter is inside from 0.36 to 0.72 of the clip, about 2.2 s to 4.3 s. Both chews
        // fall into that time and overlap slightly, from 0.43 to 0.44.
        float gulp = smooth_step(0.3f, 0.36f, t) * smooth_step(0.8f, 0.72f, t),
              chews = bump(t, 0.36f, 0.44f) + bump(t, 0.43f, 0.51f);
        // Presses the body down by 0.06 for a chew and stretches it by 0.05 as the letter comes
        // out again.
        squash(pose, "body", 1 + 0.012f * wave(t, 0, 3) - 0.06f * chews + 0.05f * bump(t, 0.7f, 0.82f));
        pose.turn("top",
                  {1.5f * wave(t, 0.1f, 2), through(t, {{0, 0}, {0.08f, 6}, {0.2f, 6}, {0.3f, 0}}), 1.5f * wave(t)});
        // The front edge of the letter goes from z = 3.7 to 1.4, behind the wall's face at 2.3, so
        // nothing sticks out while it chews.
        pose.move("letter", {0, 0, -2.3f * gulp});
        pose.turn("letter", {4 * wave(t, 0, 6), 0, 0});
        pose.turn("flag", {-78 * gulp, 0, 0});
        // The chews are capped at 1, so that the eyes cannot close further than 0.12.
        open_eyes(pose, std::min(blink(t, clip, {0.1f, 0.9f}), 1 - 0.88f * std::min(1.f, chews)));
    });
    mailbox.save(folder / "data/crow");
}

}  // namespace beasts
