/*
 * Draws small signs around (0, 0), reaching about 30 units each way, and leaves it to the caller
 * to push the place and size they appear at. Helpers in the unnamed namespace hold what several
 * signs repeat, such as a paw, a pencil or an outlined arrow. Each sign builds up from back to
 * front, so what marks its special meaning comes last. Every place pushed here is popped again,
 * which lets signs be nested in one another.
 */
#include "assets/icons/signs.h"

#include "assets/icons/palette.h"
#include "assets/icons/parts.h"

namespace assets {
namespace {

// The usual look of a sign: less round and with a thinner rim than the defaults, which are meant
// for forms that fill an icon.
Look in(Color color) { return {.color = color, .round = 6, .rim = 2.2f}; }

constexpr Color SKIN = "#ffd9b0"_color, HAIR = "#5a3626"_color, GOLD = "#ffd24f"_color;

// In the lower right corner of a sign.
void add_plus(Relief& icon) {
    // Both bars are joined before they are grown, so the dark copy below is one outline of 2.5
    // units around the whole plus. Outlining each bar alone would draw a dark line across the
    // middle.
    icon.add(Form::box({9, 14, 20, 7}, 2).joined(Form::box({15.5f, 7.5f, 7, 20}, 2)).grown(2.5f), in(INK));
    icon.add(Form::box({9, 14, 20, 7}, 2).joined(Form::box({15.5f, 7.5f, 7, 20}, 2)), in(GOLD));
}

void add_arrow_up(Relief& icon, Vec2 middle, Color color) {
    icon.push(middle);
    // Reaches 13 up and down and 12 to the sides of `middle`, and 2.5 more with its outline.
    Form arrow = Form::shape({{0, -13}, {12, 0}, {5, 0}, {5, 13}, {-5, 13}, {-5, 0}, {-12, 0}}, 1.5f);
    icon.add(arrow.grown(2.5f), in(INK));
    icon.add(arrow, in(color));
    icon.pop();
}

void add_head(Relief& icon, Vec2 middle, float size) {
    // Eyes and mouth scale along with the head, so one drawing serves both the large face and the
    // small one in the mirror.
    icon.push(middle, 0, size);
    icon.add(Form::oval({0, 2}, {19, 21}), in(SKIN));
    for (float x : {-7.f, 7.f}) {
        icon.tint(Form::oval({x, 3}, {2.8f, 3.6f}), INK);
    }
    icon.tint(Form::line({{-7, 12}, {0, 15.5f}, {7, 12}}, 3), RED);
    icon.pop();
}

void add_hair(Relief& icon, Color color) {
    // One closed outline: down the outer sides, then back up inside them. That leaves an opening
    // for a face between -14 and 14.
    icon.add(Form::blob({{-25, 22},
                         {-25, 22},
                         {-27, -6},
                         {-16, -25},
                         {2, -29},
                         {19, -24},
                         {27, -6},
                         {25, 22},
                         {25, 22},
                         {14, 20},
                         {14, 20},
                         {14, -2},
                         {-4, -8},
                         {-14, 4},
                         {-14, 20},
                         {-14, 20}}),
             {.color = color, .round = 8, .rim = 2.4f});
}

void add_shirt(Relief& icon) {
    // The right half mirrors the left, around a neckline that dips between (-12, -24) and (12,
    // -24).
    icon.add(Form::shape({{-12, -24},
                          {-6, -18},
                          {6, -18},
                          {12, -24},
                          {29, -13},
                          {22, 1},
                          {15, -3},
                          {15, 25},
                          {-15, 25},
                          {-15, -3},
                          {-22, 1},
                          {-29, -13}},
                         3),
             in(PAPER));
}

void add_paw(Relief& icon, Color pad, const std::array<Color, 4>& toes) {
    icon.add(Form::blob({{0, -4}, {14, 4}, {20, 18}, {10, 25}, {0, 21}, {-10, 25}, {-20, 18}, {-14, 4}}), in(pad));
    // Goes from left to right and has to match `toes` in number and order.
    constexpr Vec2 PLACES[]{{-22, -4}, {-9, -18}, {9, -18}, {22, -4}};
    for (size_t i = 0; i < toes.size(); ++i) {
        // The turn follows from the place: -19.8 and -8.1 on the left, 8.1 and 19.8 on the right.
        // So the toes fan out evenly, and moving one also changes its lean.
        icon.add(Form::oval(PLACES[i], {7.5f, 9.5f}, PLACES[i].x * 0.9f), in(toes[i]));
    }
}

void add_plain_paw(Relief& icon) { add_paw(icon, PAPER, {PAPER, PAPER, PAPER, PAPER}); }

void add_pencil(Relief& icon, Vec2 middle) {
    // The turn swings the point, drawn at (0, 22), to about 14 left of and 17 below `middle`.
    // Callers choose `middle` so that this spot meets what is written on.
    icon.push(middle, 40);
    icon.add(Form::box({-6, -22, 12, 32}, 2), in(GOLD));
    icon.add(Form::box({-6, -26, 12, 8}, 3), in(BLOSSOM));
    icon.add(Form::shape({{-6, 10}, {6, 10}, {0, 22}}, 1), in(PAPER));
    icon.tint(Form::shape({{-2.5f, 17}, {2.5f, 17}, {0, 23}}), INK);
    icon.pop();
}

void add_lock(Relief& icon, Vec2 middle) {
    icon.push(middle);
    // Drawn as a whole ring; the body, which starts at -6, hides its lower part and leaves the
    // bow.
    icon.add(Form::oval({0, -8}, {10, 13}).cut(Form::oval({0, -8}, {5, 8})), in(SILVER));
    icon.add(Form::box({-14, -6, 28, 22}, 4), in(GOLD));
    icon.tint(Form::oval({0, 3}, {3.4f, 3.4f}).joined(Form::box({-1.6f, 3, 3.2f, 8})), INK);
    icon.pop();
}

}  // namespace

// ---- oneself

void sign_person(Relief& icon) {
    // The shoulders come first, so the head can cover their upper edge.
    icon.add(Form::blob({{-25, 26}, {-25, 26}, {-20, 8}, {0, 2}, {20, 8}, {25, 26}, {25, 26}}), in(TEAL));
    icon.add(Form::oval({0, -11}, {14, 15}), in(SKIN));
    add_plus(icon);
}

void sign_name(Relief& icon) {
    icon.add(Form::box({-29, 2, 58, 22}, 5), in(PAPER));
    icon.tint(Form::line({{-21, 13}, {-15, 8}, {-10, 17}, {-4, 9}, {2, 16}}, 3.4f), INDIGO);
    // Puts the point of the pencil near (-3, 12), on the written line.
    add_pencil(icon, {11, -5});
}

void sign_wig(Relief& icon) {
    add_hair(icon, HAIR);
    icon.tint(Form::line({{-16, -14}, {-2, -22}, {10, -20}}, 3.4f), "#a06a45"_color);
}

void sign_scissors(Relief& icon) {
    for (float side : {-1.f, 1.f}) {
        // The second half is the first one mirrored, so the blades cross. Only the form is
        // mirrored: the light is worked out afterwards and still comes from the upper left.
        icon.push({0, 0}, 0, 1, side > 0);
        icon.add(Form::shape({{-2, 6}, {12, -29}, {17, -26}, {6, 10}}, 1.5f),
                 {.color = SILVER, .round = 4, .gloss = 0.6f, .rim = 2.2f});
        icon.add(Form::oval({-12, 18}, {11, 11}).cut(Form::oval({-12, 18}, {5, 5})), in(BLOSSOM));
        icon.pop();
    }
    // Comes last, as a rivet over the crossing of both blades.
    icon.add(Form::oval({0, 5}, {3.5f, 3.5f}), in(GOLD));
}

void sign_hair_paint(Relief& icon) {
    add_hair(icon, "#e0568a"_color);
    icon.tint(Form::box({-9, -40, 11, 70}).within(Form::box({-30, -30, 60, 60})), GOLD);
    icon.tint(Form::box({2, -40, 11, 70}).within(Form::box({-30, -30, 60, 60})), "#45b8d8"_color);
}

// At 1.3 the head is about 55 units high, nearly the full height of a sign.
void sign_face(Relief& icon) { add_head(icon, {0, -2}, 1.3f); }

void sign_mirror(Relief& icon) {
    icon.add(Form::box({-4, 14, 8, 18}, 3), in(WOOD));
    icon.add(Form::oval({0, -6}, {25, 25}), in(GOLD));
    icon.add(Form::oval({0, -6}, {19.5f, 19.5f}), in("#bfe8f2"_color));
    // Scaled to 0.72 the chin lies 16.6 below the centre of the glass, within its radius of 19.5.
    add_head(icon, {0, -6}, 0.72f);
}

void sign_both_sexes(Relief& icon) {
    Color blue = "#8fd0ff"_color, pink = "#ffa9c4"_color;
    icon.add(Form::line({{-10, 10}, {-10, 30}}, 6).joined(Form::line({{-18, 22}, {-2, 22}}, 6)), in(pink));
    // Ring and stem are separate forms, and the ring comes second to cover the upper end of the
    // stem. The blue pair is drawn in the same order, on top of the pink one.
    icon.add(Form::oval({-10, -1}, {14, 14}).cut(Form::oval({-10, -1}, {7.5f, 7.5f})), in(pink));
    icon.add(Form::line({{16, -12}, {27, -24}}, 6).joined(Form::shape({{14, -29}, {31, -29}, {31, -12}}, 1)), in(blue));
    icon.add(Form::oval({9, -3}, {14, 14}).cut(Form::oval({9, -3}, {7.5f, 7.5f})), in(blue));
}

void sign_friends(Relief& icon) {
    for (float side : {-1.f, 1.f}) {
        // Multiplying each x by `side` mirrors the figure without a `push`. The heads end 3 units
        // short of the middle, so they do not touch.
        icon.add(
            Form::blob(
                {{side * 28, 27}, {side * 28, 27}, {side * 24, 12}, {side * 12, 9}, {side * 1, 27}, {side * 1, 27}}),
            in(side < 0 ? TEAL : BLOSSOM));
        icon.add(Form::oval({side * 13, 1}, {10, 10.5f}), in(SKIN));
    }
    // A heart, with its point at (0, -11) between the two heads.
    icon.add(Form::blob({{0, -11}, {0, -11}, {-11, -20}, {-9, -29}, {0, -26}, {0, -26}, {9, -29}, {11, -20}}), in(RED));
}

// ---- what one has

void sign_bag(Relief& icon) {
    // The bag covers the lower part of this ring, so only a handle is left above -14.
    icon.add(Form::oval({0, -17}, {12, 12}).cut(Form::oval({0, -17}, {6, 7})), in(DARK_WOOD));
    icon.add(Form::blob({{-18, -14}, {18, -14}, {25, 8}, {20, 25}, {-20, 25}, {-25, 8}}), in("#e0a868"_color));
    icon.tint(Form::line({{-22, -2}, {0, 5}, {22, -2}}, 4), DARK_WOOD);
    add_plus(icon);
}

void sign_locker(Relief& icon) {
    icon.add(Form::box({-21, -28, 42, 56}, 4), in("#9ec4cf"_color));
    icon.add(Form::box({-15, -22, 30, 44}, 3), in("#d4ecf0"_color));
    for (float y : {-15.f, -9.f}) {
        icon.tint(Form::line({{-8, y}, {8, y}}, 3), "#4f7f8c"_color);
    }
    icon.add(Form::oval({8, 5}, {4, 4}), in(GOLD));
}

void sign_locker_key(Relief& icon) {
    // Reuses the locker as it is, so changes there show up here as well.
    sign_locker(icon);
    icon.push({4, 8}, 45);
    Form key = Form::oval({0, -13}, {11, 11})
                   .joined(Form::box({-3.5f, -6, 7, 34}, 1))
                   .joined(Form::box({0, 14, 11, 5}))
                   .joined(Form::box({0, 22, 11, 5}));
    // The outline is grown from the key without its hole, while the gold one has it cut out. So
    // the hole shows dark ink and not the locker behind.
    icon.add(key.grown(2), in(INK));
    icon.add(key.cut(Form::oval({0, -13}, {4.5f, 4.5f})), in(GOLD));
    icon.pop();
}

void sign_crown(Relief& icon) {
    icon.add(Form::shape({{-28, -16}, {-13, 0}, {0, -25}, {13, 0}, {28, -16}, {22, 23}, {-22, 23}}, 2.5f),
             {.color = GOLD, .low = "#ef9c35"_color, .round = 7, .gloss = 0.5f, .rim = 2.4f});
    // The beads sit on the three points of the crown and reach furthest out, almost 33 units to
    // each side.
    for (Vec2 at : {Vec2{-28, -18}, Vec2{0, -26}, Vec2{28, -18}}) {
        icon.add(Form::oval(at, {4.8f, 4.8f}), in(RED));
    }
    icon.add(Form::oval({0, 10}, {6, 6}), in(TEAL));
}

void sign_stall(Relief& icon) {
    icon.add(Form::box({-22, -4, 44, 31}, 2), in(CREAM));
    icon.add(Form::box({-26, 9, 52, 18}, 3), in(WOOD));
    // Comes after wall and counter, so the awning hangs over the wall.
    icon.add(Form::shape({{-20, -27}, {20, -27}, {30, -3}, {-30, -3}}, 3), in(RED));
    for (float x : {-11.f, 11.f}) {
        // The stripes spread with the awning: their middle moves from 8.25 at the top to 12.1 at
        // the bottom, and their width from 8 to 10.
        icon.tint(Form::shape({{x * 0.75f - 4, -26}, {x * 0.75f + 4, -26}, {x * 1.1f + 5, -4}, {x * 1.1f - 5, -4}}),
                  PAPER);
    }
}

void sign_lens(Relief& icon) {
    // Shrinks the whole stall to make room for the lens; the `pop` is needed before the lens,
    // which is drawn at full size.
    icon.push({0, 0}, 0, 0.8f);
    sign_stall(icon);
    icon.pop();
    // Starts 12.7 units from the centre of the lens, between the inner 11 and the outer 17 of the
    // ring, which then covers the joint.
    icon.add(Form::line({{14, 14}, {27, 27}}, 12), in(INK));
    icon.add(Form::line({{15, 15}, {26, 26}}, 7), in(GOLD));
    icon.add(Form::oval({5, 5}, {17, 17}).cut(Form::oval({5, 5}, {11, 11})), in(GOLD));
    // Laid on with little more than half its strength, so the stall still shows through the glass.
    icon.lay(Form::oval({5, 5}, {11, 11}), "#d8f4ff"_color.faded(0.55f));
}

void sign_bin(Relief& icon) {
    icon.add(Form::shape({{-20, -12}, {20, -12}, {15, 28}, {-15, 28}}, 4), in(SILVER));
    for (float x : {-8.f, 0.f, 8.f}) {
        // The grooves lean inwards towards the bottom, as the sides of the bin do.
        icon.tint(Form::line({{x, -4}, {x * 0.85f, 21}}, 3.4f), "#6f7d88"_color);
    }
    icon.add(Form::box({-7, -29, 14, 10}, 4), in(SILVER));
    // The lid comes last and hides both the upper edge of the bin and the foot of the knob, which
    // ends at -19.
    icon.add(Form::box({-25, -22, 50, 10}, 4), in("#e4ebef"_color));
}

void sign_letter(Relief& icon) {
    icon.add(Form::box({-29, -19, 58, 40}, 4), in(PAPER));
    icon.add(Form::shape({{-28, -18}, {28, -18}, {0, 7}}, 4), in("#fff8e6"_color));
    // Sits over the point of the flap at (0, 7), as a seal would.
    icon.add(Form::oval({0, 4}, {8, 8}), in(RED));
}

void sign_coin(Relief& icon) {
    icon.add(Form::oval({0, 0}, {27, 27}), {.color = GOLD, .low = "#e8962f"_color, .round = 5, .gloss = 0.6f});
    // Leaves a ring 3 units wide inside the edge of the coin.
    icon.tint(Form::oval({0, 0}, {21, 21}).cut(Form::oval({0, 0}, {18, 18})), "#b06f1d"_color);
    // One line that runs up the stem and round the bow back to it, so no rim crosses where they
    // meet.
    icon.add(Form::line({{-5, 13}, {-5, -12}, {5, -12}, {9, -6}, {5, 1}, {-5, 1}}, 5.5f), in(DARK_WOOD));
}

void sign_medal(Relief& icon) {
    // The two ribbons cross just above the medal, which starts at -10 and hides their lower ends.
    icon.add(Form::shape({{-17, -30}, {-5, -30}, {4, -6}, {-6, -2}}, 1), in(RED));
    icon.add(Form::shape({{17, -30}, {5, -30}, {-4, -6}, {6, -2}}, 1), in(INDIGO));
    icon.add(Form::oval({0, 9}, {19, 19}), {.color = GOLD, .low = "#e8962f"_color, .round = 5, .gloss = 0.6f});
    icon.add(star({0, 9}, 13, 6, 5), in(PAPER));
}

void sign_rising_star(Relief& icon) {
    // Moved a little to the upper left, away from the arrow that covers the lower right.
    icon.add(star({-3, -3}, 28, 13, 5), {.color = GOLD, .low = "#f08a3c"_color, .round = 7, .rim = 2.4f});
    add_arrow_up(icon, {15, 13}, "#8fe06a"_color);
}

// ---- clothes and their powers

void sign_shirt_up(Relief& icon) {
    add_shirt(icon);
    add_arrow_up(icon, {0, 7}, "#f2604a"_color);
}

void sign_shirt_off(Relief& icon) {
    add_shirt(icon);
    // Joined to one form first. Added one by one, the second stroke would cast a shadow and draw
    // its rim across the first.
    Form cross = Form::line({{-9, -2}, {9, 16}}, 6.5f).joined(Form::line({{9, -2}, {-9, 16}}, 6.5f));
    icon.add(cross, in("#4f6fd0"_color));
}

void sign_turning(Relief& icon) {
    Form ring = Form::oval({0, 0}, {27, 27}).cut(Form::oval({0, 0}, {18, 18}));
    // Takes a wedge out of the ring at either side. Both reach 40 units out, well past the radius
    // of 27, so the ring is cut right through.
    icon.add(ring.cut(Form::shape({{0, 0}, {40, -8}, {40, 24}})).cut(Form::shape({{0, 0}, {-40, 8}, {-40, -24}})),
             in(PAPER));
    // The arrowheads fill the gaps, the right one pointing down and the left one up, so both
    // halves turn clockwise.
    icon.add(Form::shape({{12, -8}, {33, -8}, {24, 8}}, 1), in(PAPER));
    icon.add(Form::shape({{-12, 8}, {-33, 8}, {-24, -8}}, 1), in(PAPER));
    icon.add(Form::shape({{0, -13}, {10, 0}, {0, 13}, {-10, 0}}, 1), in("#ffa23f"_color));
}

void sign_two_locks(Relief& icon) {
    add_lock(icon, {-12, -9});
    // The second lock partly overlaps the first and, drawn later, lies in front.
    add_lock(icon, {12, 10});
}

// ---- journeys

void sign_taxi(Relief& icon) {
    icon.add(Form::box({-8, -28, 16, 10}, 3), in(PAPER));
    icon.add(Form::shape({{-17, -19}, {17, -19}, {24, -1}, {-24, -1}}, 4), in("#ff6fa8"_color));
    icon.tint(Form::shape({{-13, -15}, {13, -15}, {18, -2}, {-18, -2}}, 2), "#c8f0ff"_color);
    for (float x : {-18.f, 18.f}) {
        // The wheels start at 12, but the body goes down to 19 and is drawn over them, so only
        // their lower part sticks out.
        icon.add(Form::box({x - 6, 12, 12, 15}, 3), in(INK));
    }
    icon.add(Form::box({-29, -3, 58, 22}, 7), in("#ff6fa8"_color));
    for (float x : {-19.f, 19.f}) {
        icon.add(Form::oval({x, 7}, {5.4f, 5.4f}), in(GLOW));
    }
    icon.tint(Form::line({{-9, 8}, {9, 8}}, 5), INK);
}

void sign_place(Relief& icon) {
    icon.add(Form::oval({0, 22}, {23, 8}), in("#8fd3f0"_color));
    // The point ends at (0, 24), within the flat oval below, so the pin seems to stand on it.
    icon.add(Form::blob({{0, 24}, {0, 24}, {-18, -2}, {-17, -20}, {0, -30}, {17, -20}, {18, -2}}), in(RED));
    icon.add(Form::oval({0, -12}, {8, 8}), in(PAPER));
}

// ---- pets

void sign_paw(Relief& icon) { add_plain_paw(icon); }

void sign_paw_name(Relief& icon) {
    add_plain_paw(icon);
    // The point comes down near (-2, 25), at the lower edge of the pad.
    add_pencil(icon, {12, 8});
}

void sign_paw_paint(Relief& icon) {
    add_paw(icon, "#f2604a"_color, {"#ffd24f"_color, "#7fd66a"_color, "#5fb8f5"_color, "#c98af0"_color});
}

void sign_paw_pattern(Relief& icon) {
    add_paw(icon, PAPER, {ORANGE, PAPER, ORANGE, PAPER});
    for (float x : {-10.f, 0.f, 10.f}) {
        icon.tint(Form::line({{x, 2}, {x, 26}}, 4.5f), ORANGE.darkened(0.2f));
    }
}

void sign_paw_star(Relief& icon) {
    add_plain_paw(icon);
    icon.add(star({10, 10}, 19, 9, 5), {.color = GOLD, .low = "#f08a3c"_color, .round = 5, .rim = 2.6f});
}

void sign_paw_mask(Relief& icon) {
    icon.add(
        Form::blob(
            {{-28, -14}, {-28, -14}, {0, -10}, {28, -14}, {28, -14}, {25, 12}, {8, 17}, {0, 10}, {-8, 17}, {-25, 12}}),
        in(PAPER));
    for (float x : {-13.f, 13.f}) {
        icon.add(Form::oval({x, 0}, {7, 5}), in(INK));
        // The tips lie further out than the middles of their bases, 20.8 against 16.9, so the ears
        // lean away from each other. The sign of `x` mirrors them.
        icon.add(Form::shape({{x * 1.3f - 7, -14}, {x * 1.3f + 7, -14}, {x * 1.6f, -30}}, 2), in(ORANGE));
    }
}

void sign_two_paws(Relief& icon) {
    // At two thirds of its size and tilted the other way than the second paw, which overlaps it at
    // the lower right.
    icon.push({-12, -11}, -14, 0.66f);
    add_plain_paw(icon);
    icon.pop();
    icon.push({13, 12}, 14, 0.66f);
    add_paw(icon, GOLD, {GOLD, GOLD, GOLD, GOLD});
    icon.pop();
}

// ---- schools

void sign_wind(Relief& icon) {
    // Each gust is a single line that bends back on itself at the end, the upper one curling up
    // and the lower one down.
    icon.add(Form::line({{-26, -8}, {8, -8}, {19, -15}, {12, -25}, {3, -21}}, 8), in(PAPER));
    icon.add(Form::line({{-20, 7}, {16, 7}, {26, 14}, {19, 24}, {10, 20}}, 8), in(PAPER));
}

void sign_sun(Relief& icon) {
    icon.add(star({0, 0}, 30, 18, 10), in("#ffb13d"_color));
    // With 16 it stays inside the 18 at which the rays begin, so a darker ring remains between
    // them.
    icon.add(Form::oval({0, 0}, {16, 16}), in("#ffe27a"_color));
}

void sign_moon(Relief& icon) {
    // Cutting out a disc that is smaller and moved to the upper right leaves a crescent. The star
    // of radius 9 fits into the hollow of 22 without touching it.
    icon.add(Form::oval({0, 0}, {27, 27}).cut(Form::oval({13, -8}, {22, 22})), in("#fff3c4"_color));
    icon.add(star({14, -8}, 9, 4, 5), in(GOLD));
}

}  // namespace assets
