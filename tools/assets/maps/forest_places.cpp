// The clearings of the forest, and who may have left their things there.
#include "assets/kit/forms.h"
#include "assets/kit/solid.h"
#include "assets/maps/finds.h"
#include "assets/maps/forest.h"
#include "assets/maps/guideposts.h"
#include "assets/maps/mist.h"
#include "assets/maps/plants.h"
#include "assets/maps/props.h"
#include "assets/maps/trees.h"
#include "assets/maps/water.h"

namespace maps {
namespace {

const Paint FERN{"#3a6f6c"_color, "#8dbd94"_color};
const Paint MOSSY{"#4f5a63"_color, "#9fb79a"_color};
const Paint RUIN{"#565c6e"_color, "#a9b5a8"_color};
const Paint DEAD{"#5e5266"_color, "#a693a2"_color};

// Angle 0 points along +y and a quarter turn along +x, so around(middle, 0, 80) is middle + {0,
// 80}. Turns made with atan2(x, y) elsewhere in the class count the same way.
Vec2 around(Vec2 middle, float angle, float far) { return middle + Vec2{std::sin(angle), std::cos(angle)} * far; }

// Works only through references to the scenery and the plan, so both must outlive it. Its steps
// share one _dice: a draw added to or taken from one step shifts the draws of the steps after it.
class Places {
public:
    Places(Scenery& forest, const ForestPlan& plan) : _forest(forest), _plan(plan), _dice("places") {}

    // The order decides who gets a place. Steps block the footing as they build, and is_free()
    // turns later ones away from there, so moving a step changes what the others can still plant.
    // The finds come last, to land only where nothing stands.
    void run() {
        add_gate();
        add_way_lanterns();
        add_hollow();
        add_mushrooms();
        add_pond();
        add_ruins();
        add_glade();
        add_ring();
        add_guideposts();
        add_flies();
        strew_finds(_forest, _dice, forest_finds(_dice), 840, 140,
                    [&](Vec2 at, float room) { return is_free(at, room + 3) && _plan.off_water(at) > room + 6; });
    }

private:
    Placement on_land(Vec2 at, float degrees = 0, float size = 1) const {
        return standing(_plan.land.place(at), degrees, size);
    }
    // The room counts from the paths, and with 7 more from the taken places. The footing is asked
    // about the point alone, so a wide thing needs its distance from blocked places settled by its
    // caller.
    bool is_free(Vec2 at, float room) const {
        return _plan.off_paths(at) > room && !_plan.is_taken(at, room + 7) && !_forest.footing.blocked(at);
    }

    void add_gate() {
        // Behind all who arrive, and out of sight of those who look over their shoulders.
        Placement near = on_land(ForestPlan::GATE + Vec2{0, 32}, 180), far = on_land(ForestPlan::FAR_GATE);
        plant_gates(_forest, _dice, {near, far});
        light_gate(near, 0);
        light_gate(far, 24);
    }

    void light_gate(const Placement& at, float behind) {
        _forest.block_gate(at, behind);
        int mist = mist_material(_forest, "#ffcf86"_color, 0.8f);
        // The lamps are set in the gate's own space, 22 to each side, 18 up and 12 in front, so
        // they follow its turn.
        for (float side : {-1.f, 1.f}) {
            _forest.lamps.push_back({at * Vec3{side * 22, 18, 12}, 75, 0.8f});
        }
        // Three sheets of mist stand one behind another, at depths 14, 6 and -2 in the gate's own
        // space.
        for (int i = 0; i < 3; ++i) {
            add_mist(_forest, mist, at * Placement::moved({0, 24, 14 - 8 * float(i)}), {66, 58});
        }
    }

    // Lights that lead from place to place.
    void add_way_lanterns() {
        int kind = _forest.add_kind("way_lantern", lantern_post());
        for (const Way& path : _plan.paths) {
            int number = 0;
            // The first lantern stands 30 along the path, and none in its last 20. A path of
            // length 200 gets them at 30, 104 and 178.
            for (float along = 30; along < path.length() - 20; along += 74) {
                Way::Spot spot = path.at(along);
                // The number rises before any place is skipped, so the sides alternate by position
                // and a gap doesn't shift the lanterns after it. Each stands 5 beyond the edge: on
                // a path 18 wide, 14 from its middle.
                Vec2 side = Vec2{-spot.direction.y, spot.direction.x} * (++number % 2 ? 1.f : -1.f),
                     at = spot.at + side * (spot.width / 2 + 5);
                if (_forest.footing.blocked(at) || _plan.is_taken(at, 9) || distance(at, ForestPlan::TREE) < 120) {
                    continue;
                }
                // Turns the post's +z side, where its lantern hangs, towards the path. The lamp
                // below is moved 4 the same way to go with it.
                _forest.plant(kind, at, degrees(std::atan2(-side.x, -side.y)));
                _forest.footing.block(at, 2.2f);
                _forest.lamps.push_back({_plan.land.place(at - side * 4, 17), 68, 1.15f});
            }
        }
    }

