/*
 * Paints small finds, from mushroom caps and ore to a toy kite, by laying flat forms on a Relief
 * one after another. The functions share no state: each gets the icon, works in a square 100 wide
 * and high, and lays what is behind before what is in front. Where a drawing is tilted, push or
 * slanted opens a frame of its own, mostly with points around zero, and pop must close it again.
 * finds() hands the functions out as one row and calls none of them.
 */
#include "assets/icons/icons.h"
#include "assets/icons/palette.h"
#include "assets/icons/parts.h"

#include <cmath>

namespace assets {
namespace {

// ---- what creatures leave behind

void kapok_fluff(Relief& icon) {
    // Tufts and middle share these colours; just the rim changes between them.
    Look fluff{.color = "#fffdf6"_color, .low = "#e4d5dd"_color, .round = 20, .rim = 1.6f, .shadow = 0.3f};
    for (int i = 0; i < 8; ++i) {
        // Eight steps of an eighth turn close the ring. The 0.2 keeps the tufts off the axes: the
        // first lands at about {77.4, 66} instead of {78, 62}.
        float angle = 0.2f + float(i) * PI / 4;
        icon.add(Form::oval(Vec2{50, 62} + Vec2{std::cos(angle) * 28, std::sin(angle) * 20}, {16, 14}), fluff);
    }
    // The middle covers the inner parts of the tufts. With a rim of its own it would show as an
    // oval line across the fluff.
    fluff.rim = 0;
    icon.add(Form::oval({50, 61}, {32, 25}), fluff);
    icon.tint(Form::line({{34, 58}, {40, 65}, {49, 62}}, 2.8f), "#d3bfcb"_color);
    icon.tint(Form::line({{56, 74}, {64, 74}, {69, 67}}, 2.8f), "#d3bfcb"_color);
    draw_leaf(icon, {50, 40}, {82, 10}, 24, LEAF);
}

// Stalk, underside and cap must come in this order: the cap hides the top of the stalk and leaves
// the lower edge of the underside in view.
void mushroom_cap(Relief& icon) {
    icon.add(Form::blob({{38, 58}, {62, 58}, {62, 76}, {68, 90}, {50, 94}, {32, 90}, {38, 76}}),
             {.color = CREAM, .round = 14});
    icon.add(Form::oval({50, 62}, {37, 9}), {.color = "#d9b48e"_color, .round = 4});
    icon.add(
        Form::blob({{7, 58}, {12, 34}, {30, 14}, {50, 9}, {70, 14}, {88, 34}, {93, 58}, {72, 65}, {50, 67}, {28, 65}}),
        {.color = "#dd7252"_color, .round = 30});
    // Spots above 40 keep their full 8 by 6.5, the three lower ones shrink to 6.8 by about 5.5.
    for (Vec2 at : {Vec2{34, 30}, Vec2{62, 24}, Vec2{76, 46}, Vec2{48, 50}, Vec2{20, 50}}) {
        icon.tint(Form::oval(at, Vec2{8, 6.5f} * (at.y < 40 ? 1.f : 0.85f)), "#ffedd0"_color);
    }
}

void beetle_helmet(Relief& icon) {
    icon.add(Form::line({{50, 22}, {50, 9}}, 10), {.color = BRASS, .gloss = 0.5f});
    // {9, 66} and {91, 66} are named twice and so become corners. With no other point between them
    // the lower edge stays straight, where the band will lie.
    icon.add(Form::blob({{9, 66},
                         {9, 66},
                         {13, 38},
                         {31, 20},
                         {52, 16},
                         {66, 19},
                         {72, 31},
                         {83, 34},
                         {89, 48},
                         {91, 66},
                         {91, 66}}),
             {.color = "#b4c2cc"_color, .low = "#8594a6"_color, .round = 26, .gloss = 0.6f});
    icon.tint(Form::line({{71, 32}, {62, 42}, {64, 53}}, {1.5f, 3, 1.5f}), "#66748a"_color);
    icon.tint(Form::line({{74, 34}, {65, 43}, {67, 52}}, {1, 2.4f, 1}), "#e4ecf0"_color);
    icon.tint(Form::line({{50, 20}, {38, 38}, {34, 62}}, 3), "#74839a"_color);
    icon.add(Form::box({4, 60, 92, 17}, 8), {.color = "#8b9aab"_color, .round = 9, .gloss = 0.5f});
    // The rivets are 17 apart and even around 50; 68.5 is half the height of the band, 60 + 17 /
    // 2.
    for (float x : {16.f, 33.f, 50.f, 67.f, 84.f}) {
        icon.add(Form::oval({x, 68.5f}, {4.2f, 4.2f}), {.color = BRASS, .gloss = 0.6f, .rim = 1.5f});
    }
}

void flame_feather(Relief& icon) {
    // Glows before the frame is slanted, since {54, 42} is a place in the upright square.
    icon.glow({54, 42}, 42, ORANGE.faded(0.7f));
    slanted(icon, 30);
    // Goes under the vane, which ends at 34, so that the quill shows from there down to 50.
    icon.add(Form::line({{0, 50}, {0, -10}}, 5), {.color = PAPER});
    // Six doubled points make the foot, the tip at {4, -62} and two barbs on each side sharp; the
    // rest stays smooth.
    icon.add(Form::blob({{0, 34},    {0, 34},    {-13, 24},  {-24, 8}, {-24, 8}, {-18, 8}, {-27, -14}, {-27, -14},
                         {-18, -12}, {-22, -36}, {-10, -44}, {4, -62}, {4, -62}, {8, -44}, {20, -30},  {18, -10},
                         {27, -12},  {27, -12},  {20, 10},   {24, 12}, {24, 12}, {12, 26}}),
             {.color = "#ff8a3f"_color, .low = "#d2412f"_color, .round = 12});
    icon.tint(Form::blob({{0, 26}, {-12, 8}, {-10, -18}, {2, -44}, {11, -18}, {12, 8}}), LANTERN, 7);
    icon.tint(Form::line({{0, 34}, {1, -34}}, {4, 1.5f}), PAPER);
    icon.pop();
}

void lotus_leaf(Relief& icon) {
    icon.add(Form::line({{50, 52}, {56, 74}, {50, 93}}, 7), {.color = DEEP_LEAF});
    // Cuts a wedge out of the oval, with its point near the middle and its wide end well outside,
    // so that the notch is open at the edge.
    Form leaf = Form::oval({50, 44}, {45, 34}).cut(Form::shape({{50, 46}, {88, 92}, {66, 98}}));
    icon.add(leaf, {.color = "#7fbb6a"_color, .low = "#4f9260"_color, .round = 9});
    for (int i = 0; i < 9; ++i) {
        // Nine veins, 40 degrees apart, run from 100 to 420, which is 60 again. The gap left
        // between 60 and 100 is where the notch lies; other numbers would draw a vein across it.
        float angle = radians(100 + 40 * float(i));
        icon.tint(Form::line({{50, 46}, Vec2{50, 44} + Vec2{std::cos(angle) * 36, std::sin(angle) * 26}}, {3, 1.4f}),
                  "#b5dd98"_color);
    }
    icon.add(Form::oval({30, 34}, {7, 5.5f}),
             {.color = "#d8f2f5"_color, .low = "#8fcbe0"_color, .gloss = 0.9f, .rim = 1.5f});
}

void lantern_tail(Relief& icon) {
    icon.add(Form::blob({{8, 92}, {12, 64}, {30, 46}, {50, 44}, {58, 58}, {50, 78}, {30, 92}}),
             {.color = "#e88a4c"_color, .round = 18});
    // Comes after the tail, to cover its upper end. The doubled {36, 54} and {50, 70} give the
    // pale tuft two sharp ends.
    icon.add(Form::blob(
                 {{36, 54}, {36, 54}, {44, 40}, {62, 38}, {70, 50}, {60, 64}, {54, 58}, {50, 70}, {50, 70}, {44, 60}}),
             {.color = PAPER, .round = 10});
    draw_lantern(icon, {67, 31}, 27, LANTERN);
}

void lantern_paper(Relief& icon) {
    icon.push({50, 50}, 8);
    // Every corner is named twice, so the sheet keeps four pointed ends and two torn tips below,
    // with soft curves between them.
    icon.add(Form::blob({{-38, -34},
                         {-38, -34},
                         {0, -40},
                         {36, -34},
                         {36, -34},
                         {40, 0},
                         {34, 26},
                         {34, 26},
                         {20, 22},
                         {12, 36},
                         {12, 36},
                         {-6, 28},
                         {-18, 40},
                         {-18, 40},
                         {-30, 30},
                         {-42, 34},
                         {-42, 34},
                         {-36, 0}}),
             {.color = "#ffd778"_color, .low = "#f4a759"_color, .round = 7});
    // Each fold rises by 5 in the middle, as the upper edge of the sheet does by 6 or so.
    for (float y : {-20.f, -2.f, 16.f}) {
        icon.tint(Form::line({{-37, y}, {0, y - 5}, {36, y}}, 3), "#d98844"_color);
    }
    // A shy face.
    for (float x : {-13.f, 13.f}) {
        icon.tint(Form::oval({x, -9}, {3.6f, 4.6f}), INK);
        // The cheeks take their place from the eyes: 13 * 1.7 puts them 22.1 from the middle, 9
        // lower.
        icon.tint(Form::oval({x * 1.7f, 0}, {5.5f, 3.6f}), "#f08a66"_color, 3);
    }
    icon.tint(Form::line({{-5, -1}, {0, 2}, {5, -1}}, 2.6f), INK);
    icon.pop();
}

void mossy_root(Relief& icon) {
    Color bark = "#9a7256"_color;
    // The roots start thick beneath the stump and taper to 3. They come first, so that the stump
    // covers their blunt upper ends.
    icon.add(Form::line({{46, 46}, {26, 62}, {22, 80}, {9, 92}}, {18, 14, 9, 3}), {.color = bark});
    icon.add(Form::line({{54, 46}, {60, 70}, {52, 84}, {56, 96}}, {16, 12, 8, 3}), {.color = bark});
    icon.add(Form::line({{62, 42}, {80, 56}, {80, 74}, {92, 82}}, {16, 12, 8, 3}), {.color = bark});
    icon.add(Form::blob({{24, 18}, {40, 9}, {64, 10}, {78, 22}, {76, 46}, {60, 58}, {38, 58}, {24, 44}}),
             {.color = bark, .round = 16});
    // An oval less a smaller one with the same middle leaves a ring 3.5 wide; the next oval fills
    // its centre.
    icon.tint(Form::oval({54, 36}, {13, 11}).cut(Form::oval({54, 36}, {9.5f, 7.5f})), bark.darkened(0.3f));
    icon.tint(Form::oval({54, 36}, {4.5f, 3.5f}), bark.darkened(0.3f));
    // The points go over the top of the stump and come back in a zigzag, which the smooth curve
    // turns into hanging lobes. No point is doubled, or the moss would get spikes.
    icon.add(Form::blob({{18, 24},
                         {24, 10},
                         {44, 3},
                         {66, 5},
                         {82, 18},
                         {76, 26},
                         {66, 20},
                         {60, 28},
                         {50, 20},
                         {42, 30},
                         {34, 24},
                         {26, 34}}),
             {.color = "#8fbf63"_color, .round = 9});
}

// ---- raw materials

void iron_ore(Relief& icon) {
    icon.add(Form::shape({{10, 66}, {18, 34}, {42, 14}, {68, 18}, {90, 44}, {90, 74}, {66, 90}, {28, 88}}, 8),
             {.color = "#8f94a8"_color, .round = 22});
    icon.tint(Form::shape({{44, 18}, {66, 22}, {58, 46}, {36, 44}}, 4), "#b7bccb"_color);
    icon.tint(Form::shape({{62, 50}, {84, 48}, {84, 70}, {66, 80}}, 4), "#6f7388"_color);
    for (Vec2 at : {Vec2{28, 56}, Vec2{50, 66}, Vec2{71, 36}}) {
        // The corners are given relative to `at`, so one nugget serves for all three places.
        icon.add(Form::shape({at + Vec2{-8, 2}, at + Vec2{-1, -8}, at + Vec2{9, -2}, at + Vec2{4, 8}}, 2),
                 {.color = "#e29a62"_color, .gloss = 0.9f, .rim = 1.8f});
    }
}

void wood(Relief& icon) {
    // The logs are stacked in this order, with the lower right one in front. Each pass closes its
    // frame, or the next log would be shifted and turned on top of the last.
    for (Vec2 at : {Vec2{10, 6}, Vec2{-9, 24}, Vec2{12, 30}}) {
        icon.push(at, -14);
        icon.add(Form::box({12, 22, 66, 28}, 13), {.color = "#a9744c"_color, .round = 14});
        icon.tint(Form::line({{36, 31}, {58, 31}}, 2.4f), "#7d5238"_color);
        icon.tint(Form::line({{44, 41}, {72, 41}}, 2.4f), "#7d5238"_color);
        // The cut end sits at half the height of the log, 22 + 14, and is as high as the log
        // itself.
        icon.add(Form::oval({25, 36}, {11, 14}), {.color = "#f0cf9a"_color, .round = 4});
        icon.tint(Form::oval({25, 36}, {6.5f, 8.5f}).cut(Form::oval({25, 36}, {4, 6})), "#c9965c"_color);
        icon.pop();
    }
}

void silk_thread(Relief& icon) {
    slanted(icon, 38);
    icon.add(Form::blob({{-20, -40},
                         {0, -45},
                         {20, -40},
                         {24, -20},
                         {15, 0},
                         {24, 20},
                         {20, 40},
                         {0, 45},
                         {-20, 40},
                         {-24, 20},
                         {-15, 0},
                         {-24, -20}}),
             {.color = "#f7dfa4"_color, .low = "#e2ad62"_color, .round = 15, .gloss = 0.3f});
    for (float x : {-11.f, -4.f, 4.f, 11.f}) {
        // The threads follow the spool, wide at the ends and narrow at the waist: the one at 11
        // runs through 15.4, 16.5 and 8.8, inside outlines of 20, 24 and 15.
        icon.tint(Form::line({{x * 1.4f, -40}, {x * 1.5f, -20}, {x * 0.8f, 0}, {x * 1.5f, 20}, {x * 1.4f, 40}}, 2),
                  "#cf9a52"_color);
    }
    // Wraps the waist and must stay wider than it: 19 to each side against 15.
    icon.add(Form::box({-19, -8, 38, 16}, 6), {.color = PLUM, .round = 8});
    icon.pop();
}

void honey_jar(Relief& icon) {
    icon.add(Form::blob(
                 {{26, 28}, {26, 28}, {74, 28}, {74, 28}, {87, 46}, {86, 76}, {72, 93}, {28, 93}, {14, 76}, {13, 46}}),
             {.color = "#f5ac3d"_color, .low = "#d97f2a"_color, .round = 22, .gloss = 0.5f});
    icon.add(Form::box({24, 46, 52, 30}, 6), {.color = PAPER, .round = 6});
    icon.add(Form::oval({50, 62}, {11, 8}), {.color = LANTERN, .rim = 2});
    // The stripes are longer than the bee's body and are trimmed by an oval 1 smaller than it, so
    // they end in its curve and leave its edge free.
    icon.tint(Form::box({46, 50, 4, 24}).within(Form::oval({50, 62}, {10, 7})), INK);
    icon.tint(Form::box({54, 50, 4, 24}).within(Form::oval({50, 62}, {10, 7})), INK);
    icon.add(Form::oval({49, 53}, {6, 4}, -30), {.color = "#e4f3f5"_color, .rim = 1.4f});
    // Covers the flat top of the jar at 28. The lower points alternate between about 35 and 38,
    // which makes the cloth wavy.
    icon.add(
        Form::blob({{20, 30}, {22, 14}, {50, 8}, {78, 14}, {80, 30}, {86, 38}, {68, 35}, {50, 39}, {32, 35}, {14, 38}}),
        {.color = RED, .round = 12});
    icon.add(Form::line({{22, 28}, {50, 32}, {78, 28}}, 4.5f), {.color = CREAM, .rim = 1.4f});
}

void fish(Relief& icon) {
    icon.push({50, 50}, -20, 0.93f);
    // Tail and fins come before the body, which then hides where they are attached.
    icon.add(Form::blob({{26, 0}, {26, 0}, {48, -24}, {48, -24}, {42, 0}, {48, 24}, {48, 24}}),
             {.color = "#e38450"_color, .round = 8});
    icon.add(Form::blob({{-10, -22}, {-10, -22}, {8, -40}, {24, -36}, {22, -14}, {22, -14}}),
             {.color = "#e38450"_color, .round = 7});
    icon.add(Form::blob({{-8, 20}, {-8, 20}, {4, 36}, {14, 33}, {12, 16}, {12, 16}}),
             {.color = "#e38450"_color, .round = 6});
    icon.add(Form::blob({{-48, 2}, {-36, -16}, {-10, -27}, {14, -20}, {33, 0}, {14, 19}, {-10, 25}, {-36, 16}}),
             {.color = "#c9dadb"_color, .low = "#8fb2b8"_color, .round = 20, .gloss = 0.4f});
    for (Vec2 at : {Vec2{-10, -10}, Vec2{-10, 4}, Vec2{4, -14}, Vec2{4, 0}, Vec2{4, 12}, Vec2{17, -6}, Vec2{17, 6}}) {
        // An oval less its copy 2.6 further left leaves a thin crescent on the right, so the
        // scales bulge towards the tail.
        icon.tint(Form::oval(at, {6, 6}).cut(Form::oval(at - Vec2{2.6f, 0}, {6, 6})), "#7396a0"_color);
    }
    icon.tint(Form::line({{-22, -16}, {-17, 0}, {-22, 14}}, 2.6f), "#7396a0"_color);
    icon.add(Form::oval({-33, -4}, {5.5f, 5.5f}), {.color = PAPER, .rim = 1});
    icon.lay(Form::oval({-33.5f, -4}, {2.8f, 3}), INK);
    icon.pop();
}

void toy_kite(Relief& icon) {
    // The string is drawn upright before the kite, which covers its upper end.
    icon.add(Form::line({{40, 70}, {50, 82}, {66, 82}, {78, 92}}, 3), {.color = PAPER, .rim = 0});
    icon.push({46, 42}, 14);
    draw_kite(icon, {0, 0}, 41, TEAL, "#ffd778"_color);
    for (float x : {-12.f, 12.f}) {
        icon.tint(Form::oval({x, -2}, {3.6f, 4.6f}), INK);
    }
    icon.tint(Form::line({{-7, 9}, {0, 13}, {7, 9}}, 3), INK);
    icon.pop();
    for (Vec2 at : {Vec2{54, 82}, Vec2{74, 88}}) {
        // The corners are named crosswise on purpose: two edges meet in `at` and leave a triangle
        // on each side, a bow. Named in turn around the edge they would give a plain rectangle.
        icon.add(Form::shape({at + Vec2{-9, -6}, at + Vec2{9, 6}, at + Vec2{9, -6}, at + Vec2{-9, 6}}),
                 {.color = RED, .round = 4, .rim = 1.6f});
    }
}

}  // namespace

Row finds() {
    // This order is the order on the sheet, so a new icon in between moves those after it.
    return {kapok_fluff, mushroom_cap, beetle_helmet, flame_feather, lotus_leaf, lantern_tail, lantern_paper,
            mossy_root,  iron_ore,     wood,          silk_thread,   honey_jar,  fish,         toy_kite};
}

}  // namespace assets
