/*
 * Draws icons of festive things, mystery boxes and small tools by adding forms from back to front,
 * with tints for flat patterns on top. Objects that stand at an angle are drawn around the origin
 * of a placement opened with push, while loose extras such as sound lines and sparks follow after
 * pop, in canvas coordinates. The crate and the handbook are helpers that callers finish with
 * their own details, so these details have to come after the helper. The row at the end collects
 * the functions for the caller.
 */
#include "assets/icons/icons.h"
#include "assets/icons/palette.h"
#include "assets/icons/parts.h"

namespace assets {
namespace {

// ---- to be heard and seen

void megaphone(Relief& icon) {
    icon.push({46, 52}, -18);
    icon.add(Form::line({{-14, 14}, {-8, 34}}, 11), {.color = INK.lightened(0.2f), .round = 5});
    icon.add(Form::shape({{-34, -13}, {20, -34}, {20, 34}, {-34, 13}}, 5), {.color = RED, .round = 16});
    icon.add(Form::box({-44, -13, 18, 26}, 6), {.color = PAPER, .round = 7});
    icon.add(Form::oval({21, 0}, {10, 36}), {.color = PAPER, .round = 5});
    icon.add(Form::oval({22, 0}, {5.5f, 27}), {.color = RED.darkened(0.3f), .round = 3, .rim = 1});
    icon.pop();
    // These lines stand outside the turned frame and fan out from the middle one at 34: the upper
    // runs from y 14.2 to 7.9, the lower from 53.8 to 60.1.
    for (float y : {16.f, 34.f, 52.f}) {
        icon.add(Form::line({{82, y + (y - 34) * 0.1f}, {94, y + (y - 34) * 0.45f}}, 5.5f),
                 {.color = LANTERN, .rim = 1.4f});
    }
}

void rocket(Relief& icon) {
    icon.push({50, 50}, 40);
    icon.add(Form::line({{0, 20}, {0, 60}}, 4.5f), {.color = WOOD});
    icon.add(Form::box({-14, -24, 28, 48}, 3), {.color = "#e04b7e"_color, .round = 12});
    for (float y : {-14.f, 2.f}) {
        icon.tint(Form::shape({{-15, y + 8}, {15, y - 4}, {15, y + 4}, {-15, y + 16}}), LANTERN);
    }
    icon.add(Form::shape({{0, -54}, {19, -22}, {-19, -22}}, 3), {.color = TEAL, .round = 9});
    icon.pop();
    for (Vec2 at : {Vec2{16, 18}, Vec2{34, 10}, Vec2{12, 40}, Vec2{88, 60}, Vec2{74, 78}}) {
        icon.add(star(at, 9, 4, 5), {.color = LANTERN, .round = 3, .rim = 1.6f});
    }
}

// ---- boxes

void draw_crate(Relief& icon, Color color) {
    icon.add(Form::box({10, 34, 80, 60}, 6), {.color = color, .low = color.darkened(0.2f), .round = 9});
    icon.add(Form::blob({{8, 42}, {8, 42}, {12, 18}, {30, 10}, {70, 10}, {88, 18}, {92, 42}, {92, 42}}),
             {.color = color.lightened(0.12f), .round = 12});
    // The brass strip, from 38 to 48, lies over the seam where the lid ends at 42.
    icon.add(Form::box({7, 38, 86, 10}, 3), {.color = BRASS, .round = 4, .gloss = 0.5f});
}

void lucky_box(Relief& icon) {
    icon.push({50, 54}, -10, 0.9f);
    icon.add(Form::box({-40, -40, 80, 80}, 16), {.color = "#f3f6f8"_color, .low = "#b9cad6"_color, .round = 12});
    for (Vec2 at : {Vec2{-20, -20}, Vec2{20, 20}, Vec2{-20, 20}, Vec2{20, -20}, Vec2{0, 0}}) {
        // The middle spot is the one with an x of 0, so it alone turns red; the places are
        // literals, which makes the exact comparison reliable.
        icon.add(Form::oval(at, {9, 9}), {.color = at.x == 0 ? RED : INDIGO, .round = 5, .rim = 1.4f});
    }
    icon.pop();
}

void mystery_chest(Relief& icon) {
    draw_crate(icon, "#6d4a9a"_color);
    for (float x : {18.f, 70.f}) {
        icon.add(Form::box({x, 12, 11, 82}, 2), {.color = BRASS, .round = 4, .gloss = 0.4f});
    }
    // A closed ring serves as the shackle: the lock body added next begins at 50 and hides its
    // lower part.
    icon.add(Form::oval({50, 48}, {10, 12}).cut(Form::oval({50, 48}, {5, 7})), {.color = SILVER, .round = 3});
    icon.add(Form::box({36, 50, 28, 25}, 4), {.color = LANTERN, .round = 6, .gloss = 0.4f});
    icon.tint(Form::oval({50, 60}, {4, 4}).joined(Form::box({48, 60, 4, 10})), INK);
}

void mystery_key(Relief& icon) {
    icon.push({50, 50}, 45);
    // The shaft begins at -12, under the band of the handle, whose hole ends at -21. A shaft that
    // reached further up would show in the hole until the handle stopped covering it.
    icon.add(Form::box({-5, -12, 10, 58}, 3), {.color = BRASS, .round = 5, .gloss = 0.7f});
    icon.add(Form::box({2, 20, 17, 8}, 2), {.color = BRASS, .round = 4, .gloss = 0.6f});
    icon.add(Form::box({2, 34, 13, 8}, 2), {.color = BRASS, .round = 4, .gloss = 0.6f});
    icon.add(Form::oval({0, -30}, {22, 19}).cut(Form::oval({0, -30}, {12, 9})),
             {.color = "#8a63bd"_color, .round = 6, .gloss = 0.6f});
    icon.pop();
}

void gift_paper(Relief& icon) {
    icon.push({50, 50}, -38);
    icon.add(Form::box({-17, -46, 34, 92}, 8), {.color = "#ef7f9a"_color, .round = 17});
    for (float y : {-34.f, -12.f, 10.f, 32.f}) {
        icon.tint(star({-6, y}, 7, 3, 5), PAPER);
        // Set 11 lower, half the step of 22, so that the two columns of stars alternate.
        icon.tint(star({9, y + 11}, 6, 2.6f, 5), GLOW);
    }
    icon.add(Form::oval({0, -45}, {16, 6}), {.color = PAPER, .round = 3});
    icon.add(Form::oval({0, -45}, {8, 3}), {.color = "#ef7f9a"_color, .round = 2, .rim = 1});
    // The paper band comes after the stars because it has to lie over those in the middle.
    icon.add(Form::box({-19, -6, 38, 11}, 3), {.color = TEAL, .round = 5});
    icon.pop();
}

void wrapped_gift(Relief& icon) {
    icon.add(Form::box({12, 30, 76, 64}, 7), {.color = "#ef7f9a"_color, .low = "#c9536f"_color, .round = 10});
    for (Vec2 at : {Vec2{26, 46}, Vec2{74, 46}, Vec2{26, 78}, Vec2{74, 78}}) {
        icon.tint(star(at, 8, 3.5f, 5), PAPER);
    }
    icon.add(Form::box({43, 30, 14, 64}, 2), {.color = TEAL, .round = 4, .rim = 1.8f});
    icon.add(Form::box({12, 55, 76, 13}, 2), {.color = TEAL, .round = 4, .rim = 1.8f});
    icon.add(Form::blob({{50, 30}, {50, 30}, {34, 8}, {18, 10}, {20, 26}}).mirrored(), {.color = TEAL, .round = 8});
    icon.add(Form::oval({50, 29}, {9, 8}), {.color = TEAL.lightened(0.15f)});
}

// One of three may be taken.
void choice_box(Relief& icon) {
    icon.add(Form::oval({26, 26}, {15, 15}), {.color = RED, .gloss = 0.4f});
    icon.add(star({50, 19}, 18, 8, 5), {.color = LANTERN, .round = 5});
    icon.add(Form::shape({{75, 8}, {91, 25}, {75, 42}, {59, 25}}, 2),
             {.color = "#4aa3e8"_color, .round = 7, .gloss = 0.6f});
    // The back edge and then the front follow the three prizes, which makes these seem to stand
    // inside. The prizes reach down to about 42 at most, and the back edge covers them from 36 on.
    icon.add(Form::shape({{4, 36}, {96, 36}, {84, 52}, {16, 52}}, 3), {.color = "#8f5e36"_color, .round = 4});
    icon.add(Form::shape({{12, 46}, {88, 46}, {84, 94}, {16, 94}}, 5), {.color = "#c98a4e"_color, .round = 9});
    icon.add(Form::line({{34, 70}, {46, 81}, {68, 58}}, 9), {.color = PAPER, .round = 4});
}

// ---- tools

void washing_powder(Relief& icon) {
    constexpr Color BOX = "#3f8fd0"_color, FOAM = "#eaf6ff"_color;
    icon.add(Form::blob({{20, 36}, {24, 18}, {40, 10}, {56, 14}, {72, 12}, {80, 36}}), {.color = FOAM, .round = 9});
    icon.add(Form::shape({{12, 30}, {88, 30}, {82, 94}, {18, 94}}, 5), {.color = BOX, .round = 9});
    icon.tint(Form::shape({{10, 70}, {90, 54}, {90, 66}, {10, 82}}), PAPER);
    icon.add(star({50, 60}, 20, 9, 5), {.color = LANTERN, .round = 5, .rim = 1.8f});
    // The first entry alone names std::pair; the list takes its element type from it and the other
    // two convert. The size serves as radius and as rounding, so a bubble is domed right to its
    // middle.
    for (auto [at, size] : {std::pair(Vec2{17, 22}, 7.f), {Vec2{84, 21}, 8.f}, {Vec2{72, 10}, 4.f}}) {
        icon.add(Form::oval(at, {size, size}), {.color = FOAM, .round = size, .gloss = 1, .rim = 1.2f});
    }
}

// Stacks back cover, pages, front cover and spine, each a little shifted, so that 4 units of paper
// show at the right and 3 below. It draws around the origin, so the caller has to open a placement
// first, or much of the book would fall outside the canvas, and closes it after adding a picture
// to the cover.
void draw_handbook(Relief& icon, Color cover) {
    icon.add(Form::box({-32, -38, 70, 82}, 5), {.color = cover.darkened(0.3f), .round = 6});
    icon.add(Form::box({-28, -36, 64, 76}, 3), {.color = PAPER, .round = 4});
    icon.add(Form::box({-36, -43, 68, 80}, 5), {.color = cover, .round = 7});
    icon.add(Form::box({-36, -43, 12, 80}, 4), {.color = cover.darkened(0.25f), .round = 6});
}

void recipe_book(Relief& icon) {
    icon.push({50, 52}, 10, 0.93f);
    draw_handbook(icon, "#4f8a50"_color);
    icon.add(Form::blob({{-14, -4}, {-14, -4}, {24, -4}, {24, -4}, {20, 16}, {5, 20}, {-10, 16}}),
             {.color = INK.lightened(0.2f), .round = 8});
    for (float x : {-4.f, 6.f, 16.f}) {
        icon.add(Form::line({{x, -10}, {x + 3, -18}, {x - 2, -26}}, 4), {.color = PAPER, .rim = 1});
    }
    icon.pop();
}

void eraser_book(Relief& icon) {
    icon.push({50, 52}, 10, 0.93f);
    draw_handbook(icon, "#5b76b8"_color);
    for (float y : {-24.f, -10.f, 4.f}) {
        icon.tint(Form::line({{-14, y}, {22, y}}, 4.5f), PAPER);
    }
    // Nested in the placement of the book, so the eraser ends up at -22 degrees and shrinks along
    // with the book. Two placements are open from here on, hence the two pops at the end.
    icon.push({12, 12}, -32);
    icon.add(Form::box({-24, -11, 48, 23}, 5), {.color = PAPER, .round = 6});
    icon.add(Form::box({-2, -11, 26, 23}, 5), {.color = "#ef7f9a"_color, .round = 6});
    icon.pop().pop();
}

void second_wind(Relief& icon) {
    icon.add(Form::oval({50, 28}, {28, 26}).cut(Form::oval({50, 28}, {23, 21})), {.color = RED, .round = 3});
    // The light is added before the body, which then covers its middle.
    icon.glow({50, 62}, 40, "#ffd27a"_color.faded(0.7f));
    icon.add(Form::box({28, 44, 44, 50}, 8), {.color = BRASS, .low = "#a86a28"_color, .round = 9, .gloss = 0.6f});
    // A bird that rises again.
    icon.add(Form::blob(
                 {{50, 84}, {38, 74}, {32, 56}, {32, 56}, {45, 64}, {50, 50}, {55, 64}, {68, 56}, {68, 56}, {62, 74}}),
             {.color = "#ff6a3d"_color, .round = 5, .rim = 1.8f});
}

void proof_disc(Relief& icon) {
    icon.add(Form::oval({50, 50}, {44, 44}).cut(Form::oval({50, 50}, {7, 7})),
             {.color = "#dfe8f2"_color, .low = "#a8b8cc"_color, .round = 5, .gloss = 0.6f});
    constexpr Color RAINBOW[]{"#ff9ab5"_color, "#ffe08a"_color, "#9be89a"_color, "#8ac8ff"_color};
    float degrees = -20;
    for (Color color : RAINBOW) {
        // Wedges at -20, 10, 40 and 70 degrees, each with a twin half a turn further, make eight
        // rays. Turning the twin about {0, 0} works because the placement puts the centre of the
        // disc there.
        icon.push({50, 50}, degrees);
        Form beam = Form::shape({{0, -9}, {11, -40}, {-11, -40}}, 1);
        icon.tint(beam, color, 2);
        icon.tint(beam.turned(180, {0, 0}), color, 2);
        icon.pop();
        degrees += 30;
    }
    // The label covers the inner ends of the rays, which begin 9 from the centre. Its hole has the
    // same radius of 7 as the disc's, so both have to change together.
    icon.add(Form::oval({50, 50}, {17, 17}).cut(Form::oval({50, 50}, {7, 7})), {.color = RED, .round = 4});
}

}  // namespace

Row surprises() {
    return {megaphone,  rocket,         lucky_box,   mystery_chest, mystery_key, gift_paper, wrapped_gift,
            choice_box, washing_powder, recipe_book, eraser_book,   second_wind, proof_disc};
}

}  // namespace assets
