/*
 * Builds a row of fourteen drawings, from flasks and bottles to stones and a star under a press,
 * as functions that each paint one icon on the Relief they are handed. Coordinates span a field of
 * about 100 by 100, with y growing downwards. Layers go down from back to front, so the order of
 * the calls decides what covers what. The flask, the crystal and the shining star come from
 * helpers, which callers may move, turn or shrink with push. Transforms nest, so each push needs
 * its pop before the function ends.
 */
#include "assets/icons/icons.h"
#include "assets/icons/palette.h"
#include "assets/icons/parts.h"

namespace assets {
namespace {

// ---- potions that let one forget

// A round flask; what is in it turns slowly.
void draw_flask(Relief& icon, Color drink, Color swirl) {
    // The stopper goes first because the neck, which starts at y 14, has to hide its lower end at
    // y 18.
    icon.add(Form::box({40, 4, 20, 14}, 5), {.color = WOOD, .round = 6});
    Form glass = Form::oval({50, 62}, {36, 34}).joined(Form::box({39, 14, 22, 30}, 4), 8);
    icon.add(glass, {.color = "#ecf7f1"_color, .low = "#b4d3d0"_color, .round = 9});
    // Shrinking the glass by 5 leaves a wall around the drink, and the box cuts it off level at y
    // 44. Derived from the glass, the drink follows when the flask changes shape.
    Form inside = glass.grown(-5).within(Form::box({0, 44, 100, 60}));
    icon.add(inside, {.color = drink, .round = 16, .rim = 1.5f});
    // Cut to the drink, so that no part of the swirl can stain the wall or the empty neck.
    icon.tint(Form::line({{70, 58}, {58, 50}, {40, 54}, {36, 68}, {48, 80}, {62, 74}, {58, 64}, {50, 66}}, 5.5f)
                  .within(inside),
              swirl);
    icon.add(Form::box({34, 16, 32, 8}, 4), {.color = GLOW, .round = 4});
    icon.lay(Form::line({{24, 62}, {27, 51}, {34, 43}}, {5, 3}), "#ffffff"_color.faded(0.9f));
}

void forget_everything(Relief& icon) { draw_flask(icon, "#8a4fc4"_color, "#e9c8ff"_color); }
void forget_something(Relief& icon) {
    // The second push takes the middle of the flask's field to the origin, so the first one
    // shrinks around that middle and sets it at (50, 54). The flask's lowest point, y 96, lands at
    // 54 + 0.78 * 46, about 89.9.
    icon.push({50, 54}, 0, 0.78f).push({-50, -50});
    draw_flask(icon, "#3fa7a0"_color, "#c9fff0"_color);
    icon.pop().pop();
}
void forget_a_little(Relief& icon) {
    // Only the factor differs from the middle size: the lowest point now lands at about y 82.5.
    icon.push({50, 54}, 0, 0.62f).push({-50, -50});
    draw_flask(icon, "#e2913a"_color, "#fff0b8"_color);
    icon.pop().pop();
}

void tonic(Relief& icon) {
    icon.add(Form::box({38, 4, 24, 18}, 4), {.color = PAPER, .round = 5});
    icon.add(Form::box({24, 20, 52, 75}, 11),
             {.color = "#8f4a2a"_color, .low = "#5c2a1c"_color, .round = 14, .gloss = 0.7f});
    icon.add(Form::box({22, 42, 56, 38}, 3), {.color = PAPER, .round = 4, .rim = 1.8f});
    // Both bars are centred on (50, 61), the middle of the label, so a label that moves must take
    // them along.
    icon.add(Form::box({44, 46, 12, 30}, 2).joined(Form::box({35, 55, 30, 12}, 2)),
             {.color = RED, .round = 3, .rim = 1.4f});
}

// ---- for clothes and wheels

void cleanser(Relief& icon) {
    for (Vec2 drop : {Vec2{13, 16}, Vec2{8, 28}, Vec2{20, 31}}) {
        icon.add(Form::oval(drop, {4.5f, 4.5f}), {.color = "#9fe0f5"_color, .rim = 1.2f});
    }
    icon.add(Form::line({{66, 24}, {68, 36}, {80, 44}}, 7), {.color = "#e9edf0"_color, .round = 3});
    icon.add(Form::shape({{30, 12}, {68, 10}, {76, 24}, {58, 30}, {56, 40}, {44, 40}, {44, 28}, {30, 25}}, 4),
             {.color = "#f2f4f5"_color, .round = 6});
    icon.add(Form::blob({{40, 38}, {62, 38}, {74, 56}, {76, 88}, {70, 95}, {32, 95}, {26, 88}, {28, 56}}),
             {.color = "#46b4dd"_color, .low = "#2a7cb5"_color, .round = 16, .gloss = 0.4f});
    icon.add(Form::oval({51, 70}, {15, 15}), {.color = PAPER, .round = 4});
    icon.tint(star({51, 70}, 12, 4.5f, 4), "#46b4dd"_color);
}

void dye_pot(Relief& icon) {
    icon.add(Form::line({{60, 50}, {82, 8}}, 8), {.color = WOOD, .round = 5});
    icon.add(Form::blob({{12, 44}, {12, 44}, {88, 44}, {88, 44}, {90, 70}, {72, 92}, {28, 92}, {10, 70}}),
             {.color = "#7a6a8f"_color, .low = "#4d4163"_color, .round = 20, .gloss = 0.4f});
    icon.add(Form::oval({50, 43}, {41, 15}), {.color = "#a796bd"_color, .round = 4});
    icon.add(Form::oval({50, 44}, {34, 10.5f}), {.color = "#f0509a"_color, .round = 4});
    // The drips start above the lower edge of the dye, near y 48, so that they seem to run out of
    // it and over the rim.
    icon.add(Form::blob({{26, 48}, {26, 48}, {40, 50}, {40, 50}, {39, 68}, {33, 76}, {27, 68}}),
             {.color = "#f0509a"_color, .round = 5});
    icon.add(Form::blob({{56, 51}, {56, 51}, {66, 50}, {66, 50}, {65, 60}, {61, 65}, {57, 60}}),
             {.color = "#f0509a"_color, .round = 4});
}

void paint_can(Relief& icon) {
    // The spray lies under the can, so it has to be laid before anything else.
    icon.lay(Form::shape({{30, 15}, {2, 4}, {2, 32}}, 3), "#ffb545"_color.faded(0.8f), 7);
    icon.add(Form::box({34, 8, 22, 14}, 3), {.color = PAPER, .round = 4});
    icon.add(Form::box({26, 20, 38, 12}, 5), {.color = SILVER, .round = 5, .gloss = 0.6f});
    icon.add(Form::box({20, 28, 50, 67}, 7), {.color = ORANGE, .low = "#c85a2f"_color, .round = 16, .gloss = 0.6f});
    // From here to the pop the origin is the middle of the picture on the can. The dark rounds
    // come before the pale shape, which overlaps their tops.
    icon.push({45, 64}, 0, 0.82f);
    icon.add(Form::oval({-13, 10}, {9, 9}), {.color = INK, .rim = 1});
    icon.add(Form::oval({15, 10}, {9, 9}), {.color = INK, .rim = 1});
    icon.add(Form::blob({{-24, 2}, {-10, -4}, {0, 6}, {8, 4}, {9, -16}, {17, -16}, {24, 6}, {4, 13}, {-18, 12}}),
             {.color = PAPER, .round = 5});
    icon.pop();
}

void booster(Relief& icon) {
    // The rocket is drawn upright around the origin, and this one push tilts all of it. The flame
    // goes first, so that the body, ending at y 36, covers its start at y 34.
    icon.push({52, 48}, 38);
    icon.add(Form::blob({{-13, 34}, {-13, 34}, {13, 34}, {13, 34}, {9, 48}, {0, 62}, {-9, 48}}),
             {.color = "#ff9a3a"_color, .round = 6});
    icon.tint(Form::oval({0, 39}, {6, 10}), GLOW, 3);
    icon.add(Form::box({-8, -50, 16, 14}, 4), {.color = SILVER, .round = 4, .gloss = 0.6f});
    icon.add(Form::box({-18, -38, 36, 74}, 15),
             {.color = "#3f86e0"_color, .low = "#2757a8"_color, .round = 16, .gloss = 0.7f});
    icon.tint(Form::box({-18, -14, 36, 7}), PAPER);
    icon.add(Form::shape({{5, -5}, {-10, 12}, {-1, 12}, {-5, 28}, {10, 9}, {1, 9}}, 1),
             {.color = LANTERN, .round = 3, .rim = 1.8f});
    icon.pop();
}

void battery(Relief& icon) {
    icon.add(Form::box({20, 14, 18, 16}, 3), {.color = RED, .round = 4});
    icon.add(Form::box({62, 14, 18, 16}, 3), {.color = "#5a6472"_color, .round = 4});
    // The case begins at y 26 and hides the feet of the two poles, which reach down to y 30.
    icon.add(Form::box({8, 26, 84, 64}, 8), {.color = "#5fae5a"_color, .low = "#357a42"_color, .round = 12});
    icon.add(Form::box({8, 26, 84, 17}, 6), {.color = INK.lightened(0.14f), .round = 6});
    icon.add(Form::shape({{56, 46}, {32, 68}, {47, 68}, {42, 86}, {68, 62}, {53, 62}}, 1.5f),
             {.color = LANTERN, .round = 4, .rim = 2.2f});
}

// ---- stones

void draw_crystal(Relief& icon, Color color) {
    // One colour gives the whole stone: it is darkened for the low side and lightened for the
    // facets. The stone fills x 26 to 74 and y 3 to 84, which callers count on when they shrink it
    // around (50, 50).
    icon.add(Form::shape({{50, 3}, {74, 28}, {66, 84}, {34, 84}, {26, 28}}, 3),
             {.color = color, .low = color.darkened(0.3f), .round = 8, .gloss = 0.8f});
    icon.tint(Form::shape({{50, 7}, {50, 80}, {37, 80}, {30, 29}}, 1), color.lightened(0.4f));
    // The top facet is the brightest and comes last, as it overlaps the upper end of the left one.
    icon.tint(Form::shape({{50, 7}, {69, 29}, {50, 38}, {30, 29}}, 1), color.lightened(0.65f));
}

void blade_stone(Relief& icon) {
    icon.add(Form::blob({{10, 74}, {24, 60}, {50, 63}, {76, 60}, {90, 74}, {80, 90}, {20, 90}}),
             {.color = "#7c7f92"_color, .round = 14});
    // The side crystals lean by equal and opposite angles and stand behind the middle one, so they
    // are drawn before it.
    icon.push({33, 42}, -24, 0.62f).push({-50, -50});
    draw_crystal(icon, "#e8563f"_color);
    icon.pop().pop();
    icon.push({67, 43}, 24, 0.62f).push({-50, -50});
    draw_crystal(icon, "#e8563f"_color);
    icon.pop().pop();
    // The crystal's foot at y 84 lands at 42 + 0.82 * 34, about 69.9, which is well inside the
    // rock.
    icon.push({50, 42}, 0, 0.82f).push({-50, -50});
    draw_crystal(icon, "#f5784a"_color);
    icon.pop().pop();
}

void thread_stone(Relief& icon) {
    icon.add(Form::oval({50, 52}, {42, 42}),
             {.color = "#3f7fd8"_color, .low = "#2a4f9c"_color, .round = 26, .gloss = 0.8f});
    // One bent stroke, turned three times around the middle of the ball, makes the pattern. The
    // star added afterwards covers the crossing.
    for (float degrees : {0.f, 60.f, 120.f}) {
        icon.push({50, 52}, degrees);
        icon.tint(Form::line({{-40, 8}, {0, -6}, {40, 8}}, 5), "#d8efff"_color);
        icon.pop();
    }
    icon.add(star({50, 52}, 15, 6, 4), {.color = GLOW, .round = 4, .rim = 1.8f});
}

// It glows only for a while.
void fleeting_ore(Relief& icon) {
    // The glow has to come before the crystal, or it would wash over it.
    icon.glow({50, 46}, 48, "#8affc0"_color.faded(0.7f));
    icon.push({50, 45}, 14, 0.86f).push({-50, -50});
    draw_crystal(icon, "#45c98a"_color);
    icon.pop().pop();
    icon.add(Form::oval({72, 74}, {20, 20}), {.color = PAPER, .round = 5});
    // A single bent stroke serves as both hands of the dial, with its corner near the dial's
    // middle.
    icon.add(Form::line({{72, 62}, {72, 75}, {80, 79}}, 4.5f), {.color = RED, .rim = 0});
}

// ---- experience, pressed

void draw_light(Relief& icon, Vec2 middle, float size) {
    // Glow and inner points are derived from the size: at 17 the glow reaches 30.6 and the inner
    // points lie 7.8 from the middle.
    icon.glow(middle, size * 1.8f, "#ffe08a"_color);
    icon.add(star(middle, size, size * 0.46f, 5), {.color = LANTERN, .low = "#f08a3c"_color, .round = 5});
}

void light_press(Relief& icon) {
    icon.add(Form::box({10, 80, 80, 14}, 4), {.color = "#6f7d92"_color, .round = 6});
    icon.add(Form::box({14, 12, 10, 72}, 3), {.color = SILVER, .round = 5, .gloss = 0.5f});
    icon.add(Form::box({76, 12, 10, 72}, 3), {.color = SILVER, .round = 5, .gloss = 0.5f});
    icon.add(Form::box({10, 8, 80, 13}, 4), {.color = "#6f7d92"_color, .round = 6});
    icon.add(Form::box({44, 16, 12, 24}, 2), {.color = BRASS, .round = 5, .gloss = 0.5f});
    icon.add(Form::box({26, 34, 48, 12}, 4), {.color = RED, .round = 5});
    // With a radius of 17 the star stays clear of the plate above: 64 - 17 is 47, and the plate
    // ends at y 46.
    draw_light(icon, {50, 64}, 17);
}

void light_capsule(Relief& icon) {
    icon.push({50, 50}, 40);
    Form capsule = Form::box({-24, -46, 48, 92}, 24);
    icon.add(capsule, {.color = "#e8f5fa"_color, .low = "#b5d5e4"_color, .round = 18, .gloss = 0.4f});
    // Cutting the same capsule keeps the coloured half exactly on its outline, below y 2 in the
    // tilted frame.
    icon.add(capsule.within(Form::box({-30, 2, 60, 60})), {.color = "#7b4bb0"_color, .round = 18, .gloss = 0.6f});
    icon.pop();
    // Drawn after the pop, so the star does not tilt with the capsule.
    draw_light(icon, {60, 38}, 16);
}

}  // namespace

// The place in this list is the place in the row. The draw_ helpers take further arguments and so
// cannot stand in it.
Row brews() {
    return {forget_everything, forget_something, forget_a_little, tonic,        cleanser,
            dye_pot,           paint_can,        booster,         battery,      blade_stone,
            thread_stone,      fleeting_ore,     light_press,     light_capsule};
}

}  // namespace assets
