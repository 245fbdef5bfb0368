/*
 * Paints pet cards, food, pet wear, riding things and garden plants, and returns them as one row
 * of drawing functions. Most icons are stacked from the back to the front, so that a later form
 * hides the joints and cut ends of earlier ones. Things that repeat or lie at an angle are drawn
 * around the origin of a pushed frame, and the frame is popped before the next one or before
 * upright parts. Leaves and blossoms come from shared helpers.
 */
#include "assets/icons/icons.h"
#include "assets/icons/palette.h"
#include "assets/icons/parts.h"

namespace assets {
namespace {

// ---- for a pet

// An elephant calf with ears of lotus leaves.
void draw_calf_card(Relief& icon, Color frame, Color sky, Color hide, Color leaves) {
    // The whole card is drawn around (0, 0) and tilted once. That is why the ears are mirrored
    // about 0 and not about the usual 50.
    icon.push({50, 50}, 7);
    icon.add(Form::box({-34, -45, 68, 90}, 8), {.color = frame, .round = 6});
    icon.add(Form::box({-28, -39, 56, 78}, 5), {.color = sky, .low = sky.darkened(0.15f), .round = 4, .rim = 2});
    icon.add(Form::oval({17, -10}, {15, 17}).mirrored(0), {.color = leaves, .round = 8});
    icon.add(Form::oval({0, -8}, {18, 19}), {.color = hide});
    // The trunk comes after the ears and the head, starts on the face, and thins from 13 to 7
    // towards its curled tip.
    icon.add(Form::line({{0, 2}, {1, 18}, {-4, 27}, {-13, 25}}, {13, 11, 9, 7}), {.color = hide, .round = 6});
    for (float x : {-8.f, 8.f}) {
        icon.tint(Form::oval({x, -8}, {2.7f, 3.5f}), INK);
    }
    icon.pop();
}

// The two cards differ in their four colours alone, so a change to the drawing reaches both.
void pet_card(Relief& icon) { draw_calf_card(icon, LANTERN, "#bfe3d4"_color, "#b3a3c4"_color, "#7fb769"_color); }
void white_pet_card(Relief& icon) { draw_calf_card(icon, PLUM, "#5a4f94"_color, "#fff2ea"_color, "#f2a0b8"_color); }

void corn_tin(Relief& icon) {
    icon.add(Form::box({18, 22, 64, 70}, 9),
             {.color = "#5fa85a"_color, .low = "#3a7a48"_color, .round = 18, .gloss = 0.4f});
    icon.add(Form::oval({50, 24}, {32, 12}), {.color = SILVER, .round = 4, .gloss = 0.6f});
    // The smaller oval is cut out of the larger one, which leaves a pull ring with the lid showing
    // through.
    icon.add(Form::oval({50, 18}, {12, 6}).cut(Form::oval({50, 18}, {7, 3})),
             {.color = SILVER, .round = 2, .gloss = 0.4f});
    icon.add(Form::oval({50, 62}, {13, 23}, 24), {.color = "#ffd84f"_color, .low = "#eba936"_color, .round = 12});
    // The same angle and middle as the cob above, so that the lines run along it. Change both
    // together.
    icon.push({50, 62}, 24);
    for (float x : {-6.f, 0.f, 6.f}) {
        icon.tint(Form::line({{x, -18}, {x, 18}}, 1.8f), "#d08f2a"_color);
    }
    icon.pop();
    // The husk leaves are added after the cob, as they wrap its lower end.
    draw_leaf(icon, {42, 84}, {28, 50}, 13, "#a8d878"_color);
    draw_leaf(icon, {46, 86}, {72, 66}, 13, "#c4e890"_color);
}

void bananas(Relief& icon) {
    // Each banana starts at the origin of its frame, so all three fan out from the one point (53,
    // 17). The stem is drawn last and covers where they meet.
    for (float degrees : {34.f, 4.f, -26.f}) {
        icon.push({53, 17}, degrees, 0.93f);
        icon.add(Form::line({{0, 0}, {-8, 18}, {-9, 40}, {2, 62}, {14, 71}}, {8, 18, 22, 17, 5}),
                 {.color = "#ffd65c"_color, .low = "#eba936"_color});
        icon.tint(Form::line({{-3, 14}, {-3, 38}, {6, 56}}, 2), "#d99a35"_color);
        icon.add(Form::oval({14, 71}, {4, 4}), {.color = DARK_WOOD, .rim = 1});
        icon.pop();
    }
    icon.add(Form::line({{53, 23}, {56, 9}}, 12), {.color = "#a7b04a"_color});
}

void sugar_cane(Relief& icon) {
    // The middle cane stands last in the list to lie over the others, and its x of 0 also picks
    // the brighter colour.
    for (Vec2 at : {Vec2{-15, -6}, Vec2{15, 6}, Vec2{0, 0}}) {
        icon.push(Vec2{48, 52} + at, 42, 0.92f);
        Color cane = at.x == 0 ? "#b9c765"_color : "#a0ae55"_color;
        icon.add(Form::box({-8, -46, 16, 92}, 5), {.color = cane, .round = 8});
        for (float y : {-30.f, -8.f, 26.f}) {
            // The joints are 19 wide on a cane of 16, so they stick out by 1.5 on either side.
            icon.add(Form::box({-9.5f, y, 19, 6}, 3), {.color = "#8a5c7c"_color, .round = 3});
        }
        icon.add(Form::oval({0, -45}, {7.5f, 4}), {.color = "#f4f0c2"_color, .round = 3, .rim = 1.6f});
        icon.pop();
    }
    // Turned by the same 42 degrees as the canes, so the band lies straight across them. It goes
    // on last to hold all three.
    icon.push({48, 52}, 42);
    icon.add(Form::box({-28, 2, 56, 14}, 6), {.color = RED, .round = 6});
    icon.pop();
}

void fruit_basket(Relief& icon) {
    // An oval ring 7 thick, cut off below y 56, leaves only the arch of the handle. It comes first
    // so that the fruit stands before it.
    icon.add(Form::oval({50, 50}, {36, 44}).cut(Form::oval({50, 50}, {29, 37})).cut(Form::box({0, 56, 100, 50})),
             {.color = WOOD, .round = 4});
    icon.add(Form::oval({30, 48}, {16, 15}), {.color = "#ef8f3f"_color, .gloss = 0.3f});
    icon.add(Form::oval({70, 49}, {16, 15}), {.color = "#d8536a"_color, .gloss = 0.3f});
    icon.add(Form::line({{40, 26}, {52, 34}, {62, 50}}, {7, 15, 12}), {.color = "#ffd65c"_color});
    icon.add(Form::oval({48, 50}, {15, 14}), {.color = "#9bc456"_color, .gloss = 0.3f});
    // The basket starts at y 56 and hides the lower part of the fruit, which reaches below that.
    icon.add(Form::shape({{10, 56}, {90, 56}, {78, 94}, {22, 94}}, 9), {.color = "#d9a566"_color, .round = 14});
    for (float x : {27.f, 42.f, 57.f, 72.f}) {
        // The slats lean inwards with the sides of the basket: one that starts at x 27 ends at
        // about 31.
        icon.tint(Form::line({{x, 66}, {50 + (x - 50) * 0.82f, 91}}, 3), "#a8733f"_color);
    }
    icon.tint(Form::line({{17, 78}, {83, 78}}, 3), "#a8733f"_color);
    // The rim goes on last, over the cut ends of the handle and the upper edge of the basket.
    icon.add(Form::box({6, 53, 88, 11}, 5.5f), {.color = "#c48c50"_color, .round = 5});
}

void pet_scarf(Relief& icon) {
    Color wool = "#f2b544"_color;
    icon.add(Form::line({{56, 44}, {66, 66}, {64, 86}}, {17, 20, 22}), {.color = wool.darkened(0.08f), .round = 8});
    icon.add(Form::line({{48, 46}, {36, 64}, {34, 80}}, {17, 20, 22}), {.color = wool, .round = 8});
    for (float y : {70.f, 80.f}) {
        icon.tint(Form::line({{24, y - 2}, {45, y + 2}}, 3.4f), RED);
        icon.tint(Form::line({{54, y + 4}, {75, y + 4}}, 3.4f), RED);
    }
    // The opening lies higher than the loop's own middle, so the wool is 4 thick at the back and
    // 18 at the front.
    icon.add(Form::oval({50, 30}, {40, 21}).cut(Form::oval({50, 23}, {25, 10})), {.color = wool, .round = 10});
    icon.tint(Form::line({{15, 34}, {30, 43}, {50, 46.5f}, {70, 43}, {85, 34}}, 3), "#c98a2c"_color);
    // The knot hides where both hanging ends begin.
    icon.add(Form::box({39, 36, 24, 20}, 8), {.color = wool, .round = 9});
}

void pet_blossom(Relief& icon) {
    draw_leaf(icon, {44, 58}, {8, 84}, 26, LEAF);
    draw_leaf(icon, {58, 60}, {90, 88}, 26, DEEP_LEAF);
    draw_flower(icon, {50, 44}, 40, "#ff9f8a"_color, LANTERN);
    // Five marks a fifth of a turn apart, from 13 to 24 away from the flower's middle. That middle
    // is given twice and must stay the same.
    for (int i = 0; i < 5; ++i) {
        icon.push({50, 44}, 72 * float(i));
        icon.tint(Form::line({{0, -13}, {0, -24}}, {5, 2}), "#d9485a"_color);
        icon.pop();
    }
}

// ---- to ride

void scooter_key(Relief& icon) {
    icon.add(Form::oval({30, 30}, {20, 20}).cut(Form::oval({30, 30}, {14, 14})),
             {.color = SILVER, .round = 3, .gloss = 0.7f});
    // The key is drawn upright and turned here. Its grip comes last, to cover the top of the shaft
    // between y 20 and 26.
    icon.push({38, 38}, -45);
    icon.add(Form::box({-5, 20, 10, 50}, 3), {.color = "#f0bd55"_color, .gloss = 0.7f});
    icon.add(Form::box({0, 48, 15, 8}, 2), {.color = "#f0bd55"_color, .gloss = 0.6f});
    icon.add(Form::box({0, 60, 12, 8}, 2), {.color = "#f0bd55"_color, .gloss = 0.6f});
    icon.add(Form::box({-15, -2, 30, 28}, 10), {.color = TEAL, .round = 11, .gloss = 0.4f});
    icon.pop();
    // A little scooter swings from the ring.
    icon.add(Form::line({{26, 49}, {24, 62}}, 3), {.color = SILVER, .rim = 0.8f});
    icon.add(Form::oval({12, 86}, {8, 8}), {.color = INK.lightened(0.2f), .rim = 1.4f});
    icon.add(Form::oval({40, 86}, {8, 8}), {.color = INK.lightened(0.2f), .rim = 1.4f});
    // The body is drawn after both wheels and covers their upper parts.
    icon.add(Form::blob({{4, 74}, {18, 70}, {27, 80}, {33, 78}, {34, 62}, {42, 62}, {46, 82}, {30, 88}, {12, 86}}),
             {.color = PAPER, .round = 7});
    icon.tint(Form::line({{10, 77}, {20, 76}, {27, 84}, {38, 83}}, 3.6f), TEAL);
}

void leaf_board(Relief& icon) {
    // Laid before the push, so the light below the board stays level while the board tilts.
    icon.lay(Form::oval({48, 88}, {32, 5}), "#9fe3d6"_color.faded(0.7f), 6);
    icon.push({48, 56}, -16, 0.92f);
    icon.add(Form::blob({{-46, 4},
                         {-30, -12},
                         {0, -17},
                         {30, -14},
                         {42, -26},
                         {34, -36},
                         {24, -30},
                         {24, -30},
                         {32, -46},
                         {50, -38},
                         {52, -18},
                         {40, 4},
                         {12, 18},
                         {-22, 18}}),
             {.color = "#7fd4b8"_color, .low = "#35897f"_color, .round = 12});
    icon.tint(Form::line({{-46, 4}, {-22, 17}, {12, 17}, {40, 3}, {52, -20}, {48, -38}, {33, -45}}, 5),
              "#f08fae"_color);
    icon.tint(Form::line({{-38, 4}, {0, 0}, {34, -7}, {46, -24}}, 3.4f), "#d9f2d0"_color);
    // Each turn draws a pair of veins from one point on the middle rib: for -22 they end at (-12,
    // -10) and (-10, 12).
    for (float x : {-22.f, -4.f, 14.f}) {
        icon.tint(Form::line({{x, 2}, {x + 10, -10}}, 2.4f), "#d9f2d0"_color);
        icon.tint(Form::line({{x, 2}, {x + 12, 12}}, 2.4f), "#d9f2d0"_color);
    }
    icon.pop();
}

// ---- from the garden

void bamboo_shoot(Relief& icon) {
    icon.push({49, 51}, 12, 0.92f);
    // The pale foot goes first and reaches y 47. The lowest sheath ends at y 41, so a strip of the
    // foot stays in sight.
    icon.add(Form::oval({0, 36}, {28, 11}), {.color = "#f8e9ba"_color, .round = 5});
    // Sheaths, each around the ones above it, with their tips left and right in turn.
    icon.add(Form::blob({{0, -52}, {0, -52}, {12, -26}, {18, 0}, {0, 8}, {-18, 0}, {-12, -26}}),
             {.color = "#b9c268"_color, .round = 16});
    icon.add(Form::blob({{-9, -32}, {-9, -32}, {8, -12}, {22, -2}, {25, 18}, {0, 26}, {-25, 18}, {-20, -8}}),
             {.color = "#d3b16a"_color, .round = 20});
    icon.add(
        Form::blob(
            {{11, -12}, {11, -12}, {25, 8}, {29, 34}, {29, 34}, {0, 41}, {-29, 34}, {-29, 34}, {-26, 12}, {-8, 6}}),
        {.color = "#b48a4b"_color, .round = 22});
    icon.pop();
}

void tea_leaves(Relief& icon) {
    // The stem is first, then the lower pair of leaves, the upper pair and the bud, each in paler
    // greens and over the joint of those before.
    icon.add(Form::line({{50, 94}, {52, 70}, {50, 48}}, 6), {.color = DEEP_LEAF});
    draw_leaf(icon, {50, 74}, {90, 50}, 28, "#6fa653"_color);
    draw_leaf(icon, {50, 78}, {8, 56}, 28, "#5d9850"_color);
    draw_leaf(icon, {50, 52}, {75, 14}, 24, "#95c862"_color);
    draw_leaf(icon, {50, 52}, {26, 16}, 24, "#84ba5a"_color);
    draw_leaf(icon, {50, 50}, {50, 6}, 15, "#c4e286"_color);
}

}  // namespace

// The order of the row is set here and not by where the functions stand: the white card and the
// tin close the row, away from the other things for pets.
Row companions() {
    return {pet_card,    bananas,    sugar_cane,   fruit_basket, pet_scarf,      pet_blossom,
            scooter_key, leaf_board, bamboo_shoot, tea_leaves,   white_pet_card, corn_tin};
}

}  // namespace assets
