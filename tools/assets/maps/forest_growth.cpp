// Giant trees, what grows at their feet, and the rock that closes the forest.
#include "assets/kit/forms.h"
#include "assets/maps/forest.h"
#include "assets/maps/house_parts.h"
#include "assets/maps/leaves.h"
#include "assets/maps/plants.h"

namespace maps {
namespace {

const Paint FERN{"#3a6f6c"_color, "#8dbd94"_color};
const Paint BARK{"#6a5a68"_color, "#d9bfc0"_color};
const Paint OLD_ROOT{"#2f3440"_color, "#6d7a72"_color};  // mossy, so that it goes with the rock
const Paint LEAVES[] = {
    {"#2f5a5e"_color, "#86b68f"_color}, {"#3a5670"_color, "#8fb0b0"_color}, {"#4d4f7c"_color, "#a99ac4"_color}};
const Paint MOSSY{"#4f5a63"_color, "#8fae8b"_color};

// Angle 0 points along z and a quarter turn along x; `far` is measured flat over the ground.
Vec3 away(float angle, float far, float high) { return {std::sin(angle) * far, high, std::cos(angle) * far}; }

// So high that one looks between the trunks.
Shape giant(Dice& dice, Paint leaves) {
    float tall = dice.real(98, 118), thick = dice.real(5, 7), lean = dice.real(-6, 6);
    // The trunk starts 4 below the ground, so that no gap shows on a slope, and narrows from 1.9
    // to 0.6 of its thickness.
    Shape shape = tube(curve({{0, -4, 0}, {lean * 0.2f, tall * 0.3f, 0}, {lean, tall, 0}}, 6),
                       {thick * 1.9f, thick * 1.05f, thick * 0.9f, thick * 0.6f}, 7);
    for (int i = 0; i < 4; ++i) {
        // Roots stand a quarter turn apart (1.57) and stray by up to 0.8, so two of them keep at
        // least 0.77 between them.
        float angle = dice.real(0, 0.8f) + TAU * float(i) / 4, out = dice.real(15, 22);
        shape.add(
            tube(curve({away(angle, thick * 0.6f, 12), away(angle, thick * 1.7f, 3.4f), away(angle, out, -1.5f)}, 4),
                 {3.4f, 2.9f, 1}, 5));
    }
    // Painted before the crown is added, which keeps the leaves' own colours.
    shape.paint(BARK).crease(180).tone(
        [](Vec3 p, Vec3 n) { return 0.2f + 0.3f * std::max(0.f, n.y) + p.y / 160 + 0.15f * noise(p * 0.12f); });
    std::vector<Clump> clumps{{{lean, tall + 12, 0}, {21, 13, 21}}};
    for (int i = 0; i < 3; ++i) {
        float angle = dice.real(0, 0.7f) + TAU * float(i) / 3;
        clumps.push_back({Vec3{lean, dice.real(-8, 2) + tall, 0} + away(angle, dice.real(16, 21), 0), {17, 9.5f, 17}});
    }
    return shape.add(crown(dice, clumps, {leaves, 18, 5, 1, -0.35f}));
}

Shape low_bush(Dice& dice, Paint leaves) {
    return crown(dice, {{{0, 3, 0}, {7.5f, 5.5f, 7}}, {away(dice.real(0, TAU), 6, 2), {5, 4, 5}}},
                 {leaves, 4.6f, 5, 1, -0.1f});
}

// Plants in a fixed order from one row of dice: giants first, so that the undergrowth finds their
// places blocked. One draw more or less changes what comes after it.
class Grower {
public:
    Grower(Scenery& forest, const ForestPlan& plan) : _forest(forest), _plan(plan), _dice("growth") {}

    void run() {
        plant_giants();
        plant_undergrowth();
        build_rim();
    }

private:
    // The distances need more than `room`, and taken places 8 on top. The footing is asked about
    // the point alone, so `room` isn't kept from trunks and rocks already planted.
    bool is_free(Vec2 at, float room) const {
        return _plan.off_paths(at) > room && _plan.off_water(at) > room && !_plan.is_taken(at, room + 8) &&
               !_forest.footing.blocked(at);
    }

    // Who walks to the north of a trunk has it between the camera and himself, as long as nobody turns the camera.
    bool hides_a_path(Vec2 at) const {
        // North is towards smaller y, and a negative off_paths() is on a path: a trunk at (0, 0)
        // is refused if (0, -16), (0, -34) or (0, -52) lies on one.
        return std::ranges::any_of(std::array{16.f, 34.f, 52.f},
                                   [&](float north) { return _plan.off_paths(at - Vec2{0, north}) < 0; });
    }