    void add_hollow() {
        // The outline runs up the outside and back down the inside to where it began, which makes
        // a hollow log with walls 1.5 to 1.8 thick.
        Shape log = lathe({{6.6f, 0}, {8.4f, 0}, {8, 14}, {8.3f, 30}, {7.4f, 52}, {5.9f, 52}, {6.6f, 0}}, 11);
        // Turned on its side, the log would reach from 0 to -52; moving it by 26 puts its middle
        // on the origin. Its thickest radius is 8.4 but its axis lies only 6.4 high, so it sinks 2
        // into the ground.
        log.rough(0.7f, 8).turn({0, 0, 90}).move({26, 6.4f, 0}).paint(DEAD).crease(70);
        divide(log, 12);
        log.tone([](Vec3 p, Vec3 n) { return 0.3f + 0.4f * std::max(0.f, n.y) + p.y / 50; });
        // The block sits at height 16, well above the log's axis, so the second paint reaches only
        // the upper side.
        log.paint(MOSSY, Solid::block({0, 16, 0}, {60, 7, 30}));
        // Stops at three logs or after 40 tries, so a crowded clearing may get fewer. A step of
        // 2.4 radians is about 138 degrees, which throws each try far from the last: 0, 138, 275.
        for (int i = 0, placed = 0; placed < 3 && i < 40; ++i) {
            Vec2 at = around(ForestPlan::HOLLOW, float(i) * 2.4f, 80);
            if (is_free(at, 26)) {
                Placement here = on_land(at, float(i) * 67);
                _forest.build(log, here);
                _forest.block(here, {54, 18});
                ++placed;
            }
        }
        int ferns = _forest.add_meadow("hollow_fern", fern(_dice, FERN));
        for (int i = 0; i < 260; ++i) {
            Vec2 at = ForestPlan::HOLLOW + _dice.in_circle(125);
            // The noise lets ferns grow in patches rather than evenly. Only places that pass draw
            // a turn and a size.
            if (noise(at / 30, 61) > 0 && is_free(at, 3)) {
                _forest.plant(ferns, at, _dice.real(0, 360), _dice.real(1.1f, 2.1f));
            }
        }
    }

    void add_mushrooms() {
        const Paint stem{"#9fb0b8"_color, "#e6f1ee"_color};
        const Paint caps[] = {{"#2f8f8c"_color, "#a8f5e2"_color}, {"#5c5fa8"_color, "#b9c6ff"_color}};
        std::vector<int> kinds;
        for (int i = 0; i < 4; ++i) {
            // The two cap paints take turns over the four kinds. The split below tells cap from
            // stem by paint alone, so the stem must never share a cap's paint.
            Shape one = mushroom(_dice, 12, 10, caps[i % 2], stem);
            Thing thing;
            // Only the cap shines.
            for (bool cap : {false, true}) {
                Shape part = one;
                // With cap false this drops the faces in the cap's paint and leaves the stem for
                // matte; with cap true it drops the rest and leaves the cap for glow.
                std::erase_if(part.faces, [&](const Face& face) { return (face.paint == caps[i % 2]) != cap; });
                (cap ? thing.glow : thing.matte) = part.drop_loose_points();
            }
            kinds.push_back(_forest.add_kind("mushroom", thing));
        }
        for (int i = 0; i < 90; ++i) {
            Vec2 at = ForestPlan::MUSHROOMS + _dice.in_circle(130);
            // One in four is large, the others small. A size of 2 gives a room of 9: it needs 12
            // free around it and blocks 5.4.
            float size = _dice.chance(0.25f) ? _dice.real(1.3f, 2.1f) : _dice.real(0.35f, 0.9f), room = size * 4.5f;
            if (is_free(at, room + 3)) {
                _forest.plant(_dice.pick(kinds), at, _dice.real(0, 360), size);
                _forest.footing.block(at, room * 0.6f);
                // Small mushrooms get no lamp, which keeps the number of lamps down. For the
                // others its height grows with them: 12 above the ground at size 2.
                if (size > 0.7f) {
                    _forest.lamps.push_back({_plan.land.place(at, size * 6), size * 26, 0.55f, true});
                }
            }
        }
    }

