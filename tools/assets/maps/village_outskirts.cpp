// What lies around the village, up to the arch in the east: the mill, the shrine, the pet yard and the rice.
#include "assets/kit/forms.h"
#include "assets/maps/plants.h"
#include "assets/maps/props.h"
#include "assets/maps/rows.h"
#include "assets/maps/site.h"
#include "assets/maps/trees.h"
#include "assets/maps/village.h"

namespace maps {
namespace {

using namespace colors;

// The wheel stands in the yz plane and its axle runs along x. Parts are painted before they are
// joined, which lets each keep its own colours.
Shape water_wheel(float radius) {
    Shape shape;
    constexpr int BLADES = 12;
    for (float side : {-3.f, 3.f}) {
        shape.add(ring(radius - 1.5f, 0.9f, 20, 4).turn({0, 0, 90}).move({side, 0, 0}).paint(WOOD).tone([](Vec3, Vec3) {
            return 0.5f;
        }));
    }
    for (int i = 0; i < BLADES; ++i) {
        float angle = TAU * float(i) / BLADES;
        Vec3 way{0, std::sin(angle), std::cos(angle)};
        if (i % 2 == 0) {
            shape.add(beam(way * 1.5f, way * (radius - 1), 1.4f, OLD_WOOD));
        }
        Shape blade = box({8, 0.7f, 4}, 0.1f).paint(WOOD).tone([](Vec3, Vec3) { return 0.8f; });
        // Turning by minus the angle makes the blade's depth of 4 point outwards along way. With
        // radius 17 it reaches from 13.8 to 17.8.
        shape.add(blade.turn({-degrees(angle), 0, 0}).move(way * (radius - 1.2f)));
    }
    // The cylinder starts at the origin, so after the turn it is shifted by half its length of 16
    // to stick out 8 on both sides.
    return shape.add(cylinder(1.8f, 16, 8).turn({0, 0, 90}).move({8, 0, 0}).paint(OLD_WOOD));
}

void add_mill(Scenery& village, Dice& dice) {
    // Site positions below are relative to this point, which is also where the path to the mill
    // ends in village_paths(). Moving the mill means changing both, and the view kept free beside
    // it in VIEWS.
    Site site(village, plan(-318, 268), 90);
    Cottage form{.size = {44, 38},
                 .wall = 36,
                 .rise = 26,
                 .shutters = {"#b07c2c"_color, "#eec169"_color},
                 .gable_front = true,
                 .front_windows = {-14}};
    site.build(cottage(form, dice), Placement::moved({0, 0, -19}));
    site.block({0, -19}, {50, 44});
    site.lamp({10, 15, 5}, 26, 0.35f);
    // The wheel is set in world coordinates, at a fixed height of 5, and does not follow the site.
    // Its y on the plan becomes z in space.
    village.build(water_wheel(17), Placement::moved(Vec3{plan(-369, 268).x, 5, plan(-369, 268).y}));
    site.put(sack(), {-15, 6});
    site.put(sack(), {-20, 8}, 60, 1.1f);
    site.put(sack(), {-16, 12}, 140, 0.9f);
    site.put_solid(cart(dice), {26, 12}, 11, 70);
}

// ---- the hill with the old tree

Shape spirit_house(Dice& dice) {
    Shape shape = lathe({{0, 0}, {4, 0}, {4, 1.2f}, {2, 2}, {1.5f, 11}, {4.4f, 12.6f}, {4.4f, 13.6f}, {0, 13.6f}}, 8)
                      .paint(PAPER)
                      .tone([](Vec3 at, Vec3) { return at.y / 16; });
    for (float x : {-2.6f, 2.6f}) {
        for (float z : {-2.f, 2.f}) {
            // The posts start 0.2 inside the plate and end 0.4 above the foot of the roof, so no
            // gap shows.
            shape.add(beam({x, 13.4f, z}, {x, 18.4f, z}, 0.7f, {"#b8862c"_color, "#f5cf6e"_color}));
        }
    }
    for (int tier = 0; tier < 2; ++tier) {
        float size = tier ? 0.6f : 1;
        Roof roof{.length = 11 * size,
                  .span = 10 * size,
                  .rise = 5.5f * size,
                  .paint = {"#b8862c"_color, "#ffd978"_color},
                  .tile = 3.6f,
                  .swing = 0.4f,
                  .finials = false};
        shape.add(roof.shape(dice).move({0, 18 + 2.6f * float(tier), 0}));
    }
    return shape.add(tube({{0, 23, 0}, {0, 30, 0}}, {0.6f, 0}, 5).paint("#f5cf6e"_color));
}

void add_shrine(Scenery& village, Dice& dice) {
    const Land& land = village.land;
    // Tree, spirit house and bench stand within 34 of SHRINE, the circle that height() levels to
    // 30. Further out the ground starts to slope.
    Vec2 tree = VillagePlan::SHRINE + Vec2{-14, -6};
    int old = village.add_kind("old_tree", old_tree(dice));
    village.plant(old, tree, 40);
    village.footing.block(tree, 12);
    // Cloths that people tied around it with a wish.
    Shape ribbons;
    const Paint cloths[] = {{"#c8473a"_color, "#ff8f66"_color},
                            {"#d79a33"_color, "#ffdb80"_color},
                            {"#3a9a92"_color, "#9bdccc"_color},
                            {"#c98ad0"_color, "#f5d8f6"_color}};
    for (int i = 0; i < 4; ++i) {
        // Stretched before it is moved, as scaling afterwards would also push the ring up. The
        // radius shrinks from 7.2 to 6.15 while the height climbs from 9 to 16.8.
        ribbons.add(ring(7.2f - 0.35f * float(i), 0.8f, 14, 4)
                        .scale({1, 1.6f, 1})
                        .move({0, 9 + 2.6f * float(i), 0})
                        .paint(cloths[i])
                        .tone([](Vec3, Vec3) { return 0.6f; }));
    }
    village.build(ribbons, Placement::moved(land.place(tree)));
    Vec2 house = VillagePlan::SHRINE + Vec2{16, -14};
    village.build(spirit_house(dice), standing(land.place(house), 70));
    village.footing.block(house, 6);
    village.build(bench(20), standing(land.place(VillagePlan::SHRINE + Vec2{26, 10}), 80));
    village.footing.block(VillagePlan::SHRINE + Vec2{26, 10}, 5);
    for (int i = 0; i < 5; ++i) {
        village.build(flower_pot(dice),
                      standing(land.place(house + Vec2{float(i) * 3 - 3, 8 + float(i % 2)}), 0, 0.9f));
    }
}

// ---- where the village ends

void add_arch(Scenery& village, Dice& dice, int fence_piece) {
    Placement at = standing(village.land.place(plan(400, 0)), 90);
    // The number stands for the whole arch: lanterns and masonry are built under it, so it has to
    // exist before the loop.
    int arch = village.add_house(at);
    Shape shape;
    for (float side : {-17.f, 17.f}) {
        // Centred at 13 with a height of 30, the pillar reaches 2 into the ground, which covers
        // small dips. The tone sees points after the move, so p.y counts from the foot.
        Shape pillar = box({9, 30, 9}, 1).move({0, 13, 0}).paint(STONE).tone([](Vec3 p, Vec3) {
            return 0.3f + p.y / 50 + 0.25f * noise(p * 0.25f);
        });
        pillar.add(
            box({11.5f, 3, 11.5f}, 0.7f).move({0, 28.5f, 0}).paint(STONE).tone([](Vec3, Vec3) { return 0.85f; }));
        pillar.add(box({12, 3, 12}, 0.7f).move({0, 0.8f, 0}).paint(STONE).tone([](Vec3, Vec3) { return 0.3f; }));
        shape.add(pillar.move({side, 0, 0}));
        shape.add(beam({side, 29, 0}, {side, 41, 0}, 4, BRICK));
        village.build(lantern(3.4f), at * Placement::moved({side * 0.62f, 34, 0}), arch);
        village.block(at * Placement::moved({side, 0, 0}), {13, 13});
    }
    shape.add(box({52, 3.4f, 4}, 0.6f).move({0, 36, 0}).paint(BRICK).tone([](Vec3, Vec3) { return 0.6f; }));
    shape.add(box({46, 2.6f, 3}, 0.5f).move({0, 41.5f, 0}).paint(BRICK).tone([](Vec3, Vec3) { return 0.7f; }));
    shape.add(
        box({20, 7, 1.6f}, 0.4f).move({0, 38.5f, 2.4f}).paint({"#2f6f6b"_color, "#6cb3a6"_color}).tone([](Vec3, Vec3) {
            return 0.5f;
        }));
    Roof roof{.length = 56, .span = 18, .rise = 10, .paint = TILES, .tile = 4.6f, .swing = 0.4f};
    village.build(shape.add(roof.shape(dice).move({0, 43, 0})), at, arch);
    for (float side : {-1.f, 1.f}) {
        // Starts 24 from the middle, just past the pillar's foot, which ends at 23; the two sides
        // mirror each other.
        add_fence(village, fence_piece,
                  {plan(400, side * 24), plan(404, side * 80), plan(396, side * 160), plan(380, side * 235)});
    }
    village.build(signpost(), standing(village.land.place(plan(420, -22)), 60));
    village.footing.block(plan(420, -22), 3);
}

void add_pet_yard(Scenery& village, Dice& dice, int fence_piece) {
    // Positions in the yard count from its middle at plan(300, -180), the same point that VIEWS
    // keeps free of tall things.
    auto corner = [](float east, float north) { return plan(300 + east, -180 + north); };
    // The gate is in the north-west.
    add_fence(village, fence_piece,
              {corner(-34, 45), corner(60, 45), corner(60, -45), corner(-60, -45), corner(-60, 24)});
    // The fence is left open between (-34, 45) and (-60, 24). Each post stands 2 further into that
    // gap, and the last path in village_paths() ends at plan(258, -125), just outside it.
    for (Vec2 post : {corner(-36, 45), corner(-60, 26)}) {
        village.build(beam({0, -1, 0}, {0, 15, 0}, 2.4f), standing(village.land.place(post)));
    }
    Site hut(village, corner(30, -10), 0);
    Cottage form{.size = {36, 26},
                 .wall = 21,
                 .rise = 22,
                 .overhang = 7,
                 .tiles = THATCH,
                 .front_windows = {},
                 .finials = false};
    Shape open = walls({36, 21, 26}, THATCH);
    // Cuts a doorway into the front: faces that look along z, less than 9 from the centre and
    // below 15. A face goes by its middle, so it is removed whole or not at all.
    open.remove([](Vec3 middle, Vec3 normal) { return normal.z > 0.9f && std::abs(middle.x) < 9 && middle.y < 15; });
    Thing shed(open.add(roof_on(form, dice)));
    // Separate dice, so the room's draws do not shift what the haystack and the basket get from
    // the shared ones.
    Dice straw("straw");
    shed.inside = bare_room(form.size, straw, THATCH);
    hut.build(shed, Placement::moved({0, 0, -13}));
    // A board 1.1 behind the front wall. The doorway is about 18 by 15, so 19 by 16 covers it at
    // the sides and the top.
    hut.build(box({19, 16, 1}).move({0, 8, -1.6f}).paint({"#4a3430"_color, "#6d4d3c"_color}));
    hut.block({0, -13}, {41, 31});
    hut.put_solid(haystack(dice), {-52, 4}, 8, 0, 0.8f);
    Shape trough = box({15, 4, 6}, 0.4f).move({0, 2, 0}).paint(WOOD).tone([](Vec3 at, Vec3) { return at.y / 5; });
    trough.add(box({13, 0.4f, 4.2f}).move({0, 4.1f, 0}).paint("#7cc4b4"_color));
    hut.put(trough, {-30, 18}, 20);
    hut.block({-30, 18}, {16, 9});
    // The split at 2.6 is the ball's own middle, because the tone runs after the move: 0.9 above
    // it, 0.2 below.
    hut.put(ball(2.6f, 3).move({0, 2.6f, 0}).paint({"#bb4a3b"_color, "#ffb07a"_color}).tone([](Vec3 at, Vec3) {
        return at.y > 2.6f ? 0.9f : 0.2f;
    }),
            {0, 20});
    hut.put(basket(dice, {"#dfa63d"_color, "#ffe79a"_color}), {22, 5});
}

// ---- rice

Shape scarecrow() {
    Shape shape = beam({0, -1, 0}, {0, 15, 0}, 1).add(beam({-7, 11, 0}, {7, 11, 0}, 0.9f));
    shape.add(lathe({{0, 5}, {4, 5}, {2.6f, 9}, {2.2f, 12}, {0, 12.4f}}, 9)
                  .paint({"#3f5182"_color, "#8299c8"_color})
                  .tone([](Vec3 at, Vec3) { return at.y / 13; }));
    for (float side : {-1.f, 1.f}) {
        shape.add(tube({{side * 1.5f, 11, 0}, {side * 7, 10.8f, 0}}, {1.5f, 1.9f}, 7)
                      .paint({"#3f5182"_color, "#8299c8"_color})
                      .tone([](Vec3, Vec3) { return 0.7f; }));
    }
    shape.add(ball(2.3f, 3).move({0, 14.2f, 0}).paint(PAPER).tone([](Vec3, Vec3) { return 0.6f; }));
    return shape.add(
        lathe({{0, 15.2f}, {5.4f, 14.8f}, {1, 18.6f}, {0, 18.8f}}, 12).paint(THATCH).tone([](Vec3 at, Vec3) {
            return (at.y - 14) / 5;
        }));
}

// A low bank of earth around a field, which also hides where its water ends.
Shape dam(Dice& dice, const VillagePlan::Field& field) {
    constexpr float CORNER = 5, PIECE = 9;
    std::vector<Vec3> line;
    // The straight sides end where the rounded corners begin. Both halves of a field must be
    // larger than CORNER, or inner turns negative and the outline crosses itself.
    Vec2 inner = field.half - Vec2{CORNER, CORNER};
    auto add = [&](Vec2 at) {
        at = field.middle + at + dice.in_circle(0.5f);
        line.push_back({at.x, field.height, at.y});
    };
    for (int corner = 0; corner < 4; ++corner) {
        // Corner 0 lies at +x +y and the next one at -x, so the side after corners 0 and 2 runs
        // along x, the one after 1 and 3 along y.
        Vec2 side{corner == 0 || corner == 3 ? 1.f : -1.f, corner < 2 ? 1.f : -1.f};
        for (int i = 0; i <= 2; ++i) {
            float angle = TAU * (float(corner) + float(i) / 2) / 4;
            add(inner * side + Vec2{std::cos(angle), std::sin(angle)} * CORNER);
        }
        float length = 2 * (corner % 2 == 0 ? inner.x : inner.y);
        Vec2 from = inner * side + (corner % 2 == 0 ? Vec2{0, side.y} : Vec2{side.x, 0}) * CORNER;
        Vec2 way = corner % 2 == 0 ? Vec2{-side.x, 0} : Vec2{0, -side.y};
        // Stops half a piece early so that no sliver is left before the next corner: a length of
        // 30 gets points at 9 and 18, but not at 27.
        for (float at = PIECE; at < length - PIECE / 2; at += PIECE) {
            add(from + way * at);
        }
    }
    // Repeats the first point itself; a new one from add() would be shifted by the dice and leave
    // the ring open.
    line.push_back(line.front());
    Shape shape = sweep({{-3.2f, -1.6f}, {3.2f, -1.6f}, {1.3f, 0.9f}, {-1.3f, 0.9f}}, line).crease(80);
    return shape.paint({"#7b6149"_color, "#bb9a70"_color}).tone([](Vec3 at, Vec3 normal) {
        return 0.15f + 0.45f * normal.y + 0.3f * noise(at * 0.3f);
    });
}

void add_rice(Scenery& village, Dice& dice) {
    int rice = village.add_grass("rice", rice_plant(dice));
    Shape wall;
    for (const VillagePlan::Field& field : VillagePlan::FIELDS) {
        // The rows stop more than 5 short of the far border, and the jitter takes back at most
        // 0.7, so no plant stands on top of the dam.
        for (float y = -field.half.y + 7; y < field.half.y - 5; y += 7) {
            for (float x = -field.half.x + 8; x < field.half.x - 6; x += 8) {
                Vec2 at = field.middle + Vec2{x, y} + dice.in_circle(0.7f);
                village.plant(rice,
                              standing({at.x, field.height - 0.8f, at.y}, dice.real(0, 360), dice.real(1.2f, 1.6f)));
            }
        }
        wall.add(dam(dice, field));
        // Only a field higher than 2 gets a stone wall, along its side of lower y and 4.5 outside
        // the border.
        if (field.height > 2) {
            float z = field.middle.y - field.half.y - 4.5f;
            wall.add(stone_wall(village.land, dice,
                                {{field.middle.x - field.half.x, z}, {field.middle.x + field.half.x, z}}, 2.2f));
        }
    }
    village.build(wall);
    for (Vec2 at : {plan(205, -470), plan(100, -384)}) {
        village.build(scarecrow(), standing(village.land.place(at), at.x > 200 ? 170 : 10));
        village.footing.block(at, 3);
    }
}

}  // namespace

void add_outskirts(Scenery& village) {
    // None of these steps asks whether its ground is free, they only block it, so the fixed
    // positions must be kept apart by hand.
    Dice dice("outskirts");
    int piece = village.add_kind("fence", fence());
    add_mill(village, dice);
    add_shrine(village, dice);
    add_arch(village, dice, piece);
    add_pet_yard(village, dice, piece);
    add_rice(village, dice);
}

}  // namespace maps
