/*
 * Draws icons of hats, jewels and other things to wear, with forms added from back to front. Where
 * a pattern follows a curve, such as ribs, beads or rope marks, a loop computes the places from
 * the same radii as the form beneath, so the numbers of both belong together. draw_ring serves the
 * bracelet and the belt, draw_earring both earrings, and the wings are one drawing placed twice,
 * once mirrored. The row at the end lists the functions to call.
 */
#include "assets/icons/icons.h"
#include "assets/icons/palette.h"
#include "assets/icons/parts.h"

#include <cmath>

namespace assets {
namespace {

// ---- hats

void palm_hat(Relief& icon) {
    Color palm = "#e6ca86"_color;
    icon.add(Form::line({{16, 62}, {24, 82}, {50, 94}, {76, 82}, {84, 62}}, 3.4f),
             {.color = RED, .round = 2, .rim = 1});
    icon.add(
        Form::blob({{4, 63}, {4, 63}, {27, 41}, {50, 19}, {73, 41}, {96, 63}, {96, 63}, {73, 74}, {50, 77}, {27, 74}}),
        {.color = palm, .round = 18});
    for (float x : {-34.f, -18.f, 0.f, 18.f, 34.f}) {
        // The ribs fan out from the crown, where x counts for a tenth, and end higher towards the
        // sides to follow the brim: for 34 from (53.4, 24) to (84, 67.6), for 0 straight down to
        // 73.
        icon.tint(Form::line({{50 + x * 0.1f, 24}, {50 + x, 73 - std::abs(x) * 0.16f}}, 2), palm.darkened(0.26f));
    }
    icon.tint(Form::line({{27, 46}, {50, 52}, {73, 46}}, 2.6f), WOOD);
    icon.tint(Form::line({{6, 62}, {27, 71}, {50, 74}, {73, 71}, {94, 62}}, 3), WOOD);
    icon.add(Form::oval({50, 20}, {6, 5}), {.color = WOOD});
}

void red_cap(Relief& icon) {
    icon.add(Form::blob({{36, 62}, {60, 56}, {84, 62}, {93, 74}, {80, 80}, {58, 76}, {40, 78}}),
             {.color = RED.darkened(0.18f), .round = 9});
    icon.add(Form::blob({{10, 52}, {18, 32}, {42, 20}, {70, 26}, {86, 46}, {84, 62}, {62, 62}, {40, 70}, {18, 68}}),
             {.color = RED, .round = 26});
    icon.tint(Form::line({{47, 21}, {32, 40}, {29, 68}}, 2.6f), RED.darkened(0.4f));
    icon.tint(Form::line({{47, 21}, {62, 40}, {64, 61}}, 2.6f), RED.darkened(0.4f));
    icon.add(Form::oval({47, 21}, {7, 5}), {.color = BRASS, .gloss = 0.4f});
}

void blossom_wreath(Relief& icon) {
    icon.add(Form::oval({50, 52}, {38, 29}).cut(Form::oval({50, 50}, {29, 19})), {.color = DEEP_LEAF, .round = 6});
    // The angles stand in drawing order. With y pointing down, 270 is the top, so the flower at
    // the back comes first and the one in front, at 90, last.
    for (float angle : {270.f, 215.f, 325.f, 160.f, 20.f, 125.f, 55.f, 90.f}) {
        Vec2 at = Vec2{50, 52} + Vec2{std::cos(radians(angle)) * 35, std::sin(radians(angle)) * 26};
        bool is_leaf = angle == 215 || angle == 325 || angle == 125 || angle == 55;
        if (is_leaf) {
            draw_leaf(icon, at, at + (at - Vec2{50, 52}) * 0.4f, 13, LEAF);
        }
        draw_flower(icon, at, is_leaf ? 11.f : 16.f, is_leaf ? "#ffb56b"_color : BLOSSOM, LANTERN);
    }
}

// ---- jewels

void shell_necklace(Relief& icon) {
    icon.add(Form::oval({50, 40}, {34, 33}).cut(Form::oval({50, 40}, {30.5f, 29.5f})),
             {.color = WOOD, .round = 2, .rim = 1});
    for (Vec2 bead : {Vec2{18, 31}, Vec2{20, 49}, Vec2{82, 31}, Vec2{80, 49}, Vec2{50, 9}}) {
        icon.add(Form::oval(bead, {6, 6}), {.color = TEAL, .gloss = 0.5f, .rim = 1.8f});
    }
    for (Vec2 at : {Vec2{31, 63}, Vec2{69, 63}, Vec2{50, 71}}) {
        float size = at.x == 50 ? 1.f : 0.72f;
        // Tilts the side shells towards the cord, the left one by (50 - 31) * 0.9 = 17.1 degrees
        // and the right one by -17.1. The middle shell hangs straight at full size and comes last
        // to lie over them.
        icon.push(at, (50 - at.x) * 0.9f, size);
        icon.add(Form::blob({{0, -12}, {0, -12}, {20, 0}, {22, 14}, {12, 22}, {0, 24}, {-12, 22}, {-22, 14}, {-20, 0}}),
                 {.color = "#ffe3cf"_color, .low = "#f2a58c"_color, .round = 12});
        for (float x : {-13.f, -4.5f, 4.5f, 13.f}) {
            icon.tint(Form::line({{x * 0.2f, -6}, {x, 18}}, 2), "#d9826f"_color);
        }
        icon.pop();
    }
}

// A ring seen from above, its near side low.
void draw_ring(Relief& icon, Vec2 middle, Vec2 radii, float thick, float high, const Look& look) {
    // The darker form is the inside of the far wall, seen through the opening; the second form
    // joins both ovals and cuts the opening out, which leaves the rim and the near wall. `high` is
    // added to y and so moves the near side down. The thickness counts 0.6 in y for the slanted
    // view: the bracelet's 9 gives an opening with radii 32 and 21.6. `thick` has to stay below
    // radii.x, and 0.6 of it below radii.y.
    Look inner = look;
    inner.color = look.color.darkened(0.35f);
    icon.add(
        Form::oval(middle, radii).cut(Form::oval(middle + Vec2{0, high}, {radii.x - thick, radii.y - thick * 0.6f})),
        inner);
    icon.add(Form::oval(middle + Vec2{0, high}, radii)
                 .joined(Form::oval(middle, radii))
                 .cut(Form::oval(middle, {radii.x - thick, radii.y - thick * 0.6f})),
             look);
}

void wooden_bracelet(Relief& icon) {
    draw_ring(icon, {50, 42}, {41, 27}, 9, 17, {.color = "#b3764a"_color, .round = 10, .gloss = 0.2f});
    for (float x : {-27.f, -9.f, 9.f, 27.f}) {
        // Follows the curve of the near wall. 1681 is the square of 41, the bracelet's x radius,
        // so x has to stay within 41 or the root gets a negative number. At 9 this gives about
        // 83.4, at 27 about 78.1.
        float y = 42 + 18 + std::sqrt(1 - x * x / 1681) * 24.f;
        icon.add(Form::oval({50 + x, y - 4}, {6, 6}), {.color = CREAM, .rim = 1.8f});
    }
}

void brass_ring(Relief& icon) {
    Form band = Form::oval({50, 62}, {31, 29});
    icon.add(band.cut(Form::oval({50, 61}, {20, 18})), {.color = "#f3c356"_color, .round = 7, .gloss = 0.8f});
    icon.add(Form::shape({{33, 16}, {67, 16}, {78, 28}, {50, 50}, {22, 28}}, 4),
             {.color = "#63cfc0"_color, .low = "#2b8f93"_color, .round = 9, .gloss = 0.9f});
    icon.tint(Form::shape({{38, 20}, {62, 20}, {66, 28}, {34, 28}}, 2), "#c9f5ea"_color.faded(0.8f));
    icon.add(Form::line({{32, 38}, {50, 52}, {68, 38}}, 6), {.color = "#f3c356"_color, .round = 3, .gloss = 0.6f});
}

// A dewdrop below a leaf, turned towards its ear.
void draw_earring(Relief& icon, float side) {
    // The placement mirrors the hook alone. The leaf changes sides through `side`, which has to be
    // -1 or 1, and the drop stays as it is, so its highlight is on the left for both earrings.
    icon.push({50, 0}, 0, 1, side < 0);
    icon.add(Form::oval({4, 20}, {14, 14}).cut(Form::oval({4, 20}, {9, 9})).cut(Form::box({-30, 20, 28, 30})),
             {.color = BRASS, .round = 3, .gloss = 0.7f});
    icon.pop();
    draw_leaf(icon, {50 + side * 2, 36}, {50 + side * 34, 42}, 17, LEAF);
    Form drop = Form::blob({{50, 36}, {50, 36}, {66, 58}, {71, 74}, {62, 89}, {50, 93}, {38, 89}, {29, 74}, {34, 58}});
    icon.add(drop, {.color = "#a6e3f2"_color, .low = "#4fa2d4"_color, .round = 18, .gloss = 0.8f});
    icon.lay(Form::line({{37, 76}, {39, 67}, {44, 60}}, {5, 3}), "#ffffff"_color.faded(0.9f));
    icon.add(Form::oval({50, 37}, {6, 5}), {.color = BRASS, .gloss = 0.6f, .rim = 1.6f});
}

void left_earring(Relief& icon) { draw_earring(icon, -1); }
void right_earring(Relief& icon) { draw_earring(icon, 1); }

void lucky_charm(Relief& icon) {
    icon.add(Form::oval({50, 17}, {11, 13}).cut(Form::oval({50, 17}, {7, 9})),
             {.color = PAPER, .round = 3, .rim = 1.4f});
    icon.add(Form::shape({{36, 26}, {64, 26}, {76, 40}, {76, 92}, {24, 92}, {24, 40}}, 6), {.color = RED, .round = 10});
    icon.tint(Form::shape({{32, 48}, {68, 48}, {68, 84}, {32, 84}}, 4), LANTERN);
    icon.tint(Form::shape({{35, 51}, {65, 51}, {65, 81}, {35, 81}}, 3), RED.darkened(0.25f));
    icon.add(star({50, 66}, 13, 6, 5), {.color = LANTERN, .round = 5, .rim = 1.6f});
    icon.add(Form::oval({40, 35}, {9, 6}, 24).mirrored(), {.color = PAPER, .round = 4});
    icon.add(Form::oval({50, 36}, {5, 5}), {.color = PAPER, .rim = 1.6f});
}

void rope_belt(Relief& icon) {
    draw_ring(icon, {50, 34}, {41, 22}, 8, 13, {.color = "#dcb878"_color, .round = 8});
    // Makes nine marks; steps of 9 are exact in float, so the one at 36 is not lost to rounding.
    for (float x = -36; x <= 36; x += 9) {
        float y = 34 + std::sqrt(1 - x * x / 1681) * 19.f;
        icon.tint(Form::line({{47 + x, y + 13}, {53 + x, y + 2}}, 2.4f), "#a3793f"_color);
    }
    icon.add(Form::line({{48, 62}, {40, 78}, {42, 92}}, {8, 8, 11}), {.color = "#dcb878"_color, .round = 5});
    icon.add(Form::line({{54, 62}, {63, 76}, {61, 89}}, {8, 8, 11}), {.color = "#dcb878"_color, .round = 5});
    icon.add(Form::oval({51, 60}, {12, 10}), {.color = RED});
}

void paper_wings(Relief& icon) {
    for (bool left : {true, false}) {
        icon.push({50, 50}, 0, 0.94f, left);
        std::vector<Vec2> edge{{20, -38}, {38, -30}, {46, -10}, {44, 12}, {33, 30}, {19, 38}};
        // The fan starts at the root of the wing and takes over the edge points, so that surface,
        // ribs and red rim stay in line when the edge changes.
        std::vector<Vec2> fan{{3, 4}};
        fan.insert(fan.end(), edge.begin(), edge.end());
        icon.add(Form::shape(fan, 2), {.color = PAPER, .low = "#e4d6c4"_color, .round = 4});
        // Leaves out the first and last edge points, as the sides of the fan already run there.
        for (size_t i = 1; i + 1 < edge.size(); ++i) {
            icon.tint(Form::line({{5, 4}, edge[i]}, 2.2f), "#bfae9f"_color);
        }
        icon.add(Form::line(edge, 5), {.color = RED, .round = 2, .rim = 1.4f});
        icon.pop();
    }
}

}  // namespace

Row trinkets() {
    return {palm_hat,     red_cap,       blossom_wreath, shell_necklace, wooden_bracelet, brass_ring,
            left_earring, right_earring, lucky_charm,    rope_belt,      paper_wings};
}

}  // namespace assets