    void add_pond() {
        int material = water_material(
            _forest,
            {.shallow = "#4f8f9c"_color, .deep = "#1f4661"_color, .foam = "#a9cfd4"_color, .sky = "#8fa3c4"_color});
        // The water goes on 16 past the shoreline, so that its edge lies under the bank wherever
        // the ground there is higher than the surface.
        auto inside = [&](Vec2 at) { return _plan.off_water(at) < 16; };
        add_water(_forest, material, {.surface = ForestPlan::POND_SURFACE, .inside = inside});
        // From the path straight across.
        Vec2 from = ForestPlan::POND + Vec2{128, -4}, to = ForestPlan::POND + Vec2{-122, 30},
             way = normalized(to - from), side{-way.y, way.x};
        Shape stones;
        // The way across is about 252 long, which makes twenty stones, from 4 to 241.5. Their
        // distance along it also seeds their roughness, so no two get the same seed.
        for (float along = 4; along < distance(from, to) - 2; along += 12.5f) {
            Vec2 at = from + way * along + side * _dice.real(-0.8f, 0.8f);
            Shape stone =
                lathe({{0, -8}, {7, -8}, {6.4f, 0}, {5.4f, 0.8f}, {0, 0.9f}}, 9).rough(0.4f, 4.f, uint32_t(along));
            stones.add(stone.paint(MOSSY)
                           .tone([](Vec3, Vec3 n) { return 0.2f + 0.6f * std::max(0.f, n.y); })
                           .move({at.x, ForestPlan::POND_SURFACE + 0.5f, at.y}));
        }
        _forest.build(stones);
        // One strip, 10 wide, carries walkers over the gaps between the stones too. It lies 1.3
        // above the water, just under the stones' tops at 0.5 + 0.9 = 1.4; change these heights
        // together.
        _forest.footing.floor({from - side * 5, to - side * 5, to + side * 5, from + side * 5},
                              [](Vec2) { return ForestPlan::POND_SURFACE + 1.3f; });
        int pads = _forest.add_grass("lilies", lily_pads(_dice)), reed = _forest.add_grass("reeds", reeds(_dice));
        for (int i = 0; i < 46; ++i) {
            Vec2 at = ForestPlan::POND + _dice.in_circle(100);
            // Pads float at least 15 inside the shoreline. As way has length 1, the cross product
            // is the distance from the line of stones, and 17 keeps the pads off them.
            if (_plan.off_water(at) < -15 && std::abs(cross(at - from, way)) > 17) {
                _forest.plant(
                    pads, standing({at.x, ForestPlan::POND_SURFACE, at.y}, _dice.real(0, 360), _dice.real(0.9f, 1.5f)));
            }
        }
        for (int i = 0; i < 150; ++i) {
            Vec2 at = around(ForestPlan::POND, _dice.real(0, TAU), _dice.real(95, 130));
            float shore = _plan.off_water(at);
            // Reeds keep to a narrow band, from 7 inside the shoreline to 3 outside it.
            if (shore < 3 && shore > -7 && _plan.off_paths(at) > 16 && !_plan.is_taken(at, 10)) {
                _forest.plant(reed, at, _dice.real(0, 360), _dice.real(0.9f, 1.4f));
            }
        }
    }

    Shape blocks(Vec3 size, int count) {
        Shape shape;
        for (int i = 0; i < count; ++i) {
            // The height is shared out evenly, and 0.97 of each share leaves a thin joint. Four
            // blocks in 30 are 7.5 apart, with their middles at 3.75, 11.25, 18.75 and 26.25, so
            // the stack stands on 0.
            float high = size.y / float(count), tone = _dice.real(0.2f, 0.75f);
            Shape one = box({size.x * _dice.real(0.94f, 1.04f), high * 0.97f, size.z * _dice.real(0.94f, 1.04f)}, 0.7f);
            one.turn({0, _dice.real(-5, 5), 0})
                .move({_dice.real(-0.4f, 0.4f), high * (float(i) + 0.5f), _dice.real(-0.4f, 0.4f)});
            shape.add(one.paint(RUIN).tone([&](Vec3, Vec3 n) { return tone + 0.25f * std::max(0.f, n.y); }));
        }
        return shape;
    }

