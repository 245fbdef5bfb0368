/*
 * Draws the large weapons in pairs or fours that share helpers: swords a grip, gloves a mitt, and
 * bows, staffs, mallets and popguns their main parts. A weapon picks colours, calls its helper and
 * adds what sets it apart, often on top of the helper's pieces. Most are drawn upright or level
 * around zero in a tilted frame. Some helpers expect that frame to be open already, while draw_bow
 * and draw_mallet open it themselves and leave the pop to their caller.
 */
#include "assets/icons/icons.h"
#include "assets/icons/palette.h"
#include "assets/icons/parts.h"

namespace assets {
namespace {

// ---- swords

void draw_grip(Relief& icon, Color cloth, Color knob) {
    // Expects the sword's frame, with the blade pointing up to negative y and 0 as its middle
    // line. The grip starts at 20 and overlaps the foot of the blade, so callers add the guard
    // afterwards to hide the joint.
    icon.add(Form::box({-7, 20, 14, 36}, 5), {.color = cloth, .round = 7});
    for (float y : {30.f, 38.f, 46.f}) {
        // Rises by 6 from left to right, like a wound band, in a darker tone of whatever cloth is
        // given.
        icon.tint(Form::line({{-7, y + 3}, {7, y - 3}}, 3), cloth.darkened(0.35f));
    }
    icon.add(Form::oval({0, 57}, {9.5f, 8}), {.color = knob, .gloss = 0.4f});
}

// Blade, grain, grip and guard go on from back to front. The guard spans 14 to 25 and so covers
// both the foot of the blade at 24 and the start of the grip at 20.
void practice_sword(Relief& icon) {
    slanted(icon);
    icon.add(Form::shape({{-10, 24}, {-10, -44}, {2, -62}, {11, -50}, {10, 24}}, 8),
             {.color = "#e0ae6c"_color, .round = 9});
    icon.tint(Form::line({{-2, 10}, {1, -18}, {-1, -42}}, 2.6f), "#b98248"_color);
    draw_grip(icon, RED, WOOD);
    icon.add(Form::box({-20, 14, 40, 11}, 5), {.color = DARK_WOOD});
    icon.pop();
}

void bamboo_sword(Relief& icon) {
    slanted(icon);
    icon.add(Form::shape({{-11, 24}, {-11, -40}, {12, -62}, {11, 24}}, 3), {.color = "#bdcd68"_color, .round = 11});
    for (float y : {-2.f, -30.f}) {
        // The joints are 27 wide and stick out on both sides of the cane, which is about 22. A
        // rounding of 4 is half their height and makes the ends fully round.
        icon.add(Form::box({-13.5f, y, 27, 8}, 4), {.color = "#93a84a"_color, .round = 4});
    }
    draw_grip(icon, DARK_WOOD, BRASS);
    icon.add(Form::box({-20, 14, 40, 11}, 5.5f), {.color = BRASS, .gloss = 0.5f});
    icon.pop();
}

void brass_sword(Relief& icon) {
    slanted(icon);
    // The doubled points keep the foot flat and the tip at {0, -66} sharp, while the sides swell
    // in a smooth curve.
    icon.add(
        Form::blob(
            {{-9, 20}, {-9, 20}, {-12, -16}, {-17, -38}, {0, -66}, {0, -66}, {17, -38}, {12, -16}, {9, 20}, {9, 20}}),
        {.color = "#f6cc6c"_color, .round = 15, .gloss = 0.7f});
    // Narrows from 5 to 1 towards the tip, along with the blade.
    icon.tint(Form::line({{0, 10}, {0, -40}}, {5, 1}), "#b97f2f"_color);
    draw_grip(icon, TEAL, RED);
    // Lies over blade and grip; the red stone has to follow, as it sits on this guard.
    icon.add(Form::blob({{-25, 7}, {-14, 14}, {0, 12}, {14, 14}, {25, 7}, {20, 25}, {0, 26}, {-20, 25}}),
             {.color = BRASS, .gloss = 0.6f});
    icon.add(Form::oval({0, 19}, {6.5f, 6.5f}), {.color = RED, .gloss = 0.8f});
    icon.pop();
}

void moon_sword(Relief& icon) {
    // Set before the slanted frame opens, so its place counts in the upright square, near the
    // blade's upper half.
    icon.glow({64, 36}, 36, "#9fd8ff"_color.faded(0.8f));
    slanted(icon);
    icon.add(
        Form::blob(
            {{-6, 20}, {-6, 20}, {-13, -10}, {-9, -38}, {12, -60}, {14, -66}, {7, -36}, {5, -8}, {9, 20}, {9, 20}}),
        {.color = "#8fb4f2"_color, .low = "#4d62c0"_color, .round = 10, .gloss = 0.8f});
    icon.tint(Form::line({{-1, 8}, {-4, -16}, {1, -44}}, {4, 1.5f}), "#ecf8ff"_color);
    draw_grip(icon, INDIGO, SILVER);
    // Taking a slightly smaller oval, 12 higher, out of the first leaves a crescent with its horns
    // up. It is thickest at the bottom, where 28 - 15 leaves 13.
    icon.add(Form::oval({0, 10}, {25, 18}).cut(Form::oval({0, -2}, {23, 17})),
             {.color = "#f5e9b4"_color, .gloss = 0.5f});
    icon.pop();
}

// ---- gloves for boxers

void draw_mitt(Relief& icon, Color leather, Color cuff) {
    // Works in the upright square, so there is nothing to pop. The cuff comes first and slips
    // under the hand; the thumb comes last, as it lies across the palm.
    icon.add(Form::shape({{28, 68}, {72, 68}, {76, 92}, {24, 92}}, 7), {.color = cuff, .round = 8});
    icon.add(Form::blob({{24, 66}, {16, 42}, {24, 16}, {50, 7}, {76, 15}, {85, 42}, {76, 68}, {50, 73}}),
             {.color = leather, .round = 26});
    icon.add(Form::blob({{66, 66}, {56, 50}, {62, 36}, {76, 34}, {86, 46}, {82, 62}}), {.color = leather, .round = 12});
}

void cloth_gloves(Relief& icon) {
    draw_mitt(icon, "#e9d3a8"_color, "#c08a5a"_color);
    for (float y : {22.f, 34.f, 46.f}) {
        icon.tint(Form::line({{20, y + 6}, {38, y}, {56, y + 2}}, 3), "#c7a674"_color);
    }
    // This band and the next cross at {50, 80}, the middle of the cuff.
    icon.tint(Form::line({{26, 76}, {74, 84}}, 4), CREAM);
    icon.tint(Form::line({{26, 84}, {74, 76}}, 4), CREAM);
}

void drum_gloves(Relief& icon) {
    draw_mitt(icon, RED, BRASS);
    // Takes its tone from the leather, so it stays a crease if RED changes.
    icon.tint(Form::line({{20, 52}, {36, 58}, {54, 58}}, 3), RED.darkened(0.4f));
    for (Vec2 stud : {Vec2{28, 27}, Vec2{44, 20}, Vec2{61, 20}}) {
        icon.add(Form::oval(stud, {7, 7}), {.color = "#f6cc6c"_color, .gloss = 0.7f, .rim = 2});
    }
    icon.tint(Form::line({{27, 80}, {73, 80}}, 5), RED);
}

// ---- bows

// A bow's wood bends to the upper left, its string is to the right of that.
void draw_bow(Relief& icon, Color wood, Color wrap, float tips) {
    // Stays open on return, so that callers can add to the bow in its own frame. Each of them must
    // pop.
    icon.push({47, 47}, -45, 0.92f);
    // The string goes first; the wood then covers its ends at 52 to either side.
    icon.add(Form::line({{-52, 12}, {52, 12}}, 2.6f), {.color = PAPER, .rim = 0, .shadow = 0});
    // `tips` bends the ends outwards and up: with 0 they are at {-52, 20}, below the string, with
    // 6 at {-58, 8}, above it. Points and widths mirror each other around the middle.
    icon.add(Form::line({{-52 - tips, 20 - tips * 2},
                         {-52, 12},
                         {-36, -10},
                         {0, -24},
                         {36, -10},
                         {52, 12},
                         {52 + tips, 20 - tips * 2}},
                        {7, 11, 15, 17, 15, 11, 7}),
             {.color = wood});
    icon.add(Form::box({-11, -32, 22, 16}, 6), {.color = wrap});
}

void simple_bow(Relief& icon) {
    draw_bow(icon, "#c68d55"_color, RED, 0);
    icon.pop();
}

void jacaranda_bow(Relief& icon) {
    draw_bow(icon, "#b49ad6"_color, BRASS, 6);
    // Closed before the flowers, whose places and size are meant for the upright square and would
    // otherwise be turned and shrunk with the bow.
    icon.pop();
    draw_flower(icon, {25, 58}, 13, "#d9c3f2"_color, LANTERN);
    draw_flower(icon, {62, 20}, 13, "#d9c3f2"_color, LANTERN);
}

// ---- staffs with a lantern

void draw_staff(Relief& icon, Color wood, Color ring, Color paper) {
    // Tapers from 10 at the foot to 5 at the crook. Its last point, {78, 16}, is also where the
    // cord starts, so the two must move together.
    icon.add(Form::line({{14, 92}, {44, 44}, {50, 20}, {66, 9}, {78, 16}}, {10, 9, 8, 7, 5}), {.color = wood});
    // Lies along the lowest stretch of the staff and is wider than it, 13 against 10 at most, to
    // show as a ring.
    icon.add(Form::line({{28, 70}, {34, 60}}, 13), {.color = ring, .gloss = 0.4f});
    icon.add(Form::line({{78, 16}, {77, 30}}, 2.5f), {.color = INK.lightened(0.2f), .rim = 0});
    draw_lantern(icon, {75, 50}, 22, paper);
}

void lantern_staff(Relief& icon) { draw_staff(icon, "#a87549"_color, RED, LANTERN); }
void silver_staff(Relief& icon) { draw_staff(icon, SILVER, INDIGO, "#a9e4ee"_color); }

// ---- mallets

void draw_mallet(Relief& icon, Color head, Color band, Color handle, float gloss) {
    // Left open like the bow's frame: both mallets add their wrapping in it and pop afterwards.
    icon.push({47, 54}, 45, 0.9f);
    icon.add(Form::box({-6.5f, -30, 13, 92}, 6), {.color = handle});
    icon.add(Form::box({-34, -50, 68, 40}, 11), {.color = head, .round = 18, .gloss = gloss});
    // The bands mirror each other, from -27 to -17 and from 17 to 27, and reach 3 beyond the head
    // above and below.
    for (float x : {-27.f, 17.f}) {
        icon.add(Form::box({x, -53, 10, 46}, 4), {.color = band, .round = 5, .gloss = gloss});
    }
}

void mallet(Relief& icon) {
    draw_mallet(icon, "#c8905a"_color, DARK_WOOD, "#9a6a45"_color, 0);
    icon.add(Form::box({-8, 34, 16, 22}, 5), {.color = RED});
    icon.pop();
}

void temple_mallet(Relief& icon) {
    draw_mallet(icon, "#f3c45a"_color, RED, DARK_WOOD, 0.6f);
    // Sits in the middle of the head, which runs from -50 to -10.
    icon.add(Form::oval({0, -30}, {10, 10}), {.color = "#ffe9a8"_color, .gloss = 0.5f});
    icon.add(Form::box({-8, 34, 16, 22}, 5), {.color = BRASS, .gloss = 0.5f});
    icon.pop();
}

// ---- popguns

void draw_handle(Relief& icon, Color wood) {
    // Expects the popgun's frame and has to come before the barrel, which hides the straight upper
    // edge at -10 between the two corners.
    icon.add(Form::blob({{-38, -10}, {-38, -10}, {-8, -10}, {-8, -10}, {-14, 10}, {-24, 38}, {-44, 38}, {-44, 20}}),
             {.color = wood, .round = 10});
    // The hole is 1 higher than the ring's middle, which leaves 5.5 below and 3.5 above.
    icon.add(Form::oval({-3, 12}, {12, 11}).cut(Form::oval({-3, 11}, {7, 6.5f})),
             {.color = BRASS, .round = 4, .rim = 1.6f});
}

void popgun(Relief& icon) {
    icon.push({50, 50}, -28, 0.9f);
    draw_handle(icon, DARK_WOOD);
    icon.add(Form::box({-42, -22, 74, 22}, 8), {.color = "#d39a5f"_color, .round = 11});
    icon.add(Form::box({4, -24.5f, 9, 27}, 4), {.color = RED});
    icon.add(Form::shape({{30, -19}, {50, -22}, {50, 0}, {30, -3}}, 4), {.color = "#e9cfa0"_color});
    icon.pop();
}

void brass_popgun(Relief& icon) {
    icon.push({47, 51}, -28, 0.85f);
    draw_handle(icon, TEAL);
    // The doubled points at 50 cut the bell off straight, from -37 to 15.
    icon.add(Form::blob({{-44, -20},
                         {-20, -24},
                         {10, -20},
                         {34, -30},
                         {50, -37},
                         {50, -37},
                         {50, 15},
                         {50, 15},
                         {34, 8},
                         {10, -1},
                         {-20, 1},
                         {-44, -2}}),
             {.color = "#f0bd55"_color, .round = 14, .gloss = 0.7f});
    // Closes the bell with a dark mouth: -11 is the middle of that straight end and 26 half its
    // length. Change them together.
    icon.add(Form::oval({50, -11}, {7, 26}), {.color = "#9a6330"_color, .low = "#70432c"_color, .round = 3});
    icon.add(Form::box({-12, -26.5f, 9, 29}, 4), {.color = RED});
    icon.pop();
}

}  // namespace

Row large_weapons() {
    // The place in this list decides the place on the sheet, so keep the order and add with care.
    return {practice_sword, bamboo_sword,  brass_sword,  moon_sword, cloth_gloves,  drum_gloves, simple_bow,
            jacaranda_bow,  lantern_staff, silver_staff, mallet,     temple_mallet, popgun,      brass_popgun};
}

}  // namespace assets
