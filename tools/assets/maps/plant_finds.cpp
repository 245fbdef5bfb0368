#include "assets/kit/forms.h"
#include "assets/kit/solid.h"
#include "assets/maps/finds.h"
#include "assets/maps/leaves.h"
#include "assets/maps/props.h"
#include "assets/maps/trees.h"

namespace maps {
namespace {

using namespace colors;

const Paint STEEL{"#4b5160"_color, "#a3adb5"_color}, RUST{"#7a4430"_color, "#c98a5c"_color};
const Paint COPPER{"#8c4f33"_color, "#eda368"_color}, YELLOW{"#b9862f"_color, "#f6cf6a"_color};
const Paint SPARK{"#3fc0d8"_color, "#d2fbff"_color}, LEAF{"#5c8448"_color, "#a9bf6b"_color};

Shape disc(float radius, float thick, Paint paint) {
    return toned(cylinder(radius, thick, 14, 0.3f).move({0, -thick / 2, 0}).turn({0, 0, 90}), paint, 0.2f, 0.9f);
}

// Cable on a drum as high as a man's chest, its end on the ground.
Thing cable_drum(Dice&) {
    Shape shape = disc(4.6f, 6, COPPER);
    for (float x : {-3.7f, 3.7f}) {
        shape.add(disc(7, 1.2f, WOOD).move({x, 0, 0})).add(disc(1.5f, 1.6f, STEEL).move({x, 0, 0}));
    }
    shape.move({0, 6.8f, 0});
    return shape.add(tube(curve({{1, 3, 4}, {2, 0.5f, 8}, {7, 0.5f, 10}, {9, 0.5f, 5}, {13, 0.5f, 7}}, 9), {0.5f}, 5)
                         .paint(COPPER)
                         .tone([](Vec3, Vec3 n) { return 0.5f + 0.4f * n.y; }));
}

// ---- those who kept the plant running, and what became of them

Shape arm(std::initializer_list<Vec3> line) {
    std::vector<Vec3> points = line;
    Shape shape = tube(curve(points, 4), {0.9f, 0.8f}, 6).paint(STEEL);
    return shape.add(toned(ball(1.4f, 2).move(points.back()), RUST));
}

// Its middle at the origin.
Shape tin_trunk(Paint coat) {
    return toned(box({7.6f, 8.4f, 5.4f}, 0.9f), coat, 0.1f, 0.9f)
        .add(toned(box({4.4f, 3, 0.4f}, 0.1f).move({0, 1, 2.8f}), STEEL));
}

Thing tin_head(bool awake) {
    Shape head = toned(box({6.4f, 5.2f, 5.4f}, 1), STEEL, 0.3f, 1);
    head.add(toned(box({5, 2.4f, 0.4f}, 0.1f).move({0, 0.2f, 2.7f}), INK));
    head.add(beam({1.6f, 2.4f, 0}, {2.2f, 5.4f, 0}, 0.35f, STEEL))
        .add(toned(ball(0.7f, 2).move({2.2f, 5.6f, 0}), RUST));
    Thing thing(head);
    for (float x : {-1.3f, 1.3f}) {
        Shape eye = ball(0.7f, 2).move({x, 0.2f, 2.9f});
        awake ? thing.glow.add(eye.paint(SPARK).tone([](Vec3, Vec3) { return 0.6f; }))
              : thing.matte.add(toned(eye, STEEL));
    }
    return thing;
}

Shape sprout(Dice& dice, float size) {
    Shape shape;
    for (int i = 0; i < 5; ++i) {
        float angle = TAU * float(i) / 5 + dice.real(-0.3f, 0.3f);
        shape.add(cone(1.1f, 3.4f, 4)
                      .turn({35 * std::cos(angle), 0, -35 * std::sin(angle)})
                      .paint(LEAF)
                      .tone([](Vec3 at, Vec3) { return at.y / 4; }));
    }
    return shape.scale(size);
}

// It sat down when the light went out.
Thing sitting_tin_man(Paint coat) {
    Shape side = toned(box({2.2f, 2.2f, 7}, 0.5f).move({2.2f, 1.1f, 4}), STEEL);
    side.add(toned(box({2.6f, 3.6f, 2}, 0.4f).move({2.2f, 1.8f, 8}), RUST));
    side.add(arm({{3.9f, 8.4f, 0}, {5.8f, 5.6f, 1}, {4.4f, 3, 4.4f}}));
    Thing thing(side.mirror().add(tin_trunk(coat).move({0, 5, 0})));
    return thing.add(tin_head(true), Placement::turned(Vec3{0.22f, 0.2f, 0.1f}).at({0, 12, 0.6f}));
}

// A plant has found its lap.
Thing tin_man(Dice& dice) {
    Thing thing = sitting_tin_man(YELLOW);
    thing.matte.add(sprout(dice, 1).move({0, 1.4f, 4.6f}));
    return thing;
}

// This one went on, with what there was to look after.
Thing tin_gardener(Dice& dice) {
    Shape legs = toned(box({2.4f, 5, 2.6f}, 0.4f).move({2.1f, 2.4f, 0}), STEEL);
    legs.add(toned(box({2.9f, 1.4f, 4}, 0.4f).move({2.1f, 0.6f, 0.6f}), RUST));
    Shape shape = legs.mirror().add(tin_trunk(TEAL).move({0, 8.8f, 0}));
    shape.add(arm({{-3.9f, 11.6f, 0}, {-6, 9, 0.6f}, {-5.4f, 6, 1}}));
    shape.add(arm({{3.9f, 11.6f, 0}, {5.4f, 9.6f, 2.4f}, {4, 9.2f, 5.6f}}));
    Shape can = toned(cylinder(1.9f, 3.4f, 9), COPPER).move({4, 6, 6.4f});
    can.add(beam({4, 7, 8}, {4, 9.2f, 11}, 0.7f, COPPER)).add(toned(cylinder(1.1f, 0.6f, 7), COPPER).move({4, 9, 11}));
    Thing thing(shape.add(can));
    for (int i = 0; i < 3; ++i) {
        thing.matte.add(flower_pot(dice).move({float(i) * 4.4f - 1, 0, 13 + float(i % 2)}));
    }
    return thing.add(tin_head(true), Placement::turned(Vec3{0.2f, 0.25f, 0}).at({0, 15.8f, 0.4f}));
}

// Fell on its nose, and nobody came.
Thing fallen_tin_man(Dice& dice) {
    Shape shape = tin_trunk({"#8a4a3c"_color, "#d8836a"_color}).turn({84, 0, 4}).move({0, 2.4f, 0});
    for (float x : {-2.2f, 2.2f}) {
        shape.add(toned(box({2.2f, 2.2f, 6}, 0.5f).move({x, 1, -7}), STEEL));
        shape.add(toned(box({2.6f, 3.4f, 2}, 0.4f).move({x * 1.3f, 1.6f, -10.6f}), RUST));
    }
    shape.add(arm({{3.9f, 2.2f, 2}, {6.4f, 1.4f, 5}, {5, 1, 9}}))
        .add(arm({{-3.9f, 2.2f, 2}, {-8, 1.2f, 1}, {-9, 1, -3}}));
    Thing thing(shape);
    for (Vec3 at : {Vec3{-1.4f, 5, -1}, {1.8f, 5, 1.6f}, {0.2f, 5, -3}}) {
        thing.matte.add(sprout(dice, dice.real(0.6f, 1)).move(at));
    }
    return thing.add(tin_head(false), Placement::turned(Vec3{1.2f, 0.5f, 0}).at({0.6f, 2.6f, 7.4f}));
}

// It looks out of the box in which it came.
Thing boxed_tin_man(Dice& dice) {
    Shape shape = crate(11).remove([](Vec3 at, Vec3 n) { return n.y > 0.6f && at.y > 9; });
    shape.add(toned(box({9.4f, 0.4f, 9.4f}).move({0, 8.4f, 0}), {"#a5854d"_color, "#e3c87c"_color}, 0.2f, 0.7f));
    shape.add(toned(box({11, 0.9f, 11}, 0.2f), WOOD).turn({72, 12, 0}).move({1, 5, -8.4f}));
    shape.add(tin_trunk(PAPER).move({0, 10, 0})).add(arm({{3.9f, 13, 0}, {6.6f, 15, 0.6f}, {6.2f, 19.4f, 1}}));
    shape.add(arm({{-3.9f, 13, 0}, {-5.8f, 11.6f, 2}, {-4.4f, 11, 5.4f}}));
    Thing thing(shape);
    return thing.add(tin_head(true), Placement::turned(Vec3{0, dice.real(-0.3f, 0.3f), 0.16f}).at({0, 17, 0.4f}));
}

// A pipe that comes out of the ground and goes back, with a wheel that nobody turns any more.
Thing valve(Dice&) {
    Shape shape =
        tube(curve({{-8, -2, 0}, {-8, 5, 0}, {-5, 7.4f, 0}, {5, 7.4f, 0}, {8, 5, 0}, {8, -2, 0}}, 10), {1.8f}, 8)
            .paint(STEEL)
            .tone([](Vec3, Vec3 n) { return 0.5f + 0.4f * n.y; });
    for (float x : {-8.f, 8.f}) {
        shape.add(toned(cylinder(2.7f, 1, 10, 0.2f).move({x, 0, 0}), RUST));
    }
    shape.add(toned(cylinder(2.4f, 3, 10, 0.4f).move({0, 6.6f, 0}), RUST))
        .add(beam({0, 9, 0}, {0, 12.4f, 0}, 0.8f, STEEL));
    shape.add(toned(ring(3.3f, 0.55f, 14, 5).move({0, 12.2f, 0}), BRICK, 0.3f, 0.9f));
    return shape.add(beam({-3.2f, 12.2f, 0}, {3.2f, 12.2f, 0}, 0.6f, BRICK))
        .add(beam({0, 12.2f, -3.2f}, {0, 12.2f, 3.2f}, 0.6f, BRICK));
}

// Dials that still show something.
Thing control_desk(Dice& dice) {
    Shape shape = toned(box({15, 7, 5.5f}, 0.5f).move({0, 3.2f, 0}), TEAL, 0.1f, 0.8f);
    Placement board = Placement::turned(Vec3{-0.6f, 0, 0}).at({0, 8.4f, -0.4f});
    shape.add(toned(box({15, 5.6f, 1.4f}, 0.4f), STEEL, 0.3f, 0.9f), board);
    Thing thing(shape);
    for (int i = 0; i < 3; ++i) {
        Vec3 at{float(i) * 4.2f - 4.2f, 0.7f, 0.8f};
        thing.matte.add(toned(cylinder(1.7f, 0.5f, 10).turn({90, 0, 0}).move(at), PAPER, 0.5f, 0.9f), board);
        float angle = dice.real(-1, 1);
        thing.matte.add(
            beam(at + Vec3{0, 0, 0.6f}, at + Vec3{1.3f * std::sin(angle), 1.3f * std::cos(angle), 0.6f}, 0.3f, BRICK),
            board);
        thing.glow.add(
            ball(0.55f, 2).move({at.x, -1.8f, 0.8f}).paint(i == 1 ? LAMP : SPARK).tone([](Vec3, Vec3) { return 0.6f; }),
            board);
    }
    return thing;
}

// Cones and a striped bar around a plate that is missing.
Thing road_works(Dice& dice) {
    Shape shape;
    for (int i = 0; i < 3; ++i) {
        Shape one = toned(box({3.4f, 0.5f, 3.4f}, 0.1f).move({0, 0.2f, 0}), INK);
        one.add(lathe({{1.4f, 0.4f}, {1, 2.2f}, {0.7f, 3.8f}, {0.3f, 5.4f}, {0, 5.4f}}, 8)
                    .paint(TILES)
                    .paint(PAPER, Solid::drum({0, 3, 0}, 2, 0.8f)));
        shape.add(one.turn({0, dice.real(0, 90), 0}).move({float(i) * 6.5f - 6.5f, 0, 5 - 2 * float(i % 2)}));
    }
    for (int i = 0; i < 6; ++i) {
        shape.add(toned(box({2.6f, 2, 0.7f}).move({float(i) * 2.6f - 6.5f, 7, -2}), i % 2 ? YELLOW : INK, 0.4f, 0.8f));
    }
    for (float x : {-6.f, 6.f}) {
        shape.add(beam({x, -0.5f, -4}, {x, 7.6f, -2.4f}, 0.7f, STEEL))
            .add(beam({x, -0.5f, 0}, {x, 7.6f, -2.2f}, 0.7f, STEEL));
    }
    return shape;
}

// Lunch for two, as it was left.
Thing last_lunch(Dice& dice) {
    Shape shape = bench(14);
    shape.add(crate(6), standing({0, 0, 8}, 12)).add(stool(), standing({8, 0, 9}, dice.real(0, 90)));
    shape.add(
        toned(lathe({{0, 0}, {1, 0}, {1, 2.6f}, {0.5f, 3.2f}, {0.5f, 3.8f}, {0, 3.8f}}, 8), TEAL).move({-1.4f, 6, 8}));
    shape.add(toned(lathe({{0, 0}, {0.8f, 0}, {1.6f, 1}, {1.3f, 1}, {0, 0.5f}}, 8), PAPER).move({1.2f, 6, 8.6f}));
    return shape.add(toned(ball(2.3f, 2).form([](Vec3 p) { return Vec3{p.x, std::max(p.y, 0.f) * 0.8f, p.z}; }), YELLOW)
                         .move({-4, 4.6f, 0}));
}

// Cold drinks for a coin of a kind that nobody has any more.
Thing drinks_machine(Dice& dice) {
    Shape shape = toned(box({9, 17, 6.5f}, 0.7f).move({0, 8.4f, 0}), BRICK, 0.1f, 0.9f);
    shape.add(toned(box({7.4f, 2, 0.5f}, 0.1f).move({0, 2.8f, 3.2f}), INK));
    Thing thing(shape);
    thing.glow = box({7.4f, 8.4f, 0.5f}, 0.1f).move({0, 9.4f, 3.2f}).paint({"#8fd8e0"_color, "#eafffb"_color});
    thing.glow.tone([](Vec3 at, Vec3) { return (at.y - 5) / 9; });
    thing.glow.add(box({7.4f, 1.6f, 0.5f}, 0.1f).move({0, 15.2f, 3.2f}).paint(LAMP));
    const Paint cans[] = {TILES, TEAL, YELLOW};
    for (int i = 0; i < 9; ++i) {
        int row = i / 3;
        Vec3 at{float(i % 3) * 2.3f - 2.3f, 5.8f + 2.7f * float(row), 3.5f};
        thing.matte.add(toned(cylinder(0.75f, 1.7f, 6), cans[dice.integer(0, 2)], 0.4f, 0.9f).move(at));
    }
    return thing;
}

// Its fork still carries what it was told to.
Thing fork_lift(Dice&) {
    Shape shape = toned(box({8, 4.4f, 11}, 0.8f).move({0, 4.2f, -2}), YELLOW, 0.1f, 0.9f);
    shape.add(toned(box({7, 4, 3}, 0.6f).move({0, 7.6f, -5.6f}), YELLOW, 0.3f, 0.9f));
    shape.add(toned(box({4, 1.2f, 3.6f}, 0.4f).move({0, 7, -1.6f}), INK))
        .add(beam({0, 6, 2.4f}, {0, 9, 1.6f}, 0.4f, INK));
    for (float x : {-3.6f, 3.6f}) {
        for (float z : {-5.6f, 1.8f}) {
            shape.add(toned(cylinder(2.1f, 1.6f, 10, 0.2f).turn({0, 0, 90}).move({x + 0.8f, 2.1f, z}), INK));
        }
        shape.add(beam({x * 0.7f, 1, 4.2f}, {x * 0.7f, 16, 4.2f}, 0.9f, STEEL));
        shape.add(beam({x, 8, -6}, {x, 15, -4.8f}, 0.6f, STEEL)).add(beam({x, 15, -4.8f}, {x, 15, 2}, 0.6f, STEEL));
        shape.add(toned(box({1.2f, 0.6f, 8}).move({x * 0.6f, 3.6f, 8.4f}), STEEL));
    }
    shape.add(toned(box({8, 0.8f, 7.6f}, 0.2f).move({0, 15.4f, -1.4f}), YELLOW, 0.5f, 0.9f));
    return shape.add(crate(7).move({0, 4, 8.6f}));
}

}  // namespace

// The first of them, sunk into the ground by its weight; a tree grows in its lap, and moss on its shoulders.
Thing tin_giant(Dice& dice) {
    constexpr float SIZE = 3, SUNK = 4;  // higher, and one would see nothing but its knees
    Thing giant = sitting_tin_man({"#6d7f6c"_color, "#c3cba4"_color});
    giant.matte.scale(SIZE);
    giant.glow.scale(SIZE);
    divide(giant.matte, 11);
    for (Face& face : giant.matte.faces) {
        if (giant.matte.normal(face).y > 0.75f && noise(giant.matte.middle(face) * 0.11f) > -0.2f) {
            face.paint = LEAF;
        }
    }
    std::vector<Clump> green{{{-10, 28, -2}, {6, 3.5f, 6}}, {{6, 44, -3}, {6, 3, 6}}, {{12, 8, 21}, {5, 4, 5}}};
    giant.matte.add(crown(dice, green, {{"#4c7c4a"_color, "#a3c263"_color}, 5, 5, 1, -0.1f}));
    giant.add(grove_tree(dice), standing({0, 2, 15}, 0, 0.42f));
    return Thing().add(giant, Placement::moved({0, -SUNK, 0}));
}

std::vector<Find> plant_finds(Dice& dice) {
    return {{"cable_drum", cable_drum(dice), 8},
            {"tin_man", tin_man(dice), 7},
            {"valve", valve(dice), 9},
            {"control_desk", control_desk(dice), 8},
            {"tin_gardener", tin_gardener(dice), 8},
            {"road_works", road_works(dice), 8},
            {"fallen_tin_man", fallen_tin_man(dice), 9},
            {"last_lunch", last_lunch(dice), 9},
            {"drinks_machine", drinks_machine(dice), 6},
            {"boxed_tin_man", boxed_tin_man(dice), 8},
            {"fork_lift", fork_lift(dice), 9}};
}

}  // namespace maps