    // Two pillars; the arch above them may have lost its middle.
    Shape arch(float wide, float tall, int missing) {
        Shape shape;
        for (float side : {-1.f, 1.f}) {
            // Pillars sink 1 into the ground, so their tops end at tall - 1, which is also the
            // height the curve above springs from.
            shape.add(blocks({9, tall, 9}, 4).move({side * wide / 2, -1, 0}));
        }
        constexpr int STONES = 9;
        for (int i = 0; i < STONES; ++i) {
            // The stones go from the pillar at +x over to the one at -x, and the last ones are
            // those left out. All nine stand at 10 to 170 degrees in steps of 20; with 3 missing
            // the arch ends at 110, with 5 at 70.
            if (i >= STONES - missing) {
                break;
            }
            float angle = PI * (float(i) + 0.5f) / STONES;
            // Each stone takes a ninth of the half circle and 1.6 more, so that neighbours
            // overlap: for a width of 40, about 7 + 1.6.
            Shape stone = box({8.4f, wide * PI / 2 / STONES + 1.6f, 8.4f}, 0.7f).turn({0, 0, degrees(angle)});
            float tone = _dice.real(0.25f, 0.7f);
            stone.paint(RUIN).tone([&](Vec3, Vec3 n) { return tone + 0.25f * std::max(0.f, n.y); });
            shape.add(stone.move({std::cos(angle) * wide / 2, tall - 1 + std::sin(angle) * wide / 2, 0}));
        }
        return shape;
    }

    void add_arch(Vec2 at, float turn, float wide, float tall, int missing) {
        Placement here = on_land(at, turn);
        _forest.build(arch(wide, tall, missing), here);
        for (float side : {-1.f, 1.f}) {
            // Only the pillars are blocked, so one can walk through: a width of 36 leaves 36 - 12
            // = 24 between them.
            _forest.block(here * Placement::moved({side * wide / 2, 0, 0}), {12, 12});
        }
    }

    void add_ruins() {
        Vec2 middle = ForestPlan::RUINS;
        add_arch(middle + Vec2{-72, 6}, 100, 40, 30, 0);
        add_arch(middle + Vec2{-8, -74}, 20, 36, 26, 3);
        add_arch(middle + Vec2{58, 44}, -50, 36, 28, 5);
        // A terrace that leads nowhere any more.
        Placement terrace = on_land(middle + Vec2{34, -26}, -35);
        constexpr float HIGH = 7.5f;
        // The box reaches from -6 to HIGH, so the part below the ground hides any gap where the
        // land slopes away.
        Shape floor = box({56, HIGH + 6, 44}, 1).move({0, HIGH / 2 - 3, 0}).paint(RUIN).tone([](Vec3 p, Vec3 n) {
            return 0.3f + 0.35f * n.y + 0.2f * noise(p * 0.12f);
        });
        divide(floor, 9);
        floor.add(stairs(22, 5).paint(RUIN).move({0, 0, 21}));
        for (float x : {-24.f, 24.f}) {
            for (float z : {-18.f, 18.f}) {
                float tall = _dice.real(9, 34);
                // The outline ends 1 lower in the middle than at the rim, which gives each column
                // a sunken, broken top.
                floor.add(lathe({{0, 0}, {4, 0}, {4, 2}, {3, 3}, {2.7f, tall}, {0, tall - 1}}, 9)
                              .paint(RUIN)
                              .tone([](Vec3 p, Vec3 n) { return 0.35f + 0.3f * n.y + 0.1f * noise(p * 0.3f); })
                              .move({x, HIGH, z}));
                _forest.block(terrace * Placement::moved({x, 0, z}), {9, 9});
            }
        }
        _forest.build(floor, terrace);
        _forest.floor(terrace, {0, 0}, {55, 43}, HIGH);
        // One strip for each step, at heights 7.5, 6, 4.5, 3 and 1.5. The first begins at 21, a
        // little inside the terrace's floor, which ends at 21.5, so no gap opens between them.
        for (int i = 0; i < 5; ++i) {
            _forest.floor(terrace, {0, 22.6f + 3.2f * float(i)}, {21, 3.2f}, HIGH - 1.5f * float(i));
        }
        for (int i = 0; i < 16; ++i) {
            Vec2 at = middle + _dice.in_circle(120);
            if (is_free(at, 9)) {
                _forest.build(blocks({_dice.real(6, 10), _dice.real(5, 12), _dice.real(6, 9)}, _dice.integer(1, 2)),
                              on_land(at, _dice.real(0, 360)));
                _forest.footing.block(at, 7);
            }
        }
    }