    void plant_giants() {
        std::vector<int> kinds;
        for (const Paint& leaves : LEAVES) {
            kinds.push_back(_forest.add_kind("giant", giant(_dice, leaves)));
        }
        constexpr float APART = 84;
        for (float y = -1000; y < 1000; y += APART) {
            for (float x = -1000; x < 1000; x += APART) {
                // A jittered grid: each place strays by up to 35 from its spot, so neighbours stay
                // at least 13 apart without being compared.
                Vec2 at = Vec2{x, y} + _dice.in_circle(APART * 0.42f);
                if (_plan.off_clearings(at) < 4 || !is_free(at, 13) || hides_a_path(at) ||
                    std::max(std::abs(at.x), std::abs(at.y)) > 905) {
                    continue;
                }
                _forest.plant(_dice.pick(kinds), at, _dice.real(0, 360), _dice.real(0.85f, 1.2f));
                // The same 11 whatever the tree's size. It also keeps later plants away, as
                // is_free() asks the footing.
                _forest.footing.block(at, 11);
            }
        }
    }

    // `tries` is the number of throws, not of plants. `where` picks the noise, so that each call
    // gets patches of its own, and with `blocks` at 0 one can walk through.
    void strew(const std::vector<int>& kinds, int tries, float room, float small, float large, uint32_t where,
               float blocks = 0) {
        for (int i = 0; i < tries; ++i) {
            Vec2 at{_dice.real(-890, 890), _dice.real(-890, 890)};
            if (noise(at / 85, where) > 0 && is_free(at, room)) {
                _forest.plant(_dice.pick(kinds), at, _dice.real(0, 360), _dice.real(small, large));
                if (blocks > 0) {
                    _forest.footing.block(at, blocks);
                }
            }
        }
    }

    // Bushes and rocks block, so they come before the ferns, grass and mushrooms, which then don't
    // grow inside them.
    void plant_undergrowth() {
        strew({_forest.add_kind("bush_1", low_bush(_dice, {"#3f7d62"_color, "#a9d092"_color})),
               _forest.add_kind("bush_2", low_bush(_dice, {"#35706a"_color, "#93c6a4"_color}))},
              420, 8, 0.6f, 1.3f, 51, 5.5f);
        strew({_forest.add_kind("rock_1", rock(_dice, MOSSY)), _forest.add_kind("rock_2", rock(_dice, MOSSY))}, 260, 9,
              0.6f, 2, 52, 7);
        strew({_forest.add_meadow("fern_1", fern(_dice, FERN)), _forest.add_meadow("fern_2", fern(_dice, FERN))}, 2600,
              3, 0.8f, 1.6f, 53);
        strew({_forest.add_meadow("grass", tuft(_dice, {"#4f7f70"_color, "#a5c99a"_color}))}, 2400, 2, 0.8f, 1.5f, 54);
        Thing glowing;
        for (int i = 0; i < 3; ++i) {
            Vec2 at = _dice.in_circle(3);
            Shape one = mushroom(_dice, _dice.real(2.4f, 4.2f), 5, {"#4bb3a6"_color, "#c9fff0"_color},
                                 {"#8fa9b0"_color, "#dfeef0"_color});
            glowing.glow.add(one.move({at.x, 0, at.y}));
        }
        glowing.matte = ball(0.8f, 1).move({0, -0.4f, 0}).paint(MOSSY);
        strew({_forest.add_kind("mushrooms", glowing, false)}, 420, 3, 0.8f, 1.4f, 55);
        plant_bells();
    }

