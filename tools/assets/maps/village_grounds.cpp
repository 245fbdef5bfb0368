// What each hunting ground of the meadow is known for. One looks down on all of it, so it is low and wide.
#include "assets/kit/forms.h"
#include "assets/maps/guideposts.h"
#include "assets/maps/mist.h"
#include "assets/maps/plants.h"
#include "assets/maps/props.h"
#include "assets/maps/site.h"
#include "assets/maps/trees.h"
#include "assets/maps/village.h"

namespace maps {
namespace {

using namespace colors;

const Paint FLUFF{"#cfc4bd"_color, "#fffdf6"_color}, STALK{"#5c8448"_color, "#a9bf6b"_color};
const Paint IRON{"#4b5160"_color, "#a3adb5"_color}, CRYSTAL{"#3fc0b8"_color, "#d2fff4"_color};

// The angle is in radians and starts at +z: a quarter turn with far 2 gives {2, high, 0}.
Vec3 around(float angle, float far, float high = 0) { return {std::sin(angle) * far, high, std::cos(angle) * far}; }

Shape puff(float size) { return toned(ball(size, 2).scale({1.15f, 0.9f, 1.05f}), FLUFF, 0.1f, 1).crease(180); }

// ---- fluff: a field of cotton, and the tree from which it falls

Shape cotton(Dice& dice) {
    Shape shape = beam({0, -0.5f, 0}, {0, 5, 0}, 0.5f, STALK);
    for (int i = 0; i < 3; ++i) {
        // Thirds of a circle, each off by at most 0.4, so two puffs stay at least 1.29 radians
        // apart.
        float angle = TAU * float(i) / 3 + dice.real(-0.4f, 0.4f);
        shape.add(puff(dice.real(1.2f, 1.7f)).move(around(angle, 2, dice.real(4.6f, 7))));
        Shape leaf = cone(2.4f, 0.9f, 5).paint(STALK).tone([](Vec3 at, Vec3) { return 0.3f + at.y * 0.5f; });
        shape.add(leaf.turn({dice.real(-15, 15), 0, dice.real(-15, 15)}).move(around(angle + 1, 2.2f, 2.6f)));
    }
    return shape;
}

void add_cotton(Scenery& village, const VillagePlan& plan, Dice& dice) {
    int kinds[] = {village.add_kind("cotton_1", cotton(dice)), village.add_kind("cotton_2", cotton(dice))};
    for (float row = 0; row < VillagePlan::COTTON_ROWS; ++row) {
        for (float along = -VillagePlan::COTTON_HALF; along <= VillagePlan::COTTON_HALF; along += 11) {
            // Steps of 11 with up to 2 of shift leave 7 to 15 between neighbours in a row.
            Vec2 at = VillagePlan::cotton_row(row) + Vec2{along + dice.real(-2, 2), dice.real(-1, 1)};
            // A spot that fails here makes fewer draws than one that is planted. Moving a path
            // therefore changes what the same dice gives later, down to the coop and the pavilion.
            if (!plan.is_taken(at, 6) && plan.off_paths(at) > 8) {
                village.plant(kinds[dice.integer(0, 1)], at, dice.real(0, 360), dice.real(0.85f, 1.2f));
            }
        }
    }
    Site harvest(village, maps::plan(452, -62), 20);
    Shape full = cart(dice);
    for (int i = 0; i < 6; ++i) {
        full.add(puff(dice.real(2.6f, 3.6f)).move({dice.real(-4, 4), dice.real(8, 10), dice.real(-5, 5)}));
    }
    harvest.put_solid(full, {0, 0}, 11, 20);
    for (Vec2 at : {Vec2{15, 4}, Vec2{19, -3}, Vec2{-15, 6}}) {
        harvest.put_solid(basket(dice, FLUFF), at, 3, 0, 1.5f);
    }
}

Thing kapok(Dice& dice) {
    Shape trunk = tube(curve({{0, -4, 0}, {1, 22, 0}, {-1, 62, 1}}, 7), {7.5f, 5.5f, 4, 2.6f}, 9);
    // Each root starts inside the trunk at a height of 17 and runs down to 21 out and 1.5 below
    // the ground.
    for (int i = 0; i < 6; ++i) {
        float angle = TAU * float(i) / 6 + dice.real(-0.2f, 0.2f);
        trunk.add(tube(curve({around(angle, 3, 17), around(angle, 8, 6), around(angle, 21, -1.5f)}, 5),
                       {2.2f, 2.8f, 0.8f}, 6));
    }
    std::vector<Clump> clumps{{{-1, 66, 1}, {17, 9, 17}}};
    for (int i = 0; i < 7; ++i) {
        // Even branches are higher and shorter, odd ones lower and longer. As seven is odd,
        // branches 6 and 0 stand side by side and are both high.
        float angle = TAU * float(i) / 7, high = i % 2 ? 44.f : 54.f;
        Vec3 tip = around(angle, i % 2 ? 34.f : 25.f, high);
        // A branch leaves the axis 9 below its tip: a low one goes from 35 through 42 to 44, so it
        // rises fast and then levels.
        trunk.add(tube(curve({{0, high - 9, 0}, mix(Vec3{0, high - 4, 0}, tip, 0.5f), tip}, 4), {2.3f, 1}, 5));
        clumps.push_back({tip, {13, 6, 13}});
    }
    Thing tree(trunk.paint({"#7c7a6a"_color, "#c9c3a4"_color}).crease(180).tone([](Vec3 p, Vec3 n) {
        return 0.2f + p.y / 90 + 0.25f * std::max(0.f, n.y) + 0.2f * noise(p * 0.15f);
    }));
    tree.matte.add(crown(dice, clumps, {{"#6c9a4c"_color, "#c9d878"_color}, 10, 5, 0.8f, -0.3f}));
    // Its pods are open, on strings as long as a ladder.
    for (int i = 0; i < 22; ++i) {
        // Pods hang at 25 to 38 and their strings are 14 long, so these end at 39 to 52, around
        // the height of the branch tips.
        Vec3 at = around(dice.real(0, TAU), dice.real(13, 40), dice.real(25, 38));
        tree.matte.add(puff(dice.real(2, 3.2f)).move(at)).add(beam(at, at + Vec3{0, 14, 0}, 0.35f, OLD_WOOD));
    }
    return tree;
}

void add_kapok(Scenery& village, const VillagePlan& plan, Dice& dice) {
    Site site(village, VillagePlan::KAPOK, 0);
    site.build(kapok(dice));
    site.block({0, 0}, {20, 20});
    for (float side : {-1.6f, 1.6f}) {
        site.build(beam({side + 7, -0.5f, 16}, {side + 3, 30, 5}, 0.8f, WOOD));
    }
    // Eight rungs, from 0.1 to 0.94 of the way. The line they follow is the middle of the two
    // sides above, so both must be changed together.
    for (float up = 0.1f; up < 0.95f; up += 0.12f) {
        Vec3 middle = mix(Vec3{7, -0.5f, 16}, Vec3{3, 30, 5}, up);
        site.build(beam(middle - Vec3{1.8f, 0, 0}, middle + Vec3{1.8f, 0, 0}, 0.6f, WOOD));
    }
    site.put_solid(basket(dice, FLUFF), {15, 15}, 3, 0, 1.7f);
    site.put_solid(sack(), {-16, 14}, 4);
    site.put_solid(sack(), {-21, 10}, 4, 70);
    int fallen = village.add_kind("fluff", puff(1.4f).add(puff(0.9f).move({2, -0.2f, 0.8f})), false);
    // Ninety tries, not ninety pieces. This comes after the trunk, basket and sacks are set down,
    // since blocked() can only know what is there already.
    for (int i = 0; i < 90; ++i) {
        Vec2 at = VillagePlan::KAPOK + dice.in_circle(62);
        if (!village.footing.blocked(at) && plan.off_paths(at) > 2) {
            village.plant(fallen, at, dice.real(0, 360), dice.real(0.5f, 1.3f));
        }
    }
    add_fireflies(village, firefly_material(village, "#fffaf0"_color), dice, VillagePlan::KAPOK, 90, 60, 40);
}

// ---- a mine, whose helmets beetles wear today

Shape helmet() {
    return toned(lathe({{3.1f, 0.1f}, {2.5f, 0.5f}, {2.4f, 1.6f}, {1.5f, 2.6f}, {0, 3}}, 9), IRON, 0.2f, 1).crease(50);
}

Thing crystals(Dice& dice, float size) {
    Thing thing;
    for (int i = 0; i < 4; ++i) {
        float tall = size * dice.real(0.7f, 1.3f), angle = TAU * float(i) / 4;
        Shape one = lathe({{0, 0}, {size * 0.22f, 0.2f}, {size * 0.26f, tall * 0.7f}, {0, tall}}, 5).crease(20);
        // Tilted first, so that each leans about its own foot, then moved out.
        one.turn({dice.real(-26, 26), 0, dice.real(-26, 26)}).move(around(angle, size * 0.25f, -0.4f));
        thing.glow.add(one.paint(CRYSTAL).tone([=](Vec3 at, Vec3 n) { return at.y / size * 0.7f + 0.2f * n.x; }));
    }
    return thing;
}

Thing ore_cart(Dice& dice) {
    Thing thing(toned(box({8, 5, 11}, 0.6f).move({0, 5.4f, 0}), IRON, 0.1f, 0.8f));
    for (float x : {-4.f, 4.f}) {
        for (float z : {-3.4f, 3.4f}) {
            // A wheel of radius 2 at height 2 touches the ground.
            thing.matte.add(toned(cylinder(2, 1, 9).turn({0, 0, 90}).move({x + 0.5f, 2, z}), OLD_WOOD));
        }
    }
    for (int i = 0; i < 5; ++i) {
        thing.matte.add(rock(dice, STONE).scale(0.35f).move({dice.real(-2, 2), 7, dice.real(-3.6f, 3.6f)}));
    }
    // Set just under the rim, which is at 7.9, so that they grow out of the load.
    return thing.add(crystals(dice, 4), Placement::moved({0.5f, 7.6f, 1}));
}

void add_mine(Scenery& village, Dice& dice) {
    Site site(village, VillagePlan::MINE, 0);
    // A unit ball stretched to 27, 29 and 21 and moved back by 4. Roughening comes after that, so
    // that its lumps are not stretched along.
    Shape hill = ball(1, 5)
                     .form([](Vec3 p) { return Vec3{p.x * 27, p.y * 29, p.z * 21 - 4}; })
                     .rough(5, 13, 5)
                     .rough(1.6f, 5, 6);
    // Faces deep in the ground are never seen; those down to -3 stay, to close the edge on uneven
    // land.
    hill.remove([](Vec3 at, Vec3) { return at.y < -3; });
    hill.paint(STONE).crease(32).tone([](Vec3 p, Vec3 n) { return 0.2f + 0.35f * std::max(0.f, n.y) + p.y / 75; });
    Thing mine(hill);
    // No hole is cut: a dark box, whose front at 17.6 lies just before the hill's 17, stands for
    // the mouth.
    mine.matte.add(box({13, 16, 6}).move({0, 7, 14.6f}).paint(INK));
    for (float side : {-7.5f, 7.5f}) {
        mine.matte.add(beam({side * 1.15f, -1, 18.5f}, {side, 17, 17.5f}, 2.2f, WOOD));
    }
    mine.matte.add(beam({-11, 17, 18}, {11, 17, 18}, 2.6f, WOOD)).add(beam({-4, 19.5f, 18}, {4, 19.5f, 18}, 2, BRICK));
    mine.add(lantern(2.2f), Placement::moved({5.6f, 15.4f, 19.6f}));
    site.build(mine);
    site.block({0, -4}, {50, 38});
    // The first pair names the type, which lets the others be plain braces.
    for (auto [at, size] : {std::pair(Vec2{-27, 8}, 2.3f), {{27, 5}, 2.7f}, {{19, -16}, 3.4f}, {{-18, -17}, 3}}) {
        // The blocked radius grows with the rock: size 2.3 blocks 9.2.
        site.put_solid(rock(dice, STONE), at, size * 4, dice.real(0, 360), size);
    }
    site.lamp({5, 13, 24}, 42, 0.8f);
    // Rails that lead out to where the path was once.
    Shape rail = toned(box({11, 0.9f, 2}).move({0, 0.1f, 0}), OLD_WOOD, 0.3f, 0.6f);
    for (float x : {-3.6f, 3.6f}) {
        rail.add(beam({x, 0.9f, -2.6f}, {x, 0.9f, 2.6f}, 0.8f, IRON));
    }
    // Nine pieces from 19 to 59. The rails of each are 5.2 long, so they overlap by 0.2 and show
    // no gap.
    for (float z = 19; z < 62; z += 5) {
        site.put(rail, {dice.real(-0.2f, 0.2f), z});
    }
    site.put_solid(ore_cart(dice), {0, 49}, 7);
    for (Vec2 at : {Vec2{-21, 21}, Vec2{24, 19}, Vec2{-14, 27}}) {
        site.put_solid(crystals(dice, dice.real(5, 8)), at, 3);
    }
    Shape pile = crate(8);
    pile.add(helmet().move({0, 7.6f, 0})).add(helmet().turn({0, 0, 150}).move({8, 2.6f, 2}));
    pile.add(helmet().turn({14, 0, -12}).move({-7, 0.2f, 4}));
    site.put_solid(pile, {16, 32}, 7, 20);
}

// ---- where the hot heads sleep

void add_coop(Scenery& village, Dice& dice) {
    constexpr float FLOOR = 6;
    Site site(village, VillagePlan::COOP, 8);
    Shape hut = walls({32, 15, 20}, BRICK).move({0, FLOOR, 0});
    for (float x : {-14.f, 14.f}) {
        for (float z : {-8.f, 8.f}) {
            hut.add(beam({x, -1, z}, {x, FLOOR + 1, z}, 1.8f, WOOD));
        }
    }
    for (float x : {-8.f, 8.f}) {
        hut.add(cylinder(3.7f, 0.6f, 12).turn({90, 0, 0}).move({x, FLOOR + 6, 10.1f}).paint(PAPER));
        // The wall stays whole. The dark disc is set further out than the pale one, so it shows in
        // front of it as a hole.
        hut.add(cylinder(2.9f, 0.8f, 12).turn({90, 0, 0}).move({x, FLOOR + 6, 10.2f}).paint(INK));
        Shape ramp = toned(box({5, 0.7f, 17}), WOOD, 0.4f, 0.8f);
        for (float z = -7; z < 8; z += 2.8f) {
            ramp.add(box({5, 0.6f, 0.7f}).move({0, 0.6f, z}).paint(OLD_WOOD));
        }
        // Turned by 24 degrees, the half length of 8.5 gives 3.5 in height: the ramp falls from
        // about 7.5 at the wall to 0.5 at its far end.
        hut.add(ramp.turn({24, 0, 0}).move({x, 4, 17}));
    }
    site.build(hut);
    // The roof is made for a wall that starts at the ground, so it is raised by the floor as the
    // walls were.
    site.build(roof_on({.size = {32, 20}, .wall = 15, .rise = 12, .overhang = 5, .tiles = THATCH}, dice),
               Placement::moved({0, FLOOR, 0}));
    site.block({0, 0}, {36, 24});
    for (Vec2 at : {Vec2{24, 14}, Vec2{-25, 9}, Vec2{29, 6}}) {
        site.put_solid(basket(dice, PAPER), at, 3.5f, 0, 1.6f);  // eggs
    }
    Shape trough = toned(box({17, 2.6f, 5}, 0.4f).move({0, 1.8f, 0}), WOOD, 0.2f, 0.7f);
    // The feed's top at 3.3 is 0.2 above the trough's, so that it is seen.
    trough.add(toned(box({15, 0.6f, 3.4f}).move({0, 3, 0}), {"#c08a2c"_color, "#ffdc7c"_color}, 0.4f, 0.9f));
    site.put_solid(trough, {0, 40}, 7, -12);
    site.put_solid(haystack(dice), {-36, 0}, 10, 0, 0.9f);
}

// ---- a roof over the lotus pond

void add_pavilion(Scenery& village, Dice& dice) {
    constexpr float FLOOR = 3.5f, WALL = 21;
    Vec2 middle = VillagePlan::POND;
    // Heights are counted from the water: 0 is the pond's surface.
    Placement at = Placement::turned(Vec3{0, 0.3f, 0}).at({middle.x, VillagePlan::POND_SURFACE, middle.y});
    // Posts, lanterns and roof are built under this one number; the boat is not.
    int house = village.add_house(at);
    Shape shape = toned(box({34, 1.4f, 28}, 0.3f).move({0, FLOOR, 0}), WOOD, 0.4f, 0.9f);
    for (float x : {-14.f, 0.f, 14.f}) {
        for (float z : {-11.f, 11.f}) {
            // From 9 under the water up to 24.5, where the roof begins.
            shape.add(beam({x, -9, z}, {x, FLOOR + WALL, z}, 1.8f, BRICK));
        }
    }
    for (float z : {-11.f, 11.f}) {
        shape.add(beam({-14, FLOOR + 6, z}, {14, FLOOR + 6, z}, 0.9f, WOOD));
    }
    Thing pavilion(shape);
    for (float x : {-11.f, 11.f}) {
        pavilion.add(lantern(2.6f), Placement::moved({x, FLOOR + WALL - 2, 13}));
    }
    village.build(pavilion, at, house);
    village.build(roof_on({.size = {34, 28}, .wall = WALL, .rise = 11, .overhang = 4, .tiles = TEAL_TILES}, dice),
                  at * Placement::moved({0, FLOOR, 0}), house);
    village.build(boat(), at * standing({30, 0, 6}, 24));
}

void add_guideposts(Scenery& village) {
    using enum Emblem;
    using VP = VillagePlan;
    // The posts stand at fixed places, while most targets come from the plan and follow when a
    // ground is moved there.
    add_guidepost(village, maps::plan(452, 36), {{MUSHROOM, VP::GROVE}, {PUFF, maps::plan(545, -60)}});
    add_guidepost(village, maps::plan(655, 112), {{MUSHROOM, VP::GROVE}, {HELMET, VP::MINE}, {FEATHER, VP::COOP}});
    add_guidepost(village, maps::plan(752, -190), {{FEATHER, VP::COOP}, {LOTUS, VP::POND}});
    add_guidepost(village, maps::plan(736, 408), {{LANTERN, VP::GATE}, {HELMET, VP::MINE}});
}

}  // namespace

void add_hunting_grounds(Scenery& village, const VillagePlan& plan) {
    // One dice for the whole meadow: a draw added in one part changes the parts after it, so the
    // order below matters.
    Dice dice("hunting grounds");
    add_cotton(village, plan, dice);
    add_kapok(village, plan, dice);
    add_mine(village, dice);
    add_coop(village, dice);
    add_pavilion(village, dice);
    add_guideposts(village);
}

}  // namespace maps