    // Posts whose lanterns went for a walk.
    void add_glade() {
        Thing empty = lantern_post();
        // Keeps only the matte part and cuts away all that lies beyond 3 on the lantern's side, so
        // neither the light nor the lantern is left.
        int kind =
            _forest.add_kind("empty_post", Shape(empty.matte).remove([](Vec3 p, Vec3) { return p.z > 3; }).paint(DEAD));
        for (int i = 0; i < 22; ++i) {
            // The posts wind outwards in a spiral, from 30 away to about 116, the edge of the
            // clearing.
            Vec2 at = around(ForestPlan::GLADE, float(i) * 2.4f, 30 + 4.1f * float(i));
            if (is_free(at, 5)) {
                // These angles are radians, unlike the degrees on_land() takes: 0.16 is a lean of
                // about 9 degrees.
                Placement lean =
                    Placement::turned(Vec3{_dice.real(-0.16f, 0.16f), _dice.real(0, TAU), _dice.real(-0.16f, 0.16f)});
                _forest.plant(kind, lean.at(_plan.land.place(at)));
                _forest.footing.block(at, 2.2f);
            }
        }
    }

    void add_guideposts() {
        using enum Emblem;
        add_guidepost(_forest, plan(22, -128),
                      {{TAIL, ForestPlan::HOLLOW}, {MUSHROOM, ForestPlan::MUSHROOMS}, {LOTUS, ForestPlan::POND}});
        add_guidepost(_forest, plan(-24, 186), {{STUMP, ForestPlan::RING}, {LANTERN, ForestPlan::GLADE}});
        // The same two places as above; a post that moves must be moved here as well, or its lamp
        // stays behind.
        for (Vec2 at : {plan(22, -128), plan(-24, 186)}) {
            _forest.lamps.push_back({_plan.land.place(at + Vec2{0, 14}, 16), 58, 0.4f});
        }
    }

    void add_flies() {
        int flies = firefly_material(_forest, "#ffd36b"_color);
        for (Vec2 at : {ForestPlan::START, ForestPlan::HOLLOW, ForestPlan::POND, ForestPlan::RUINS, ForestPlan::GLADE,
                        ForestPlan::RING}) {
            add_fireflies(_forest, flies, _dice, at, 115, 42);
        }
        add_fireflies(_forest, flies, _dice, ForestPlan::TREE, 150, 80, 50);
        add_fireflies(_forest, firefly_material(_forest, "#8ff0dc"_color), _dice, ForestPlan::MUSHROOMS, 120, 60);
    }

    void add_ring() {
        constexpr int STONES = 11;
        int mist = mist_material(_forest, "#7fe0d0"_color, 0.35f);
        for (int i = 0; i < STONES; ++i) {
            float angle = TAU * (float(i) + 0.5f) / STONES;
            Vec2 at = around(ForestPlan::RING, angle, 104);
            // Stones that would stand on a path or within 12 of one are left out, which opens the
            // ring where the way comes in.
            if (_plan.off_paths(at) < 12) {
                continue;
            }
            float tall = _dice.real(30, 46);
            // The box is built around its middle, so the form lifts it to stand from -3 to tall -
            // 3. It also narrows it upwards: at a height of 40 the foot is 1.12 times as wide, the
            // top 0.88.
            Shape stone = box({15, tall, 9}, 3).form([&](Vec3 p) {
                return Vec3{p.x * (1 - 0.006f * p.y), p.y + tall / 2 - 3, p.z * (1 - 0.006f * p.y)};
            });
            divide(stone, 11);
            stone.rough(1.2f, 9, uint32_t(i)).paint(MOSSY).crease(60).tone([&](Vec3 p, Vec3 n) {
                return 0.15f + 0.4f * std::max(0.f, n.y) + 0.35f * p.y / tall;
            });
            Thing whole(stone);
            // A sign on the inner side.
            whole.glow = ring(2.6f, 0.35f, 12, 4)
                             .turn({90, 0, 0})
                             .add(box({0.7f, 8, 0.5f}).move({0, -5, 0}))
                             .move({0, tall * 0.62f, 4.7f})
                             .paint({"#4fc7b6"_color, "#d4fff2"_color});
            // The angle alone would turn the front outwards; 180 more turns the sign, and the lamp
            // set in the same space, to the middle of the ring.
            Placement here = on_land(at, degrees(angle) + 180);
            _forest.build(whole, here);
            _forest.block(here, {18, 12});
            _forest.lamps.push_back({here * Vec3{0, 14, 14}, 46, 0.5f, true});
        }
        // A quarter turn about x lays the sheet flat, 3 above the ground.
        add_mist(_forest, mist, Placement::turned(Vec3{-PI / 2, 0, 0}).at(_plan.land.place(ForestPlan::RING, 3)),
                 {190, 190});
    }

    Scenery& _forest;
    const ForestPlan& _plan;
    Dice _dice;
};

}  // namespace

void add_forest_places(Scenery& forest, const ForestPlan& plan) { Places(forest, plan).run(); }

}  // namespace maps