    // Flowers that open at night, in drifts of one colour each.
    void plant_bells() {
        const Paint petals[] = {
            {"#5f8fd8"_color, "#cfe6ff"_color}, {"#b97fd0"_color, "#f3d6ff"_color}, {"#e08a3c"_color, "#ffe2a0"_color}};
        std::vector<int> kinds;
        for (const Paint& paint : petals) {
            Thing patch;
            for (int i = 0; i < 5; ++i) {
                Vec2 at = _dice.in_circle(4.5f);
                float tall = _dice.real(2, 4.2f);
                patch.matte.add(ribbon({{at.x, -0.3f, at.y}, {at.x + 0.3f, tall, at.y}}, {0.5f, 0.3f}, {0, 0, 1}, 1));
                Shape bell = lathe({{1.15f, 0}, {0.7f, 0.9f}, {0, 1.6f}}, 5).crease(180).paint(paint);
                // Toned before it is moved, as the tone counts from the bell's own rim: 1 there,
                // and about 0.06 at the tip, 1.6 higher. The shift of 0.3 is the stem's lean.
                patch.glow.add(bell.tone([](Vec3 p, Vec3) { return 1 - p.y / 1.7f; }).move({at.x + 0.3f, tall, at.y}));
            }
            patch.matte.paint(FERN);
            kinds.push_back(_forest.add_kind("bells", patch, false));
        }
        for (int i = 0; i < 5200; ++i) {
            Vec2 at{_dice.real(-880, 880), _dice.real(-880, 880)};
            if (clouds(at / 62, 2, 57) > 0.24f && is_free(at, 2)) {
                // This noise is much wider than the clouds that choose the places, so a drift
                // mostly keeps one colour: -0.2 gives the first, 0 the second, 0.3 the third.
                float which = noise(at / 210, 58);
                _forest.plant(kinds[which < -0.14f  ? 0
                                    : which < 0.14f ? 1
                                                    : 2],
                              at, _dice.real(0, 360), _dice.real(0.8f, 1.3f));
            }
        }
    }

    // Roots as thick as houses hang over the rock, and more trees stand on top.
    void build_rim() {
        Shape roots;
        for (int i = 0; i < 56; ++i) {
            // Strays by up to 0.3 of the spacing, so that the roots keep their order. `turn` bends
            // them sideways by up to about 0.1 on their way in.
            float angle = TAU * (float(i) + _dice.real(-0.3f, 0.3f)) / 56, turn = _dice.real(-0.05f, 0.05f);
            std::vector<Vec3> line;
            for (float far = 1300; far > 860; far -= 26) {
                Vec2 at =
                    Vec2{std::sin(angle + turn * (1300 - far) / 200), std::cos(angle + turn * (1300 - far) / 200)} *
                    far;
                float most = std::max(std::abs(at.x), std::abs(at.y));
                // Keeps the part on the square rim and leaves 90 free around the gate. Straight
                // along an axis five points remain, from 1014 to 910; towards a corner there may
                // be just two, too few for a root.
                if (most > 1030 || most < 885 || distance(at, ForestPlan::GATE) < 90) {
                    continue;
                }
                line.push_back(_plan.land.place(at, 3.5f));
            }
            if (line.size() >= 3) {
                // The tip goes on 20 the same way and 12 down, so that the end hangs. The
                // direction needs two points before it.
                line.push_back(line.back() + normalized(line.back() - line[line.size() - 2]) * 20 - Vec3{0, 12, 0});
                roots.add(tube(curve(line, 9), {9, 8, 7, 5.5f, 2}, 7));
            }
        }
        roots.paint(OLD_ROOT).crease(180).tone(
            [](Vec3 p, Vec3 n) { return 0.3f + 0.4f * n.y + 0.25f * noise(p * 0.07f); });
        _forest.build_far(roots);
        Shape wood;
        for (float y = -1050; y < 1050; y += 38) {
            for (float x = -1050; x < 1050; x += 38) {
                Vec2 at = Vec2{x, y} + _dice.in_circle(17);
                float height = _plan.land.height(at);
                // On top of the rock and beyond the 925 where walking ends, so neither is_free()
                // nor the footing is asked.
                if (height > 62 && std::max(std::abs(at.x), std::abs(at.y)) > 930) {
                    float size = _dice.real(26, 36), tone = _dice.real(0.1f, 0.45f);
                    Shape one =
                        bunch(_dice, size, size * 0.8f, 5).move(_plan.land.place(at, size * _dice.real(0.7f, 1.5f)));
                    for (Point& point : one.points) {
                        // One shift for a whole crown, so that neighbours stand out from each
                        // other.
                        point.tone += tone;
                    }
                    // The 2 has to go along with the three entries of LEAVES.
                    wood.add(one.paint(LEAVES[_dice.integer(0, 2)]));
                }
            }
        }
        _forest.build_far(wood);
    }

    Scenery& _forest;
    const ForestPlan& _plan;
    Dice _dice;
};

}  // namespace

void add_forest_growth(Scenery& forest, const ForestPlan& plan) { Grower(forest, plan).run(); }

}  // namespace maps
