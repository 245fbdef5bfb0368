// A round creature of the meadows: a body out of solids, feet that stay on the ground, and ears that come after.
#include "assets/examples/examples.h"
#include "assets/kit/forms.h"
#include "assets/kit/light.h"
#include "assets/kit/motion.h"
#include "assets/kit/solid.h"
#include "assets/kit/source_model.h"

namespace assets {
namespace {

const Paint FUR{"#5f9fb8"_color, "#a9dbd6"_color};
const Paint BELLY{"#f3e3c3"_color, "#fff7e2"_color};
const Paint BLUSH{"#f2a08c"_color};
const Paint DARK{"#3a2f45"_color};
const Paint WHITE{"#ffffff"_color};
const Paint LEAF{"#6a9a45"_color, "#b5d76a"_color};

// Places are those in the whole model, not relative to the parent, and match the solids in `body`:
// the ear bends at (2.5, 10.7, -0.5) in both. When one moves, move the other.
Rig make_rig() {
    Rig rig;
    // The feet don't hang on the body, which may breathe and bounce without them.
    rig.add_holder("root", "", {0, 0, 0});
    rig.add("body", "root", {0, 2.2f, 0}, Vec3{0, 6, 0});
    rig.add("head", "body", {0, 5.2f, 0}, Vec3{0, 8.6f, 0});
    rig.add("ear_L", "head", {1.7f, 8.6f, -0.3f});
    rig.add("ear_tip_L", "ear_L", {2.5f, 10.7f, -0.5f}, Vec3{3, 12.6f, -0.9f});
    rig.add("foot_L", "root", {1.9f, 0.9f, 0.6f}, Vec3{2, 0.6f, 2});
    rig.add("arm_L", "body", {3.6f, 4.4f, 0.9f}, Vec3{4.8f, 3.5f, 1.6f});
    rig.add("tail", "body", {0, 2.6f, -3.6f}, Vec3{0, 3.4f, -5});
    rig.add("sprout", "head", {0, 9.2f, 0}, Vec3{0, 11.4f, 0});
    // Comes last, for only the left side is written above; a joint added after this would get no
    // twin.
    rig.mirror();
    return rig;
}

Solid body() {
    Solid ear = Solid::hose(curve({{1.7f, 8.2f, -0.2f}, {2.5f, 10.7f, -0.5f}, {3.1f, 12.7f, -1.1f}}, 6),
                            {0.75f, 1.05f, 0.95f, 0.35f});
    Solid foot = Solid::egg({1.95f, 0.8f, 0.95f}, {1.25f, 0.82f, 1.75f});
    Solid arm = Solid::limb({3.5f, 4.5f, 0.8f}, {4.7f, 3.5f, 1.7f}, 0.85f, 0.7f);
    return Solid::egg({0, 4.3f, 0}, {4.3f, 3.9f, 3.9f})
        .blend(Solid::egg({0, 6.6f, 0.1f}, {3.6f, 3.1f, 3.3f}), 1.4f)
        .blend(ear.mirrored(), 0.6f)
        .blend(arm.mirrored(), 0.5f)
        .blend(Solid::ball({0, 3, -4.2f}, 1.35f), 0.5f)
        .blend(foot.mirrored(), 0.4f);
}

Shape fur() {
    Shape shape = surface(body(), {.edge = 1.05f, .finest = 0.4f});
    shape.paint(FUR).tone([](Vec3 at, Vec3 normal) { return at.y / 16 + 0.22f * normal.y + 0.15f; });
    // The solids here are only regions for paint and add no shape. The belly patch sits in front,
    // at z 4, so the back keeps its fur.
    shape.paint(BELLY, Solid::egg({0, 3.3f, 4}, {2.6f, 2.35f, 2.5f}));
    shape.paint(BLUSH, Solid::ball({2.25f, 5.75f, 3}, 0.62f).mirrored());
    Solid inner_ear = Solid::hose({{2, 9.4f, 0.6f}, {2.95f, 12, 0.1f}}, {0.5f, 0.35f}).grown(0.25f);
    return shape.paint(BLUSH, inner_ear.mirrored());
}

// On the skin, wherever that is.
Vec3 on_face(const Solid& skin, Vec2 at) {
    Vec3 p{at.x, at.y, 8};
    // Walks from the front towards the skin. The solid gives the distance that is left, and 0.8 of
    // it is taken, because blended eggs give no exact distance and a full step could land inside:
    // with 5 left, z goes from 8 to 4. It ends within 0.005 of the skin. Where there is no skin in
    // front, it stops once z is 0 or less, and the point lies on nothing; so ask only for places
    // on the face.
    while (skin(p) > 0.005f && p.z > 0) {
        p.z -= skin(p) * 0.8f;
    }
    return p;
}

Shape face() {
    Solid skin = body();
    Shape eye = ball(1, 5).scale({0.52f, 0.72f, 0.22f}).paint(DARK);
    // Added after the eye has been flattened, or the glints would be squeezed with it.
    eye.add(ball(0.2f, 3).scale({1, 1, 0.5f}).move({0.16f, 0.28f, 0.2f}).paint(WHITE));
    eye.add(ball(0.1f, 2).scale({1, 1, 0.5f}).move({-0.15f, -0.25f, 0.19f}).paint(WHITE));
    Shape shape;
    for (float side : {-1.f, 1.f}) {
        // Each eye is a copy that is turned outwards with the curve of the head, not a mirrored
        // one, so the glints sit on the same side in both.
        shape.add(Shape(eye).turn({-6, side * 24, 0}).move(on_face(skin, {side * 1.42f, 6.85f})));
    }
    std::vector<Vec3> smile;
    for (Vec2 at : {Vec2{-0.5f, 6.1f}, {-0.27f, 5.88f}, {0, 6.03f}, {0.27f, 5.88f}, {0.5f, 6.1f}}) {
        // Lifted a little off the skin, for the line is at most 0.09 thick and would sink in.
        smile.push_back(on_face(skin, at) + Vec3{0, 0, 0.02f});
    }
    return shape.add(tube(curve(smile, 12), {0.05f, 0.09f, 0.05f}, 5).paint(DARK));
}

Shape sprout() {
    Shape shape = tube(curve({{0, 9.2f, 0}, {0.1f, 10.2f, 0}, {0, 11, 0.1f}}, 4), {0.2f, 0.12f}, 6);
    for (float side : {-1.f, 1.f}) {
        auto line = curve({{0, 10.9f, 0.1f}, {side * 0.9f, 11.7f, 0.2f}, {side * 2.1f, 11.5f, 0.2f}}, 5);
        shape.add(ribbon(line, {0.2f, 1.15f, 1.1f, 0.05f}, {0, 1, 0}).thicken(0.12f));
    }
    return shape.paint(LEAF).tone_along({0, 9, 0}, {0, 12, 0});
}

// Stored as "stay". The offset given to `wave` grows from the body outwards: none for the breath,
// 0.1 for the head, 0.2 for the ears, 0.32 for their tips, 0.4 for the sprout. So each part
// follows the one that carries it.
ClipPtr idle(const Rig& rig) {
    return animate(rig, {.name = "stay", .length = 2.4f, .loops = true}, [](Pose& pose, float t) {
        float breath = wave(t);
        // Wider when lower, so that the bulk stays about the same: at a breath of 1 it is 1.015 *
        // 0.98 * 1.015 = 1.01.
        pose.size("body", {1 + 0.015f * breath, 1 - 0.02f * breath, 1 + 0.015f * breath});
        pose.move("body", {0, -0.05f * breath, 0});
        pose.turn("head", {3 * wave(t, 0.1f), 0, 4 * wave(t, 0.3f)});
        pose.turn_both("ear_L", {0, 0, -4 + 5 * wave(t, 0.2f)});
        pose.turn_both("ear_tip_L", {0, 0, 8 * wave(t, 0.32f)});
        pose.turn_both("arm_L", {0, 0, 6 * wave(t, 0.15f)});
        pose.turn("sprout", {0, 0, 7 * wave(t, 0.4f)});
        pose.turn("tail", {0, 10 * wave(t, 0, 2), 0});
    });
}

// Crouches, flies, lands softly: the squash comes before and after, the ears always late.
ClipPtr hop(const Rig& rig) {
    return animate(rig, {.name = "walk", .length = 0.7f, .loops = true}, [](Pose& pose, float t) {
        // On the ground until 0.22 and again from 0.88, up to 3 units high between; the keys of
        // the squash are set around these times.
        float height = 3 * bump(t, 0.22f, 0.88f);
        float squash =
            through(t, {{0, -0.12f}, {0.12f, -0.2f}, {0.3f, 0.16f}, {0.55f, 0}, {0.8f, 0.1f}, {0.93f, -0.1f}});
        pose.size("body", {1 - squash / 2, 1 + squash, 1 - squash / 2});
        // The body is scaled from its joint at 2.2, so a squash of -0.2 alone would lift its
        // underside, 1.8 below the joint, by 0.36. Moving it down by 0.4 keeps it low.
        pose.move("body", {0, height + squash * 2, 0});
        pose.turn("body", {through(t, {{0.1f, 10}, {0.35f, -9}, {0.75f, 8}}), 0, 0});
        float late = through(t, {{0.1f, 0}, {0.35f, 30}, {0.62f, -12}, {0.88f, -26}});
        pose.turn_both("ear_L", {-late * 0.7f, 0, -late * 0.5f});
        pose.turn_both("ear_tip_L", {-late, 0, 0});
        pose.turn_both("arm_L", {0, 0, 10 + 14 * height});
        // The feet hang on the root and don't follow the body, so they need the same height once
        // more. They get no squash.
        pose.move_both("foot_L", {0, height, 0});
        pose.turn_both("foot_L", {9 * height, 0, 0});
        pose.turn("tail", {late, 0, 0});
        pose.turn("sprout", {-late, 0, 0});
    });
}

}  // namespace

void make_puff(const std::filesystem::path& folder) {
    Rig rig = make_rig();
    Shape skin = fur();
    // Binds only the fur, softly across the joints. The sprout and the face are bound to a single
    // joint each before they are added, so they move stiffly and don't stretch. The sprout joins
    // before the light, to be part of it.
    Flesh flesh(rig, skin, {.softness = 1.6f});
    flesh.bind(skin);
    Shape leaves = sprout();
    bind(leaves, rig, "sprout");
    skin.add(leaves);
    light(skin, {.reach = 4});
    // After the light: eyes throw no shadow.
    Shape features = face();
    bind(features, rig, "head");
    skin.add(features);

    SourceModel model("puff");
    model.set_rig(rig);
    model.skin("puff", skin);
    model.add(idle(rig));
    model.add(hop(rig));
    model.save(folder / "puff.glb");
}

}  // namespace assets
