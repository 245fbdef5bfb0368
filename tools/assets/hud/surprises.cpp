#include "assets/hud/hud.h"
#include "assets/icons/palette.h"
#include "assets/icons/parts.h"

namespace assets {
namespace {

// What a surprise box does, drawn around (0, 0) and some 60 wide.

void draw_breeze(Relief& into, float x) {
    for (float y : {-12.f, 2.f, 16.f}) {
        into.add(Form::line({{x - 12, y}, {x + 4, y}}, 5), {.color = PAPER, .round = 3, .rim = 1.6f});
    }
}

void draw_shoe(Relief& into, Color cloth) {
    draw_breeze(into, -28);
    into.add(
        Form::blob(
            {{-16, -22}, {-16, -22}, {2, -22}, {2, -22}, {8, -4}, {26, 2}, {32, 16}, {32, 16}, {-18, 16}, {-18, 16}}),
        {.color = cloth, .round = 10, .rim = 2.4f});
    into.add(Form::box({-20, 12, 54, 11}, 5), {.color = PAPER, .round = 5, .rim = 2});
    for (float x : {0.f, 8.f}) {
        into.add(Form::line({{x - 3, -5 + x * 0.5f}, {x + 6, -12 + x * 0.5f}}, 4), {.color = PAPER, .rim = 1.2f});
    }
}

void fast(Relief& into) { draw_shoe(into, RED); }
void faster(Relief& into) { draw_shoe(into, "#4c8ae8"_color); }

void dizzy(Relief& into) {
    into.add(Form::line({{0, 0},
                         {8, -4},
                         {6, -14},
                         {-6, -16},
                         {-17, -6},
                         {-16, 10},
                         {-2, 20},
                         {16, 17},
                         {27, 2},
                         {24, -18},
                         {8, -30}},
                        {8, 9, 9, 8, 5}),
             {.color = "#fff0a8"_color, .round = 6, .rim = 2.2f});
    for (Vec2 at : {Vec2{-26, -22}, Vec2{28, 24}}) {
        into.add(star(at, 9, 4, 5), {.color = LANTERN, .round = 3, .rim = 1.6f});
    }
}

void strong(Relief& into) {
    into.add(Form::box({-15, 12, 30, 20}, 4), {.color = PAPER, .round = 6, .rim = 2.2f});
    into.add(Form::blob({{-24, -18}, {-8, -27}, {14, -26}, {26, -14}, {25, 6}, {14, 17}, {-14, 17}, {-25, 4}}),
             {.color = "#ff7a4a"_color, .low = "#d0402f"_color, .round = 16, .gloss = 0.3f, .rim = 2.6f});
    into.add(Form::blob({{-26, 4}, {-20, -7}, {-4, -7}, {2, 2}, {-4, 10}, {-20, 11}}),
             {.color = "#ff9a68"_color, .round = 8, .rim = 2.2f});
}

void draw_open_book(Relief& into) {
    for (float side : {-1.f, 1.f}) {
        into.add(Form::blob({{0, -4},
                             {side * 14, -12},
                             {side * 32, -8},
                             {side * 32, -8},
                             {side * 32, 22},
                             {side * 32, 22},
                             {side * 14, 18},
                             {0, 26}}),
                 {.color = PAPER, .low = "#e0c797"_color, .round = 6, .rim = 2.2f});
    }
}

void learned(Relief& into) {
    draw_open_book(into);
    into.add(star({0, -8}, 22, 10, 5), {.color = LANTERN, .low = "#f08a3c"_color, .round = 6, .rim = 2.4f});
}

void learning(Relief& into) {
    draw_open_book(into);
    into.add(Form::oval({0, -9}, {19, 19}), {.color = "#8fd3f0"_color, .round = 6, .rim = 2.4f});
    into.add(Form::oval({0, -9}, {13, 13}), {.color = PAPER, .round = 3, .rim = 1});
    into.add(Form::line({{0, -17}, {0, -8}, {7, -5}}, 4), {.color = INK, .rim = 0});
}

void lucky(Relief& into) {
    into.add(Form::line({{2, 4}, {8, 18}, {18, 30}}, 5.5f), {.color = DEEP_LEAF, .rim = 1.6f});
    for (float degrees : {0.f, 90.f, 180.f, 270.f}) {
        into.push({0, -3}, degrees + 8);
        into.add(Form::blob({{0, -1}, {0, -1}, {-14, -12}, {-13, -26}, {0, -22}, {0, -22}, {13, -26}, {14, -12}}),
                 {.color = "#8fd65a"_color, .low = "#4f9a48"_color, .round = 8, .rim = 2.2f});
        into.pop();
    }
}

void bomb(Relief& into) {
    into.add(Form::line({{10, -18}, {16, -28}, {26, -27}}, 5), {.color = STRAW, .rim = 1.6f});
    into.glow({28, -28}, 14, "#ffb04a"_color);
    into.add(star({28, -28}, 9, 4, 6), {.color = GLOW, .round = 2, .rim = 1.4f});
    into.add(Form::box({-2, -23, 18, 12}, 3).turned(28, {7, -17}), {.color = "#6b7080"_color, .round = 4, .rim = 2});
    into.add(Form::oval({-4, 6}, {25, 25}),
             {.color = "#4a4d5e"_color, .low = "#262836"_color, .round = 20, .gloss = 0.7f, .rim = 2.4f});
}

void uninvited(Relief& into) {
    for (float side : {-1.f, 1.f}) {
        into.add(Form::shape({{side * 10, -18}, {side * 24, -16}, {side * 25, -32}}, 2),
                 {.color = PAPER, .round = 4, .rim = 2});
    }
    into.add(Form::blob({{-28, 24}, {-28, 24}, {-27, -6}, {-14, -23}, {14, -23}, {27, -6}, {28, 24}, {28, 24}}),
             {.color = "#9a6fd0"_color, .low = "#65419a"_color, .round = 16, .rim = 2.4f});
    for (float x : {-11.f, 11.f}) {
        into.add(Form::oval({x, -4}, {8, 9}), {.color = PAPER, .round = 3, .rim = 1.4f});
        into.tint(Form::oval({x * 0.8f, -3}, {3.4f, 4.2f}), INK);
    }
    into.add(Form::blob({{-14, 10}, {0, 7}, {14, 10}, {8, 19}, {-8, 19}}), {.color = INK, .rim = 0});
}

void furious(Relief& into) {
    into.add(Form::oval({0, 2}, {27, 26}),
             {.color = "#ff6a4a"_color, .low = "#c9352c"_color, .round = 18, .rim = 2.6f});
    for (float side : {-1.f, 1.f}) {
        into.add(Form::line({{side * 19, -11}, {side * 5, -4}}, 5.5f), {.color = INK, .rim = 0});
        into.add(Form::oval({side * 11, 2}, {4.5f, 5}), {.color = PAPER, .round = 2, .rim = 1});
        into.add(Form::line({{side * 20, -24}, {side * 26, -33}}, {8, 4}), {.color = PAPER, .round = 4, .rim = 1.4f});
    }
    into.add(Form::box({-11, 12, 22, 8}, 3), {.color = PAPER, .rim = 1.6f});
}

void sharp(Relief& into) {
    for (float degrees : {45.f, -45.f}) {
        into.push({0, 0}, degrees);
        into.add(Form::shape({{0, -36}, {6, -28}, {6, 12}, {-6, 12}, {-6, -28}}, 1),
                 {.color = "#e4ecf4"_color, .low = SILVER, .round = 5, .gloss = 0.7f, .rim = 2});
        into.add(Form::box({-13, 11, 26, 6.5f}, 3), {.color = BRASS, .round = 3, .rim = 1.8f});
        into.add(Form::box({-3.5f, 17, 7, 16}, 3), {.color = RED, .round = 3, .rim = 1.8f});
        into.pop();
    }
}

void healed(Relief& into) {
    into.add(
        Form::blob(
            {{0, 28}, {0, 28}, {-28, 0}, {-26, -20}, {-12, -26}, {0, -15}, {0, -15}, {12, -26}, {26, -20}, {28, 0}}),
        {.color = "#ff6f8c"_color, .low = "#d43a5e"_color, .round = 16, .gloss = 0.5f, .rim = 2.6f});
    into.add(Form::box({-4.5f, -14, 9, 28}, 2).joined(Form::box({-14, -4.5f, 28, 9}, 2)),
             {.color = PAPER, .round = 4, .rim = 1.4f});
}

}  // namespace

void make_surprises(const std::filesystem::path& folder) {
    constexpr Color GOOD = "#2f9c8c"_color, ODD = "#8a52b0"_color, BAD = "#b03c46"_color, WISE = "#3a6cb8"_color;
    struct Surprise {
        Color color;
        void (*draw)(Relief&);
    };
    constexpr Surprise ALL[]{{GOOD, fast},    {ODD, dizzy},   {GOOD, strong}, {WISE, learning},
                             {WISE, learned}, {GOOD, lucky},  {BAD, bomb},    {BAD, uninvited},
                             {GOOD, faster},  {ODD, furious}, {GOOD, sharp},  {GOOD, healed}};
    constexpr float CELL = 128;
    PieceSheet sheet({512, 384}, 2);
    int count = 0;
    for (const Surprise& one : ALL) {
        int column = count % 4, row = count / 4;
        Vec2 corner{float(column) * CELL, float(row) * CELL};
        sheet.draw({corner.x, corner.y, CELL, CELL}, [&](Relief& into) {
            into.push({CELL / 2, CELL / 2});
            into.add(star({0, 0}, 60, 49, 14), {.color = LANTERN, .low = "#f09a3c"_color, .round = 5, .rim = 2});
            into.add(Form::oval({0, 0}, {45, 45}),
                     {.color = one.color.lightened(0.15f), .low = one.color.darkened(0.25f), .round = 8, .rim = 2});
            into.push({0, 0}, 0, 1.1f);
            one.draw(into);
            into.pop().pop();
        });
        ++count;
    }
    sheet.save(folder / "ui/tex/surprises.png");
}

}  // namespace assets
