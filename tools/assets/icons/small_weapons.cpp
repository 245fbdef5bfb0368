/*
 * Draws weapon icons by stacking simple forms on a Relief, back parts first, since later forms lie
 * over earlier ones. Most drawings open a placement with push or slanted, work in small
 * coordinates around its origin with y pointing down, and close it with pop, so pushes and pops
 * have to balance. The row at the end hands out the drawing functions themselves; an icon is drawn
 * when one of them is called.
 */
#include "assets/icons/icons.h"
#include "assets/icons/palette.h"
#include "assets/icons/parts.h"

namespace assets {
namespace {

void draw_dagger(Relief& icon, Color blade, Color grip) {
    icon.add(Form::blob({{0, 18}, {0, 18}, {-19, -6}, {-15, -34}, {0, -60}, {0, -60}, {15, -34}, {19, -6}}),
             {.color = blade, .round = 14, .gloss = 0.4f});
    icon.tint(Form::line({{0, 14}, {0, -46}}, {4, 1.5f}), blade.lightened(0.55f));
    for (float y : {0.f, -18.f}) {
        icon.tint(Form::line({{-10, y - 12}, {0, y}, {10, y - 12}}, 2), blade.lightened(0.4f));
    }
    icon.add(Form::box({-7, 18, 14, 36}, 6), {.color = grip});
    // The guard is added last and spans y 13 to 22, which hides the joint at 18 where blade and
    // grip meet.
    icon.add(Form::box({-13, 13, 26, 9}, 4), {.color = BRASS, .gloss = 0.5f});
}

void leaf_dagger(Relief& icon) {
    slanted(icon);
    draw_dagger(icon, "#8cbf5c"_color, DARK_WOOD);
    icon.pop();
}

void double_dagger(Relief& icon) {
    icon.push({52, 52}, -38, 0.94f);
    draw_dagger(icon, "#5fb59f"_color, PLUM);
    // The first placement is closed before the second opens, or the second dagger would be turned
    // and scaled within the frame of the first.
    icon.pop().push({48, 52}, 38, 0.94f);
    draw_dagger(icon, "#8ed6b4"_color, PLUM);
    icon.pop();
}

void cane(Relief& icon) {
    slanted(icon);
    icon.add(Form::box({-6, -44, 12, 100}, 5), {.color = "#7c4a76"_color, .gloss = 0.4f});
    icon.add(Form::box({-6.5f, 44, 13, 18}, 5), {.color = PAPER});
    icon.add(Form::box({-8, -38, 16, 9}, 4), {.color = BRASS, .gloss = 0.5f});
    icon.add(Form::oval({0, -50}, {13, 13}), {.color = PAPER, .gloss = 0.5f});
    icon.pop();
}

// A hornbill with its casque.
void bird_cane(Relief& icon) {
    icon.add(Form::line({{14, 90}, {46, 42}}, 11), {.color = DARK_WOOD});
    // Both ends lie almost on the line of the shaft, so the ring has to move whenever the shaft
    // does.
    icon.add(Form::line({{35, 58}, {39, 52}}, 16), {.color = BRASS, .gloss = 0.5f});
    icon.add(Form::blob({{62, 24}, {82, 28}, {93, 46}, {92, 62}, {92, 62}, {78, 50}, {60, 46}}),
             {.color = "#f6bc4d"_color, .round = 9});
    icon.tint(Form::line({{62, 39}, {78, 41}, {91, 56}}, 2.4f), "#b97527"_color);
    icon.add(Form::blob({{54, 14}, {66, 7}, {82, 13}, {84, 25}, {70, 27}, {56, 25}}), {.color = RED, .round = 8});
    // The head comes after bill and casque because it covers their inner ends.
    icon.add(Form::oval({51, 33}, {20, 19}), {.color = "#554a68"_color});
    icon.add(Form::oval({57, 29}, {6.5f, 6.5f}), {.color = PAPER, .rim = 1});
    icon.lay(Form::oval({58.5f, 29.5f}, {3.2f, 3.4f}), INK);
}

void arrows(Relief& icon) {
    // 45 stands last so that the middle arrow lies on top; it is also the one that gets the red
    // feathers below.
    for (float degrees : {22.f, 68.f, 45.f}) {
        icon.push({46, 55}, degrees, 0.83f);
        icon.add(Form::line({{0, 44}, {0, -44}}, 5), {.color = "#c68d55"_color});
        icon.add(Form::shape({{0, -64}, {11, -40}, {0, -45}, {-11, -40}}, 2), {.color = SILVER, .gloss = 0.5f});
        icon.add(Form::shape({{0, 18}, {11, 28}, {11, 54}, {0, 44}, {-11, 54}, {-11, 28}}, 3),
                 {.color = degrees == 45 ? RED : PAPER, .round = 5});
        icon.pop();
    }
}

void pellets(Relief& icon) {
    for (Vec2 at : {Vec2{50, 28}, Vec2{28, 60}, Vec2{71, 62}}) {
        icon.push(at, 14);
        icon.add(Form::shape({{-19, -8}, {19, -8}, {15, 26}, {-15, 26}}, 5), {.color = "#d8a468"_color, .round = 12});
        icon.add(Form::oval({0, -9}, {19.5f, 9}), {.color = "#f0cd96"_color, .round = 4});
        for (Vec2 spot : {Vec2{-7, 10}, Vec2{6, 5}, Vec2{3, 18}}) {
            icon.tint(Form::oval(spot, {2.6f, 1.8f}), "#a8713f"_color);
        }
        icon.pop();
    }
}

void charms(Relief& icon) {
    for (float degrees : {-24.f, 2.f, 28.f}) {
        // The pivot is near the foot: a strip runs from -76 to 2 in its own y, so steps of 26
        // degrees spread the tops and keep the feet together.
        icon.push({50, 84}, degrees);
        icon.add(Form::box({-15, -76, 30, 78}, 3), {.color = "#f8df93"_color, .round = 4});
        icon.tint(Form::oval({0, -59}, {8, 8}).cut(Form::oval({0, -59}, {4, 4})), RED);
        icon.tint(Form::line({{0, -51}, {0, -12}}, 3.4f), RED);
        for (float y : {-42.f, -31.f, -20.f}) {
            icon.tint(Form::line({{-8, y + 2}, {0, y - 2}, {8, y + 2}}, 3), RED);
        }
        icon.pop();
    }
}

}  // namespace

Row small_weapons() { return {leaf_dagger, double_dagger, cane, bird_cane, arrows, pellets, charms}; }

}  // namespace assets
