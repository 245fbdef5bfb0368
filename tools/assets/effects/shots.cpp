// What flies from somebody's hand, and what happens where it arrives.
#include "assets/effects/effects.h"

namespace assets {
namespace {

constexpr float QUICK = 0.25f, SLOW = 0.38f;  // seconds on the way
constexpr Color PLAIN;

// One mesh with a ribbon behind it. `seconds` is the time on the way for the frame, the mesh and
// the trail alike.
struct Shot {
    std::string mesh;
    float size = 1, seconds = QUICK;
    Show::Flying flying = {};
    Color trail;
    float width = 1.5f;
};

Show shot(const Shot& shot) {
    Show show;
    // The frame comes first in the new show, so it is part 0. `arrows` and `lantern` rely on that
    // when they hang a glow into it with `.in = 0`.
    size_t way = show.flyer(shot.seconds);
    show.mesh({.color = PLAIN, .size = shot.size, .life = shot.seconds, .picture = shot.mesh, .in = way}, shot.flying);
    show.trail({.color = shot.trail, .size = shot.width, .life = shot.seconds, .in = way});
    return show;
}

void arrows(const Folder& folder) {
    shot({.mesh = "d_asn000x", .trail = BLUE.white}).save(folder, "asn0004");
    // The skill's is larger, with a light at its tip.
    Show strong = shot({.mesh = "d_asn0001_a", .size = 1.35f, .trail = GOLD.bright, .width = 3.5f});
    // Must live as long as the shot, which has the usual QUICK here.
    strong.glow({.color = GOLD.bright, .size = 7, .life = QUICK, .in = 0});
    strong.save(folder, "arrow");
}

void bullets(const Folder& folder) {
    using velkor::SolidDef;
    shot({.mesh = "cork", .size = 1.1f, .flying = {.spin = 14}, .trail = RED.bright, .width = 1.6f})
        .save(folder, "gun_att_red");
    Show pop = shot(
        {.mesh = "cork", .size = 2.1f, .flying = {.spin = 22, .axis = SolidDef::X}, .trail = PINK.bright, .width = 4});
    pop.save(folder, "cork");
    // A handful at once.
    Show many;
    // One frame carries all five, so they arrive together.
    size_t way = many.flyer(QUICK);
    for (int i = 0; i < 5; ++i) {
        // -5.2, -2.6, 0, 2.6 and 5.2, used for x and z alike, while the height changes between two
        // values.
        float aside = float(i - 2) * 2.6f;
        Vec3 at{aside, i % 2 ? 1.6f : -0.8f, aside};
        many.mesh({.color = PLAIN, .size = 1.3f, .life = QUICK, .at = at, .picture = "cork", .in = way},
                  {.spin = 18 + float(i), .axis = SolidDef::X});
        // A frame at the cork's own place, carried by the common one. The trail hangs in it, so
        // every cork draws its own ribbon.
        size_t place =
            many.file.add({.local = velkor::Placement::moved(at), .life = QUICK, .what = velkor::FrameDef{}}, way);
        many.trail({.color = i % 2 ? GOLD.bright : PINK.bright, .size = 2, .life = QUICK, .in = place});
    }
    many.save(folder, "corks");
}

void tricks(const Folder& folder) {
    using velkor::SolidDef;
    shot({.mesh = "card", .size = 1.5f, .flying = {.spin = 26, .axis = SolidDef::Z}, .trail = RED.deep, .width = 3.5f})
        .save(folder, "card");
    Show flock;
    size_t way = flock.flyer(SLOW);
    const Vec3 PLACES[]{{0, 0, 0}, {-5, 3, -5}, {5, 2.5f, 5}, {4, -2.5f, -4}, {-4, -2, 4}};
    float roll = 50;
    for (Vec3 at : PLACES) {
        // The one in the middle leads and is larger. It is known by its place, so a second bird at
        // zero would be large too.
        float size = at == Vec3{} ? 1.9f : 1.3f;
        flock.mesh({.color = PLAIN, .size = size, .life = SLOW, .at = at, .picture = "bird", .in = way},
                   {.roll = roll});
        // Leans to the other side each time and a little less: 50, -45, 40.5 and so on.
        roll = -roll * 0.9f;
    }
    flock.trail({.color = GOLD.white, .size = 4, .life = SLOW, .in = way});
    flock.save(folder, "bird");
}

void lantern(const Folder& folder) {
    // Without `forward` the mesh isn't laid along its motion.
    Show light = shot({.mesh = "lantern",
                       .size = 1.5f,
                       .seconds = SLOW,
                       .flying = {.forward = false, .spin = 6},
                       .trail = FIRE.bright,
                       .width = 3});
    light.glow({.color = GOLD.deep, .size = 15, .life = SLOW, .in = 0});
    light.save(folder, "lantern");

    // Where it breaks, 15 units above the ground.
    Show burst;
    // 5 below the middle of the burst, which is 10 above the ground.
    burst.glow({.color = GOLD.bright, .size = 24, .life = 0.35f, .at = {0, -5, 0}});
    burst.flash({.color = FIRE.bright, .size = 13, .life = 0.28f, .at = {0, -5, 0}});
    burst.sparks({.color = GOLD.bright, .size = 3, .life = 0.8f, .at = {0, -5, 0}, .picture = "star"},
                 {.count = 10, .speed = 34, .fall = 20, .from = 2, .turn = 3});
    burst.save(folder, "burst");
}

void powder(const Folder& folder) {
    using velkor::SolidDef;
    shot({.mesh = "powder",
          .size = 1.6f,
          .seconds = SLOW,
          .flying = {.spin = 12, .axis = SolidDef::X},
          .trail = PLAIN,
          .width = 3})
        .save(folder, "powder");

    Show cloud;
    // The first puffs spread flat, as `level` takes away their upward share. The few after them
    // mostly rise.
    cloud.smoke({.color = PLAIN, .size = 13, .life = 0.85f, .at = {0, -10, 0}, .opacity = 0.75f},
                {.count = 9, .speed = 36, .rise = 4, .from = 3, .level = true});
    cloud.smoke({.color = "#fff2dc"_color, .size = 12, .life = 0.6f, .at = {0, -7, 0}},
                {.count = 3, .speed = 10, .rise = 14});
    cloud.ground_ring({.color = "#ffe8d0"_color, .size = 42, .life = 0.45f});
    cloud.save(folder, "powder_cloud");
}

// They fall onto a place one after the other, and stay in the ground for a moment.
void arrow_rain(const Folder& folder) {
    Show rain;
    Dice dice("arrow rain");
    constexpr float FALL = 0.22f, HEIGHT = 48;
    rain.ground_ring({.color = BLUE.bright, .size = 48, .life = 0.9f});
    for (int i = 0; i < 11; ++i) {
        // 0.382 of a turn, about 137.5 degrees, never lets the arrows line up, and the root
        // spreads them evenly over the area: the first lies 4 from the middle, the last 18.6.
        float angle = TAU * float(i) * 0.382f, far = 19 * std::sqrt((float(i) + 0.5f) / 11);
        Vec3 at{std::cos(angle) * far, 0, std::sin(angle) * far};
        float begin = 0.045f * float(i);
        using namespace velkor;
        // Half a turn around x, with up to 7 degrees of lean.
        Vec3 lean{PI + dice.real(-0.12f, 0.12f), 0, dice.real(-0.12f, 0.12f)};
        Placement stuck = Placement::turned(lean).scaled({1.2f, 1.2f, 1.2f}).at(at + Vec3{0, 2.2f, 0});
        SolidDef arrow{.flags = SolidDef::LIFTED, .mesh = "d_asn000x", .blend = SparkBlend::SOLID, .lift = HEIGHT};
        // Two parts for each arrow: this one falls from HEIGHT, and the next takes over at the
        // same place when it ends.
        rain.file.add({.local = stuck, .begin = begin, .life = FALL, .what = arrow});
        arrow.flags = 0;
        // All arrows vanish together at 0.95. The last one begins at 0.45, lands at 0.67 and stays
        // for 0.28, so more arrows or longer pauses need a later end.
        rain.file.add({.local = stuck, .begin = begin + FALL, .life = 0.95f - begin - FALL, .what = arrow});
        rain.flash(
            {.color = BLUE.bright, .size = 5, .life = 0.16f, .begin = begin + FALL, .at = at + Vec3{0, 1.5f, 0}});
    }
    rain.save(folder, "arrow_rain");
}

// A whirl that lifts everything.
void petals(const Folder& folder) {
    Show storm;
    constexpr float LIFE = 1;
    storm.ground_ring({.color = PINK.bright, .size = 52, .life = 0.6f});
    for (int ring = 0; ring < 3; ++ring) {
        // Three storeys at 2, 7 and 12. The higher ones are wider and turn slower, and the petals
        // are carried round because they hang in the frame.
        size_t whirl = storm.frame({0, 2 + 5 * float(ring), 0}, LIFE, {0, 7.5f - float(ring), 0});
        storm.sparks(
            {.color = ring == 1 ? PINK.white : PINK.bright, .size = 4, .life = LIFE, .picture = "petal", .in = whirl},
            {.count = 8,
             .speed = 9,
             .rise = 12,
             .from = 9 + 3.5f * float(ring),
             .level = true,
             .grow = 0.9f,
             .turn = 4,
             .covers = true});
        // Not in the whirl's frame, so its height is given again. It turns by 620 * 0.7 = 434
        // degrees, and each storey starts 130 further round.
        storm.arc({.color = PINK.bright,
                   .size = 28 + 9 * float(ring),
                   .life = 0.7f,
                   .begin = 0.08f * float(ring),
                   .at = {0, 4 + 5 * float(ring), 0},
                   .opacity = 0.6f},
                  {4, 130 * float(ring), 4}, 620);
    }
    storm.save(folder, "petals");
}

}  // namespace

void make_shots(const Folder& folder) {
    arrows(folder);
    bullets(folder);
    tricks(folder);
    lantern(folder);
    powder(folder);
    arrow_rain(folder);
    petals(folder);
}

}  // namespace assets
