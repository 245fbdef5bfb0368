/*
 * Composes icons of a paw on a tile, with a different thing beside it in each. `fetches` turns a
 * function that draws around (0, 0) into a complete icon, so the things below and the borrowed
 * signs need not know where they end up. `pet_skills` gathers the results in one row.
 */
#include "assets/icons/icons.h"
#include "assets/icons/palette.h"
#include "assets/icons/parts.h"
#include "assets/icons/signs.h"

namespace assets {
namespace {

// A paw, and beside it what it fetches, which is some 60 wide.
Draw fetches(Draw thing) {
    // The returned function owns its `thing`, so it can run long after `fetches` has returned.
    return [thing = std::move(thing)](Relief& icon) {
        draw_tile(icon, TEAL);
        icon.push({33, 66}, -12, 0.95f);
        sign_paw(icon);
        // The first place is dropped before the second is pushed, so the thing does not inherit
        // the tilt of the paw. A thing reaching from -30 to 30 then spans 35.5 to 92.5 across the
        // tile, over part of the paw.
        icon.pop().push({64, 37}, 0, 0.95f);
        thing(icon);
        icon.pop();
    };
}

void bottle(Relief& icon) {
    icon.add(Form::box({-7, -28, 14, 14}, 3), {.color = WOOD, .round = 5});
    // Glass and neck are one form, so no rim runs between them. The neck starts at -18 and covers
    // the lower end of the cork, which reaches down to -14.
    icon.add(Form::oval({0, 8}, {21, 20}).joined(Form::box({-7, -18, 14, 20}, 2), 6),
             {.color = "#f0584a"_color, .round = 12, .gloss = 0.7f});
    icon.add(Form::box({-11, -17, 22, 6}, 3), {.color = PAPER, .round = 3});
}

void rare_star(Relief& icon) {
    icon.add(star({0, 0}, 28, 13, 5), {.color = LANTERN, .low = "#f08a3c"_color, .round = 7, .rim = 2.4f});
}

void log(Relief& icon) {
    icon.push({0, 0}, -20);
    icon.add(Form::box({-27, -13, 54, 26}, 12), {.color = "#a9744c"_color, .round = 12});
    icon.add(Form::oval({-18, 0}, {10, 13}), {.color = "#f0cf9a"_color, .round = 4});
    // Cutting the smaller oval out of the larger leaves a ring 2.5 wide on the sawn end.
    icon.tint(Form::oval({-18, 0}, {5.5f, 7.5f}).cut(Form::oval({-18, 0}, {3, 5})), "#c9965c"_color);
    icon.pop();
}

void strange_box(Relief& icon) {
    icon.add(Form::box({-23, -18, 46, 42}, 5), {.color = PLUM, .round = 7});
    icon.add(Form::box({-27, -24, 54, 15}, 4), {.color = ORANGE, .round = 5});
    // This bent line and the dot below it make a question mark on the front of the box.
    icon.add(Form::line({{-8, -1}, {-2, -7}, {7, -4}, {7, 3}, {0, 8}}, 6.5f), {.color = GLOW, .round = 4});
    icon.add(Form::oval({0, 17}, {4.2f, 4.2f}), {.color = GLOW});
}

}  // namespace

Row pet_skills() {
    return {fetches(sign_bag),  fetches(rare_star), fetches(bottle),
            fetches(sign_coin), fetches(log),       fetches(strange_box)};
}

}  // namespace assets
