/*
 * Draws the skill icons, one function per skill, and hands them out as a table with a row for each
 * class. A drawing function first lays the tile in its class colour, then adds parts from back to
 * front, so the order of the calls decides what covers what. Coordinates are those of the tile,
 * with (50, 50) in the middle and y growing downwards; push() opens a moved, turned or scaled
 * frame for parts drawn around (0, 0), and a pop() must close it before the next part counts from
 * the tile again. SIGN and GOLD are shared by all the classes here, so a change to either shows in
 * every row.
 */
#include "assets/icons/icons.h"
#include "assets/icons/palette.h"
#include "assets/icons/parts.h"

#include <cmath>

namespace assets {
namespace {

// ---- what all of them share: a tile in the colour of the class (see parts.h), and a sign on it

constexpr Look SIGN{.color = "#fff3da"_color, .low = "#f3d8b0"_color, .round = 9, .rim = 2.2f};
// The accent beside SIGN. Both have the same rim, so that cream and gold parts look outlined by
// one pen.
constexpr Look GOLD{.color = "#ffd36b"_color, .low = "#f0a945"_color, .round = 7, .rim = 2.2f};

// Ends where it has turned round by so many degrees.
Form arc(Vec2 middle, float radius, float from, float to, const std::vector<float>& widths) {
    // Nine points from one end of the sweep to the other. Zero degrees points right and, as y
    // grows downwards, angles grow clockwise: -34 to 34 is a bow bulging to the right.
    std::vector<Vec2> line;
    for (int i = 0; i <= 8; ++i) {
        // Dividing by 8 puts i = 0 exactly on from and i = 8 exactly on to. The cast matters: in
        // whole numbers i / 8 would be 0 for every point but the last.
        float angle = radians(mix(from, to, float(i) / 8));
        line.push_back(middle + Vec2{std::cos(angle), std::sin(angle)} * radius);
    }
    // The widths need not match the points in number; callers here give two or three for the nine
    // points, running from the from end to the to end.
    return Form::line(line, widths);
}

// Seen from the one who gets it.
void draw_fist(Relief& icon, Vec2 middle, float size) {
    // A size of 50 draws the numbers below as they stand. A size of 36 scales by 0.72, so the
    // hand, 80 wide from -40 to 40, becomes about 58 wide on the tile.
    icon.push(middle, 0, size / 50);
    icon.add(Form::blob({{-38, -10}, {38, -10}, {40, 22}, {26, 44}, {-26, 44}, {-40, 22}}), SIGN);
    // Four fingers 20 wide with middles 20 apart fill -40 to 40, the full width of the hand. They
    // reach down to y = 6, past the top of the palm at -10, so no gap shows between them.
    for (float x : {-30.f, -10.f, 10.f, 30.f}) {
        icon.add(Form::box({x - 10, -34, 20, 40}, 9), SIGN);
    }
    // The thumb comes last because it lies across the palm and the lower ends of the fingers.
    icon.add(Form::line({{-34, 16}, {-8, 14}, {14, 18}}, {20, 20, 18}), SIGN);
    icon.pop();
}

// At 0 degrees the arrow points up, with its tail length below the tip; 45 points up and right,
// 180 straight down. The head reaches 4 beyond tip and the feathers 6 beyond length, so leave that
// much room to the edge of the tile.
void draw_arrow(Relief& icon, Vec2 tip, float degrees, float length) {
    icon.push(tip, degrees);
    // The shaft starts at 8, above the notch of the head at 14, so the head drawn next hides its
    // blunt end.
    icon.add(Form::line({{0, 8}, {0, length}}, 7), SIGN);
    icon.add(Form::shape({{0, -4}, {14, 20}, {0, 14}, {-14, 20}}, 2), SIGN);
    // The feathers hang on length and begin 18 before it. With the 46 of arrow_rain they start at
    // 28, clear of the barbs of the head at 20; a length below 38 would bring them up to the
    // barbs.
    icon.add(Form::shape({{0, length - 18},
                          {12, length - 8},
                          {12, length + 6},
                          {0, length - 3},
                          {-12, length + 6},
                          {-12, length - 8}},
                         2),
             GOLD);
    // Gives the caller its own frame back; arrow_rain calls this in a loop and would otherwise
    // place each arrow inside the frame of the one before.
    icon.pop();
}

// Turns about the middle of the tile. The sword runs from -56 to 52, nearly even around that
// point, so it stays centred at any angle; scaled by 0.78 it is about 84 long.
void draw_small_sword(Relief& icon, float degrees) {
    icon.push({50, 50}, degrees, 0.78f);
    icon.add(Form::shape({{-8, 20}, {-8, -42}, {0, -56}, {8, -42}, {8, 20}}, 3), SIGN);
    icon.add(Form::box({-6, 20, 12, 32}, 5), GOLD);
    // The guard spans 14 to 25 and is drawn last to cover the seam at 20, where blade and handle
    // meet.
    icon.add(Form::box({-20, 14, 40, 11}, 5), GOLD);
    icon.pop();
}

// ---- brawler

constexpr Color BRAWLER = "#c04a3b"_color;

void fist(Relief& icon) {
    draw_tile(icon, BRAWLER);
    draw_fist(icon, {50, 50}, 36);
}

// The rings are half as high as wide, so they seem to lie on the ground, and the fist is drawn
// after them to stand in front.
void shock_wave(Relief& icon) {
    draw_tile(icon, BRAWLER);
    for (float radius : {35.f, 22.f}) {
        // Cutting a smaller oval out leaves a ring 7 wide at the sides and 5 at top and bottom.
        // The outer ring ends inwards at 28 and the inner one begins at 22, which keeps 6 of tile
        // between them.
        icon.add(Form::oval({50, 70}, {radius, radius * 0.5f})
                     .cut(Form::oval({50, 70}, Vec2{radius - 7, radius * 0.5f - 5})),
                 radius > 30 ? SIGN : GOLD);
    }
    draw_fist(icon, {50, 40}, 24);
}

// A head in profile with its mouth open to the right. Points written twice are where the outline
// should turn sharply: both lips and the corner of the mouth at (36, 50).
void roar(Relief& icon) {
    draw_tile(icon, BRAWLER);
    icon.add(Form::blob({{16, 40},
                         {24, 22},
                         {44, 17},
                         {56, 30},
                         {50, 44},
                         {50, 44},
                         {36, 50},
                         {36, 50},
                         {50, 58},
                         {50, 58},
                         {54, 72},
                         {40, 82},
                         {22, 76},
                         {14, 58}}),
             SIGN);
    icon.tint(Form::oval({36, 33}, {4.5f, 4.5f}), BRAWLER.darkened(0.45f));
    // The radii step by 12 and the bows are at most 7 wide, so about 5 of tile stays visible
    // between them. The widest reaches x = 89.5, close to the edge.
    for (float radius : {22.f, 34.f, 46.f}) {
        icon.add(arc({40, 50}, radius, -34, 34, {5, 7, 5}), GOLD);
    }
}

void strong_arm(Relief& icon) {
    draw_tile(icon, BRAWLER);
    // The parts of the arm are joined into one form before the add, so that a single rim runs
    // round the whole arm. The fist is an add of its own and keeps its own outline.
    Form arm = Form::line({{76, 74}, {32, 72}}, 20).joined(Form::oval({57, 60}, {16, 15}), 8);
    icon.add(arm.joined(Form::line({{29, 72}, {36, 38}}, {20, 15}), 5), SIGN);
    icon.add(Form::box({25, 14, 31, 27}, 11), SIGN);
    for (float y : {21.f, 29.f}) {
        icon.tint(Form::line({{43, y}, {54, y}}, 2.6f), BRAWLER.lightened(0.2f));
    }
    icon.add(Form::box({72, 56, 16, 31}, 6), GOLD);
    for (Vec2 at : {Vec2{68, 20}, Vec2{82, 36}}) {
        icon.add(star(at, 9, 3, 4), GOLD);
    }
}

// Thigh, shin and foot go down in that order, and the gold piece at the hip covers the upper end
// of the thigh.
void knee_kick(Relief& icon) {
    draw_tile(icon, BRAWLER);
    icon.add(Form::line({{30, 62}, {58, 36}}, {27, 23}), SIGN);
    icon.add(Form::line({{58, 36}, {64, 68}}, {23, 15}), SIGN);
    icon.add(Form::line({{64, 72}, {78, 76}}, {14, 12}), GOLD);
    icon.add(Form::blob({{15, 56}, {32, 48}, {45, 60}, {34, 80}, {17, 76}}), GOLD);
    for (Vec2 at : {Vec2{66, 16}, Vec2{78, 24}, Vec2{82, 38}}) {
        // Each dash goes 32 percent of the way towards the knee at (58, 38), so all of them point
        // at it. From (66, 16) it ends near (63.4, 23). Move the knee and this point has to
        // follow.
        icon.add(Form::line({at, mix(at, Vec2{58, 38}, 0.32f)}, {5, 3}), GOLD);
    }
}

void double_fist(Relief& icon) {
    draw_tile(icon, BRAWLER);
    // The dashes end at x = 34 and the lower fist begins at about 32.4, so they have to be drawn
    // before the fists to run in under it.
    for (float y : {26.f, 50.f, 74.f}) {
        icon.add(Form::line({{12, y}, {34, y}}, {2, 6}), GOLD);
    }
    // At size 22 the upper fist ends at y = 52.4 and the lower one begins at 52.0, so they just
    // touch. A larger size needs middles further apart.
    draw_fist(icon, {62, 33}, 22);
    draw_fist(icon, {50, 67}, 22);
}

// Ear and eye are given for one side, and mirrored() supplies the other. The tusks are written out
// separately because they are not exact mirror images: one ends at (78, 70), the other at (22,
// 67).
void elephant_skin(Relief& icon) {
    draw_tile(icon, BRAWLER);
    icon.add(Form::blob({{62, 26}, {78, 22}, {87, 38}, {80, 58}, {64, 56}}).mirrored(), SIGN);
    icon.add(Form::oval({50, 40}, {22, 22}), SIGN);
    icon.add(Form::line({{50, 46}, {50, 66}, {44, 79}, {34, 78}}, {20, 15, 12, 9}), SIGN);
    icon.add(Form::line({{62, 56}, {68, 68}, {78, 70}}, {7, 6, 3}), GOLD);
    icon.add(Form::line({{40, 56}, {32, 66}, {22, 67}}, {7, 6, 3}), GOLD);
    icon.tint(Form::oval({41, 38}, {3.4f, 4}).mirrored(), BRAWLER.darkened(0.45f));
}

// ---- swordsman

constexpr Color SWORDSMAN = "#44599a"_color;

void slash(Relief& icon) {
    draw_tile(icon, SWORDSMAN);
    // A crescent: the second oval sits 10 further left and 8 lower, so cutting it out leaves a
    // sweep along the top and right. The two boxes then trim the thin ends on the left and at the
    // bottom.
    icon.add(Form::oval({42, 56}, {42, 40})
                 .cut(Form::oval({32, 64}, {42, 42}))
                 .cut(Form::box({0, 0, 16, 60}))
                 .cut(Form::box({40, 86, 60, 20})),
             GOLD);
    draw_small_sword(icon, 45);
}

void whirl(Relief& icon) {
    draw_tile(icon, SWORDSMAN);
    // Blades stand at 10, 100, 190 and 280 degrees, cream and gold in turn. The pop() inside the
    // loop keeps these turns from adding up.
    for (int i = 0; i < 4; ++i) {
        icon.push({50, 50}, 90 * float(i) + 10);
        icon.add(Form::blob({{0, -4}, {0, -4}, {-4, -24}, {4, -38}, {20, -38}, {20, -38}, {12, -24}, {8, -6}, {8, -6}}),
                 i % 2 ? GOLD : SIGN);
        icon.pop();
    }
    // Drawn last, to cover the inner ends of the blades, which start 4 from the middle.
    icon.add(Form::oval({50, 50}, {8, 8}), SIGN);
}

void shield(Relief& icon) {
    draw_tile(icon, SWORDSMAN);
    Form plate = Form::blob({{20, 22},
                             {20, 22},
                             {36, 24},
                             {50, 15},
                             {50, 15},
                             {64, 24},
                             {80, 22},
                             {80, 22},
                             {79, 52},
                             {66, 74},
                             {50, 86},
                             {50, 86},
                             {34, 74},
                             {21, 52}});
    icon.add(plate, GOLD);
    // Shrinking the same plate by 8 leaves a gold border of even width, so a change to the outline
    // above carries over to both layers.
    icon.add(plate.grown(-8), SIGN);
    icon.add(star({50, 48}, 16, 7, 5), GOLD);
}

void crossed_swords(Relief& icon) {
    draw_tile(icon, SWORDSMAN);
    draw_small_sword(icon, -45);
    draw_small_sword(icon, 45);
}

// The cloth starts at x = 33, just inside the right edge of the pole at 33.5, so no tile shows
// between them. The doubled points give it square corners and the notch at (74, 40).
void banner(Relief& icon) {
    draw_tile(icon, SWORDSMAN);
    icon.add(Form::line({{30, 16}, {30, 86}}, 7), GOLD);
    icon.add(Form::blob({{33, 22},
                         {33, 22},
                         {48, 17},
                         {64, 25},
                         {84, 20},
                         {84, 20},
                         {74, 40},
                         {74, 40},
                         {84, 58},
                         {84, 58},
                         {64, 62},
                         {48, 54},
                         {33, 60},
                         {33, 60}}),
             SIGN);
    icon.add(star({53, 39}, 12, 5, 5), GOLD);
    icon.add(Form::oval({30, 15}, {6.5f, 6.5f}), GOLD);
}

// ---- archer

constexpr Color ARCHER = "#5f9a4d"_color;

void arrow(Relief& icon) {
    draw_tile(icon, ARCHER);
    // The bow's sweep from -98 to 8 has its middle at -45, up and right, just where the arrow
    // points. Its centre (36, 64) lies on the line of the arrow, so the shaft crosses the bow at
    // its thickest; keep the two in step.
    icon.add(arc({36, 64}, 40, -98, 8, {4, 8, 4}), GOLD);
    draw_arrow(icon, {82, 18}, 45, 78);
}

void arrow_rain(Relief& icon) {
    draw_tile(icon, ARCHER);
    for (Vec2 tip : {Vec2{24, 62}, Vec2{76, 66}, Vec2{50, 84}}) {
        // Turned by 180, the tails stand above the tips: the tip at y = 62 has its shaft end at 16
        // and its feathers up to 10.
        draw_arrow(icon, tip, 180, 46);
    }
}

void hawk_eye(Relief& icon) {
    draw_tile(icon, ARCHER);
    icon.add(Form::blob(
                 {{12, 54}, {12, 54}, {30, 36}, {54, 32}, {76, 42}, {88, 56}, {88, 56}, {70, 70}, {48, 74}, {28, 68}}),
             SIGN);
    icon.add(Form::oval({50, 53}, {17, 17}), GOLD);
    icon.tint(Form::oval({50, 53}, {8, 9}), ARCHER.darkened(0.6f));
    // The light spot overlaps the pupil and so must come after it.
    icon.lay(Form::oval({45, 47}, {4, 4}), PAPER);
    icon.add(Form::line({{14, 38}, {40, 21}, {68, 23}, {86, 36}}, {4, 9, 9, 3}), SIGN);
}

void quiver(Relief& icon) {
    draw_tile(icon, ARCHER);
    icon.push({50, 52}, 24);
    // The middle arrow comes last to stand before the other two. The factor 0.6 draws the lower
    // ends together, 13 at the top to 7.8 at the bottom, so the arrows fan out.
    for (float x : {-13.f, 13.f, 0.f}) {
        icon.add(Form::line({{x * 0.6f, 0}, {x, -26}}, 5), SIGN);
        icon.add(Form::shape({{x, -46}, {x + 9, -38}, {x + 9, -22}, {x, -28}, {x - 9, -22}, {x - 9, -38}}, 2), SIGN);
    }
    // Covers the shafts, which stop at y = 0 inside the quiver.
    icon.add(Form::shape({{-20, -12}, {20, -12}, {15, 38}, {-15, 38}}, 6), GOLD);
    icon.add(Form::box({-22, -15, 44, 11}, 5), SIGN);
    icon.add(Form::box({-18, 14, 36, 8}, 4), SIGN);
    icon.pop();
}

// ---- spirit

constexpr Color SPIRIT = "#9478c4"_color;

void spark(Relief& icon) {
    draw_tile(icon, SPIRIT);
    icon.glow({50, 50}, 44, GLOW.faded(0.7f));
    icon.add(star({50, 50}, 40, 11, 4), SIGN);
    // Turned by 45, half the distance between two of the four points, so the gold points show in
    // the notches of the cream star.
    icon.add(star({50, 50}, 22, 9, 4, 45), GOLD);
    icon.add(star({78, 24}, 11, 3, 4), SIGN);
    icon.add(star({24, 76}, 11, 3, 4), SIGN);
}

void petal_storm(Relief& icon) {
    draw_tile(icon, SPIRIT);
    icon.add(
        Form::line({{50, 54}, {44, 46}, {54, 38}, {66, 48}, {60, 64}, {40, 66}, {28, 50}, {36, 28}, {60, 22}, {80, 36}},
                   {4, 7, 8, 8, 5}),
        SIGN);
    // x and y are the place of the petal, z its turn in degrees.
    for (Vec3 at : {Vec3{22, 26, 30}, Vec3{80, 62, 120}, Vec3{26, 78, 70}, Vec3{62, 82, 200}}) {
        icon.push({at.x, at.y}, at.z);
        icon.add(Form::blob({{0, 10}, {0, 10}, {-9, -2}, {-5, -11}, {0, -8}, {5, -11}, {9, -2}}),
                 {.color = "#ffc2cf"_color, .round = 6, .rim = 2});
        icon.pop();
    }
}

void healing_hands(Relief& icon) {
    draw_tile(icon, SPIRIT);
    icon.add(Form::blob({{50, 14}, {50, 14}, {62, 32}, {64, 44}, {50, 54}, {36, 44}, {38, 32}}),
             {.color = "#c4f0f7"_color, .low = "#79c4e6"_color, .round = 11, .gloss = 0.8f, .rim = 2.2f});
    icon.add(
        Form::blob({{48, 84}, {48, 84}, {46, 66}, {30, 56}, {20, 42}, {13, 44}, {14, 60}, {24, 76}, {34, 86}, {34, 86}})
            .mirrored(),
        SIGN);
    icon.add(Form::line({{44, 76}, {40, 66}, {31, 60}}, {10, 9, 7}).mirrored(), SIGN);
}

void lotus(Relief& icon) {
    draw_tile(icon, SPIRIT);
    // A petal grows from the shared root at (50, 72) to a tip length away. Only its length varies:
    // the side points stay 13 out, at 45 percent of the way up.
    auto petal = [&](float degrees, float length, const Look& look) {
        icon.push({50, 72}, degrees);
        icon.add(
            Form::blob({{0, 0}, {0, 0}, {-13, -length * 0.45f}, {0, -length}, {0, -length}, {13, -length * 0.45f}}),
            look);
        icon.pop();
    };
    Look pink{.color = "#ffd3dc"_color, .low = "#f2a3bd"_color, .round = 10, .rim = 2.2f};
    // The outermost pair goes first and the middle petal last, so each lies over its outer
    // neighbour, and the lengths rise from 38 to 54 towards the middle.
    for (float side : {-1.f, 1.f}) {
        petal(side * 76, 38, pink);
        petal(side * 50, 46, pink);
        petal(side * 25, 52, SIGN);
    }
    petal(0, 54, SIGN);
    icon.add(Form::line({{22, 78}, {50, 84}, {78, 78}}, {4, 8, 4}), GOLD);
}

void rising_sun(Relief& icon) {
    draw_tile(icon, SPIRIT);
    for (int i = 0; i < 7; ++i) {
        // Seven rays need six steps of 30 degrees: i = 0 points left, i = 3 straight up and i = 6
        // right. They run from PI to 2 PI because a negative sine is upwards here.
        float angle = PI + PI * float(i) / 6;
        Vec2 way{std::cos(angle), std::sin(angle)};
        icon.add(Form::line({Vec2{50, 66} + way * 30, Vec2{50, 66} + way * 40}, {8, 5}), GOLD);
    }
    // The box ends at y = 66, the height of the sun's middle, so just the upper half remains. The
    // line below covers 65.5 to 72.5 and hides the cut.
    icon.add(Form::oval({50, 66}, {23, 23}).within(Form::box({0, 0, 100, 66})), GOLD);
    icon.add(Form::line({{15, 69}, {85, 69}}, 7), SIGN);
    icon.add(Form::line({{28, 81}, {72, 81}}, 6), SIGN);
}

// ---- extreme

constexpr Color EXTREME = "#e07b3c"_color;

void sun_mallet(Relief& icon) {
    draw_tile(icon, EXTREME);
    icon.push({50, 52}, 35);
    icon.add(Form::box({-5.5f, -16, 11, 54}, 5), GOLD);
    icon.add(Form::box({-29, -38, 58, 32}, 9), SIGN);
    // These are left edges, not middles: with a width of 8 the bands cover -24 to -16 and 16 to
    // 24, even on both sides. They stand out 2 above and below the head.
    for (float x : {-24.f, 16.f}) {
        icon.add(Form::box({x, -40, 8, 36}, 3), GOLD);
    }
    icon.pop();
}

void quake(Relief& icon) {
    draw_tile(icon, EXTREME);
    icon.add(Form::shape({{12, 56}, {34, 50}, {42, 62}, {34, 86}, {12, 86}}, 5), SIGN);
    icon.add(Form::shape({{88, 56}, {66, 50}, {52, 64}, {60, 86}, {88, 86}}, 5), SIGN);
    // The bolt comes after the ground, with its point at (42, 66) in the gap between the two
    // slabs.
    icon.add(Form::shape({{50, 12}, {64, 12}, {55, 34}, {66, 34}, {42, 66}, {49, 43}, {38, 43}}, 2), GOLD);
    icon.add(Form::shape({{18, 38}, {27, 30}, {32, 40}, {24, 46}}, 2), SIGN);
    icon.add(Form::shape({{72, 36}, {82, 32}, {84, 42}, {76, 46}}, 2), SIGN);
}

void flame_heart(Relief& icon) {
    draw_tile(icon, EXTREME);
    icon.add(Form::blob({{22, 54},
                         {22, 30},
                         {34, 36},
                         {36, 18},
                         {36, 18},
                         {52, 28},
                         {58, 10},
                         {58, 10},
                         {70, 32},
                         {80, 28},
                         {80, 28},
                         {80, 56},
                         {50, 86}}),
             GOLD);
    // The heart lies on the flames. Its two sides are written out as mirror images about x = 50,
    // such as 59 and 41 or 73 and 27, so change points in pairs.
    icon.add(Form::blob({{50, 48},
                         {50, 48},
                         {59, 38},
                         {72, 42},
                         {73, 56},
                         {62, 70},
                         {50, 81},
                         {50, 81},
                         {38, 70},
                         {27, 56},
                         {28, 42},
                         {41, 38}}),
             {.color = "#d8453a"_color, .round = 13, .gloss = 0.4f, .rim = 2.4f});
}

void mountain(Relief& icon) {
    draw_tile(icon, EXTREME);
    icon.add(Form::oval({72, 28}, {11, 11}), GOLD);
    icon.add(Form::shape({{68, 42}, {90, 80}, {42, 80}}, 5), GOLD);
    icon.add(Form::shape({{42, 20}, {76, 82}, {10, 82}}, 6), SIGN);
    // The outer points of the snow at y = 44 lie on the slopes of the front peak. The line below
    // follows the same zigzag, so move both together.
    icon.tint(Form::shape({{42, 20}, {55, 44}, {47, 39}, {42, 48}, {35, 40}, {29, 44}}), "#ffffff"_color);
    icon.tint(Form::line({{29, 45}, {35, 40}, {42, 48}, {47, 39}, {55, 44}}, 2.4f), "#c98a5c"_color);
}

// ---- gunner

constexpr Color GUNNER = "#c8922f"_color;

void cork_shot(Relief& icon) {
    draw_tile(icon, GUNNER);
    for (float y : {-14.f, 0.f, 14.f}) {
        icon.push({50, 50}, -35);
        // The outer streaks stop 5.6 earlier than the middle one, since 14 * 0.4 = 5.6, ending at
        // -19.6 instead of -14.
        icon.add(Form::line({{-42, y}, {-14 - std::abs(y) * 0.4f, y}}, {2, 7}), GOLD);
        icon.pop();
    }
    // The cork has the same turn as the streaks. Its frame lies 6 right and 4 up from theirs,
    // nearly along the flight, so it stays in line with the middle streak.
    icon.push({56, 46}, -35);
    icon.add(Form::shape({{-16, -17}, {20, -21}, {20, 21}, {-16, 17}}, 6), SIGN);
    icon.add(Form::oval({19, 0}, {8, 20}), SIGN);
    icon.pop();
}

void burst(Relief& icon) {
    draw_tile(icon, GUNNER);
    icon.add(star({50, 50}, 39, 19, 8, 10), GOLD);
    // The same number of points and the same turn as the gold star, so the points of both line up.
    icon.add(star({50, 50}, 24, 12, 8, 10), SIGN);
    for (Vec2 at : {Vec2{19, 21}, Vec2{82, 24}, Vec2{78, 81}}) {
        icon.add(Form::oval(at, {6, 6}), SIGN);
    }
}

void target(Relief& icon) {
    draw_tile(icon, GUNNER);
    icon.add(Form::oval({50, 50}, {31, 31}).cut(Form::oval({50, 50}, {22, 22})), SIGN);
    icon.add(Form::oval({50, 50}, {10, 10}), {.color = "#cc4a3a"_color, .rim = 2.2f});
    for (float degrees : {0.f, 90.f, 180.f, 270.f}) {
        icon.push({50, 50}, degrees);
        // The marks run from 41 to 22 from the middle: they cross the ring, end at its inner edge
        // and stay clear of the dot, whose radius is 10.
        icon.add(Form::line({{0, -41}, {0, -22}}, 7), SIGN);
        icon.pop();
    }
}

void gear(Relief& icon) {
    draw_tile(icon, GUNNER);
    Form wheel = Form::oval({50, 52}, {25, 25});
    for (int i = 0; i < 8; ++i) {
        // Each tooth is made at the top and turned about the wheel's own middle, (50, 52). It
        // spans y = 17 to 37 and the wheel begins at 27, so half stands out and half is sunk in.
        wheel = wheel.joined(Form::box({43, 17, 14, 20}, 4).turned(45 * float(i), {50, 52}), 2);
    }
    // The hole is cut once the teeth are on, and a single add puts one rim round the finished
    // wheel.
    icon.add(wheel.cut(Form::oval({50, 52}, {11, 11})), SIGN);
    icon.add(Form::blob({{76, 12}, {76, 12}, {86, 26}, {84, 36}, {76, 39}, {68, 36}, {66, 26}}), GOLD);
}

// ---- ninja

constexpr Color NINJA = "#6d4068"_color;

void leaf_knife(Relief& icon) {
    draw_tile(icon, NINJA);
    for (Vec2 from : {Vec2{16, 58}, Vec2{42, 84}}) {
        // The trails go as far up as right, the same 45 degrees by which the knife is turned
        // below.
        icon.add(Form::line({from, from + Vec2{16, -16}}, {2, 6}), GOLD);
    }
    icon.push({52, 48}, 45);
    icon.add(Form::blob({{0, 16}, {0, 16}, {-17, -4}, {-12, -28}, {0, -46}, {0, -46}, {12, -28}, {17, -4}}),
             {.color = "#b4dc8a"_color, .low = "#74b060"_color, .round = 12, .rim = 2.4f});
    icon.tint(Form::line({{0, 12}, {0, -34}}, {4, 2}), SIGN.color);
    icon.add(Form::box({-5.5f, 14, 11, 28}, 5), SIGN);
    icon.add(Form::box({-13, 10, 26, 9}, 4), GOLD);
    icon.pop();
}

void smoke(Relief& icon) {
    draw_tile(icon, NINJA);
    // The puffs are joined into one form, so the cloud has an outline round the whole and none
    // between its puffs.
    Form cloud = Form::oval({50, 58}, {24, 19});
    for (Vec2 at : {Vec2{28, 64}, Vec2{72, 64}, Vec2{34, 42}, Vec2{66, 42}, Vec2{50, 32}}) {
        cloud = cloud.joined(Form::oval(at, {17, 16}), 4);
    }
    icon.add(cloud, {.color = SIGN.color, .low = "#d9bfd2"_color, .round = 16, .rim = 2.2f});
    // An end beyond 360 carries the curl on through zero: 120 to 380 sweeps 260 degrees, while 120
    // to 20 would run back over just 100.
    icon.tint(arc({62, 44}, 9, 120, 380, {2, 4}), "#b993b2"_color);
    icon.tint(arc({36, 60}, 9, 160, 420, {2, 4}), "#b993b2"_color);
    icon.add(star({80, 22}, 9, 3, 4), GOLD);
    icon.add(star({20, 28}, 9, 3, 4), GOLD);
}

void feather_foot(Relief& icon) {
    draw_tile(icon, NINJA);
    icon.add(Form::blob({{26, 34},
                         {26, 34},
                         {50, 34},
                         {50, 34},
                         {52, 52},
                         {68, 60},
                         {84, 64},
                         {87, 76},
                         {87, 76},
                         {28, 76},
                         {28, 76},
                         {24, 58}}),
             SIGN);
    icon.add(Form::line({{28, 84}, {78, 84}}, {3, 6}), GOLD);
    for (int i = 0; i < 3; ++i) {
        // The feathers share a root at (36, 60) and y lifts each by 12: their tips lie at 50, 38
        // and 26.
        float y = 56 - 12 * float(i);
        icon.add(Form::blob({{36, 60}, {36, 60}, {26, y + 6}, {12, y - 6}, {12, y - 6}, {26, y - 8}, {38, y + 2}}),
                 GOLD);
    }
}

void shadow_mask(Relief& icon) {
    draw_tile(icon, NINJA);
    icon.add(Form::blob(
                 {{22, 24}, {22, 24}, {50, 18}, {78, 24}, {78, 24}, {80, 48}, {68, 74}, {50, 86}, {32, 74}, {20, 48}}),
             SIGN);
    icon.tint(Form::blob({{28, 44}, {28, 44}, {40, 42}, {46, 52}, {46, 52}, {34, 54}}).mirrored(),
              NINJA.darkened(0.4f));
    // The mouth crosses the middle and is drawn whole, unlike the eyes and brows, which are given
    // for one side and mirrored.
    icon.tint(Form::line({{39, 68}, {50, 71}, {61, 68}}, 3.6f), "#cc4a3a"_color);
    icon.tint(Form::line({{27, 34}, {42, 32}}, {2, 5}).mirrored(), "#cc4a3a"_color);
    icon.add(Form::blob({{50, 16}, {50, 16}, {58, 26}, {50, 38}, {50, 38}, {42, 26}}), GOLD);
}

// ---- magician

constexpr Color MAGICIAN = "#b04a7c"_color;

void flying_card(Relief& icon) {
    draw_tile(icon, MAGICIAN);
    icon.push({40, 56}, -22);
    icon.add(Form::box({-20, -29, 40, 58}, 6), GOLD);
    // The first card's frame has to be closed before the next opens; otherwise the front card
    // would be placed and turned relative to the back one.
    icon.pop().push({57, 48}, 16);
    icon.add(Form::box({-21, -31, 42, 62}, 6), SIGN);
    icon.add(Form::shape({{0, -19}, {13, 0}, {0, 19}, {-13, 0}}, 2), {.color = "#d8453a"_color, .round = 8, .rim = 2});
    icon.pop();
}

void paper_birds(Relief& icon) {
    draw_tile(icon, MAGICIAN);
    // Here z is the scale, not a turn as in petal_storm. The full-sized bird comes last and lies
    // over the small ones.
    for (Vec3 at : {Vec3{28, 70, 0.62f}, Vec3{72, 74, 0.56f}, Vec3{52, 38, 1}}) {
        icon.push({at.x, at.y}, -8, at.z);
        icon.add(Form::shape({{-34, 16}, {-8, 2}, {10, 10}, {-6, 18}}, 2), GOLD);
        icon.add(Form::shape({{-10, 4}, {8, -30}, {20, 8}}, 2), SIGN);
        icon.add(Form::shape({{-8, 6}, {-22, -24}, {14, 8}, {6, 18}}, 2), SIGN);
        icon.add(Form::shape({{8, 12}, {30, -12}, {40, -8}, {30, -4}, {16, 16}}, 2), SIGN);
        icon.pop();
    }
}

void magic_hat(Relief& icon) {
    draw_tile(icon, MAGICIAN);
    icon.push({50, 54}, -8);
    icon.add(Form::shape({{-23, -28}, {23, -28}, {20, 18}, {-20, 18}}, 4), SIGN);
    icon.add(Form::oval({0, -28}, {23, 7}), SIGN);
    icon.add(Form::shape({{-22, 4}, {22, 4}, {21, 15}, {-21, 15}}, 2), GOLD);
    // The brim covers y = 11 to 29 and hides the lower edge of the crown at 18, so it follows
    // crown and band. The stars come after the pop() and are not tilted with the hat.
    icon.add(Form::oval({0, 20}, {37, 9}), SIGN);
    icon.pop();
    icon.add(star({76, 24}, 12, 5, 5), GOLD);
    icon.add(star({22, 22}, 8, 3.4f, 5), GOLD);
}

void lucky_star(Relief& icon) {
    draw_tile(icon, MAGICIAN);
    icon.add(Form::line({{16, 84}, {30, 76}, {44, 62}}, {2, 10}), GOLD);
    icon.add(Form::line({{34, 88}, {46, 80}, {56, 66}}, {2, 8}), GOLD);
    // Covers the thick ends of both trails. The star is turned by 8 degrees, and the eyes follow:
    // 2 lower over a distance of 14 is about 8 degrees too. Turn them together.
    icon.add(star({56, 44}, 33, 15, 5, 8), SIGN);
    icon.tint(Form::oval({49, 42}, {2.8f, 3.8f}), MAGICIAN.darkened(0.4f));
    icon.tint(Form::oval({63, 44}, {2.8f, 3.8f}), MAGICIAN.darkened(0.4f));
    icon.tint(Form::line({{52, 50}, {55, 53}, {59, 51}}, 2.6f), MAGICIAN.darkened(0.4f));
}

}  // namespace

// The drawings are hidden in the unnamed namespace, so a new one can be reached from outside only
// once it is listed here. The rows follow the order of the sections above and carry no class name,
// so their position is all that tells them apart; the row from pet_skills() comes last.
std::vector<Row> skills() {
    return {{fist, shock_wave, roar, strong_arm, knee_kick, double_fist, elephant_skin},
            {slash, whirl, shield, crossed_swords, banner},
            {arrow, arrow_rain, hawk_eye, quiver},
            {spark, petal_storm, healing_hands, lotus, rising_sun},
            {sun_mallet, quake, flame_heart, mountain},
            {cork_shot, burst, target, gear},
            {leaf_knife, smoke, feather_foot, shadow_mask},
            {flying_card, paper_birds, magic_hat, lucky_star},
            pet_skills()};
}

}  // namespace assets
