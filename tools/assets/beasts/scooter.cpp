// A scooter for two and their shopping. The rider stands on the bone `seat`, sits 7 above it, and holds the bar at
// GRIP.
#include "assets/beasts/beasts.h"
#include "assets/beasts/creature.h"
#include "assets/kit/forms.h"

namespace beasts {
namespace {

const Paint CREAM{"#d3b998"_color, "#fff6e4"_color};
const Paint TEAL{"#1f6a6c"_color, "#5fbfae"_color};
const Paint LEATHER{"#6a3c35"_color, "#b06f4c"_color};
const Paint TYRE{"#3b2f3c"_color, "#6a5560"_color};
const Paint METAL{"#8f8a92"_color, "#f2ece0"_color};
const Paint CANE{"#a2713c"_color, "#e9c581"_color};
const Paint LAMP{"#ffcf70"_color, "#fff4d0"_color};
const Paint TAIL_LAMP{"#c23f3a"_color, "#ff9070"_color};

constexpr float WHEEL = 2.7f;
// With SEAT at z -2.2 the grip comes out at {2.15, 10.1, 2.8}. Both axles lie WHEEL above y 0, so
// tyres of that radius just touch the ground.
constexpr Vec3 SEAT{0, 0, -2.2f}, GRIP = SEAT + Vec3{2.15f, 10.1f, 5}, FRONT{0, WHEEL, 7.9f}, BACK{0, WHEEL, -6};
// Everything is built around the middle, and then moved until the rider is over the place where it stands.
constexpr Vec3 UNDER_RIDER = -SEAT;
// Where the front turns.
constexpr Vec3 HEAD{0, 8.6f, 4.2f}, LAMP_AT{0, 9.3f, 4.5f};

// Each bone gets its place in the same space as the shapes, already moved by UNDER_RIDER, which
// puts the seat bone at exactly {0, 0, 0}. The seat hangs on the body, so a rider hums along with
// it. The back wheel hangs on the root and stays out of that, while the front one follows the
// steering.
Rig make_rig() {
    Rig rig;
    rig.add("root", "", {});
    rig.add("body", "root", Vec3{0, WHEEL, -1} + UNDER_RIDER);
    rig.add("seat", "body", SEAT + UNDER_RIDER);
    rig.add("front", "body", HEAD + UNDER_RIDER, FRONT + UNDER_RIDER);
    rig.add("wheel_f", "front", FRONT + UNDER_RIDER);
    rig.add("wheel_b", "root", BACK + UNDER_RIDER);
    return rig;
}

// The ring cut out at BACK leaves room for the back wheel. It needs a quarter turn to stand
// upright, and Placement takes that in radians, whereas turn() on a Shape takes degrees.
Shape hull() {
    // Round hips with a waist before them, a flat floor, and a shield that keeps the wind off.
    Solid hips =
        Solid::egg({0, 4.3f, -5}, {2.75f, 2.7f, 4.6f})
            .blend(Solid::limb({0, 4.6f, -2.6f}, {0, 5.2f, -7}, 1.7f, 1.5f), 1.5f)
            .cut(Solid::ring({0, 0, 0}, WHEEL + 0.5f, 0.9f).placed(Placement::turned(Vec3{0, 0, PI / 2}).at(BACK)),
                 0.5f);
    Solid floor = Solid::block({0, 2.05f, -0.2f}, {4.6f, 1, 7.4f}, 0.4f);
    return surface(hips.blend(floor, 1.2f), {.edge = 1.35f, .finest = 0.6f});
}

// Keeps the wind off, and runs out into the floor.
Shape shield() {
    auto line = curve({{0, 2.1f, 1.6f}, {0, 2.3f, 3.6f}, {0, 4.2f, 5}, {0, 7, 4.9f}, {0, 9.3f, 4.2f}}, 10);
    const std::vector<float> widths{4.2f, 5.4f, 6.6f, 6.2f, 4.2f};
    // The flat grid is bent onto the line: p.z gives the way from the floor (along 0) to the top
    // (along 1), p.x the place across it.
    Shape shape = grid({1, 1}, 7, 10).form([&](Vec3 p) {
        // Half way up the sheet is 6.6 wide, so its edge is at x 3.3 and swept back by 0.09 * 3.3
        // * 3.3, about 1. Below along 0.1 there is no sweep, and the sheet meets the floor
        // straight.
        float along = 0.5f - p.z, x = p.x * spread(widths, along);
        // Ten rows of the grid go with ten steps of the curve: along 0.3 takes point 3. The clamp
        // keeps the last row inside the line should it have fewer points.
        auto at = std::min(size_t(std::lround(along * 10)), line.size() - 1);
        return line[at] + Vec3{x, 0, -0.09f * x * x * smooth_step(0.1f, 0.5f, along)};
    });
    return shape.crease(60).thicken(0.4f);
}

Shape painted_hull() {
    // The shield is added before painting, so hull and shield share one coat. The teal comes after
    // the cream and covers it wherever the surface lies inside the given solid, so the order
    // matters.
    Shape shape = hull().add(shield()).paint(CREAM).tone([](Vec3 at, Vec3 n) { return 0.2f + at.y / 16 + 0.3f * n.y; });
    // Two colours with a swinging line between them.
    shape.paint(TEAL, Solid::egg({0, 3.4f, -5.6f}, {5, 2.3f, 4}));
    return shape.paint(TEAL, Solid::block({0, 1.8f, 0}, {8, 1.9f, 30}));
}

// Only the egg grows with `plump`; the limb through it keeps its size, and the centre stays. So a
// plumper cushion, such as 1.25 with a half width of 2.375, still sits on the same spot.
Shape cushion(const Paint& cover, float plump = 1) {
    Shape shape = surface(Solid::limb({0, 8.1f, -0.9f}, {0, 8.3f, -5.9f}, 0.85f, 0.95f)
                              .blend(Solid::egg({0, 8.1f, -3.6f}, {1.9f * plump, 0.85f * plump, 3.5f * plump}), 0.6f),
                          {.edge = 1.3f});
    return shape.paint(cover).tone([](Vec3, Vec3 n) { return 0.45f + 0.5f * n.y; });
}

// Of wickerwork, with a lid of cloth.
Shape basket() {
    // The outline goes up the outside, over the rim at 3.1 and down the inside to a floor at 0.6.
    Shape shape =
        lathe({{1.7f, 0}, {2.1f, 1.6f}, {2.35f, 3.1f}, {2.05f, 3.1f}, {1.8f, 1.4f}, {0, 0.6f}}, 12).crease(30);
    // Bands of weave, each 1 / 1.3 or about 0.77 high: y 1 falls in band 1 and is lighter by 0.25,
    // y 2 falls in band 2 and is not. This has to be toned before the basket is moved up, or the
    // bands would shift.
    shape.paint(CANE).tone(
        [](Vec3 at, Vec3 n) { return 0.35f + 0.2f * n.y + (int(std::floor(at.y * 1.3f)) % 2 ? 0.25f : 0); });
    shape.add(
        ring(2.25f, 0.26f, 12, 5).move({0, 3.1f, 0}).paint(CANE).tone([](Vec3, Vec3 n) { return 0.6f + 0.4f * n.y; }));
    // Up to here the basket stands at the origin. What is added below is already given at its
    // final place and must not come before this move.
    shape.scale({1.15f, 1, 0.95f}).move({0, 6.4f, -9.3f});
    for (float side : {1.f, -1.f}) {
        shape.add(tube({{side * 1.1f, 5.4f, -7}, {side * 1.2f, 6.3f, -8.2f}, {side * 1.2f, 6.4f, -10.8f}}, {0.2f}, 5)
                      .paint(METAL));
    }
    // Mangoes from the market.
    for (Vec3 at : {Vec3{-0.8f, 9.2f, -9.5f}, {0.9f, 9.3f, -9}, {0.1f, 9.4f, -10.1f}}) {
        shape.add(ball(1, 3)
                      .scale({0.85f, 0.75f, 1.1f})
                      .turn({0, at.x * 50, 0})
                      .move(at)
                      .paint({"#dd9a35"_color, "#ffe07a"_color})
                      .tone_along({0, 8.5f, 0}, {0, 10.3f, 0}));
    }
    return shape;
}

// Built around the origin with the axle along x, because the tone measures from the centre;
// add_wheels moves it to its axle afterwards. `width` stretches y before the quarter turn, which
// is the axle's direction after it.
Shape wheel(float width, const Paint& rim = METAL, const Paint& dots = TEAL) {
    Shape shape =
        ring(WHEEL - 0.75f, 0.75f, 18, 7).scale({1, width, 1}).turn({0, 0, 90}).paint(TYRE).tone([](Vec3 at, Vec3) {
            return length(at) < WHEEL - 0.7f ? 1.f : 0.35f;
        });
    // Moved down by half its thickness, so that the hub is centred on the wheel before it is
    // turned onto the axle.
    shape.add(cylinder(1.45f, 0.7f, 16, 0.15f)
                  .move({0, -0.35f, 0})
                  .turn({0, 0, 90})
                  .paint(rim)
                  .tone_along({0, -1.5f, 0}, {0, 1.5f, 0}));
    // So that one sees it turn.
    for (int i = 0; i < 5; ++i) {
        // Dot 0 is at the top and the others follow 72 degrees apart. Stretched by 1.5 they reach
        // 0.45 to each side, 0.1 beyond the hub's 0.35, and so show on both faces.
        Vec3 at{0, 0.95f * std::cos(TAU * float(i) / 5), 0.95f * std::sin(TAU * float(i) / 5)};
        shape.add(ball(0.3f, 2).scale({1.5f, 1, 1}).move(at).paint(dots));
    }
    return shape;
}

// Behind the basket, in the wind.
Shape flag() {
    Shape shape = tube({{0, 5.5f, -10.6f}, {0, 12, -11}, {0, 18.5f, -11.8f}}, {0.2f, 0.16f, 0.1f}, 6).paint(CANE);
    Shape cloth = grid({1, 1}, 2, 7).form([](Vec3 p) {
        // `back` runs from 0 at the pole to 1 at the loose end, where the cloth has narrowed from
        // 3.4 to 0.85. The sideways wave is a sine of `back`, hence 0 at the pole, where the cloth
        // is held.
        float back = p.z + 0.5f, high = (1 - 0.75f * back) * 3.4f;
        return Vec3{0.55f * std::sin(back * 7), 16.4f - 0.6f * back + p.x * high, -11.6f - 5.6f * back};
    });
    cloth.thicken(0.12f).crease(180).paint({"#d0552f"_color, "#ffb45a"_color});
    return shape.add(cloth.tone([](Vec3 at, Vec3) { return 0.5f + 0.5f * std::sin(at.z * 1.25f); }));
}

Shape front() {
    Shape shape = tube(curve({HEAD, {0, 6.2f, 5.3f}, {0, 5, 6}}, 5), {0.5f, 0.55f}, 8).crease(180);
    // Kept apart until the metal is on, as paint(METAL) below covers everything that is in `shape`
    // by then.
    Shape handles;
    for (float side : {1.f, -1.f}) {
        Vec3 grip{GRIP.x * side, GRIP.y, GRIP.z};
        // The legs of the fork pass 1.15 beside the middle. Less their own 0.32 that leaves 0.83,
        // just enough for a tyre with a half width of 0.75.
        shape.add(tube(curve({{0, 5.6f, 5.6f}, {side * 1.15f, 5.3f, 6.5f}, {side * 1.15f, FRONT.y, FRONT.z}}, 6),
                       {0.32f}, 6));
        shape.add(tube(curve({{0, 9.6f, 4}, {side * 1.2f, 10.2f, 3.6f}, grip}, 6), {0.36f, 0.3f}, 6));
        handles.add(
            tube({grip + Vec3{-0.7f * side, 0.05f, 0.25f}, grip + Vec3{1.1f * side, -0.05f, -0.35f}}, {0.4f}, 8));
        // Mirrors
        Vec3 mirror{side * 2.8f, 12.6f, 4.6f};
        shape.add(tube({{side * 1.5f, 10, 4}, mirror}, {0.13f}, 5));
        shape.add(ball(1, 3).scale({0.85f, 0.75f, 0.25f}).move(mirror));
    }
    shape.paint(METAL).tone([](Vec3, Vec3 n) { return 0.5f + 0.5f * n.y; }).add(handles.paint(LEATHER));
    Shape guard = grid({1, 1}, 4, 9).form([](Vec3 p) {
        // Angle 0 is straight above the axle, and the guard runs from 78 degrees before it to 52
        // behind. It is 3.45 from the axle in the middle and 2.89 at its edges, so it clears the
        // tyre's 2.7.
        float along = radians(mix(-78.f, 52.f, p.z + 0.5f)), out = WHEEL + 0.75f - 2.25f * p.x * p.x;
        return FRONT + Vec3{p.x * 2.3f, std::cos(along) * out, -std::sin(along) * out};
    });
    shape.add(guard.flip().thicken(0.22f).paint(TEAL).tone([](Vec3, Vec3 n) { return 0.5f + 0.45f * n.y; }));
    Shape head = surface(Solid::egg(LAMP_AT, {1.75f, 1.5f, 1.6f}), {.edge = 1.3f}).paint(CREAM);
    head.add(ring(1.15f, 0.2f, 16, 6).turn({90, 0, 0}).move(LAMP_AT + Vec3{0, 0, 1.35f}).paint(METAL));
    return shape.add(head.tone([](Vec3, Vec3 n) { return 0.6f + 0.4f * n.y; }));
}

Shape lamp() {
    Shape shape = lathe({{1.1f, 0}, {0.85f, 0.35f}, {0.45f, 0.55f}, {0, 0.6f}}, 14).crease(180).paint(LAMP);
    // Brightest in the middle and about 0.15 at the rim. It reads x and z, so it must run while
    // the lens still lies flat, before the turn that makes it face forward.
    shape.tone([](Vec3 at, Vec3) { return 1 - length(Vec2{at.x, at.z}) / 1.3f; });
    return shape.turn({90, 0, 0}).move(LAMP_AT + Vec3{0, 0, 1.3f});
}

// `turns` is how often the wheels go round in one clip; it has to be a whole number, or they would
// jump where the clip loops. `rough` scales all the shaking.
void add_clip(Creature& scooter, const ClipOptions& clip, float turns, float rough) {
    scooter.clip(clip, [=](Pose& pose, float t) {
        // It hums, and more so on the road.
        pose.move("body", {0, rough * (0.5f * wave(t, 0, 2) + 0.3f * wave(t, 0.1f, 5)), 0});
        // At 0.3, the run, this is 0.9 degrees of pitch and 0.6 of roll; at 0.06, standing, 0.18
        // and 0.12. Whole numbers of waves let the loop close.
        pose.turn("body", {rough * 3 * wave(t, 0.05f, 3), 0, rough * 2 * wave(t, 0, 1)});
        pose.turn("front", {0, rough * 5 * wave(t, 0.2f), 0});
        pose.turn("wheel_f", {360 * turns * t, 0, 0});
        pose.turn("wheel_b", {360 * turns * t, 0, 0});
    });
}

// Shared by the scooter and the tin wheels, so that both sets stand on the same axles. The back
// wheel is a tenth wider.
void add_wheels(Creature& scooter, const Paint& rim, const Paint& dots) {
    scooter.stick(wheel(1, rim, dots).move(FRONT + UNDER_RIDER), "wheel_f");
    scooter.stick(wheel(1.1f, rim, dots).move(BACK + UNDER_RIDER), "wheel_b");
    scooter.shade({.reach = 5});
}

// What can be fitted instead: the last word of its name tells what it replaces.
void make_parts(const std::filesystem::path& folder) {
    // Each part is saved with the full rig of the scooter and its shapes at the same places, so it
    // fits the same bones without any adjusting. Change make_rig and the parts have to be built
    // again too.
    Creature wheels("scooter_tin_wheel", make_rig());
    add_wheels(wheels, LAMP, TAIL_LAMP);
    wheels.save(folder);
    Creature seat("scooter_soft_seat", make_rig());
    seat.stick(cushion({"#c9a9b8"_color, "#fff4ee"_color}, 1.25f).move(UNDER_RIDER), "body");
    seat.shade({.reach = 5});
    seat.save(folder);
    Creature pennant("scooter_wind_flag", make_rig());
    pennant.stick(flag().move(UNDER_RIDER), "body");
    // The pole starts 5.5 up, so the ground is left out of its shading.
    pennant.shade({.reach = 3, .ground = false});
    pennant.save(folder);
}

}  // namespace

// Each finish() follows the shapes that belong to its name, so a shape moved past one of these
// calls ends up in a different piece. The wheel and the seat get pieces of their own, which the
// parts can then replace.
void make_scooter(const std::filesystem::path& folder) {
    Creature scooter("scooter", make_rig());
    add_wheels(scooter, METAL, TEAL);
    scooter.finish("scooter_bs_wheel");
    scooter.stick(cushion(LEATHER).move(UNDER_RIDER), "body");
    scooter.shade({.reach = 5});
    scooter.finish("scooter_bs_seat");
    scooter.stick(painted_hull().add(basket()).move(UNDER_RIDER), "body");
    scooter.stick(front().move(UNDER_RIDER), "front");
    scooter.shade({.reach = 5});
    scooter.shine(lamp().move(UNDER_RIDER), {"front"});
    // The lens is 0.48 high to each side of y 5, so the tone from 4.5 to 5.5 spans it. UNDER_RIDER
    // moves along z only and leaves these heights valid.
    Shape tail = ball(0.6f, 3).scale({1.4f, 0.8f, 0.6f}).move(Vec3{0, 5, -9.5f} + UNDER_RIDER).paint(TAIL_LAMP);
    scooter.shine(tail.tone_along({0, 4.5f, 0}, {0, 5.5f, 0}), {"body"});
    scooter.finish("scooter_body");
    add_clip(scooter, {.name = "scooter_stay", .length = 0.8f, .loops = true}, 0, 0.06f);
    add_clip(scooter, {.name = "scooter_walk", .length = 1.2f, .loops = true}, 1, 0.16f);
    add_clip(scooter, {.name = "scooter_run", .length = 0.8f, .loops = true}, 2, 0.3f);
    scooter.save(folder / "data/veh");
    make_parts(folder / "data/pc/parts");
}

}  // namespace beasts
