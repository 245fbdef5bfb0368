/*
 * Draws one row of icons, each by a plain function that paints from back to front in the 100 by
 * 100 units of the icon. Order is what joins the forms: later ones hide the ends and feet of
 * earlier ones. Places are pushed only for what is tilted or turned around a centre, and popped in
 * the same function. The last function lists them in the order of their columns.
 */
#include "assets/icons/icons.h"
#include "assets/icons/palette.h"
#include "assets/icons/parts.h"

namespace assets {
namespace {

constexpr Color STEEL = "#8d99a8"_color, RUBBER = "#3c3f4a"_color;

void stickers(Relief& icon) {
    // Tilts the whole sheet, picture and corner alike, around the middle of the icon.
    icon.push({50, 50}, -8);
    icon.add(Form::box({-42, -34, 84, 68}, 7), {.color = PAPER, .round = 5});
    icon.add(Form::blob({{-34, 12},
                         {-34, 12},
                         {-14, -10},
                         {-8, -26},
                         {6, -8},
                         {4, -24},
                         {22, -4},
                         {20, -20},
                         {36, 12},
                         {36, 12},
                         {0, 24}}),
             {.color = "#f2604a"_color, .round = 6});
    icon.tint(Form::blob({{-22, 12}, {-6, -4}, {8, 2}, {24, 10}, {0, 18}}), LANTERN);
    // A triangle on the lower right corner of the sheet, whose corner lies at (42, 34), so it
    // looks folded.
    icon.add(Form::shape({{42, 14}, {42, 34}, {20, 34}}, 2), {.color = "#d8c49a"_color, .round = 3});
    icon.pop();
}

void engine(Relief& icon) {
    // Two cylinders, each with three fins that stand out by 5 on both sides: 28 wide on a cylinder
    // of 18.
    for (float x : {24.f, 58.f}) {
        icon.add(Form::box({x, 8, 18, 30}, 3), {.color = SILVER, .round = 5, .gloss = 0.5f});
        for (float y : {14.f, 21.f, 28.f}) {
            icon.add(Form::box({x - 5, y, 28, 4.5f}, 2), {.color = STEEL, .round = 2, .rim = 1});
        }
    }
    // Begins at 36 while the cylinders end at 38, so it covers their feet and no gap can show.
    icon.add(Form::box({10, 36, 80, 54}, 12), {.color = STEEL, .low = "#5d6877"_color, .round = 14, .gloss = 0.4f});
    icon.add(Form::oval({38, 64}, {19, 19}), {.color = TEAL, .round = 8, .gloss = 0.4f});
    icon.add(Form::oval({38, 64}, {8, 8}), {.color = BRASS, .gloss = 0.6f});
    icon.add(Form::oval({73, 64}, {11, 11}), {.color = RED, .round = 6});
}

void speed_gauge(Relief& icon) {
    icon.add(Form::oval({50, 52}, {44, 43}), {.color = SILVER, .low = STEEL, .round = 6, .gloss = 0.6f});
    icon.add(Form::oval({50, 52}, {36, 35}), {.color = "#26303f"_color, .round = 4});
    // Seven marks, 40 degrees apart, with 0 straight up. Each is drawn at the top and turned into
    // its place around the centre of the dial. Only those at 80 and 120 pass the limit of 60 and
    // become red.
    for (float degrees : {-120.f, -80.f, -40.f, 0.f, 40.f, 80.f, 120.f}) {
        icon.push({50, 52}, degrees);
        icon.tint(Form::line({{0, -31}, {0, -23}}, 4.5f), degrees > 60 ? "#ff6a4a"_color : PAPER);
        icon.pop();
    }
    // The needle points between the marks at 40 and 80. Its tail reaches 8 units past the centre,
    // so it seems to swing on the hub, which is drawn last and hides the pivot.
    icon.push({50, 52}, 48);
    icon.add(Form::shape({{-4.5f, 8}, {0, -26}, {4.5f, 8}}, 1), {.color = "#ffa23f"_color, .rim = 1.2f});
    icon.pop();
    icon.add(Form::oval({50, 52}, {6.5f, 6.5f}), {.color = PAPER});
}

void wheel(Relief& icon) {
    icon.add(Form::oval({50, 50}, {45, 45}), {.color = RUBBER.lightened(0.12f), .low = RUBBER, .round = 12});
    // The darker disc on top has a radius of 24, so 5 units of this one remain as a pale ring.
    icon.add(Form::oval({50, 50}, {29, 29}), {.color = PAPER, .round = 4});
    icon.add(Form::oval({50, 50}, {24, 24}), {.color = "#5d6877"_color, .round = 4});
    for (int i = 0; i < 5; ++i) {
        // Five spokes at 72 degrees fill the circle. They start in the centre, where the hub
        // covers their ends, and get thinner towards the ring.
        icon.push({50, 50}, 72 * float(i));
        icon.add(Form::line({{0, 0}, {0, -24}}, {9, 6}), {.color = SILVER, .round = 3, .gloss = 0.5f, .rim = 1.4f});
        icon.pop();
    }
    icon.add(Form::oval({50, 50}, {8, 8}), {.color = BRASS, .gloss = 0.6f});
}

void exhaust(Relief& icon) {
    for (Vec2 puff : {Vec2{14, 22}, Vec2{26, 12}}) {
        icon.add(Form::oval(puff, {10, 9}), {.color = "#e8eef2"_color, .round = 8, .rim = 1.4f});
    }
    // Comes before the silencer, under which its upper end disappears.
    icon.add(Form::line({{62, 66}, {80, 80}, {92, 78}}, 9), {.color = STEEL, .round = 5, .gloss = 0.5f});
    // Turned by 40 degrees, the left end of the silencer rises to about (17, 28), right below the
    // two puffs. The opening is built there, in the same place, from a brass ring and a dark oval.
    icon.push({46, 52}, 40);
    icon.add(Form::box({-38, -14, 66, 28}, 13), {.color = SILVER, .low = STEEL, .round = 13, .gloss = 0.8f});
    icon.add(Form::oval({-35, 0}, {7, 13}), {.color = BRASS, .round = 4, .gloss = 0.5f});
    icon.add(Form::oval({-36, 0}, {3.6f, 8}), {.color = INK, .rim = 0});
    icon.pop();
}

void seat(Relief& icon) {
    // With a round of 24 and some 50 units of height the slopes almost meet, so it looks padded
    // rather than flat.
    icon.add(Form::blob({{5, 52}, {20, 32}, {50, 27}, {80, 32}, {95, 52}, {80, 73}, {50, 77}, {20, 73}}),
             {.color = "#fff0ea"_color, .low = "#d3aebd"_color, .round = 24});
    // Only a tint, so the seam follows the light of the cushion without a rim or shadow of its
    // own.
    icon.tint(Form::line({{8, 54}, {30, 61}, {50, 63}, {70, 61}, {92, 54}}, 3), "#c9a0b2"_color);
    for (float x : {30.f, 50.f, 70.f}) {
        icon.add(Form::oval({x, 44}, {4, 3.4f}), {.color = "#d99ab4"_color, .rim = 1.2f});
    }
}

void pennant(Relief& icon) {
    icon.add(Form::line({{18, 8}, {25, 92}}, 6.5f), {.color = WOOD});
    icon.add(Form::oval({18, 11}, {6, 6}), {.color = BRASS, .gloss = 0.6f});
    // The right side runs from one tip at (91, 15) back to (78, 32) and out again to (92, 50),
    // which gives the cloth its notch.
    icon.add(Form::blob({{20, 14},
                         {20, 14},
                         {44, 8},
                         {64, 18},
                         {91, 15},
                         {91, 15},
                         {78, 32},
                         {92, 50},
                         {92, 50},
                         {66, 56},
                         {46, 48},
                         {24, 56},
                         {24, 56}}),
             {.color = ORANGE, .round = 9});
    // On strokes this thin the usual rim of 2.6 would swallow most of the pale colour, hence 1.
    icon.add(Form::line({{36, 25}, {58, 30}, {64, 24}, {58, 20}}, 5), {.color = PAPER, .rim = 1});
    icon.add(Form::line({{38, 38}, {62, 42}, {70, 37}}, 5), {.color = PAPER, .rim = 1});
}

}  // namespace

// The position in this list is the column in the sheet.
Row scooter_parts() { return {stickers, engine, speed_gauge, wheel, exhaust, seat, pennant}; }

}  // namespace assets
