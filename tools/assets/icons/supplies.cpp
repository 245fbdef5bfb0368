/*
 * Draws icons of drinks, meals, travel, boxes and things of paper or cloth, each as a pile of
 * forms in which later ones lie over earlier ones. Some drawings use canvas coordinates of roughly
 * 0 to 100 directly, others open a placement with push and draw around its origin until pop.
 * Helpers do the repeated work: fill_glass for the vessels with a drink, draw_box for the two
 * boxes. The row at the end lists the functions, and calling one draws one icon.
 */
#include "assets/icons/icons.h"
#include "assets/icons/palette.h"
#include "assets/icons/parts.h"

namespace assets {
namespace {

// ---- drinks

constexpr Color ROSELLE = "#ea5547"_color, PEA_FLOWER = "#5b83e6"_color, PANDAN = "#8fce5a"_color;

// Glass with a drink that reaches up to `level`.
void fill_glass(Relief& icon, const Form& glass, Color drink, float level, float wall = 5) {
    icon.add(glass, {.color = "#ecf7f1"_color, .low = "#b4d3d0"_color, .round = 9});
    // Shrinks the glass by the wall on all sides, then keeps what lies at or below `level`. As y
    // points down, a smaller level means a fuller glass: the small bottle ends at 92, so with a
    // wall of 5 and a level of 56 its drink fills 56 to 87. The box spans x 0 to 100, so the glass
    // has to be given in canvas coordinates.
    Form inside = glass.grown(-wall).within(Form::box({0, level, 100, 100}));
    icon.add(inside, {.color = drink, .round = 12, .rim = 1.5f});
    icon.tint(inside.within(Form::box({0, level, 100, 5})), drink.lightened(0.45f));
}

void small_bottle(Relief& icon, Color drink) {
    icon.add(Form::box({42, 12, 16, 18}, 5), {.color = WOOD, .round = 6});
    fill_glass(icon, Form::oval({50, 66}, {27, 26}).joined(Form::box({41, 26, 18, 30}, 4), 12), drink, 56);
    icon.add(Form::box({36, 26, 28, 9}, 4.5f), {.color = PAPER, .round = 4});
    icon.lay(Form::line({{32, 65}, {34, 57}, {40, 51}}, {5, 3}), "#ffffff"_color.faded(0.9f));
}

void large_bottle(Relief& icon, Color drink) {
    icon.add(Form::box({40, 3, 20, 18}, 5), {.color = RED, .round = 7});
    Form glass = Form::blob({{42, 14},
                             {42, 14},
                             {58, 14},
                             {58, 14},
                             {60, 28},
                             {78, 42},
                             {81, 62},
                             {79, 92},
                             {70, 96},
                             {30, 96},
                             {21, 92},
                             {19, 62},
                             {22, 42},
                             {40, 28}});
    fill_glass(icon, glass, drink, 36);
    icon.add(Form::box({36, 16, 28, 8}, 4), {.color = PAPER, .round = 4});
    icon.add(Form::box({21, 54, 58, 26}, 3), {.color = PAPER, .round = 5, .rim = 1.8f});
    // The label hides much of the drink, so the star on it repeats the drink's colour.
    icon.add(star({50, 67}, 11, 5, 5), {.color = drink, .round = 4, .rim = 1.5f});
    icon.lay(Form::line({{27, 51}, {30, 46}, {36, 41}}, {5, 3}), "#ffffff"_color.faded(0.9f));
}

// These wrappers fix the colour, because the functions in the row take the icon as their one
// parameter.
void small_red(Relief& icon) { small_bottle(icon, ROSELLE); }
void large_red(Relief& icon) { large_bottle(icon, ROSELLE); }
void small_blue(Relief& icon) { small_bottle(icon, PEA_FLOWER); }
void large_blue(Relief& icon) { large_bottle(icon, PEA_FLOWER); }

void iced_drink(Relief& icon) {
    // The straw goes in before the glass, which then covers its lower end and leaves the part
    // above the rim at 24 in view.
    icon.add(Form::line({{50, 52}, {64, 8}, {82, 6}}, 7), {.color = RED, .round = 4});
    fill_glass(icon, Form::shape({{20, 24}, {80, 24}, {72, 94}, {28, 94}}, 8), PANDAN, 36);
    for (Vec2 ice : {Vec2{38, 46}, Vec2{58, 50}, Vec2{46, 66}}) {
        // The cube is turned around the origin first and moved afterwards; the other order would
        // swing it away from its place. Taking the angle from x gives each cube its own tilt: 114,
        // 174 and 138 degrees.
        icon.add(Form::box({-8, -8, 16, 16}, 4).turned(ice.x * 3, {0, 0}).moved(ice),
                 {.color = "#dcf5c8"_color, .round = 5, .rim = 1.5f, .shadow = 0.4f});
    }
    icon.lay(Form::line({{30, 44}, {34, 84}}, {5, 3}), "#ffffff"_color.faded(0.7f));
}

// ---- meals

void noodle_bowl(Relief& icon) {
    for (float x : {34.f, 50.f}) {
        icon.lay(Form::line({{x, 30}, {x + 5, 22}, {x - 2, 13}, {x + 4, 4}}, {7, 6, 3}), PAPER.faded(0.55f), 5);
    }
    // The sticks start inside the bowl and are drawn before it, so that bowl and rim hide their
    // lower ends.
    icon.add(Form::line({{58, 46}, {92, 10}}, 5), {.color = DARK_WOOD});
    icon.add(Form::line({{66, 48}, {96, 20}}, 5), {.color = DARK_WOOD});
    icon.add(Form::box({32, 82, 36, 12}, 4), {.color = RED.darkened(0.2f)});
    icon.add(Form::blob({{7, 46}, {7, 46}, {93, 46}, {93, 46}, {86, 70}, {68, 88}, {50, 90}, {32, 88}, {14, 70}}),
             {.color = RED, .round = 22});
    icon.tint(Form::line({{13, 64}, {32, 72}, {50, 74}, {68, 72}, {87, 64}}, 5), PAPER);
    icon.add(Form::oval({50, 46}, {44, 16}), {.color = PAPER, .round = 5});
    icon.add(Form::oval({50, 47}, {37, 11.5f}), {.color = "#e8a24c"_color, .round = 4});
    for (float y : {41.f, 47.f, 53.f}) {
        icon.tint(Form::line({{20, y + 2}, {30, y - 2}, {42, y + 2}, {54, y - 1}}, 3), "#ffe7a6"_color);
    }
    for (Vec2 at : {Vec2{62, 41}, Vec2{74, 46}, Vec2{60, 51}}) {
        icon.add(Form::oval(at, {8.5f, 7}), {.color = "#b9785a"_color, .rim = 1.6f});
    }
    icon.add(Form::oval({36, 42}, {5, 3}), {.color = LEAF, .rim = 1});
}

// Three tins in a frame, as one carries lunch to the field.
void lunch_box(Relief& icon) {
    icon.add(Form::line({{17, 88}, {15, 40}, {22, 14}, {50, 7}, {78, 14}, {85, 40}, {83, 88}}, 6),
             {.color = SILVER, .round = 3, .gloss = 0.5f});
    icon.add(Form::box({37, 3, 26, 10}, 5), {.color = WOOD});
    int tin = 0;
    // Stacked from the bottom up: the tins are 24 tall but 21 apart, so an upper one covers the
    // top 3 units of the one below.
    for (float y : {72.f, 51.f, 30.f}) {
        // The counter gives green, paper, green, which puts the flower drawn at the end on the
        // pale middle tin.
        icon.add(Form::box({20, y, 60, 24}, 7),
                 {.color = tin++ % 2 ? PAPER : "#5fb3a6"_color, .round = 12, .gloss = 0.3f});
        icon.add(Form::box({18, y - 1, 64, 7}, 3.5f), {.color = SILVER, .round = 3, .gloss = 0.4f});
    }
    icon.add(Form::blob({{20, 30}, {30, 22}, {50, 19}, {70, 22}, {80, 30}, {50, 34}}),
             {.color = "#5fb3a6"_color, .round = 9, .gloss = 0.3f});
    draw_flower(icon, {50, 64}, 10, BLOSSOM, LANTERN);
}

// ---- journeys

void return_kite(Relief& icon) {
    Color way = "#8fd3f0"_color;
    // The last cut takes away the quarter right of 50 and above 54, leaving three quarters of a
    // ring. The base of the arrowhead at 48 overlaps the open end by 2, so the two join without a
    // gap.
    icon.add(Form::oval({50, 54}, {42, 42}).cut(Form::oval({50, 54}, {33, 33})).cut(Form::box({50, 0, 60, 54})),
             {.color = way, .round = 5, .rim = 2});
    icon.add(Form::shape({{48, 2}, {67, 16}, {48, 31}}, 3), {.color = way, .round = 5, .rim = 2});
    icon.push({54, 52}, 22);
    draw_kite(icon, {0, 0}, 37, RED, LANTERN);
    icon.pop();
}

void travel_ticket(Relief& icon) {
    icon.push({50, 50}, -18, 0.92f);
    Form paper = Form::box({-45, -26, 90, 52}, 6).cut(Form::oval({-45, 0}, {8, 8})).cut(Form::oval({45, 0}, {8, 8}));
    icon.add(paper, {.color = "#ffd98a"_color, .round = 4});
    // Divides the ticket at x 20: the truck keeps to the left and ends at 13, the printed lines
    // start at 27 on the right.
    icon.tint(Form::line({{20, -24}, {20, 24}}, 2), ORANGE.darkened(0.2f));
    // The truck with two benches that goes to the market.
    icon.add(Form::shape({{-34, -14}, {-6, -14}, {-6, 8}, {-34, 8}}, 4), {.color = TEAL, .round = 5, .rim = 2});
    icon.add(Form::shape({{-8, -8}, {4, -8}, {13, 2}, {13, 8}, {-8, 8}}, 4), {.color = RED, .round = 5, .rim = 2});
    icon.tint(Form::box({-30, -9, 20, 8}, 2), GLOW);
    for (float x : {-24.f, 3.f}) {
        icon.add(Form::oval({x, 10}, {6, 6}), {.color = INK.lightened(0.15f), .rim = 1});
    }
    for (float y : {-13.f, 0.f, 13.f}) {
        icon.tint(Form::line({{27, y}, {36, y}}, 3.4f), ORANGE.darkened(0.25f));
    }
    icon.pop();
}

// ---- boxes, seen slightly from above

void draw_box(Relief& icon, Color front, Color top) {
    icon.add(Form::shape({{14, 38}, {86, 38}, {82, 94}, {18, 94}}, 5), {.color = front, .round = 8});
    // The lid is wider than the front, 8 to 92 against 14 to 86, and comes second to cover its
    // upper edge. Both callers place their bands and stripes by the lid's lower edge at 50, so a
    // change here moves them out of line.
    icon.add(Form::shape({{20, 20}, {80, 20}, {92, 40}, {92, 50}, {8, 50}, {8, 40}}, 4), {.color = top, .round = 6});
    icon.tint(Form::shape({{22, 23}, {78, 23}, {88, 39}, {12, 39}}, 3), top.lightened(0.18f));
}

void gift_box(Relief& icon) {
    draw_box(icon, TEAL, TEAL);
    icon.add(Form::box({42, 48, 16, 46}, 2), {.color = LANTERN, .round = 4, .rim = 2});
    // The ribbon widens from 14 to 20 units towards the viewer, as the lid does, and overlaps the
    // band on the front by 2 at the fold.
    icon.add(Form::shape({{43, 20}, {57, 20}, {60, 50}, {40, 50}}, 1), {.color = LANTERN, .round = 4, .rim = 2});
    // The points describe the left loop alone; mirrored() supplies the right one.
    icon.add(Form::blob({{50, 24}, {50, 24}, {36, 6}, {20, 5}, {18, 18}, {30, 27}}).mirrored(),
             {.color = BLOSSOM, .round = 8});
    icon.add(Form::oval({50, 23}, {8, 7}), {.color = BLOSSOM});
}

void surprise_box(Relief& icon) {
    draw_box(icon, PLUM, ORANGE);
    for (float x : {22.f, 66.f}) {
        icon.tint(Form::shape({{x, 51}, {x + 11, 51}, {x + 10.5f, 92}, {x + 1, 92}}), "#a870a0"_color);
    }
    icon.add(Form::line({{36, 50}, {42, 39}, {54, 37}, {63, 46}, {58, 57}, {50, 63}, {50, 70}}, 9),
             {.color = GLOW, .round = 5});
    icon.add(Form::oval({50, 83}, {6, 6}), {.color = GLOW});
}

// ---- paper and cloth

void skill_book(Relief& icon) {
    icon.push({50, 52}, -12, 0.93f);
    // Back cover, pages, front cover and spine follow each other, each a little shifted, so that
    // the pages peek out 2 units to the right of the front cover and 3 below it.
    icon.add(Form::box({-34, -38, 72, 82}, 5), {.color = RED.darkened(0.25f), .round = 6});
    icon.add(Form::box({-30, -36, 66, 76}, 3), {.color = PAPER, .round = 4});
    icon.add(Form::box({-36, -43, 70, 80}, 5), {.color = RED, .round = 7});
    icon.add(Form::box({-36, -43, 13, 80}, 4), {.color = RED.darkened(0.25f), .round = 6});
    // A knee that flies.
    icon.add(Form::oval({6, -4}, {20, 20}), {.color = LANTERN, .round = 4, .rim = 2});
    icon.add(Form::line({{-6, 6}, {10, -10}, {14, 8}}, {9, 9, 7}), {.color = RED, .round = 5, .rim = 1.6f});
    for (float y : {-34.f, 26.f}) {
        icon.tint(Form::line({{-14, y}, {27, y}}, 3.4f), LANTERN);
    }
    icon.pop();
}

void cloth_bag(Relief& icon) {
    icon.add(Form::blob({{38, 30}, {30, 14}, {40, 9}, {50, 14}, {61, 8}, {70, 15}, {62, 30}}),
             {.color = "#dcb98a"_color, .round = 8});
    icon.add(Form::blob({{40, 28}, {60, 28}, {80, 50}, {86, 74}, {74, 92}, {50, 95}, {26, 92}, {14, 74}, {20, 50}}),
             {.color = "#e8c796"_color, .round = 26});
    icon.add(Form::line({{36, 31}, {50, 34}, {64, 31}}, 8), {.color = RED, .round = 4});
    icon.add(Form::line({{58, 34}, {68, 44}, {66, 54}}, {5, 5, 7}), {.color = RED, .round = 3});
    icon.tint(Form::line({{36, 44}, {28, 60}}, 2.6f), "#b98f5c"_color);
    icon.tint(Form::line({{50, 44}, {49, 58}}, 2.6f), "#b98f5c"_color);
}

void letter(Relief& icon) {
    icon.push({50, 52}, -8);
    icon.add(Form::box({-42, -28, 84, 58}, 5), {.color = PAPER, .round = 5});
    icon.tint(Form::line({{-40, 27}, {-10, 0}}, 2.4f), "#cfb78e"_color);
    icon.tint(Form::line({{40, 27}, {10, 0}}, 2.4f), "#cfb78e"_color);
    // The flap comes after the two seams and covers their upper ends; the seal then covers the tip
    // of the flap at 10.
    icon.add(Form::shape({{-41, -27}, {41, -27}, {0, 10}}, 6), {.color = "#fff3d6"_color, .round = 5});
    icon.add(Form::oval({0, 4}, {11, 11}), {.color = RED, .gloss = 0.3f});
    icon.tint(star({0, 4}, 6, 3, 5), "#f6a58c"_color);
    icon.pop();
}

}  // namespace

Row supplies() {
    return {small_red,   large_red,     small_blue, large_blue,   iced_drink, noodle_bowl, lunch_box,
            return_kite, travel_ticket, gift_box,   surprise_box, skill_book, cloth_bag,   letter};
}

}  // namespace assets
