/*
 * Shapes trees, shrubs and a stump around the origin, with the ground at height 0. A typical tree
 * bends a tube into a trunk, lists the clumps of its crown and has crown fill them, while palm and
 * banana put blades into leaves, which add_kind draws from both sides. The dice decide sizes,
 * leans and angles, so a draw that is added or moved also changes what is drawn after it. Only
 * plant_gates touches the map: it makes its two kinds once and plants them at every gate.
 */
#include "assets/maps/trees.h"

#include "assets/kit/forms.h"
#include "assets/maps/house_parts.h"

namespace maps {
namespace {

const Paint BARK{"#6b4a38"_color, "#a07a58"_color};
const Paint PALM_BARK{"#7d6550"_color, "#b09272"_color};
const Paint GREEN{"#3f7a45"_color, "#a8c852"_color};
const Paint DEEP_GREEN{"#356b48"_color, "#86b654"_color};
const Paint FRESH_GREEN{"#529044"_color, "#bdd75c"_color};
const Paint LILAC{"#74619f"_color, "#d3bdea"_color};
const Paint FLAME{"#a93a2e"_color, "#ffa25c"_color};

// Wide at its foot, where roots begin.
Shape trunk(const std::vector<Vec3>& line, float thick, float thin, int around = 7) {
    // Four widths from foot to top: with thick 2.5 and thin 1.4 they are 4.5, 2.5, 2.06 and 1.4.
    Shape shape = tube(curve(line, 6), {thick * 1.8f, thick, mix(thick, thin, 0.4f), thin}, around);
    // The tone rises with height, from 0.1 at the ground to 0.6 at 18.
    return shape.paint(BARK).tone([](Vec3 at, Vec3) { return 0.1f + at.y / 36; }).crease(180);
}

Thing gate_trees(Dice& dice) {
    Thing gate;
    // This clump closes the arch above the middle; each side adds two lower ones, at 24 and 43
    // across.
    std::vector<Clump> clumps{{{0, 66, 0}, {17, 8, 13}}};
    for (float side : {-1.f, 1.f}) {
        // Each trunk starts near 38 from the middle and leans in to 6 at its top.
        // Scenery::block_gate closes 27 to 45 on both sides, so the feet and those walls have to
        // move together.
        std::vector<Vec3> line = curve(
            {{side * 39, -3, 0}, {side * 36, 14, 2}, {side * 38, 32, -1}, {side * 27, 50, 0}, {side * 6, 62, 0}}, 10);
        gate.matte.add(tube(line, {9, 6.5f, 5.5f, 4.5f, 2}, 9)
                           .paint(BARK)
                           .tone([](Vec3 p, Vec3) { return 0.15f + p.y / 80 + 0.2f * noise(p * 0.15f); })
                           .crease(180));
        for (int i = 0; i < 4; ++i) {
            float angle = TAU * float(i) / 4 + 0.6f;
            // A root leaves the trunk at height 9, runs 15 outwards and ends 1 below the ground,
            // so its tip does not show.
            Vec3 foot{side * 38, 0, 0}, way{std::sin(angle), 0, std::cos(angle)};
            Shape root = tube(curve({foot + way * 4 + Vec3{0, 9, 0}, foot + way * 9 + Vec3{0, 2.5f, 0},
                                     foot + way * 15 - Vec3{0, 1, 0}},
                                    4),
                              {3, 2.4f, 0.9f}, 6);
            gate.matte.add(root.paint(BARK).tone([](Vec3 p, Vec3) { return 0.15f + p.y / 40; }).crease(180));
        }
        clumps.push_back({{side * 24, 60, 0}, {17, 9, 15}});
        clumps.push_back({{side * 43, 50, 0}, {15, 10, 15}});
    }
    gate.matte.add(crown(dice, clumps, {{"#3f6f6a"_color, "#9fc48a"_color}, 9, 5, 1, -0.3f}));
    return gate;
}

}  // namespace

Thing round_tree(Dice& dice) {
    // The whole lean applies to the top of the trunk and to the crown, and less of it further
    // down, so the trunk bends while its foot stays in place.
    float lean = dice.real(-2, 2), turn = dice.real(0, TAU);
    Shape shape = trunk({{0, -2, 0}, {lean * 0.3f, 10, 0}, {lean, 28, 0}}, 2.5f, 1.4f);
    std::vector<Clump> clumps{{{lean, 38, 0}, {13, 11, 13}}};
    for (int i = 0; i < 3; ++i) {
        // Steps of 2.1 are about a third of a full turn, so the three clumps surround the trunk,
        // and turn decides where the first one goes.
        float angle = turn + float(i) * 2.1f, out = dice.real(8, 11), size = dice.real(0.75f, 1);
        // Draws within braces happen from left to right, so the height is always drawn after
        // angle, out and size.
        clumps.push_back(
            {{lean + std::sin(angle) * out, dice.real(28, 33), std::cos(angle) * out}, Vec3{11, 8.5f, 11} * size});
    }
    return shape.add(crown(dice, clumps, {GREEN, 6.6f}));
}

Thing edge_tree(Dice& dice) {
    // Goes 9 below the ground where other trunks go 2 or 3, so that it still meets land that falls
    // away under it.
    Shape shape = trunk({{0, -9, 0}, {0, 8, 0}, {dice.real(-2, 2), 24, 0}}, 2.8f, 1.6f);
    return shape.add(crown(dice, {{{0, 28, 0}, {13, 11, 13}}}, {DEEP_GREEN, 9.5f}));
}

Thing tall_tree(Dice& dice) {
    float lean = dice.real(-1.5f, 1.5f), turn = dice.real(0, TAU);
    Shape shape = trunk({{0, -2, 0}, {0, 14, 0}, {lean, 42, 0}}, 2.6f, 1.4f);
    std::vector<Clump> clumps{{{lean, 58, 0}, {9, 13, 9}}, {{lean, 42, 0}, {12, 12, 12}}};
    // A small clump, 7 to one side and below the others, keeps the tree from looking the same all
    // around.
    clumps.push_back({{lean + std::sin(turn) * 7, 30, std::cos(turn) * 7}, {8, 6.5f, 8}});
    return shape.add(crown(dice, clumps, {DEEP_GREEN, 7}));
}

Thing grove_tree(Dice& dice) {
    float lean = dice.real(-3, 3);
    Shape shape = tube(curve({{0, -2, 0}, {lean * 0.3f, 14, 0}, {lean, 34, 0}}, 6), {2, 1.3f, 1.1f, 0.7f}, 7);
    shape.paint({"#a3917c"_color, "#ded2ba"_color})
        .tone([](Vec3 at, Vec3) { return int(at.y / 3.1f) % 3 ? 0.8f : 0.25f; })
        .crease(180);
    std::vector<Clump> clumps{
        {{lean, 44, 0}, {9, 10, 9}}, {{lean + 5, 34, 3}, {7, 5.5f, 7}}, {{lean - 5, 37, -3}, {7, 5.5f, 7}}};
    return shape.add(crown(dice, clumps, {FRESH_GREEN, 5.4f}));
}

Thing jacaranda(Dice& dice) {
    float lean = dice.real(-3, 3), turn = dice.real(0, TAU);
    Shape shape = trunk({{0, -2, 0}, {lean * 0.5f, 8, 0}, {lean, 26, 0}}, 2.4f, 1.3f);
    std::vector<Clump> clumps{{{lean, 36, 0}, {12, 8, 12}}};
    for (int i = 0; i < 4; ++i) {
        // Quarter turns, each shifted by up to 0.3, so the four clumps stay apart without being
        // regular.
        float angle = turn + float(i) * 1.57f + dice.real(-0.3f, 0.3f), out = dice.real(12, 15);
        Vec3 at{lean + std::sin(angle) * out, dice.real(28, 33), std::cos(angle) * out};
        clumps.push_back({at, {9.5f, 5.5f, 9.5f}});
        // Each outer clump gets a branch, from height 20 in the trunk to the clump's own middle.
        // With less, the clump would float beside the trunk.
        shape.add(
            tube(curve({{lean * 0.8f, 20, 0}, mix(Vec3{lean, 25, 0}, at, 0.5f), at}, 4), {1, 0.7f}, 5).paint(BARK));
    }
    return shape.add(crown(dice, clumps, {LILAC, 6.4f, 5, 1, -0.4f}));
}

Thing flame_trunk() {
    Shape shape = trunk({{0, -3, 0}, {0.5f, 12, 0}, {-1, 24, 0.5f}, {0, 30, 0}}, 6.4f, 4.6f, 10);
    for (int i = 0; i < 6; ++i) {
        // The half step puts the roots at 30, 90, 150 degrees and so on. None runs along +z, the
        // way that flame_branch points.
        float angle = TAU * (float(i) + 0.5f) / 6;
        Vec3 way{std::sin(angle), 0, std::cos(angle)};
        Shape root = tube(curve({way * 4 + Vec3{0, 6, 0}, way * 8 + Vec3{0, 1.6f, 0}, way * 13 - Vec3{0, 1, 0}}, 5),
                          {2.4f, 2, 0.8f}, 6);
        shape.add(root.paint(BARK).tone([](Vec3 p, Vec3) { return 0.15f + p.y / 36; }).crease(180));
    }
    return shape;
}

Thing flame_branch(Dice& dice) {
    // Uses the same origin as flame_trunk: the branch begins at height 21 and 3 off the middle,
    // inside that trunk. It points to +z, so its placement has to turn it for other directions.
    Vec3 end{0, 47, 21}, fork{0, 27, 3};
    Shape branch = tube(curve({fork - Vec3{0, 6, 0}, fork, mix(fork, end, 0.55f) + Vec3{0, -2, 0}, end}, 4),
                        {2.6f, 1.8f, 0.9f}, 5);
    branch.paint(BARK).tone([](Vec3 p, Vec3) { return 0.3f + p.y / 80; }).crease(180);
    return branch.add(
        crown(dice, {{end, {10, 7.5f, 10.5f}}, {{0, 57, 8}, {7, 8.5f, 9}}}, {FLAME, 9.4f, 6, 0.85f, -0.4f}));
}

Thing palm(Dice& dice) {
    float lean = dice.real(5, 10), tall = dice.real(40, 50);
    Vec3 top{lean, tall, 0};
    // At 35% of the height the trunk has made 15% of its lean, and at 70% it has made 55%, so it
    // curves more towards the top.
    Shape shape = tube(curve({{0, -2, 0}, {lean * 0.15f, tall * 0.35f, 0}, {lean * 0.55f, tall * 0.7f, 0}, top}, 9),
                       {2.2f, 1.5f, 1.3f, 1.2f}, 7);
    shape.paint(PALM_BARK)
        .tone([](Vec3 at, Vec3) { return 0.2f + at.y / 70 + 0.25f * float(int(at.y / 5) % 2); })
        .crease(180);
    Shape fronds;
    for (int i = 0; i < 10; ++i) {
        // Fronds alternate between a high and a low arch. Their tips end 6 or 11 below the top of
        // the trunk.
        float angle = TAU * float(i) / 10 + dice.real(-0.2f, 0.2f), rise = i % 2 ? 7.f : 2.f,
              length = dice.real(19, 23);
        Vec3 way{std::sin(angle), 0, std::cos(angle)};
        std::vector<Vec3> line =
            curve({top, top + way * (length * 0.4f) + Vec3{0, rise, 0},
                   top + way * (length * 0.8f) + Vec3{0, rise - 5, 0}, top + way * length + Vec3{0, rise - 13, 0}},
                  6);
        // Serrated, as if it were made of many narrow leaves.
        fronds.add(blade(line, {0.8f, 6, 3.6f, 7.4f, 4, 6, 0.4f}, 0.6f));
    }
    fronds.paint(GREEN).crease(180);
    for (int i = 0; i < 4; ++i) {
        float angle = float(i) * 1.6f;
        shape.add(ball(1.7f, 1)
                      .move(top + Vec3{std::sin(angle) * 1.6f, -1.8f, std::cos(angle) * 1.6f})
                      .paint({"#7d5a3a"_color, "#b98b52"_color}));
    }
    Thing palm(shape);
    // Kept apart from the trunk, since the blades are flat and need a material that shows both
    // sides.
    palm.leaves = fronds;
    return palm;
}

Thing banana(Dice& dice) {
    Thing thing;
    int stems = dice.integer(2, 3);
    for (int s = 0; s < stems; ++s) {
        float turn = dice.real(0, TAU), size = dice.real(0.75f, 1.1f);
        // The first stem stands in the middle, the others 5 away from it in different directions.
        Vec3 foot = s == 0 ? Vec3() : Vec3{std::sin(float(s) * 2.4f) * 5, 0, std::cos(float(s) * 2.4f) * 5};
        Vec3 top = foot + Vec3{0, 13 * size, 0};
        Shape stem =
            tube({foot - Vec3{0, 1, 0}, top}, {1.5f * size, 0.8f * size}, 6).paint({"#8a9a55"_color, "#b9c178"_color});
        thing.matte.add(stem);
        for (int i = 0; i < 6; ++i) {
            // Length follows the size of the stem, but rise does not, so small stems carry leaves
            // that arch more steeply.
            float angle = turn + TAU * float(i) / 6, rise = i % 2 ? 9.f : 5.f, length = dice.real(13, 16) * size;
            Vec3 way{std::sin(angle), 0, std::cos(angle)};
            std::vector<Vec3> line =
                curve({top, top + way * (length * 0.3f) + Vec3{0, rise, 0},
                       top + way * (length * 0.75f) + Vec3{0, rise - 1, 0}, top + way * length + Vec3{0, rise - 7, 0}},
                      4);
            thing.leaves.add(blade(line, {0.6f, 4.6f, 5, 4, 0.6f}, 0.25f).paint(FRESH_GREEN).crease(180));
        }
    }
    return thing;
}

Thing bamboo(Dice& dice) {
    Shape shape;
    std::vector<Clump> clumps;
    for (int i = 0; i < 6; ++i) {
        Vec2 foot = dice.in_circle(5);
        float tall = dice.real(34, 48), bend = dice.real(5, 9);
        // The small shift gives a stem in the very middle a direction too, as a zero vector has
        // none. The others lean away from the middle, so the clump opens towards the top.
        Vec2 way = normalized(foot + Vec2{0.01f, 0.01f});
        Vec3 top{foot.x + way.x * bend, tall, foot.y + way.y * bend};
        Shape stem = tube(
            curve(
                {{foot.x, -1, foot.y}, {foot.x + way.x * bend * 0.2f, tall * 0.6f, foot.y + way.y * bend * 0.2f}, top},
                6),
            {0.9f, 0.8f, 0.5f}, 5);
        stem.paint({"#8b9c4e"_color, "#cdd07c"_color}).tone([](Vec3 at, Vec3) {
            // Every third band of 4 is darker: height 5 gives 0.6, height 13 gives 0.2.
            return int(at.y / 4) % 3 ? 0.6f : 0.2f;
        });
        shape.add(stem.crease(180));
        clumps.push_back({top - Vec3{0, 2, 0}, {5.5f, 6.5f, 5.5f}});
    }
    return shape.add(crown(dice, clumps, {FRESH_GREEN, 5.6f, 5, 0.9f}));
}

Thing hibiscus(Dice& dice) {
    Thing shrub = bush(dice);
    for (int i = 0; i < 9; ++i) {
        float angle = TAU * float(i) / 9 + dice.real(-0.3f, 0.3f), up = dice.real(0.35f, 1.1f);
        // A direction of length 1: angle goes around the shrub and up lifts it by 20 to 63
        // degrees, so no blossom sits at the foot or straight on top.
        Vec3 out{std::sin(angle) * std::cos(up), std::sin(up), std::cos(angle) * std::cos(up)};
        // Turned over, so that the tip lies below and points into the shrub once the blossom is
        // placed.
        Shape blossom = cone(1.5f, 0.9f, 5).turn({180, 0, 0}).paint({"#c93a52"_color, "#ff9aa0"_color});
        // Has to come before the placement, because it tells the tip from the rim by the blossom's
        // own height.
        blossom.tone([](Vec3 at, Vec3) { return at.y < -0.5f ? 0.1f : 0.9f; });
        // Measured from height 3, the middle of the bush's main clump. 7.4 is just over that
        // clump's widest measure of 7.2, so the blossoms sit on the leaves and are not lost in
        // them. A different bush needs other numbers here.
        shrub.matte.add(blossom, Placement::turned(Quat::between({0, 1, 0}, out)).at(Vec3{0, 3, 0} + out * 7.4f));
    }
    return shrub;
}

Thing bush(Dice& dice) {
    std::vector<Clump> clumps{{{0, 3, 0}, {7.2f, 5.7f, 6.8f}}};
    for (int i = 0; i < 2; ++i) {
        float angle = dice.real(0, TAU);
        clumps.push_back({{std::sin(angle) * 5, 1.8f, std::cos(angle) * 5}, {4.5f, 3.8f, 4.5f}});
    }
    return crown(dice, clumps, {GREEN, 3.9f, 5, 1, -0.1f});
}

Thing stump(Dice& dice) {
    // The outline begins and ends at 0 from the axis, which closes the stump below and on top.
    Shape shape = lathe({{0, -1}, {5, -1}, {3.6f, 1.5f}, {3, 4.5f}, {3.1f, 5.2f}, {0, 5.2f}}, 9)
                      .rough(0.5f, 3, uint32_t(dice.integer(0, 99)));
    shape.paint(BARK).tone([](Vec3 at, Vec3) { return 0.2f + at.y / 12; });
    // The cut wood is narrower than the rim of 3.1, so a ring of bark stays visible around it.
    return shape.add(cylinder(2.3f, 0.4f, 9).move({0, 5, 0}).paint({"#c99a68"_color, "#e8c493"_color}));
}

Thing old_tree(Dice& dice) {
    Shape shape = trunk({{0, -3, 0}, {1, 14, 0}, {-1, 27, 1}}, 7.5f, 5.5f, 10);
    std::vector<Clump> clumps{{{0, 60, 0}, {24, 13, 22}}};
    for (int i = 0; i < 6; ++i) {
        float angle = TAU * float(i) / 6 + 0.3f, out = dice.real(23, 29);
        Vec3 at{std::sin(angle) * out, dice.real(44, 52), std::cos(angle) * out};
        clumps.push_back({at, {14, 8.5f, 14}});
        Vec3 fork{std::sin(angle) * 3, 24, std::cos(angle) * 3};
        // Starts 5 below the fork, at height 19 inside the trunk, so no gap shows where it leaves.
        Shape branch = tube(curve({fork - Vec3{0, 5, 0}, mix(fork, at, 0.5f), at}, 5), {3.4f, 2.2f, 1.2f}, 6);
        for (int k = 0; k < 2; ++k) {
            // Only from the outer half: there the branch runs close to the line from fork to
            // clump. Nearer the trunk it comes up from below, and the hanging root would begin in
            // the air.
            Vec3 from = mix(fork, at, dice.real(0.5f, 0.8f));
            Vec3 foot{from.x + dice.real(-2, 2), dice.real(4, 14), from.z + dice.real(-2, 2)};
            // Added before the branch is painted, so it takes the same bark and tone. It ends 4 to
            // 14 above the ground.
            branch.add(tube(curve({from, mix(from, foot, 0.6f), foot}, 3), {0.6f, 0.4f, 0.1f}, 4));
        }
        shape.add(branch.paint(BARK).tone([](Vec3 p, Vec3) { return 0.3f + p.y / 90; }).crease(180));
    }
    return shape.add(crown(dice, clumps, {DEEP_GREEN, 12, 5, 1, -0.4f}));
}

// Only plants what one sees. The way through a gate is closed separately, with
// Scenery::block_gate.
void plant_gates(Scenery& map, Dice& dice, const std::vector<Placement>& places) {
    constexpr float ROPE = 15;
    constexpr int LANTERNS = 26;
    // The trees are shaped once, so all gates look alike, while the lanterns are scattered anew
    // for each.
    int gate = map.add_kind("gate_tree", gate_trees(dice)),
        lantern = map.add_kind("gate_lantern", hanging_lantern(2, ROPE), false);
    for (const Placement& place : places) {
        map.plant(gate, place);
        for (int i = 0; i < LANTERNS; ++i) {
            // Within 30 of the middle the size stays below 0.95: a larger lantern has a longer
            // rope and would hang further down into the way.
            float across = dice.real(-46, 46), size = dice.real(0.7f, std::abs(across) < 30 ? 0.95f : 1.3f);
            // Follows the arch of the crown: 55 in the middle and about 42 at 46 across.
            float high = 55 - 0.006f * across * across;
            // The rope grows with the lantern, so ROPE * size is what keeps its upper end at high.
            // With size 1 in the middle, the lantern is placed at 40.
            map.plant(lantern, place * standing({across, high - ROPE * size, dice.real(-10, 10)}, 0, size));
        }
    }
}

}  // namespace maps
