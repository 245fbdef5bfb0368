#include "assets/maps/finds.h"

#include "assets/kit/forms.h"
#include "assets/maps/plants.h"
#include "assets/maps/props.h"

namespace maps {
namespace {

using namespace colors;

const Paint RED{"#b8402f"_color, "#f4805a"_color}, GOLD{"#c08a2c"_color, "#ffdc7c"_color};
const Paint BLUE{"#3c6f9c"_color, "#9fd0e6"_color}, VIOLET{"#74619f"_color, "#d3bdea"_color};
const Paint MOSS{"#5d7a4c"_color, "#aebf78"_color}, STEM{"#5c8448"_color, "#a9bf6b"_color};
const Paint GREY_WOOD{"#584c44"_color, "#a39480"_color};

Vec3 around(float angle, float far, float high = 0) { return {std::sin(angle) * far, high, std::cos(angle) * far}; }

Shape stones(Dice& dice, int count, float far, float size) {
    Shape shape;
    for (int i = 0; i < count; ++i) {
        float one = size * dice.real(0.8f, 1.25f);
        shape.add(toned(ball(one, 1).scale({1, 0.7f, 1.1f}), STONE, 0.1f, 0.8f)
                      .turn({0, dice.real(0, 90), 0})
                      .move(around(TAU * float(i) / float(count), far, one * 0.3f)));
    }
    return shape;
}

// ---- the meadow

// Wings of paper on a stick, as children put them into the wind.
Shape pinwheel(Paint wings, Paint others, float tall) {
    Shape wheel;
    for (int i = 0; i < 4; ++i) {
        Shape wing = plate({{0, 0}, {2.9f, 0.9f}, {0.6f, 3.6f}}, 0.2f).paint(i % 2 ? wings : others);
        wheel.add(wing.tone([](Vec3 at, Vec3) { return 0.3f + at.x * 0.25f; }).turn({0, -24, 90 * float(i)}));
    }
    wheel.add(ball(0.55f, 1).move({0, 0, 0.4f}).paint(GOLD));
    return wheel.move({0, tall, 0.7f}).add(beam({0, -1, 0}, {0, tall + 0.6f, 0}, 0.55f, WOOD));
}

Thing pinwheels(Dice& dice) {
    Shape shape;
    const Paint pairs[][2] = {{RED, PAPER}, {BLUE, GOLD}, {VIOLET, PAPER}, {GOLD, RED}};
    for (int i = 0; i < 4; ++i) {
        shape.add(pinwheel(pairs[i][0], pairs[i][1], dice.real(8, 14))
                      .turn({dice.real(-5, 5), dice.real(-25, 25), dice.real(-7, 7)})
                      .move({float(i) * 5 - 7.5f, 0, dice.real(-3, 3)}));
    }
    return shape;
}

// Water for whoever comes by, under a small roof of straw.
Thing water_jars(Dice& dice) {
    Shape shape;
    for (float x : {-6.5f, 6.5f}) {
        shape.add(beam({x, -1, -2}, {x, 18, -2}, 1.1f));
    }
    for (float side : {-1.f, 1.f}) {
        Shape half = toned(box({18, 0.9f, 7.4f}, 0.2f), THATCH, 0.2f, 0.8f).turn({side * 32, 0, 0});
        shape.add(half.move({0, 18.2f, -2 + side * 2.9f}));
    }
    shape.add(toned(box({16, 1, 6}, 0.2f).move({0, 5.2f, -0.5f}), WOOD, 0.4f, 0.9f));
    shape.add(beam({-6.5f, 0, 1.5f}, {-6.5f, 5, 1.5f}, 0.8f)).add(beam({6.5f, 0, 1.5f}, {6.5f, 5, 1.5f}, 0.8f));
    shape.add(jar(6.5f).move({-3.6f, 5.6f, -0.5f}));
    shape.add(jar(5, {"#557f7c"_color, "#a5cdbf"_color}).move({2.6f, 5.6f, -0.5f}));
    shape.add(toned(lathe({{0, 0}, {1, 0.1f}, {1.3f, 1.2f}, {0, 0.7f}}, 7), GOLD, 0.2f, 1).move({5.6f, 5.7f, 1}));
    return shape.add(flower_pot(dice).scale(0.9f).move({10, 0, 1}));
}

Thing beehives(Dice& dice) {
    Shape shape;
    for (int i = 0; i < 3; ++i) {
        Shape hive = lathe({{0, 0},
                            {2.7f, 0},
                            {3.1f, 1.4f},
                            {2.9f, 2.8f},
                            {3, 3.2f},
                            {2.5f, 4.6f},
                            {2.6f, 5},
                            {1.4f, 6.3f},
                            {0, 6.8f}},
                           10);
        hive = toned(hive, GOLD, 0.1f, 0.8f);
        hive.add(cylinder(0.75f, 0.3f, 7).turn({90, 0, 0}).move({0, 1.7f, 2.9f}).paint(INK));
        shape.add(hive.turn({0, dice.real(-20, 20), 0}).move({float(i) * 7.4f - 7.4f, 5.2f, 0}));
    }
    shape.add(toned(box({23, 1, 6}, 0.2f).move({0, 4.7f, 0}), WOOD, 0.4f, 0.9f));
    for (float x : {-10.f, 10.f}) {
        for (float z : {-2.f, 2.f}) {
            shape.add(beam({x, -1, z}, {x * 0.94f, 4.5f, z}, 0.9f));
        }
    }
    return shape;
}

// Somebody's fire: the pot still hangs over it.
Thing campfire(Dice& dice) {
    Thing thing(stones(dice, 9, 4.6f, 1.3f));
    for (int i = 0; i < 3; ++i) {
        float angle = TAU * float(i) / 3;
        thing.matte.add(beam(around(angle, 7, -0.5f), around(angle, -0.6f, 13.5f), 0.7f));
        thing.matte.add(beam(around(angle + 1, 3.4f, 0.4f), around(angle + 1, -1, 1.8f), 1.3f, OLD_WOOD));
    }
    thing.matte.add(beam({0, 7, 0}, {0, 12.6f, 0}, 0.2f, INK));
    Shape pot = lathe({{0, 0}, {1.9f, 0.3f}, {2.5f, 1.6f}, {2.1f, 2.8f}, {2.4f, 3.1f}, {1.8f, 3}, {0, 2.5f}}, 9);
    thing.matte.add(toned(pot, {"#4d4a58"_color, "#8f8a98"_color}, 0.1f, 0.9f).move({0, 4.4f, 0}));
    thing.glow = cone(1.9f, 3.4f, 5).paint(LAMP).tone([](Vec3 at, Vec3) { return 1 - at.y / 4; });
    thing.matte.add(
        toned(cylinder(1.5f, 11, 7), OLD_WOOD, 0.2f, 0.7f).turn({0, 0, 90}).turn({0, 40, 0}).move({13, 1.4f, -4}));
    return thing;
}

// On which somebody practised, and left his sword in it.
Thing straw_man(Dice&) {
    Shape shape = beam({0, -1, 0}, {0, 16, 0}, 1.2f);
    shape.add(beam({-7.5f, 11.5f, 0}, {7.5f, 11.5f, 0}, 1));
    shape.add(toned(lathe({{0, 4}, {2.6f, 4}, {3.4f, 6}, {2.1f, 8.2f}, {3.3f, 10.6f}, {2.4f, 13}, {0, 13.4f}}, 9),
                    THATCH, 0.1f, 0.8f));
    shape.add(toned(ball(2.3f, 2), PAPER, 0.3f, 0.8f).move({0, 15.6f, 0}));
    for (float high : {6.6f, 11.2f}) {
        shape.add(ring(2.75f, 0.4f, 9, 4).move({0, high, 0}).paint(RED));
    }
    shape.add(cylinder(2.2f, 0.4f, 10).turn({90, 0, 0}).move({0, 9, 3}).paint(PAPER));
    shape.add(cylinder(1.2f, 0.5f, 8).turn({90, 0, 0}).move({0, 9, 3.1f}).paint(RED));
    Shape sword = toned(box({1.1f, 9, 0.4f}, 0.1f), GOLD, 0.3f, 1).move({0, 4.5f, 0});
    sword.add(box({3.4f, 0.8f, 0.9f}, 0.2f).move({0, 9, 0}).paint(WOOD)).add(beam({0, 9, 0}, {0, 12.4f, 0}, 0.7f, RED));
    return shape.add(sword.turn({-24, 30, 14}).move({2.2f, 4.5f, 2.4f}));
}

Thing picnic(Dice& dice) {
    Shape shape;
    for (int x = 0; x < 5; ++x) {
        for (int z = 0; z < 4; ++z) {
            shape.add(
                box({4, 0.3f, 4}).move({float(x) * 4 - 8, 0.35f, float(z) * 4 - 6}).paint((x + z) % 2 ? PAPER : RED));
        }
    }
    shape.remove([](Vec3, Vec3 n) { return n.y < 0.5f; });
    shape.tone([](Vec3 at, Vec3) { return 0.6f + 0.3f * noise(at * 0.3f); });
    shape.add(basket(dice, {"#d8913a"_color, "#ffd27a"_color}).scale(1.2f).move({-5, 0.3f, -4}));
    shape.add(jar(4, BLUE).move({1, 0.3f, -3.5f}));
    for (Vec3 at : {Vec3{3.4f, 0.4f, 1}, {-2, 0.4f, 3}}) {
        shape.add(lathe({{0, 0.3f}, {1.7f, 0.2f}, {2, 0.6f}, {0, 0.5f}}, 8).move(at).paint(PAPER).tone([](Vec3, Vec3) {
            return 0.9f;
        }));
        shape.add(ball(0.75f, 1).move(at + Vec3{0, 0.9f, 0}).paint(GOLD).tone([](Vec3, Vec3 n) {
            return 0.5f + 0.4f * n.y;
        }));
    }
    return shape.turn({0, 24, 0});
}

// Nobody ever saw the bird.
Thing nest(Dice& dice) {
    Shape shape;
    for (int i = 0; i < 22; ++i) {
        float angle = TAU * float(i) / 22 + dice.real(-0.2f, 0.2f), tilt = dice.real(-0.7f, 0.7f);
        Vec3 at = around(angle, dice.real(5, 6.2f), dice.real(0.4f, 3)), along = around(angle + PI / 2, 3.4f, tilt);
        shape.add(beam(at - along, at + along, 0.75f, i % 3 ? WOOD : THATCH));
    }
    shape.add(toned(cylinder(5, 1, 10).move({0, 0.2f, 0}), THATCH, 0.2f, 0.5f));
    for (int i = 0; i < 3; ++i) {
        Shape egg = ball(1, 2).scale({2.1f, 2.9f, 2.1f});
        egg = toned(egg, i == 1 ? Paint("#6fa8a0"_color, "#e0f4e6"_color) : PAPER, 0.1f, 0.95f);
        shape.add(egg.turn({dice.real(-20, 20), 0, dice.real(-20, 20)}).move(around(TAU * float(i) / 3, 2.3f, 3)));
    }
    return shape;
}

// Somebody was here first, long ago: nothing is left in it but what grows there.
Thing old_chest(Dice& dice) {
    Shape shape = toned(box({10, 5, 6.5f}, 0.4f).move({0, 1, 0}), GREY_WOOD, 0.1f, 0.7f);
    shape.add(toned(box({8.6f, 0.4f, 5.1f}).move({0, 3.5f, 0}), MOSS, 0.1f, 0.4f));
    Shape lid = toned(box({10.3f, 1.4f, 6.6f}, 0.5f), GREY_WOOD, 0.2f, 0.8f);
    shape.add(lid.turn({-14, 24, 8}).move({1.5f, 0.5f, -7}));
    for (int i = 0; i < 7; ++i) {
        Vec2 at = dice.in_circle(2.4f);
        shape.add(toned(ball(dice.real(1, 1.7f), 2).scale({1.3f, 0.6f, 1}), MOSS).move({at.x * 1.7f, 3.7f, at.y}));
    }
    Dice spores("old chest");
    for (float x : {-2.4f, 0.3f, 2.6f}) {
        float tall = spores.real(2.4f, 4);
        shape.add(mushroom(spores, tall, 5, RED, PAPER).move({x, 3.4f, spores.real(-1.5f, 1.5f)}));
    }
    return shape.turn({5, 0, -6});
}

Thing hollow_log(Dice& dice) {
    Shape log =
        lathe({{2.6f, 0}, {3.6f, 0}, {3.4f, 8}, {3.7f, 17}, {3.1f, 24}, {2.2f, 24}, {2.6f, 0}}, 10).rough(0.35f, 5);
    log.turn({0, 0, 90}).move({12, 2.8f, 0}).crease(70);
    log.paint({"#6b4a38"_color, "#b08a66"_color}).tone([](Vec3 p, Vec3 n) {
        return 0.25f + 0.4f * std::max(0.f, n.y) + p.y * 0.03f;
    });
    for (int i = 0; i < 6; ++i) {
        float x = dice.real(-10, 10);
        log.add(mushroom(dice, dice.real(2, 4), 5, RED, PAPER)
                    .turn({dice.real(-14, 14), 0, 0})
                    .move({x, 5.6f, dice.real(-1, 1.6f)}));
    }
    return log;
}

// Where the small people dance.
Thing mushroom_ring(Dice& dice) {
    Shape shape;
    for (int i = 0; i < 11; ++i) {
        float angle = TAU * (float(i) + dice.real(-0.25f, 0.25f)) / 11;
        Paint cap = i % 3 ? Paint("#c94a38"_color, "#ff9a74"_color) : Paint("#d8a23a"_color, "#ffe08a"_color);
        shape.add(mushroom(dice, dice.real(2.6f, 5), 5, cap, PAPER).move(around(angle, 9 + dice.real(-1, 1))));
    }
    return shape;
}

// Runners of a pumpkin, and what became of them.
Thing pumpkin_patch(Dice& dice) {
    Shape shape;
    for (int i = 0; i < 5; ++i) {
        float angle = float(i) * 2.4f, far = i ? dice.real(5, 9) : 0.f;
        shape.add(
            pumpkin(i ? dice.real(1.8f, 3) : 4.6f).turn({0, dice.real(0, 90), 0}).move(around(angle, far, -0.3f)));
        std::vector<Vec3> runner =
            curve({{0, 0.3f, 0}, around(angle + 0.5f, far * 0.5f + 2, 0.9f), around(angle, far + 3, 0.2f)}, 4);
        shape.add(tube(runner, {0.35f, 0.2f}, 4).paint(STEM));
        for (float turn : {0.7f, -0.6f}) {
            Shape leaf = cone(2.5f, 0.8f, 6).paint(STEM).tone([](Vec3 at, Vec3) { return 0.4f + at.y * 0.4f; });
            shape.add(leaf.turn({dice.real(-12, 12), 0, dice.real(-12, 12)}).move(around(angle + turn, far + 3, 1)));
        }
    }
    return shape;
}

// A face that has slept in the ground for longer than the village stands.
Shape sleeper(Dice&, Paint stone, Paint moss) {
    Shape head = ball(1, 4).form([](Vec3 p) {
        float brow = 0.1f * smooth_step(0.5f, 0.9f, p.z) * smooth_step(0.1f, 0.3f, p.y) * smooth_step(0.6f, 0.4f, p.y);
        return Vec3{p.x * 8, p.y * 9.4f + 4.4f, (p.z + brow) * 7.6f};
    });
    head.remove([](Vec3 middle, Vec3) { return middle.y < -0.8f; });
    head = toned(head, stone, 0.15f, 0.8f).crease(60);
    for (Face& face : head.faces) {
        if (head.normal(face).y > 0.62f) {
            face.paint = moss;
        }
    }
    Shape side = tube(curve({{1.6f, 6.1f, 7.3f}, {3.2f, 5.2f, 7}, {4.9f, 6, 6}}, 5), {0.32f}, 4).paint(INK);
    side.add(toned(ball(1, 2).scale({1.3f, 3, 1.8f}), stone, 0.2f, 0.6f).move({7.6f, 5, 0.5f}));
    head.add(side.mirror());
    head.add(toned(ball(1, 2).scale({1.2f, 2, 1.5f}), stone, 0.3f, 0.9f).move({0, 4.4f, 7.5f}));
    return head.add(tube(curve({{-1.7f, 1.4f, 7.2f}, {0, 0.9f, 7.5f}, {1.7f, 1.4f, 7.2f}}, 4), {0.3f}, 4).paint(INK));
}

Thing sleeping_stone(Dice& dice) { return sleeper(dice, STONE, MOSS); }

Thing flower_wheel(Dice& dice) {
    Shape wheel = ring(6, 0.75f, 14, 4).paint(OLD_WOOD).tone([](Vec3, Vec3 n) { return 0.4f + 0.3f * n.y; });
    for (int i = 0; i < 4; ++i) {
        Vec3 way = around(float(i) * PI / 4, 5.9f);
        wheel.add(beam(-way, way, 0.75f));
    }
    Thing thing(wheel.turn({68, 0, 0}).move({0, 5.2f, -1.5f}));
    thing.matte.add(stones(dice, 5, 6.5f, 1.2f).move({0, 0, 2}));
    thing.leaves = flowers(dice, RED, GOLD).add(flowers(dice, VIOLET, GOLD)).add(flowers(dice, PAPER, GOLD));
    thing.leaves.move({0, 0, 2.5f});
    return thing;
}

// ---- the forest

const Paint TEAL_GLOW{"#4fc7b6"_color, "#d4fff2"_color}, ROOT{"#5a4c5c"_color, "#a3909c"_color};
const Paint DARK_STONE{"#4f5a63"_color, "#9fb0ae"_color}, DARK_MOSS{"#3f6f62"_color, "#8fbf9a"_color};

Thing forest_sleeper(Dice& dice) {
    Thing thing(sleeper(dice, DARK_STONE, DARK_MOSS));
    // It dreams.
    thing.glow = ring(1.1f, 0.3f, 9, 4).turn({90, 0, 0}).move({0, 9.6f, 6.9f}).paint(TEAL_GLOW);
    return thing;
}

// Bowls of light for whoever lives here.
Thing offerings(Dice& dice) {
    Thing thing(toned(box({15, 3, 9}, 0.7f).move({0, 1, 0}), DARK_STONE, 0.2f, 0.9f));
    for (int i = 0; i < 3; ++i) {
        Vec3 at{float(i) * 4.4f - 4.4f, 2.5f, dice.real(-1.4f, 1.4f)};
        thing.matte.add(
            toned(lathe({{0, 0}, {0.8f, 0}, {1.8f, 1.4f}, {1.3f, 1.4f}, {0, 0.8f}}, 8), GOLD, 0.1f, 0.9f).move(at));
        thing.glow.add(ball(1.1f, 1).scale({1, 1.4f, 1}).move(at + Vec3{0, 1.8f, 0}).paint(LAMP).tone([](Vec3, Vec3 n) {
            return 0.6f + 0.4f * n.y;
        }));
    }
    for (float x : {-8.f, 8.f}) {
        thing.matte.add(
            toned(lathe({{0, -0.5f}, {1.4f, -0.5f}, {1.2f, 5}, {1.9f, 5.6f}, {0, 7}}, 7), DARK_STONE, 0.2f, 0.9f)
                .move({x, 0, -3}));
    }
    return thing;
}

// Chimes of glass between two crooked sticks.
Thing chimes(Dice& dice) {
    Thing thing;
    thing.matte.add(tube(curve({{-8, -1, 0}, {-7, 9, 0.6f}, {-8.4f, 17, 0}}, 5), {0.9f, 0.7f, 0.5f}, 5).paint(ROOT));
    thing.matte.add(tube(curve({{8, -1, 0}, {8.6f, 8, -0.6f}, {7.6f, 18, 0}}, 5), {0.9f, 0.7f, 0.5f}, 5).paint(ROOT));
    thing.matte.add(tube(curve({{-8.3f, 16, 0}, {0, 13.6f, 0}, {7.8f, 16.6f, 0}}, 6), {0.25f}, 4).paint(ROOT));
    for (int i = 0; i < 6; ++i) {
        float x = float(i) * 2.5f - 6.25f, top = 14 + x * x * 0.03f, drop = dice.real(2, 5);
        thing.matte.add(beam({x, top - drop, 0}, {x, top, 0}, 0.18f, ROOT));
        thing.glow.add(lathe({{0, 0}, {0.75f, 0.8f}, {0.5f, 2.2f}, {0, 2.5f}}, 5)
                           .move({x, top - drop - 2.4f, 0})
                           .paint(i % 2 ? TEAL_GLOW : LAMP)
                           .tone([](Vec3, Vec3) { return 0.7f; }));
    }
    return thing;
}

// A lantern that fell, and went on growing.
Thing rooted_lantern(Dice& dice) {
    Thing thing = lantern(5.6f);
    Placement lies = Placement::turned(Vec3{0, 0, 1.1f}).at({-5, 6.5f, 0});
    Thing all;
    all.add(thing, lies);
    for (int i = 0; i < 6; ++i) {
        float angle = TAU * float(i) / 6;
        all.matte.add(
            tube(curve({around(angle, 2, 4), around(angle, 6, 2.4f), around(angle, dice.real(9, 12), -0.6f)}, 4),
                 {0.8f, 0.6f, 0.2f}, 5)
                .paint(ROOT));
    }
    for (int i = 0; i < 4; ++i) {
        all.glow.add(mushroom(dice, dice.real(2, 3.4f), 5, TEAL_GLOW, {"#8fa9b0"_color, "#dfeef0"_color})
                         .move(around(float(i) * 1.7f, 8)));
    }
    return all;
}

Thing forest_nest(Dice& dice) {
    Thing thing = nest(dice);
    for (Face& face : thing.matte.faces) {
        face.paint = face.paint == WOOD || face.paint == THATCH ? ROOT : face.paint;
    }
    thing.glow =
        ball(1, 2).scale({2.2f, 3, 2.2f}).move({0, 4, 0}).paint(TEAL_GLOW).tone([](Vec3 at, Vec3) { return at.y / 7; });
    return thing;
}

std::vector<Find> made(Dice& dice, const std::vector<std::tuple<const char*, Thing (*)(Dice&), float>>& list) {
    std::vector<Find> finds;
    finds.reserve(list.size());
    for (const auto& [name, make, room] : list) {
        finds.push_back({name, make(dice), room});
    }
    return finds;
}

}  // namespace

std::vector<Find> meadow_finds(Dice& dice) {
    return made(dice, {{"pinwheels", pinwheels, 7},
                       {"hollow_log", hollow_log, 8},
                       {"water_jars", water_jars, 8},
                       {"mushroom_ring", mushroom_ring, 0},
                       {"campfire", campfire, 7},
                       {"sleeping_stone", sleeping_stone, 8},
                       {"pumpkin_patch", pumpkin_patch, 6},
                       {"straw_man", straw_man, 4},
                       {"flower_wheel", flower_wheel, 6},
                       {"beehives", beehives, 8},
                       {"nest", nest, 7},
                       {"picnic", picnic, 0},
                       {"old_chest", old_chest, 6}});
}

std::vector<Find> forest_finds(Dice& dice) {
    return made(dice, {{"offerings", offerings, 8},
                       {"sleeping_stone", forest_sleeper, 8},
                       {"chimes", chimes, 7},
                       {"rooted_lantern", rooted_lantern, 8},
                       {"nest", forest_nest, 7}});
}

void strew_finds(Scenery& map, Dice& dice, const std::vector<Find>& finds, float reach, float apart,
                 const std::function<bool(Vec2 at, float room)>& free) {
    std::vector<int> kinds;
    kinds.reserve(finds.size());
    for (const Find& find : finds) {
        kinds.push_back(map.add_kind(find.name, find.thing));
    }
    auto is_open = [&](Vec2 at, float room) {
        return free(at, room) && std::ranges::none_of(std::array{0, 1, 2, 3, 4, 5}, [&](int side) {
                   Vec3 off = around(TAU * float(side) / 6, room);
                   return map.footing.blocked(at + Vec2{off.x, off.z});
               });
    };
    // Neighbours in a row have the next ones, and those in the next row are some further on.
    constexpr size_t ROW = 5;
    size_t row = 0;
    for (float y = -reach; y < reach; y += apart, ++row) {
        size_t next = row * ROW;
        for (float x = -reach; x < reach; x += apart, ++next) {
            const Find& find = finds[next % finds.size()];
            for (int tries = 0; tries < 6; ++tries) {
                Vec2 at = Vec2{x, y} + dice.in_circle(apart * 0.42f);
                if (is_open(at, std::max(find.room, 9.f))) {
                    map.plant(kinds[next % finds.size()], at, dice.real(-50, 50), dice.real(0.95f, 1.15f));
                    if (find.room > 0) {
                        map.footing.block(at, find.room);
                    }
                    break;
                }
            }
        }
    }
}

}  // namespace maps
