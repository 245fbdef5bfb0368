// A beetle that found a dented helmet and has been king ever since.
#include "assets/beasts/beasts.h"
#include "assets/beasts/creature.h"
#include "assets/kit/forms.h"

namespace beasts {
namespace {

// Models a beetle with a helmet, gives it bones and saves it with its clips. make_beetle takes one
// solid, the trunk, for the skin, for the place of the eyes in the rig and for the eyes
// themselves, so these agree. Legs, lids and bones are described for the left side, at positive x,
// and mirrored. Each clip is a function that poses the bones for a moment t from 0 to 1; the body
// is moved first and the feet are set after it, since they have to answer to where the body is.
const Paint SHELL{"#4d3a72"_color, "#b184bd"_color};
const Paint BELLY{"#a8788a"_color, "#cf9fa6"_color};
const Paint FACE{"#6b4a78"_color, "#cfa0bd"_color};
const Paint LEGS{"#46325a"_color, "#7a5a8c"_color};
const Paint HORN{"#8a6a78"_color, "#f2dcc0"_color};
const Paint BRASS{"#a8702f"_color, "#f3cf78"_color};
const Paint RED{"#a83c38"_color, "#e06a4c"_color};
const Paint WINGS{"#e8d3c4"_color, "#fff4e2"_color};

constexpr Vec2 EYE{1.3f, 4.15f};

struct Leg {
    std::string number;
    Vec3 hip, knee, foot;
};
const std::vector<Leg> LEFT_LEGS{{"1", {1.7f, 2, 2.1f}, {3.5f, 2.7f, 3.1f}, {4.2f, 0.45f, 3.7f}},
                                 {"2", {2.2f, 1.9f, -0.1f}, {4.5f, 2.8f, 0}, {5.3f, 0.45f, 0.1f}},
                                 {"3", {1.9f, 1.9f, -2.1f}, {4, 2.8f, -3.1f}, {4.7f, 0.45f, -4}}};

// Three legs stand while the other three go.
const std::vector<Foot> FEET{{"foot1_L", {1, 1.2f, 0}},       {"foot2_R", {-1, 1.2f, 0}},
                             {"foot3_L", {1, 1.2f, 0}},       {"foot1_R", {-1, 1.2f, 0}, 0.5f},
                             {"foot2_L", {1, 1.2f, 0}, 0.5f}, {"foot3_R", {-1, 1.2f, 0}, 0.5f}};

// Used twice: blended into the trunk, and, grown a little, as the region of the skin that gets the
// face's paint. A change here moves both.
Solid head() {
    return Solid::egg({0, 3.9f, 4.1f}, {2.55f, 2.15f, 2.1f}).blend(Solid::egg({0, 2.9f, 5.2f}, {1.6f, 1, 1.2f}), 1);
}

Solid trunk() {
    return Solid::egg({0, 3.1f, 1.5f}, {3.4f, 2.3f, 2.3f})
        .blend(Solid::egg({0, 2.7f, -1.8f}, {3.5f, 1.9f, 3.6f}), 1)
        .blend(head(), 0.25f);
}

// The left one of the two lids over the wings.
Shape lid() {
    Shape shape = grid({1, 1}, 8, 9).form([](Vec3 p) {
        // Bends a flat grid into a shell. Across, it goes from the middle of the back to 100
        // degrees, a little under the widest point; lengthwise it stops short of 0 and PI, where
        // `bulge` is 0 and the edge would shrink to a point. The 0.05 in x keeps the sheet off the
        // middle, where its mirrored twin begins.
        float around = (p.x + 0.5f) * radians(100), along = mix(0.12f, 0.97f, 0.5f - p.z) * PI;
        float bulge = std::sin(along);
        return Vec3{0.05f + 4.1f * std::sin(around) * bulge, 2.6f + 3.6f * std::cos(around) * bulge,
                    -1.6f + 4.5f * std::cos(along)};
    });
    shape.crease(60).thicken(0.32f);
    return shape.paint(SHELL).tone([](Vec3 at, Vec3 n) { return 0.02f + at.y / 10 + 0.42f * n.y; });
}

// On the back of the head, a bit askew.
Placement worn() { return Placement::turned(Vec3{radians(-22), 0, radians(7)}).at({0, 5.1f, 3.2f}); }

// Lists the bones of the left side and the middle; mirror has to come last, as it makes the right
// side from what is there. The helmet's bones go through worn(), like the helmet's shape, so both
// tilt together.
Rig make_rig(const Solid& skin) {
    Rig rig;
    rig.add("root", "", {});
    rig.add("body", "root", {0, 2.6f, 0}, Vec3{0, 2.6f, -5});
    rig.add("head", "body", {0, 3.4f, 2.4f}, Vec3{0, 3.4f, 6});
    rig.add("lid_L", "body", {0.9f, 5.2f, 1.2f}, Vec3{1.6f, 5, -5});
    rig.add("wing_L", "body", {0.7f, 4.3f, 0.6f}, Vec3{2, 4.1f, -3.4f});
    add_eyes(rig, "head", skin, EYE);
    rig.add("helmet", "head", worn().origin, worn() * Vec3{0, 3, 0});
    rig.add("tassel", "helmet", worn() * Vec3{0, 2.5f, 0}, worn() * Vec3{0, 3, -2});
    for (const Leg& leg : LEFT_LEGS) {
        rig.add("thigh" + leg.number + "_L", "body", leg.hip);
        rig.add("shin" + leg.number + "_L", "thigh" + leg.number + "_L", leg.knee);
        rig.add("foot" + leg.number + "_L", "shin" + leg.number + "_L", leg.foot, leg.foot + Vec3{0.1f, -0.3f, 0});
    }
    rig.mirror();
    return rig;
}

Shape legs() {
    Shape shape;
    for (const Leg& leg : LEFT_LEGS) {
        Vec3 toes = leg.foot + normalized(Vec3{leg.foot.x, 0, leg.foot.z}) * 0.5f;
        auto line = curve({leg.hip, leg.knee, mix(leg.knee, leg.foot, 0.7f), toes + Vec3{0, -0.1f, 0}}, 9);
        shape.add(tube(line, {0.6f, 0.72f, 0.62f, 0.45f, 0.62f, 0.35f}, 8));
    }
    shape.crease(180).paint(LEGS).tone_along({0, 0, 0}, {0, 3.4f, 0});
    // Mirrors a copy, so that the left legs stay as they are while the right ones are added.
    return shape.add(Shape(shape).scale({-1, 1, 1}));
}

Shape horn() {
    auto line = curve({{0, 2.9f, 5.7f}, {0, 3.1f, 7.1f}, {0, 4.2f, 8}, {0, 5.3f, 7.9f}}, 7);
    Shape shape = tube(line, {0.75f, 0.6f, 0.42f, 0.3f}, 8);
    for (float side : {1.f, -1.f}) {
        shape.add(tube(curve({{0, 4.9f, 8}, {side * 0.4f, 5.4f, 7.9f}, {side * 0.65f, 5.9f, 7.7f}}, 4),
                       {0.32f, 0.26f, 0.08f}, 7));
    }
    return shape.crease(180).paint(HORN).tone_along({0, 2.8f, 0}, {0, 5.6f, 0});
}

// Where it once saved somebody's head.
Vec3 dented(Vec3 p) {
    Vec3 dent{-1.7f, 1.7f, 1.1f};
    // Is 1 at the centre of the dent and 0 from 1.35 away, where points stay put. The push goes
    // towards the origin and fades smoothly: halfway out, `deep` is 0.5, the curve gives 0.25 * 2
    // = 0.5, and the point moves by 0.375 of the full 0.75.
    float deep = std::max(0.f, 1 - distance(p, dent) / 1.35f);
    return p - normalized(dent) * (0.75f * deep * deep * (3 - 2 * deep));
}

Shape helmet() {
    Shape shape = lathe({{2.2f, 0},
                         {3.05f, -0.2f},
                         {3.1f, 0},
                         {2.35f, 0.45f},
                         {2.25f, 1.1f},
                         {1.95f, 1.75f},
                         {1.3f, 2.25f},
                         {0.5f, 2.5f},
                         {0, 2.52f}},
                        22);
    shape.form(dented).crease(40).paint(BRASS).tone(
        [](Vec3 at, Vec3 n) { return 0.35f + at.y / 6 + 0.25f * n.y + 0.2f * n.z; });
    Shape band = ring(2.33f, 0.16f, 22, 6).scale({1, 1.6f, 1}).move({0, 0.62f, 0}).paint(BRASS).tone([](Vec3, Vec3 n) {
        return 0.1f + 0.3f * n.y;
    });
    // Dented after it was moved into place, by the same function as the bowl, so that it follows
    // the same hollow. This has to happen before worn() tilts the helmet, because the dent is
    // given in the helmet's upright position.
    shape.add(band.form(dented));
    // A ridge over the top that holds the tassel.
    Shape ridge =
        sweep({{-0.16f, -0.2f}, {0.16f, -0.2f}, {0.12f, 0.28f}, {-0.12f, 0.28f}},
              curve({{0, 1.2f, 2.15f}, {0, 2.2f, 1.3f}, {0, 2.55f, 0}, {0, 2.2f, -1.3f}, {0, 1.2f, -2.15f}}, 10));
    shape.add(ridge.paint(BRASS).tone([](Vec3, Vec3 n) { return 0.6f + 0.4f * n.y; }));
    return shape.place(worn());
}

Shape tassel() {
    auto line = curve({{0, 2.4f, 0.2f}, {0, 3.4f, -0.3f}, {0, 3.5f, -1.5f}, {0, 2.5f, -2.8f}}, 7);
    Shape shape = tube(line, {0.22f, 0.55f, 0.75f, 0.1f}, 7).crease(180).paint(RED);
    return shape.tone([](Vec3, Vec3 n) { return 0.5f + 0.5f * n.y; }).place(worn());
}

// ---- clips

void open_lids(Pose& pose, float open, float buzz) {
    // `open` goes from 0, shut, to 1. The wings shrink to 0.7 when shut and grow to 1.8 when open.
    // `buzz` swings between -1 and 1 and is multiplied by `open`, so shut wings keep still; fully
    // open they beat between -14 and 54 degrees.
    pose.turn_both("lid_L", {34 * open, 42 * open, 14 * open});
    float size = 0.7f + 1.1f * open;
    pose.size("wing_L", {size, 1, size});
    pose.size("wing_R", {size, 1, size});
    pose.turn_both("wing_L", {12 * open, 58 * open, (20 + 34 * buzz) * open});
}

// Looks down on everybody, and sets its crown right with a foreleg.
void add_stay(Creature& beetle) {
    ClipOptions clip{.name = "stay", .length = 5, .loops = true};
    beetle.clip(clip, [=](Pose& pose, float t) {
        pose.move("body", {0, 0.12f * wave(t, 0, 2), 0});
        float tips = bump(t, 0.5f, 0.82f), nudge = bump(t, 0.6f, 0.7f) + bump(t, 0.68f, 0.78f);
        pose.turn("head",
                  {-8 + 3 * wave(t, 0.1f, 2) + 8 * tips,
                   through(t, {{0, 0}, {0.1f, 22}, {0.2f, 22}, {0.32f, -20}, {0.42f, -20}, {0.52f, 0}}), -7 * tips});
        open_lids(pose, 0.06f + 0.05f * wave(t, 0, 2), 0);
        stand_on(pose, FEET);
        // Read after the head has turned, so the foot finds the brim where it now is, but before
        // the helmet is nudged, so the target does not move with the push. The foot has arrived
        // when `tips` reaches 0.8 and stays there until it falls below that again.
        Vec3 brim = pose.at("helmet", {2.5f, 0.1f, 0.8f});
        pose.reach("foot1_L", mix(pose.at("foot1_L"), brim, smooth_step(0, 0.8f, tips)), Vec3{1, 0.4f, 0.5f});
        pose.turn("helmet", {0, 0, 9 * nudge});
        open_eyes(pose, blink(t, clip, {0.12f, 0.36f, 0.88f}));
    });
}

// Serves walk and run; `strength` scales the bobbing and the lids, while `stride` sets the steps.
// The function keeps copies of `clip` and `stride`, so it does not depend on the caller's
// temporaries.
void add_steps(Creature& beetle, const ClipOptions& clip, const Stride& stride, float strength) {
    beetle.clip(clip, [=](Pose& pose, float t) {
        pose.move("body", {0, 0.2f * strength * wave(t, 0.1f, 2), 0});
        pose.turn("body", {-4 * strength + 1.5f * strength * wave(t, 0, 2), 2 * wave(t), 3 * strength * wave(t, 0.1f)});
        pose.turn("head", {2 * wave(t, 0.2f, 2), -3 * wave(t), -3 * wave(t, 0.15f)});
        open_lids(pose, 0.1f * strength * (1 + wave(t, 0.1f, 2)), 0);
        walk_on(pose, FEET, stride, t);
        open_eyes(pose, blink(t, clip, {0.6f}));
    });
}

// Lowers the horn, charges, and throws it up.
void add_toss(Creature& beetle) {
    beetle.clip({.name = "att01", .length = 0.8f}, [](Pose& pose, float t) {
        float head =
            through(t, {{0, 0}, {0.25f, 16}, {0.38f, 18}, {0.48f, -34}, {0.6f, -26}, {0.85f, 4}, {1, 0}}, false);
        // Draws back until 0.25 and is farthest forward at 0.44, just before the head is thrown up
        // at 0.48, so the throw comes out of the charge. Move these keys together.
        float forth = through(t, {{0, 0}, {0.25f, -1.8f}, {0.44f, 3.4f}, {0.6f, 3.2f}, {1, 0}}, false);
        pose.move("body", {0, -0.5f * bump(t, 0.05f, 0.42f) + 0.9f * bump(t, 0.4f, 0.75f), forth});
        pose.turn("body", {head * 0.35f, 0, 0});
        pose.turn("head", {head, 0, 0});
        open_lids(pose, 0.3f * bump(t, 0.35f, 0.85f), 0);
        stand_on(pose, FEET);
        open_eyes(pose, 1 - 0.6f * bump(t, 0.15f, 0.6f));
    });
}

// Flies up with a great noise and comes down with all its weight.
void add_drop(Creature& beetle) {
    beetle.clip({.name = "att02", .length = 1}, [](Pose& pose, float t) {
        // The second step has its edges reversed, so it falls from 1 at 0.46 to 0 at 0.6. The
        // product opens the lids before the leap and shuts them after landing.
        float open = smooth_step(0.02f, 0.14f, t) * smooth_step(0.6f, 0.46f, t);
        float up = through(
            t, {{0, 0}, {0.08f, -0.5f}, {0.36f, 5.6f}, {0.42f, 5.4f}, {0.5f, -0.9f}, {0.62f, 0.3f}, {0.75f, 0}, {1, 0}},
            false);
        // One curve does two things. Above 0 it lifts the root and thereby the whole beetle; below
        // 0 it presses the body down alone, to crouch and to take the landing. At t = 0.36 the
        // root is up by 5.6 and the body unmoved; at 0.5 the root is at 0 and the body down by
        // 0.9.
        pose.move("root", {0, std::max(0.f, up), 3 * bump(t, 0.2f, 0.95f)});
        pose.move("body", {0, std::min(0.f, up), 0});
        pose.turn("body", {through(t, {{0, 0}, {0.3f, -22}, {0.42f, 14}, {0.5f, 6}, {0.7f, 0}, {1, 0}}, false), 0, 0});
        open_lids(pose, open, wave(t, 0, 20));
        stand_on(pose, FEET);
        open_eyes(pose, 1 - 0.7f * bump(t, 0.38f, 0.7f));
    });
}

void add_shock(Creature& beetle) {
    beetle.clip({.name = "shock", .length = 0.5f}, [](Pose& pose, float t) {
        float hit = through(t, {{0, 0}, {0.16f, 1}, {0.5f, -0.2f}, {0.75f, 0.1f}, {1, 0}}, false);
        pose.move("body", {0, -0.9f * hit, -1.2f * hit});
        pose.turn("head", {-14 * hit, 0, 6 * hit});
        pose.turn("helmet", {34 * hit, 0, 0});
        pose.move("helmet", {0, 0.2f * hit, 0.5f * hit});
        // `hit` swings below 0 on its way back, but lids cannot open by less than nothing.
        open_lids(pose, 0.35f * std::abs(hit), 0);
        stand_on(pose, FEET);
        open_eyes(pose, 1 - 0.88f * bump(t, 0, 0.8f));
    });
}

// Turns over. The helmet stays where it fell, and rocks a little.
void add_die(Creature& beetle) {
    beetle.clip({.name = "die", .length = 1.4f}, [](Pose& pose, float t) {
        float over = through(
            t, {{0, 0}, {0.08f, -0.05f}, {0.42f, 1.06f}, {0.54f, 0.95f}, {0.66f, 1.03f}, {0.8f, 1}, {1, 1}}, false);
        // The root turns about the ground, which would put the back, about 6.2 high, under it;
        // lifting by 6.1 lays the beetle on its lids. The clamp keeps the rocking of `over` around
        // 1 from lifting it higher. flight adds the hop in between.
        pose.move("root", {-1.6f * over, 6.1f * std::clamp(over, 0.f, 1.f) + 2.2f * flight(t, 0.06f, 0.42f), 0});
        pose.turn("root", {0, 0, 180 * over});
        float curls = smooth_step(0.3f, 0.75f, t), kick = (1 - smooth_step(0.6f, 0.95f, t)) * curls;
        for (const Leg& leg : LEFT_LEGS) {
            // The shift by the foot's z keeps front, middle and hind legs from kicking in step;
            // `kick` fades to 0 by 0.95, so the end is still.
            float twitch = 14 * kick * wave(t, 0.02f * leg.foot.z, 8);
            pose.turn_both("thigh" + leg.number + "_L", {0, 0, -34 * curls + twitch});
            pose.turn_both("shin" + leg.number + "_L", {0, 0, -74 * curls - twitch});
        }
        pose.turn("head", {12 * curls, 0, 0});
        float off = smooth_step(0.05f, 0.45f, t), rocks = (1 - smooth_step(0.5f, 0.95f, t)) * wave(t, 0, 5);
        // Read after the root and the head have been turned, so the helmet leaves from where the
        // head carries it. `off` leads it to a fixed spot on the ground, reached at 0.45; from
        // then on the body's rocking no longer moves it. flight gives the throw its arc.
        Vec3 worn_now = pose.at("helmet");
        put(pose, "helmet", mix(worn_now, Vec3{3.6f, 0.3f, 6.4f}, off) + Vec3{0, 4 * flight(t, 0.05f, 0.45f), 0});
        pose.stand("helmet", {22 * off + 9 * off * rocks, 200 * off, -7 * off + 9 * off * rocks});
        open_eyes(pose, 1 - 0.88f * smooth_step(0, 0.15f, t));
    });
}

}  // namespace

void make_beetle(const std::filesystem::path& folder) {
    Solid skin = trunk();
    Creature beetle("mob_beetle", make_rig(skin));
    beetle.sways = {{"helmet", 5, 0.3f}, {"tassel", 3, 0.25f}};

    Shape body = surface(skin, {.edge = 1, .finest = 0.5f});
    body.paint(BELLY).tone([](Vec3 at, Vec3 n) { return at.y / 7 + 0.2f * n.y; });
    body.paint(FACE, head().grown(0.12f));
    beetle.cover(body, {"body", "head"});
    beetle.cover(legs(),
                 {"thigh1_L", "shin1_L", "foot1_L", "thigh2_L", "shin2_L", "foot2_L", "thigh3_L", "shin3_L", "foot3_L"},
                 0.6f);
    beetle.stick(lid(), "lid_L");
    beetle.stick(lid().scale({-1, 1, 1}), "lid_R");
    beetle.stick(horn(), "head");
    // shade is called twice: here for skin, legs, lids and horn, before the helmet is there, and
    // again with a shorter reach once helmet and tassel are on. The wings and the eyes follow
    // after both.
    beetle.shade({.reach = 4, .from_above = 0.2f, .ground = false});
    beetle.stick(helmet(), "helmet");
    beetle.stick(tassel(), "tassel");
    beetle.shade({.reach = 3, .ground = false});

    for (float side : {1.f, -1.f}) {
        auto line = curve({{side * 0.7f, 4.3f, 0.6f}, {side * 1.4f, 4.4f, -1}, {side * 2, 4.1f, -3.4f}}, 6);
        Shape wing = ribbon(line, {0.7f, 1.8f, 2.2f, 1}, {0, 1, 0}, 2).thicken(0.06f).paint(WINGS);
        beetle.stick(wing.tone_along({0, 0, 0.6f}, {0, 0, -3.4f}), side > 0 ? "wing_L" : "wing_R");
    }
    beetle.see(skin, EYE, {.size = {0.78f, 0.95f}, .lid = 0.32f, .lid_paint = "#a87a9c"_color, .slant = 6});
    add_stay(beetle);
    // The stride goes with the clip's length: 4.95 in 0.55 s is 9 units a second, and the run's
    // 7.8 in 0.3 s is 26. Change one without the other and the pace changes too.
    add_steps(beetle, {.name = "walk", .length = 0.55f, .loops = true},
              {.length = 4.95f, .lift = 0.9f, .ground = 0.56f, .roll = 0}, 0.7f);
    add_steps(beetle, {.name = "run", .length = 0.3f, .loops = true},
              {.length = 7.8f, .lift = 1.4f, .ground = 0.46f, .roll = 0}, 1.2f);
    add_toss(beetle);
    add_drop(beetle);
    add_shock(beetle);
    add_die(beetle);
    beetle.save(folder / "data/crow");
}

}  // namespace beasts
