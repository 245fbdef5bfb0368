/*
 * Draws kites and lanterns from simple forms. Each figure has a space of its own, laid out for a
 * size of 100 with y pointing down, which push moves, turns and scales into the picture. Each push
 * needs its pop, or what is drawn next would land in the wrong space. Later forms lie over earlier
 * ones, so their order matters.
 */
#include "loading_art/flying.h"

#include "assets/icons/palette.h"
#include "assets/icons/parts.h"

namespace loading_art {
namespace {

void draw_star(Relief& picture, Color first, Color second) {
    Form sail = star({0, 0}, 56, 23, 5);
    picture.add(sail, {.color = first, .round = 6, .rim = 1.6f, .shadow = 0});
    picture.tint(star({0, 0}, 34, 14, 5), second);
    picture.tint(Form::oval({0, 0}, {7, 7}), first);
    picture.tint(Form::line({{0, -52}, {0, 24}}, 2), DARK_WOOD);
    picture.tint(Form::line({{-50, -17}, {0, -12}, {50, -17}}, 2), DARK_WOOD);
    for (float side : {-1.f, 1.f}) {
        // These hang from the two lower points of the star, which at a radius of 56 lie about 33
        // to the side and 45 down.
        picture.lay(Form::line({{side * 33, 45}, {side * 38, 64}, {side * 29, 84}, {side * 34, 100}}, {6, 5, 4, 1}),
                    second);
    }
}

void draw_tail(Relief& picture, Color first, Color second) {
    std::vector<Vec2> tail{{0, 50}, {9, 76}, {-5, 106}, {10, 138}, {2, 168}, {18, 196}};
    picture.lay(Form::line(tail, 2), PAPER);
    // The first point is where the tail is tied on, so the bows begin at the second: two triangles
    // that meet there.
    for (size_t i = 1; i < tail.size(); ++i) {
        for (float side : {-1.f, 1.f}) {
            Vec2 at = tail[i];
            picture.add(Form::shape({at, at + Vec2{side * 11, -7}, at + Vec2{side * 11, 7}}, 1),
                        {.color = i % 2 ? second : first, .round = 4, .rim = 1, .shadow = 0});
        }
    }
}

}  // namespace

void draw_kite(Relief& picture, const Kite& kite) {
    // A size of 150 scales by 1.5, so the points of a star reach 84 from `at`.
    picture.push(kite.at, kite.degrees, kite.size / 100);
    if (kite.star) {
        draw_star(picture, kite.first, kite.second);
    } else {
        // The tail comes first, so that the kite lies over it where they meet.
        draw_tail(picture, kite.first, kite.second);
        assets::draw_kite(picture, {0, 0}, 50, kite.first, kite.second);
    }
    picture.pop();
}

void draw_sky_lantern(Relief& picture, Vec2 middle, float size) {
    picture.push(middle, 0, size / 100);
    // The points run from -52 to 50, so `size` is about the height of the lantern in the picture.
    Form paper =
        Form::blob({{-26, 50}, {-26, 50}, {-40, 0}, {-34, -40}, {0, -52}, {34, -40}, {40, 0}, {26, 50}, {26, 50}});
    picture.add(paper, {.color = "#ffb85c"_color, .low = "#ffd27c"_color, .round = 24, .rim = 1, .shadow = 0});
    picture.tint(Form::oval({0, 34}, {18, 22}), "#ffe98a"_color, 40);
    picture.pop();
}

void draw_water_lantern(Relief& picture, Vec2 foot, float size) {
    picture.push(foot, 0, size / 100);
    // Its light on the water, a bit restless.
    for (int i = 0; i < 5; ++i) {
        auto y = float(i) * 24;
        // The spots shrink and fade downwards, from 46 and 0.85 to about 13 and 0.21 at the fifth.
        picture.lay(Form::oval({i % 2 ? 7.f : -5.f, 14 + y}, {46 - y * 0.34f, 8}),
                    "#ffb75a"_color.faded(0.85f - y / 150), 10);
    }
    // From the outside in, so that the upright petal comes last and lies in front.
    for (float degrees : {-66.f, 66.f, -36.f, 36.f, 0.f}) {
        picture.push({0, 8}, degrees);
        picture.add(Form::blob({{0, 0}, {0, 0}, {-16, -22}, {0, -54}, {0, -54}, {16, -22}}),
                    {.color = "#ffd69a"_color, .low = "#ff9f86"_color, .round = 10, .rim = 1, .shadow = 0});
        picture.pop();
    }
    picture.lay(Form::oval({0, -52}, {11, 20}), "#fff0a0"_color, 8);
    picture.pop();
}

}  // namespace loading_art
