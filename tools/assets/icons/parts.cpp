/*
 * Draws motifs that several icons share, by adding forms to the caller's `Relief` in whatever
 * place is current. Those with a middle and a size push a place in which 50 units stand for the
 * size, and pop it again before they return. `slanted` is the exception: it leaves its place
 * pushed, so its caller owes the `pop`.
 */
#include "assets/icons/parts.h"

#include "assets/icons/palette.h"

#include <cmath>

namespace assets {

// The tip at -64 shrinks to 60.2 units from the middle. At 45 degrees that is 42.5 to the right
// and up, so it ends near (92.5, 7.5), inside the icon.
Relief& slanted(Relief& icon, float degrees) { return icon.push({50, 50}, degrees, 0.94f); }

void draw_tile(Relief& icon, Color color) {
    icon.add(Form::box({3, 3, 94, 94}, 20),
             {.color = color.lightened(0.1f), .low = color.darkened(0.22f), .round = 7, .rim = 3.4f});
    // A tint keeps to what is already drawn, so this wide, soft light cannot spill past the
    // rounded corners of the tile.
    icon.tint(Form::oval({36, 30}, {30, 24}), color.lightened(0.3f).faded(0.5f), 44);
}

void draw_lantern(Relief& icon, Vec2 middle, float size, Color paper) {
    icon.push(middle, 0, size / 50);
    // The glow has to come first, or it would veil the lantern. The caps come before the body too,
    // which then covers their inner ends.
    icon.glow({0, 0}, 54, paper.faded(0.5f));
    icon.add(Form::box({-17, -54, 34, 12}, 4), {.color = RED, .round = 6});
    icon.add(Form::box({-17, 42, 34, 12}, 4), {.color = RED, .round = 6});
    Form body = Form::blob(
        {{-20, -45}, {0, -47}, {20, -45}, {42, -20}, {42, 20}, {20, 45}, {0, 47}, {-20, 45}, {-42, 20}, {-42, -20}});
    icon.add(body, {.color = paper, .low = mix(paper, ORANGE, 0.35f), .round = 30, .rim = 4});
    icon.tint(Form::oval({0, 4}, {17, 22}), GLOW, 26);
    for (float x : {-20.f, 20.f}) {
        icon.tint(Form::line({{x * 0.5f, -44}, {x, 0}, {x * 0.5f, 44}}, 3), mix(paper, RED, 0.4f).faded(0.7f));
    }
    icon.pop();
}

void draw_flower(Relief& icon, Vec2 middle, float size, Color petals, Color heart, int count) {
    for (int i = 0; i < count; ++i) {
        // With 5 petals they stand 72 degrees apart, the first one pointing up. Each overlaps the
        // one before it, hence the weaker shadow.
        float angle = 360.f * float(i) / float(count);
        icon.push(middle, angle, size / 50);
        icon.add(Form::blob({{0, 0}, {-19, -22}, {-16, -44}, {0, -48}, {16, -44}, {19, -22}}),
                 {.color = petals, .rim = 3.5f, .shadow = 0.5f});
        icon.pop();
    }
    // Comes last to hide the roots of the petals, which all meet in the middle. It is drawn after
    // the `pop`, so its radius is taken from `size` directly.
    icon.add(Form::oval(middle, Vec2{size, size} * 0.26f), {.color = heart, .rim = 1.6f});
}

void draw_leaf(Relief& icon, Vec2 from, Vec2 to, float width, Color color) {
    // `from` and `to` must lie apart, because their distance is the divisor. `side` is half the
    // width, at right angles to the leaf: from (0, 0) to (0, -100) with a width of 10 it is (5,
    // 0).
    Vec2 along = to - from, side = Vec2{-along.y, along.x} / length(along) * (width / 2);
    icon.add(Form::blob({from, from, from + along * 0.3f + side * 0.9f, from + along * 0.6f + side * 0.9f, to, to,
                         from + along * 0.6f - side * 0.9f, from + along * 0.3f - side * 0.9f}),
             {.color = color, .round = 10});
    icon.tint(Form::line({from, from + along * 0.85f}, {3, 1}), color.lightened(0.45f));
}

void draw_kite(Relief& icon, Vec2 middle, float size, Color first, Color second) {
    icon.push(middle, 0, size / 50);
    Form sail = Form::shape({{0, -50}, {36, -14}, {0, 50}, {-36, -14}}, 4);
    icon.add(sail, {.color = first, .round = 5, .rim = 4});
    // The two boxes colour the upper right and the lower left field; the others keep the first
    // colour. Clipping to the sail less 3 units leaves its rim untinted.
    icon.tint(Form::box({0, -60, 40, 46}).within(sail.grown(-3)), second);
    icon.tint(Form::box({-40, -14, 40, 70}).within(sail.grown(-3)), second.darkened(0.06f));
    icon.tint(Form::line({{0, -47}, {0, 47}}, 4), DARK_WOOD);
    icon.tint(Form::line({{-33, -14}, {33, -14}}, 4), DARK_WOOD);
    icon.pop();
}

Form star(Vec2 middle, float radius, float inner, int tips, float degrees) {
    std::vector<Vec2> corners;
    for (int i = 0; i < tips * 2; ++i) {
        // Even corners are tips and odd ones lie between them, starting straight up and going
        // clockwise. Five tips make ten corners, 36 degrees apart.
        float angle = radians(degrees) + PI * float(i) / float(tips);
        corners.push_back(middle + Vec2{std::sin(angle), -std::cos(angle)} * (i % 2 ? inner : radius));
    }
    return Form::shape(corners, radius * 0.08f);
}

}  // namespace assets
