#include "assets/kit/forms.h"
#include "assets/kit/solid.h"
#include "assets/maps/finds.h"
#include "assets/maps/props.h"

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

// It sat down when the light went out, and a plant has found its lap.
Thing tin_man(Dice& dice) {
    Shape side = toned(box({2.2f, 2.2f, 7}, 0.5f).move({2.2f, 1.1f, 4}), STEEL);
    side.add(toned(box({2.6f, 3.6f, 2}, 0.4f).move({2.2f, 1.8f, 8}), RUST));
    side.add(tube(curve({{3.9f, 8.4f, 0}, {5.8f, 5.6f, 1}, {4.4f, 3, 4}}, 4), {0.9f, 0.8f}, 6).paint(STEEL));
    side.add(toned(ball(1.4f, 2).move({4.3f, 3, 4.4f}), RUST));
    Shape shape = side.mirror();
    shape.add(toned(box({7.6f, 8.4f, 5.4f}, 0.9f).move({0, 5, 0}), YELLOW, 0.1f, 0.9f));
    shape.add(toned(box({4.4f, 3, 0.4f}, 0.1f).move({0, 6, 2.8f}), STEEL));
    Shape head = toned(box({6.4f, 5.2f, 5.4f}, 1), STEEL, 0.3f, 1);
    head.add(toned(box({5, 2.4f, 0.4f}, 0.1f).move({0, 0.2f, 2.7f}), INK));
    head.add(beam({1.6f, 2.4f, 0}, {2.2f, 5.4f, 0}, 0.35f, STEEL))
        .add(toned(ball(0.7f, 2).move({2.2f, 5.6f, 0}), RUST));
    Placement tilted = Placement::turned(Vec3{0.22f, 0.2f, 0.1f}).at({0, 12, 0.6f});
    Thing thing(shape.add(head, tilted));
    for (float x : {-1.3f, 1.3f}) {
        thing.glow.add(ball(0.7f, 2).move({x, 0.2f, 2.9f}).paint(SPARK).tone([](Vec3, Vec3) { return 0.6f; }), tilted);
    }
    for (int i = 0; i < 5; ++i) {
        float angle = TAU * float(i) / 5 + dice.real(-0.3f, 0.3f);
        Vec3 out{std::sin(angle), 0, std::cos(angle)};
        thing.matte.add(cone(1.1f, 3.4f, 4)
                            .turn({35 * out.z, 0, -35 * out.x})
                            .move({0, 1.4f, 4.6f})
                            .paint(LEAF)
                            .tone([](Vec3 at, Vec3) { return at.y / 5; }));
    }
    return thing;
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

}  // namespace

std::vector<Find> plant_finds(Dice& dice) {
    return {{"cable_drum", cable_drum(dice), 8}, {"tin_man", tin_man(dice), 7},
            {"valve", valve(dice), 9},           {"control_desk", control_desk(dice), 8},
            {"road_works", road_works(dice), 8}, {"last_lunch", last_lunch(dice), 9}};
}

}  // namespace maps
