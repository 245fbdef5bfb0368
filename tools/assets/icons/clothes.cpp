/*
 * Paints garments, gloves and footwear, and hands them out as two rows of drawing functions, one
 * from clothes() and one from cuts(). Helpers lay down the common cut of a jacket, trousers, a
 * glove, an arm or a low shoe, and the garment's own function then adds belts, collars and
 * trimmings over it. What is added later covers what is there, so most garments are built from the
 * back layer to the front. Many forms are given for the left half only and mirrored about x 50.
 * Shoes are drawn twice by one helper, which tells the painter which of the pair it is on.
 */
#include "assets/icons/icons.h"
#include "assets/icons/palette.h"
#include "assets/icons/parts.h"

namespace assets {
namespace {

// ---- jackets

// Both sleeves, and what hangs between them down to `hem`.
Form draw_jacket(Relief& icon, Color cloth, Color sleeves, float hem, float flare) {
    // The sleeves go first, so that the body covers their upper ends at the shoulders. Only the
    // left one is given, and mirrored() adds the other: x 29 becomes 71.
    icon.add(Form::line({{29, 27}, {17, 46}, {13, 70}}, {20, 22, 22}).mirrored(), {.color = sleeves, .round = 9});
    // The flare moves just the two hem corners outwards. With 4 the hem runs from 19 to 81 instead
    // of 23 to 77, while the shoulders stay as they are.
    Form body = Form::shape({{32, 14}, {68, 14}, {80, 24}, {77 + flare, hem}, {23 - flare, hem}, {20, 24}}, 9);
    icon.add(body, {.color = cloth, .round = 12});
    // Handed back so that a caller can cut trimmings to the very outline of the body.
    return body;
}

void school_jacket(Relief& icon) {
    draw_jacket(icon, RED, RED, 86, 0);
    icon.tint(Form::line({{50, 26}, {50, 86}}, 2.4f), RED.darkened(0.45f));
    icon.add(Form::shape({{32, 12}, {50, 32}, {44, 46}, {24, 24}}, 4).mirrored(), {.color = PAPER, .round = 5});
    // The buttons sit to the right of the front seam at x 50, as on a jacket that closes to one
    // side.
    for (float y : {54.f, 70.f}) {
        icon.add(Form::oval({59, y}, {5.5f, 5.5f}), {.color = LANTERN, .gloss = 0.5f, .rim = 1.8f});
    }
    // The point at x 50 touches its own mirror image, and so the two triangles make a bow.
    icon.add(Form::shape({{50, 38}, {36, 31}, {36, 46}}, 3).mirrored(), {.color = INDIGO, .round = 4});
    icon.tint(Form::line({{10, 71}, {20, 73}}, 5).mirrored(), PAPER);
}

void travel_jacket(Relief& icon) {
    draw_jacket(icon, STRAW, "#b49a55"_color, 90, 0);
    // The belt has to be there before the buckle, whose middle, (50, 74), lies on it.
    icon.add(Form::line({{22, 74}, {78, 74}}, 8), {.color = DARK_WOOD, .round = 4});
    icon.add(Form::box({44, 68, 12, 12}, 3), {.color = BRASS, .gloss = 0.5f});
    icon.add(Form::blob(
                 {{30, 18}, {50, 12}, {70, 18}, {88, 44}, {84, 56}, {66, 52}, {50, 60}, {34, 52}, {16, 56}, {12, 44}}),
             {.color = "#74a35a"_color, .round = 13});
    // This smaller piece lies on the shoulder cape, and the clasp then sits across its lower edge
    // near y 37.
    icon.add(Form::blob({{28, 18}, {50, 8}, {72, 18}, {66, 32}, {50, 37}, {34, 32}}),
             {.color = "#5c8a4c"_color, .round = 8});
    icon.add(Form::oval({50, 39}, {5, 5}), {.color = BRASS, .gloss = 0.6f, .rim = 1.6f});
}

void festival_jacket(Relief& icon) {
    Form body = draw_jacket(icon, PLUM, PLUM, 92, 4);
    // The box gives the band its upper edge at y 82 and the shrunken body gives it the rest. So
    // the band follows the flared hem and leaves 2.5 of plum cloth around it.
    icon.tint(Form::box({0, 82, 100, 20}).within(body.grown(-2.5f)), BRASS);
    icon.add(Form::shape({{36, 11}, {64, 11}, {50, 42}}, 3), {.color = PAPER, .round = 5});
    // This edge runs on down to the hem. The shorter one from the other side is laid over it, and
    // the sash in turn crosses the long edge at y 62.
    icon.add(Form::line({{35, 12}, {50, 42}, {57, 92}}, 7), {.color = LANTERN, .round = 4});
    icon.add(Form::line({{65, 12}, {50, 44}}, 7), {.color = LANTERN, .round = 4});
    icon.add(Form::line({{23, 62}, {77, 62}}, 10), {.color = ORANGE, .round = 5});
    draw_flower(icon, {31, 39}, 9, "#f6b9d0"_color, LANTERN);
    icon.tint(Form::line({{8, 70}, {20, 73}}, 6).mirrored(), LANTERN);
}

// ---- trousers

void draw_trousers(Relief& icon, Color cloth, float length, float width) {
    // Both legs are one outline, with the point (50, 46) as the fork. The length is the y of the
    // hem, not a measure from the waist, and the width moves only the outer corners: with 6, the
    // left leg ends between x 18 and 46.
    icon.add(
        Form::shape(
            {{27, 12}, {73, 12}, {76 + width, length}, {54, length}, {50, 46}, {46, length}, {24 - width, length}}, 6),
        {.color = cloth, .round = 11});
}

void school_trousers(Relief& icon) {
    // These trousers are short, so everything is moved down by 8 to sit in the middle: the
    // waistband starts at y 17 and the hem is at y 80.
    icon.push({0, 8});
    draw_trousers(icon, INDIGO, 72, 6);
    icon.add(Form::box({25, 9, 50, 11}, 4), {.color = DARK_WOOD, .round = 5});
    icon.add(Form::box({44, 8, 13, 13}, 3), {.color = BRASS, .gloss = 0.5f});
    icon.tint(Form::line({{21, 65}, {45, 65}}, 4).mirrored(), PAPER);
    icon.tint(Form::line({{31, 24}, {37, 34}}, 2.4f).mirrored(), INDIGO.darkened(0.45f));
    icon.pop();
}

void travel_trousers(Relief& icon) {
    draw_trousers(icon, "#a9825a"_color, 91, 0);
    icon.add(Form::box({25, 9, 50, 11}, 4), {.color = "#5c8a4c"_color, .round = 5});
    icon.add(Form::box({27, 52, 17, 15}, 3).mirrored(), {.color = "#c9a173"_color, .round = 5});
    // The cuffs end at y 91, the same as the length given above, so the two numbers belong
    // together.
    icon.add(Form::box({23, 80, 24, 11}, 4).mirrored(), {.color = DARK_WOOD, .round = 5});
}

void festival_trousers(Relief& icon) {
    // The waist corners are listed twice and the points along the legs once. Keep each pair equal
    // when moving a corner.
    icon.add(Form::blob({{28, 12},
                         {28, 12},
                         {72, 12},
                         {72, 12},
                         {88, 44},
                         {82, 82},
                         {62, 84},
                         {50, 50},
                         {38, 84},
                         {18, 82},
                         {12, 44}}),
             {.color = ORANGE, .round = 14});
    // Two folds on the left leg become four by mirroring. For 26 the fold runs through (32, 24),
    // (22, 50) and (26, 78), bending outwards with the wide leg.
    for (float x : {26.f, 36.f}) {
        icon.tint(Form::line({{x + 6, 24}, {x - 4, 50}, {x, 78}}, 2.4f).mirrored(), ORANGE.darkened(0.28f));
    }
    // The cuffs come after the legs and folds, as they have to cover the hems, which lie at y 82
    // to 84.
    icon.add(Form::box({20, 80, 20, 11}, 5).mirrored(), {.color = PLUM, .round = 5});
    icon.add(Form::box({25, 9, 50, 12}, 5), {.color = PLUM, .round = 5});
    icon.add(Form::line({{60, 18}, {66, 34}, {63, 50}}, {6, 9, 11}), {.color = PLUM, .round = 5});
}

// ---- gloves

// The back of a hand, its thumb to the right.
void draw_glove(Relief& icon, Color cloth, Color fingers) {
    // The base of a finger lies nearer to the middle than its tip, which spreads the hand: tips
    // from x 26 to 69 stand on bases from 31.5 to 63.75. A tip at x 48 would stand straight.
    for (Vec2 tip : {Vec2{26, 24}, Vec2{40, 13}, Vec2{55, 13}, Vec2{69, 23}}) {
        icon.add(Form::line({{tip.x * 0.75f + 12, 50}, tip}, 14), {.color = fingers, .round = 7});
    }
    icon.add(Form::line({{64, 62}, {80, 52}, {87, 41}}, 14), {.color = fingers, .round = 7});
    // The palm is last, because it hides the finger bases at y 50 and the root of the thumb.
    icon.add(Form::blob({{27, 42}, {48, 36}, {69, 42}, {73, 58}, {66, 76}, {32, 76}, {25, 58}}),
             {.color = cloth, .round = 14});
}

void travel_gloves(Relief& icon) {
    draw_glove(icon, "#9c6a43"_color, "#f0c39c"_color);
    // Bands in the glove's colour cross the skin-coloured fingers below their tips, so the gloves
    // look fingerless. The first runs from (24, 38) to (34, 38).
    for (Vec2 at : {Vec2{29, 37}, Vec2{42, 31}, Vec2{54, 31}, Vec2{66, 37}}) {
        icon.add(Form::line({at - Vec2{5, -1}, at + Vec2{5, 1}}, 9), {.color = "#9c6a43"_color, .round = 5});
    }
    icon.add(Form::box({26, 72, 46, 18}, 6), {.color = DARK_WOOD, .round = 8});
}

void festival_gloves(Relief& icon) {
    draw_glove(icon, PAPER, PAPER);
    // The cuff widens from 38 at the wrist to 58 at its end and covers the lower edge of the palm.
    icon.add(Form::shape({{30, 70}, {68, 70}, {78, 92}, {20, 92}}, 5), {.color = PLUM, .round = 8});
    icon.tint(Form::line({{24, 86}, {75, 86}}, 4), LANTERN);
    draw_flower(icon, {49, 56}, 13, "#f6b9d0"_color, LANTERN);
}

// ---- shoes, two of them, with their toes to the right

void draw_pair(Relief& icon, void (*draw)(Relief& icon, bool behind)) {
    // The far shoe is drawn first, so the near one, 16 further left and 12 further down, overlaps
    // it. Painters work in full-size coordinates and are shrunk to 0.9 here. As they are passed as
    // plain function pointers, the lambdas below cannot capture anything.
    icon.push({13, 1}, 0, 0.9f);
    draw(icon, true);
    // The pop comes before the next push, or the second shoe would be placed and shrunk within the
    // frame of the first.
    icon.pop().push({-3, 13}, 0, 0.9f);
    draw(icon, false);
    icon.pop();
}

void school_shoes(Relief& icon) {
    draw_pair(icon, [](Relief& shoe, bool behind) {
        // The darker leather sets the far shoe apart from the near one, as in the other pairs.
        Color leather = behind ? "#5a3a36"_color : "#7a4a3e"_color;
        // The sock reaches down to y 64, and the shoe laid over it hides its lower part.
        shoe.add(Form::box({16, 28, 29, 36}, 7), {.color = PAPER, .round = 9});
        shoe.tint(Form::line({{16, 38}, {46, 38}}, 4), RED);
        shoe.add(
            Form::blob(
                {{12, 52}, {12, 52}, {30, 62}, {48, 52}, {66, 60}, {85, 67}, {88, 78}, {88, 80}, {12, 80}, {12, 80}}),
            {.color = leather, .round = 12, .gloss = 0.5f});
        shoe.add(Form::box({11, 76, 78, 8}, 4), {.color = DARK_WOOD, .round = 4});
        shoe.add(Form::line({{40, 55}, {50, 66}}, 6), {.color = leather.lightened(0.2f), .round = 3});
    });
}

void travel_boots(Relief& icon) {
    draw_pair(icon, [](Relief& boot, bool behind) {
        Color leather = behind ? "#8a5f3f"_color : "#b07c50"_color;
        // Corners at the top and at the sole are listed twice, the curved points once. The cuff
        // and the sole added below cover both straight edges.
        boot.add(Form::blob({{16, 22},
                             {16, 22},
                             {46, 22},
                             {46, 22},
                             {48, 52},
                             {66, 58},
                             {84, 66},
                             {86, 80},
                             {86, 80},
                             {14, 80},
                             {14, 80},
                             {14, 50}}),
                 {.color = leather, .round = 12});
        boot.add(Form::box({12, 76, 77, 9}, 4), {.color = DARK_WOOD, .round = 4});
        boot.add(Form::box({11, 16, 40, 15}, 6), {.color = DARK_WOOD, .round = 6});
        boot.add(Form::line({{15, 52}, {48, 50}}, 7), {.color = DARK_WOOD, .round = 4});
        boot.add(Form::oval({40, 50.5f}, {5, 5}), {.color = BRASS, .gloss = 0.5f, .rim = 1.5f});
    });
}

void festival_boots(Relief& icon) {
    draw_pair(icon, [](Relief& boot, bool behind) {
        Color silk = behind ? "#6e4070"_color : "#96609a"_color;
        boot.add(Form::blob({{18, 24},
                             {18, 24},
                             {46, 24},
                             {46, 24},
                             {46, 52},
                             {62, 60},
                             {78, 58},
                             {86, 44},
                             {92, 46},
                             {92, 62},
                             {82, 78},
                             {70, 81},
                             {15, 81},
                             {15, 81},
                             {14, 54}}),
                 {.color = silk, .round = 11, .gloss = 0.3f});
        boot.tint(Form::line({{15, 76}, {70, 76}, {84, 68}}, 5), LANTERN);
        // The ball sits on the curled toe, whose highest points are (86, 44) and (92, 46), so it
        // must follow when the toe is moved.
        boot.add(Form::oval({88, 43}, {6, 6}), {.color = LANTERN, .gloss = 0.5f, .rim = 1.6f});
        boot.add(Form::box({14, 17, 36, 13}, 6), {.color = PAPER, .round = 6});
    });
}

// ---- the same clothes as other trades and girls wear them, in the colours of people/parts.cpp

const Color VEST = "#74a35a"_color, MOSS = "#5c8a4c"_color, SKIN = "#f0c39c"_color;

void guard_vest(Relief& icon) {
    // The tunic reaches down to y 90 and the vest only to y 63, so the straw cloth shows again
    // below the belt.
    draw_jacket(icon, STRAW, STRAW, 90, 0);
    icon.add(Form::shape({{33, 13}, {67, 13}, {77, 26}, {75, 63}, {25, 63}, {23, 26}}, 8),
             {.color = VEST, .round = 11});
    for (float y : {32.f, 46.f}) {
        icon.tint(Form::line({{25, y}, {50, y + 4}, {75, y}}, 2.4f), VEST.darkened(0.3f));
    }
    icon.add(Form::line({{71, 18}, {29, 59}}, 8), {.color = DARK_WOOD, .round = 4});
    icon.add(Form::line({{24, 70}, {76, 70}}, 11), {.color = MOSS, .round = 6});
    icon.add(Form::line({{62, 72}, {66, 92}}, {8, 10}), {.color = STRAW, .round = 4});
    icon.add(Form::blob({{62, 16}, {78, 12}, {92, 24}, {90, 42}, {74, 42}, {62, 32}}),
             {.color = BRASS, .round = 12, .gloss = 0.5f});
}

void mystic_robe(Relief& icon) {
    // These sleeves are broad, hanging shapes, so the robe does not use the jacket helper with its
    // rounded arms.
    icon.add(Form::shape({{27, 22}, {38, 36}, {23, 76}, {3, 68}}, 6).mirrored(), {.color = STRAW, .round = 9});
    icon.tint(Form::line({{4, 66}, {24, 75}}, 7).mirrored(), VEST);
    icon.add(Form::shape({{32, 13}, {68, 13}, {77, 26}, {77, 92}, {23, 92}, {23, 26}}, 8),
             {.color = STRAW, .round = 12});
    icon.add(Form::line({{64, 17}, {49, 42}}, 9), {.color = VEST, .round = 4});
    // Laid over the shorter band from the other side. The belt comes next and covers the lower end
    // of this one.
    icon.add(Form::line({{36, 17}, {51, 42}, {60, 62}}, 9), {.color = VEST, .round = 4});
    icon.add(Form::line({{22, 66}, {50, 69}, {78, 66}}, 7), {.color = "#b49a55"_color, .round = 4});
    icon.add(Form::line({{35, 69}, {34, 80}}, 3.4f), {.color = "#b49a55"_color, .round = 2});
    icon.add(Form::oval({34, 84}, {5.5f, 6.5f}), {.color = LANTERN, .gloss = 0.5f, .rim = 1.6f});
}

void shade_tunic(Relief& icon) {
    draw_jacket(icon, STRAW, STRAW, 92, 2);
    icon.add(Form::line({{70, 24}, {36, 64}}, 7), {.color = DARK_WOOD, .round = 4});
    icon.add(Form::line({{23, 67}, {77, 67}}, 11), {.color = DARK_WOOD, .round = 5});
    icon.add(Form::line({{64, 26}, {73, 46}, {68, 64}}, {12, 14, 12}), {.color = MOSS, .round = 6});
    // The scarf is added after the strap and the shoulder piece, because it hides their upper ends
    // near y 25.
    icon.add(Form::blob({{24, 16}, {50, 10}, {76, 16}, {78, 30}, {50, 38}, {22, 30}}), {.color = VEST, .round = 11});
    icon.tint(Form::line({{27, 24}, {50, 30}, {73, 24}}, 2.6f), VEST.darkened(0.3f));
}

void school_skirt(Relief& icon) {
    icon.add(Form::shape({{31, 18}, {69, 18}, {91, 78}, {70, 85}, {50, 87}, {30, 85}, {9, 78}}, 4),
             {.color = INDIGO, .round = 11});
    // The folds fan out, since the offset is halved at the top: 32 gives a line from (66, 28) to
    // (82, 84). The list has no 0, so the front stays smooth in the middle.
    for (float x : {-32.f, -19.f, -6.f, 6.f, 19.f, 32.f}) {
        icon.tint(Form::line({{50 + x * 0.5f, 28}, {50 + x, 84}}, {2, 4}), INDIGO.darkened(0.36f));
    }
    icon.add(Form::box({29, 13, 42, 11}, 4), {.color = INDIGO.darkened(0.2f), .round = 5});
}

void guard_trousers(Relief& icon) {
    // Cut like the festival trousers but narrower, 84 at the widest instead of 88, and again with
    // doubled waist corners.
    icon.add(Form::blob({{28, 12},
                         {28, 12},
                         {72, 12},
                         {72, 12},
                         {84, 46},
                         {80, 82},
                         {60, 84},
                         {50, 48},
                         {40, 84},
                         {20, 82},
                         {16, 46}}),
             {.color = STRAW, .round = 14});
    icon.tint(Form::line({{34, 26}, {26, 52}, {29, 78}}, 2.4f).mirrored(), STRAW.darkened(0.28f));
    icon.add(Form::box({20, 80, 21, 11}, 5).mirrored(), {.color = MOSS, .round = 5});
    icon.add(Form::box({25, 9, 50, 12}, 5), {.color = VEST, .round = 5});
}

void mystic_skirt(Relief& icon) {
    icon.add(Form::shape({{30, 12}, {70, 12}, {84, 88}, {50, 92}, {16, 88}}, 5), {.color = STRAW, .round = 13});
    // Unlike the school skirt, this one has a straight fold in the middle. The folds stop at y 76,
    // just above the hem band.
    for (float x : {-18.f, 0.f, 18.f}) {
        icon.tint(Form::line({{50 + x * 0.5f, 26}, {50 + x, 76}}, {2, 3.4f}), STRAW.darkened(0.26f));
    }
    icon.add(Form::line({{19, 82}, {50, 86}, {81, 82}}, 11), {.color = VEST, .round = 5});
    icon.add(Form::box({27, 9, 46, 10}, 4), {.color = "#b49a55"_color, .round = 5});
}

void shade_trousers(Relief& icon) {
    // Cloth and hem stripe both derive from this one shade, so changing it keeps them matched.
    Color brown = DARK_WOOD.lightened(0.08f);
    icon.push({0, 8});
    draw_trousers(icon, brown, 72, 5);
    icon.add(Form::box({25, 9, 50, 11}, 4), {.color = STRAW, .round = 5});
    icon.tint(Form::line({{22, 65}, {45, 65}}, 4).mirrored(), brown.darkened(0.35f));
    icon.pop();
}

// Bare fingers, and what is around the arm below them.
void draw_arm(Relief& icon, Color cloth) {
    // The factor 0.8 with a shift of 10 keeps x 50 in place, and the palm's lower edge comes up
    // from y 76 to 58.8. The sleeve begins at y 58 and is drawn later, so it closes over the
    // wrist.
    icon.push({10, -2}, 0, 0.8f);
    draw_glove(icon, SKIN, SKIN);
    icon.pop();
    icon.add(Form::shape({{33, 58}, {67, 58}, {72, 94}, {28, 94}}, 5), {.color = cloth, .round = 10});
}

void guard_bracers(Relief& icon) {
    Color leather = "#7d5238"_color;
    draw_arm(icon, leather);
    // Each stud follows its own strap and so lies on top of it. Both straps must stay between y 58
    // and 94, where the sleeve is.
    for (float y : {67.f, 85.f}) {
        icon.add(Form::line({{31, y}, {69, y}}, 6), {.color = leather.darkened(0.3f), .round = 3});
        icon.add(Form::oval({50, y}, {4.5f, 4.5f}), {.color = BRASS, .gloss = 0.5f, .rim = 1.4f});
    }
}

void mystic_beads(Relief& icon) {
    for (int i = 0; i < 12; ++i) {
        // Sine for x and minus cosine for y start the ring at the top and go clockwise: bead 0 is
        // at (50, 14), bead 3 at (83, 43) and bead 6 at (50, 72). Neighbours are closer than their
        // width of 20, so each bead overlaps the one before it.
        float angle = TAU * float(i) / 12;
        Vec2 at{50 + 33 * std::sin(angle), 43 - 29 * std::cos(angle)};
        icon.add(Form::oval(at, {10, 10}), {.color = LANTERN, .round = 9, .gloss = 0.6f});
    }
    icon.add(Form::line({{50, 78}, {50, 88}}, {4, 10}), {.color = VEST, .round = 4});
}

void shade_wraps(Relief& icon) {
    draw_arm(icon, CREAM);
    for (float y : {66.f, 75.f, 84.f}) {
        // The wraps slant by 7 from left to right: the first goes from (29, 63) to (71, 70).
        icon.tint(Form::line({{29, y - 3}, {71, y + 4}}, 2.6f), CREAM.darkened(0.35f));
    }
}

// Leaves out whatever is above the shoe. Trimmings on the leather must be added after this call,
// and a sock or wrapping before it.
void draw_low_shoe(Relief& shoe, Color color) {
    shoe.add(Form::blob(
                 {{13, 46}, {13, 46}, {30, 53}, {46, 46}, {64, 56}, {85, 65}, {88, 78}, {88, 80}, {12, 80}, {12, 80}}),
             {.color = color, .round = 12});
    shoe.add(Form::box({11, 76, 78, 8}, 4), {.color = DARK_WOOD, .round = 4});
}

void guard_shoes(Relief& icon) {
    draw_pair(icon, [](Relief& shoe, bool behind) {
        draw_low_shoe(shoe, behind ? "#6a4430"_color : DARK_WOOD);
        shoe.add(Form::line({{15, 50}, {30, 55}, {45, 50}}, 6), {.color = "#a9825a"_color, .round = 3});
    });
}

void mystic_shoes(Relief& icon) {
    draw_pair(icon, [](Relief& shoe, bool behind) {
        draw_low_shoe(shoe, behind ? MOSS : VEST);
        shoe.tint(Form::line({{48, 52}, {60, 68}}, 3), MOSS.darkened(0.2f));
    });
}

void shade_shoes(Relief& icon) {
    draw_pair(icon, [](Relief& shoe, bool behind) {
        shoe.add(Form::box({15, 14, 30, 48}, 8), {.color = CREAM, .round = 9});
        for (float y : {24.f, 34.f, 44.f}) {
            shoe.tint(Form::line({{15, y - 2}, {45, y + 3}}, 2.6f), CREAM.darkened(0.35f));
        }
        // Comes after the wrapped ankle, so that the shoe covers the lower end, which reaches y
        // 62.
        draw_low_shoe(shoe, behind ? "#6a4430"_color : DARK_WOOD);
    });
}

}  // namespace

// An icon's position in the list is its position in the row, so a new one put in the middle moves
// those after it.
Row cuts() {
    return {guard_vest,    mystic_robe,  shade_tunic, school_skirt, guard_trousers, mystic_skirt, shade_trousers,
            guard_bracers, mystic_beads, shade_wraps, guard_shoes,  mystic_shoes,   shade_shoes};
}

// Has its own order, apart from cuts(). The school skirt is listed there, though its jacket and
// trousers are here.
Row clothes() {
    return {school_jacket, travel_jacket,   festival_jacket, school_trousers, travel_trousers, festival_trousers,
            travel_gloves, festival_gloves, school_shoes,    travel_boots,    festival_boots};
}

}  // namespace assets
