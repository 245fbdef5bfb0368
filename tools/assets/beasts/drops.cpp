// What lies on the ground and wants to be picked up: a bag, and a box with a surprise.
#include "assets/beasts/beasts.h"
#include "assets/beasts/blades.h"
#include "assets/kit/light.h"
#include "assets/kit/solid.h"
#include "assets/kit/source_model.h"

namespace beasts {
namespace {

const Paint CLOTH{"#b98a55"_color, "#f0d6a0"_color};
const Paint PATCH{"#4d8c87"_color, "#8cc4b0"_color};
const Paint STRING{"#a8323a"_color, "#ee6a52"_color};
const Paint STRIPES[]{{"#b8413f"_color, "#ef8a62"_color}, {"#e8d3ae"_color, "#fff6df"_color}};
const Paint INDIGO{"#35406f"_color, "#6678ae"_color};
const Paint GOLD{"#c58a30"_color, "#ffe08a"_color};

// Writes the drop as data/dropx/bag.glb or box.glb. The light changes the shape in place, so it
// has to run before the model takes its mesh.
void save(const std::string& name, Shape shape, const std::filesystem::path& folder) {
    light(shape, {.reach = 2.5f});
    SourceModel model(name);
    model.place(model.mesh(name, shape), name);
    model.save(folder / "data/dropx" / (name + ".glb"));
}

// Two loops and two ends.
Shape bow(float size, const Paint& paint) {
    Shape shape;
    // The second side is the same path with x turned over. Each loop begins and ends at the
    // origin, where the knot of radius 0.22 hides the tube ends of radius 0.13.
    for (float side : {1.f, -1.f}) {
        auto loop = curve({{0, 0, 0},
                           {side * 0.55f, 0.5f, 0.1f},
                           {side * 1.15f, 0.45f, 0.1f},
                           {side * 1.2f, 0, 0.05f},
                           {side * 0.6f, -0.12f, 0},
                           {0, 0, 0}},
                          8);
        shape.add(tube(loop, {0.13f, 0.16f, 0.13f}, 5));
        shape.add(
            tube(curve({{0, 0, 0}, {side * 0.35f, -0.5f, 0.15f}, {side * 0.6f, -1.05f, 0.1f}}, 4), {0.13f, 0.1f}, 5));
    }
    return shape.add(ball(0.22f, 2)).scale(size).crease(180).paint(paint).tone([](Vec3, Vec3 n) {
        return 0.5f + 0.5f * n.y;
    });
}

void make_bag(const std::filesystem::path& folder) {
    Solid belly = Solid::egg({0, 1.55f, 0}, {1.95f, 1.55f, 1.8f})
                      .blend(Solid::limb({0, 2.4f, 0}, {0, 3.2f, 0}, 1.1f, 0.5f), 0.5f)
                      .bumped(
                          [](Vec3 p) {
                              // Folds fade in between heights 1.2 and 2.9, so the belly stays
                              // round below. Seven is a whole number, so the wave meets itself
                              // where the angle jumps from half a turn to minus half a turn.
                              float folds = smooth_step(1.2f, 2.9f, p.y);
                              return 0.1f * folds * std::sin(7 * std::atan2(p.x, p.z));
                          },
                          0.2f);
    // The cut flattens the bottom at 0.02, so that the bag can stand. The sine of the folds is odd
    // in x: a bump on the left is a dent on the right, so the two halves are no mirror images.
    Shape shape =
        surface(belly.cut(Solid::behind({0, 0.02f, 0}, {0, 1, 0}), 0.2f), {.edge = 0.55f, .symmetric = false});
    shape.paint(CLOTH).tone([](Vec3 at, Vec3 n) { return 0.15f + at.y / 6 + 0.35f * n.y; });
    shape.paint(PATCH, Solid::block({0.8f, 1.75f, 1.6f}, {1.15f, 1.05f, 1.6f}, 0.15f));
    // The frill above the string.
    Shape frill = lathe({{0.5f, 3.1f}, {0.66f, 3.45f}, {1.2f, 4}}, 16).form([](Vec3 p) {
        // Below 3.2 nothing moves, and the neck stays round. At the rim a crest goes out from 1.2
        // to 1.39 and up to 4.12, a trough in to 1.01 and down to 3.88. Sixteen segments give each
        // of the eight waves two.
        float wave = smooth_step(3.2f, 4, p.y) * std::cos(8 * std::atan2(p.x, p.z));
        return Vec3{p.x * (1 + 0.16f * wave), p.y + 0.12f * wave, p.z * (1 + 0.16f * wave)};
    });
    shape.add(frill.crease(60).thicken(0.12f).paint(CLOTH).tone([](Vec3 at, Vec3) { return (at.y - 2.8f) * 0.8f; }));
    shape.add(ring(0.66f, 0.2f, 14, 6).move({0, 3.24f, 0}).paint(STRING).tone([](Vec3, Vec3 n) {
        return 0.5f + 0.5f * n.y;
    }));
    save("bag", shape.add(bow(0.95f, STRING).move({0, 3.1f, 0.9f})), folder);
}

Shape question_mark() {
    auto line = curve({{-0.5f, 0.45f, 0},
                       {-0.3f, 0.95f, 0},
                       {0.25f, 1, 0},
                       {0.5f, 0.55f, 0},
                       {0.2f, 0.1f, 0},
                       {0, -0.15f, 0},
                       {0, -0.4f, 0}},
                      11);
    Shape shape = tube(line, {0.17f, 0.2f, 0.18f}, 6).add(ball(0.22f, 3).move({0, -0.85f, 0}));
    return shape.crease(180).scale({1, 1, 0.6f}).paint(INDIGO).tone([](Vec3, Vec3 n) { return 0.55f + 0.45f * n.y; });
}

void make_box(const std::filesystem::path& folder) {
    constexpr int COUNT = 5;
    constexpr float SIDE = 3.3f;
    Shape shape;
    for (float turn : {0.f, 90.f, 180.f, 270.f}) {
        for (int i = 0; i < COUNT; ++i) {
            // Five stripes, each 0.66 wide, run from -1.65 to 1.65. The odd count puts the same
            // colour at both ends of a side, so equal stripes meet at the corners.
            float wide = SIDE / COUNT, x = float(i) * wide - SIDE / 2;
            Shape stripe = sheet({{x, 0}, {x + wide, 0}, {x + wide, 1.3f}, {x + wide, 2.6f}, {x, 2.6f}, {x, 1.3f}});
            // Moved to the front first and turned afterwards, so that the turn about the middle
            // carries it to its side of the box.
            shape.add(stripe.move({0, 0, SIDE / 2}).turn({0, turn, 0}).paint(STRIPES[i % 2]));
        }
    }
    shape.tone([](Vec3 at, Vec3 n) { return 0.2f + 0.16f * at.y + 0.3f * n.y; });
    shape.add(box({SIDE + 0.5f, 0.75f, SIDE + 0.5f}, 0.14f).move({0, 2.75f, 0}).paint(GOLD).tone([](Vec3, Vec3 n) {
        return 0.45f + 0.45f * n.y;
    }));
    for (float turn : {0.f, 90.f, 180.f, 270.f}) {
        // It stands 0.06 out from the stripes, less than the 0.12 or so that it reaches to its
        // front and back, so its back sinks into the wall.
        shape.add(question_mark().move({0, 1.25f, SIDE / 2 + 0.06f}).turn({0, turn, 0}));
    }
    save("box", shape.add(bow(1.25f, STRIPES[0]).move({0, 3.5f, 0})).turn({0, 14, 0}), folder);
}

}  // namespace

void make_drops(const std::filesystem::path& folder) {
    make_bag(folder);
    make_box(folder);
}

}  // namespace beasts
