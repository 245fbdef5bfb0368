// The square of lanterns: paving around the flame tree, a bench, the well, and lights in between.
#include "assets/kit/forms.h"
#include "assets/maps/ground_textures.h"
#include "assets/maps/props.h"
#include "assets/maps/trees.h"
#include "assets/maps/village.h"

namespace maps {
namespace {

constexpr Vec2 TREE = plan(0, 15);
constexpr Vec2 WELL = plan(50, -35);
constexpr float PAVING = 0.35f;  // above the ground

Vec2 around(float angle, float radius) { return Vec2{std::sin(angle), std::cos(angle)} * radius; }

// Rings of slabs, the further out the more.
Shape paving() {
    constexpr float FIRST = 13;
    constexpr int RINGS = 8, SEGMENTS = 64;
    Shape shape;
    float wide = (VillagePlan::SQUARE - FIRST) / RINGS;
    for (int ring = 0; ring < RINGS; ++ring) {
        float inner = FIRST + float(ring) * wide, outer = inner + wide;
        // The picture has four slabs side by side.
        float slabs = 4 * std::round((inner + outer) / 2 * TAU / 13 / 4);
        int first = int(shape.points.size());
        for (int i = 0; i <= SEGMENTS; ++i) {
            for (float radius : {inner, outer}) {
                // The inner ones lie around the tree.
                Vec2 middle = TREE * ((VillagePlan::SQUARE - radius) / (VillagePlan::SQUARE - FIRST));
                Vec2 at = middle + around(TAU * float(i) / SEGMENTS, radius);
                shape.add_point({at.x, PAVING, at.y}, 0.5f);
            }
        }
        for (int i = 0; i < SEGMENTS; ++i) {
            int a = first + 2 * i;
            Face& face = shape.add_face(a, a + 1, a + 3, a + 2);
            float left = float(i) / SEGMENTS * slabs / 4 + 0.37f * float(ring), right = left + slabs / 4 / SEGMENTS;
            face.corners[0].uv = {left, 0};
            face.corners[1].uv = {left, 1};
            face.corners[2].uv = {right, 1};
            face.corners[3].uv = {right, 0};
        }
    }
    return shape.paint("#c6baa5"_color);
}

// Round stones along the border, which hide where the paving ends.
Shape border() {
    Dice dice("border");
    Shape shape;
    constexpr int STONES = 76;
    for (int i = 0; i < STONES; ++i) {
        float angle = TAU * float(i) / STONES;
        Vec2 at = around(angle, VillagePlan::SQUARE + 0.6f);
        Shape stone = box({dice.real(5.4f, 6.4f), dice.real(1.7f, 2.3f), dice.real(2.8f, 3.4f)});
        stone.form([](Vec3 p) { return p.y > 0 ? Vec3{p.x * 0.86f, p.y, p.z * 0.74f} : p; });
        stone.turn({0, degrees(angle) + dice.real(-4, 4), 0}).move({at.x, 0.35f, at.y});
        float tone = dice.real(0.35f, 0.85f);
        shape.add(stone.paint(colors::STONE).tone([&](Vec3, Vec3) { return tone; }));
    }
    return shape;
}

Shape round_bench() {
    Shape shape;
    constexpr int PIECES = 10;
    std::vector<Vec3> seat;
    for (int i = 0; i <= PIECES * 2; ++i) {
        // Open towards the south.
        Vec2 at = around(0.32f + (TAU - 0.64f) * float(i) / (PIECES * 2), 17.5f);
        seat.push_back({at.x, 5.4f, at.y});
        if (i % 2 == 0) {
            shape.add(beam({at.x, 0, at.y}, {at.x, 5, at.y}, 1.8f));
        }
    }
    shape.add(sweep({{-2.6f, -0.55f}, {2.6f, -0.55f}, {2.6f, 0.55f}, {-2.6f, 0.55f}}, seat)
                  .paint(colors::WOOD)
                  .tone([](Vec3 at, Vec3) { return 0.7f + 0.25f * noise(at * 0.4f); }));
    return shape;
}

// Posts around the square with ropes of small lanterns between them, and more below the crown of the tree. None hangs
// over the square, where it would swing past the camera of whoever walks there.
void add_lanterns(Scenery& village, const VillagePlan& plan) {
    constexpr int POSTS = 10, LAMPS = 4;
    constexpr float TOP = 24.2f, SAG = 1.8f;
    int post = village.add_kind("lantern_post", lantern_post()),
        small = village.add_kind("lantern", lantern(1.3f), false);
    auto place = [](int i) { return around(TAU * (float(i) + 0.5f) / POSTS, VillagePlan::SQUARE + 6); };
    Shape ropes;
    for (int i = 0; i < POSTS; ++i) {
        village.plant(post, place(i), 360 * (float(i) + 0.5f) / POSTS + 180);
        village.footing.block(place(i), 2.2f);
        // Open to the south, where everybody arrives, and towards the hall.
        if (i % (POSTS / 2) == POSTS / 2 - 1) {
            continue;
        }
        std::vector<Vec3> line;
        for (int k = 0; k <= LAMPS * 2; ++k) {
            float t = float(k) / (LAMPS * 2);
            line.push_back(mix(plan.land.place(place(i), TOP), plan.land.place(place(i + 1), TOP), t) -
                           Vec3{0, SAG * 4 * t * (1 - t), 0});
            if (k % 2 == 1) {
                village.plant(small, standing(line.back(), float(k) * 50));
            }
        }
        ropes.add(tube(line, {0.16f}, 3).paint(colors::WOOD).tone([](Vec3, Vec3) { return 0.25f; }));
    }
    village.hang(ropes);
    // Where the branches of the tree end.
    for (int i = 0; i < FLAME_BRANCHES; i += 2) {
        Vec2 at = TREE + around(TAU * float(i) / FLAME_BRANCHES, 19);
        village.plant(small, standing({at.x, 40.f - 2 * float(i % 3), at.y}, float(i) * 50, 1.3f));
    }
}

}  // namespace

void add_square(Scenery& village, const VillagePlan& plan) {
    Dice dice("square");
    village.pave("paving", paving(), slabs_texture());
    village.build(border());
    village.footing.floor({}, VillagePlan::SQUARE, PAVING);

    village.plant(village.add_kind("flame_tree", flame_trunk()), TREE);
    int branch = village.add_kind("flame_branch", flame_branch(dice));
    for (int i = 0; i < FLAME_BRANCHES; ++i) {
        village.plant(branch, TREE, 360 * float(i) / FLAME_BRANCHES, dice.real(0.94f, 1.06f));
    }
    village.build(round_bench(), standing(plan.land.place(TREE)));
    village.footing.block(TREE, 21);
    village.build(well(), standing(plan.land.place(WELL), 35));
    village.footing.block(WELL, 9.5f);
    add_lanterns(village, plan);
}

}  // namespace maps
