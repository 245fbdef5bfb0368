// The lantern tree in the middle of the forest. Its roots are walls to walk between.
#include "assets/kit/forms.h"
#include "assets/maps/forest.h"
#include "assets/maps/house_parts.h"
#include "assets/maps/leaves.h"

namespace maps {
namespace {

const Paint BARK{"#4b3f4c"_color, "#a08794"_color};
// Trunk and roots both count by this and ask root_angle(), which is what makes every rib run into
// a root.
constexpr int ROOTS = 9;

Vec3 away(float angle, float far, float high) { return {std::sin(angle) * far, high, std::cos(angle) * far}; }
// Roots are 40 degrees apart, each shifted by at most 14, so they look uneven but can't change
// places.
float root_angle(int i) { return TAU * float(i) / ROOTS + 0.25f * std::sin(float(i) * 2.3f); }

Vec3 trunk_middle(float high) { return {5 * std::sin(high / 45), high, 4 * std::sin(high / 38 + 1) - 3}; }
// About 45 at the ground and below it, 30 at a height of 16, close to 21 in the middle, and wider
// again by up to 7 under the crown.
float trunk_radius(float high) {
    return 21 + 24 * std::exp(-std::max(high, 0.f) / 16) + 7 * smooth_step(95, 150, high);
}

// Fluted: each root goes on as a rib.
Shape trunk() {
    std::vector<std::vector<Vec3>> rings;
    // Rings lie closer together below 40, where the radius changes fastest.
    for (float high = -8; high <= 152; high += high < 40 ? 6 : 10) {
        std::vector<Vec3> ring;
        for (int i = 0; i < 36; ++i) {
            float angle = -TAU * float(i) / 36, ribs = 0;
            for (int r = 0; r < ROOTS; ++r) {
                // The rib is 1 in line with a root and 0 from 22.5 degrees away, since ribs starts
                // at 0. Without the limit of PI the cosine would rise again and raise false ribs.
                // The small term with high twists them slowly around the trunk.
                ribs = std::max(
                    ribs,
                    std::cos(std::min(std::abs(std::remainder(angle - root_angle(r) - high * 0.004f, TAU)) * 4, PI)));
            }
            // Grooves take up to 27 percent of the radius at the ground and fade to about 5
            // percent higher up.
            float deep = 0.22f * std::exp(-std::max(high, 0.f) / 50) + 0.05f;
            ring.push_back(trunk_middle(high) + away(angle, trunk_radius(high) * (1 - deep + deep * ribs), 0));
        }
        rings.push_back(ring);
    }
    return loft(rings, false);
}

// Starts inside the bark, at a height of 30, and ends 5 below the ground, so neither end shows.
// The bend grows outwards and leaves the start in line with its rib.
std::vector<Vec3> root_line(int i) {
    float angle = root_angle(i), length = 82 + 26 * std::abs(std::sin(float(i) * 1.9f)),
          bend = 0.28f * std::sin(float(i) * 4.1f);
    return curve({away(angle, 24, 30), away(angle, 42, 13), away(angle + bend * 0.4f, length * 0.7f, 6),
                  away(angle + bend, length, -5)},
                 10);
}

void add_roots(Scenery& forest, Shape& tree, const Placement& at) {
    for (int i = 0; i < ROOTS; ++i) {
        std::vector<Vec3> line = root_line(i);
        const std::vector<float> radii{9, 9.5f, 7.5f, 5.5f, 2};
        tree.add(tube(line, radii, 9));
        // Both sides of it, from the trunk to its tip.
        std::vector<Vec2> outline;
        // Goes out along one side and back along the other, so the points form one closed outline:
        // for five points 0, 1, 2, 3, then 3, 2, 1, 0. The directions are the tree's own while the
        // points are on the map, which fits only because the tree is moved and never turned.
        for (int side = 0; side < 2; ++side) {
            for (size_t k = 0; k + 1 < line.size(); ++k) {
                size_t p = side ? line.size() - 2 - k : k;
                Vec3 way = normalized(line[p + 1] - line[p]), here = at * line[p];
                float room = spread(radii, float(p) / float(line.size() - 1)) + 1.5f;
                outline.push_back(Vec2{here.x, here.z} + Vec2{-way.z, way.x} * (side ? -room : room));
            }
        }
        forest.footing.block(std::move(outline));
    }
}

void add_crown(Scenery& forest, const Placement& at, Dice& dice) {
    // One clump sits on top, and each branch adds another at its end, so that the leaves cover the
    // tips.
    std::vector<Clump> clumps{{{0, 196, 0}, {44, 24, 44}}};
    Shape branches;
    for (int i = 0; i < 9; ++i) {
        float angle = TAU * float(i) / 9 + 0.2f, out = dice.real(68, 96);
        Vec3 end = away(angle, out, dice.real(152, 178));
        clumps.push_back({end, {34, 18, 34}});
        branches.add(
            tube(curve({away(angle, 6, 118), away(angle, 26, 142), mix(away(angle, 26, 142), end, 0.6f), end}, 6),
                 {11, 7, 4.5f, 2.5f}, 7));
    }
    // The bark is painted before the leaves join the shape, or it would cover them as well.
    branches.paint(BARK).crease(180).tone([](Vec3 p, Vec3) { return 0.3f + p.y / 400; });
    Shape shape = branches.add(crown(dice, clumps, {{"#39616a"_color, "#9cc79a"_color}, 19, 5, 1, -0.45f}));
    forest.plant(forest.add_kind("lantern_tree", shape, false), at);
    forest.add_to_minimap(shape.place(at));
}

void add_lanterns(Scenery& forest, const Placement& at, Dice& dice) {
    constexpr float ROPE = 100;
    int kinds[] = {forest.add_kind("lantern_small", hanging_lantern(2.4f, ROPE), false),
                   forest.add_kind("lantern_large", hanging_lantern(3.8f, ROPE), false)};
    for (int i = 0; i < 130; ++i) {
        // The larger one is, the lower it hangs.
        float out = dice.real(34, 104), angle = dice.real(0, TAU), size = dice.real(0.78f, 1.22f);
        // Size stretches the rope too, so taking off ROPE * size keeps its upper end at 147 to
        // 159, among the branches. At size 1 a lantern hangs at 47 to 59, at 1.22 at 25 to 37.
        Vec3 end = away(angle, out, 147 + dice.real(0, 12) - ROPE * size);
        forest.plant(kinds[dice.integer(0, 1)], at * standing(end, dice.real(0, 360), size));
    }
    int on_trunk = forest.add_kind("lantern_trunk", lantern(2.4f), false);
    Shape ropes;
    // A chain of them winds up the trunk.
    for (int i = 0; i < 46; ++i) {
        // Climbs from 34 to 137.5 in a little over two and a half turns. Bark and rope ends come
        // from the trunk's own functions and follow any change to its shape.
        float high = 34 + 2.3f * float(i), angle = float(i) * 0.36f;
        Vec3 bark = trunk_middle(high) + away(angle, trunk_radius(high), 0);
        Vec3 out = trunk_middle(high) + away(angle, trunk_radius(high) + 5, 2);
        ropes.add(beam(bark, out, 0.8f));
        forest.plant(on_trunk, at * standing(out, float(i) * 40));
    }
    forest.hang(ropes.paint("#3b2a30"_color).place(at));
    // The many lanterns add no lamps of their own here; twelve lamps in two rings stand for them,
    // the odd ones nearer and higher.
    for (int i = 0; i < 12; ++i) {
        float angle = TAU * float(i) / 12;
        forest.lamps.push_back({at * away(angle, i % 2 ? 52 : 92, i % 2 ? 42 : 26), i % 2 ? 95.f : 70.f, 0.9f});
    }
}

}  // namespace

void add_lantern_tree(Scenery& forest, const ForestPlan& plan) {
    Dice dice("lantern tree");
    Placement at = Placement::moved(plan.land.place(ForestPlan::TREE));
    Shape tree = trunk();
    // Roots join the trunk before it is divided and painted, so that the bark runs on from one to
    // the other.
    add_roots(forest, tree, at);
    divide(tree, 14);
    tree.paint(BARK).crease(180).tone([](Vec3 p, Vec3 n) {
        // The noise changes four times more slowly upwards than sideways, which draws it out into
        // streaks along the trunk.
        return 0.25f + 0.25f * n.y + 0.2f * noise(Vec3{p.x * 0.12f, p.y * 0.03f, p.z * 0.12f}) +
               0.1f * smooth_step(0, 60, p.y);
    });
    forest.build(tree, at);
    forest.footing.block(ForestPlan::TREE, 36);
    add_crown(forest, at, dice);
    add_lanterns(forest, at, dice);
}

}  // namespace maps
