#include "assets/hud/hud.h"
#include "assets/icons/palette.h"
#include "assets/icons/parts.h"

namespace assets {
namespace {

constexpr Look GOLD{.color = "#ffdf8e"_color, .low = "#b07a2a"_color, .round = 1.6f, .gloss = 0.5f, .rim = 0.3f};
constexpr Color NIGHT = "#14161d"_color;

// A bar's place: its name goes on the tag at the left, the bar into the hollow.
void draw_gauge(Relief& into, Color tag) {
    into.add(Form::box({0.5f, 0.5f, 161, 13}, 5),
             {.color = "#6b5630"_color, .low = "#3c2f1a"_color, .round = 1.5f, .rim = 0.4f, .shadow = 0});
    into.add(Form::box({1.5f, 1.5f, 29, 11}, 4),
             {.color = tag.lightened(0.12f), .low = tag.darkened(0.35f), .round = 3, .rim = 0.3f, .shadow = 0});
    into.lay(Form::box({31, 1.2f, 129.6f, 11.6f}, 4), NIGHT);
}

void draw_fill(Relief& into, Color color) {
    into.add(Form::box({0, 0.4f, 129.4f, 11.2f}, 4),
             {.color = color.lightened(0.1f), .low = color.darkened(0.3f), .round = 4, .rim = 0.3f, .shadow = 0});
    into.lay(Form::box({3, 1.8f, 123, 2.6f}, 1.3f), {1, 1, 1, 0.34f}, 1);
}

void draw_level(Relief& into) {
    into.add(Form::box({1, 0.8f, 50, 12.4f}, 6), GOLD);
    into.lay(Form::box({2.4f, 2.1f, 47.2f, 9.8f}, 4.8f), "#2a2118"_color);
    into.add(star({11, 7.2f}, 5, 2.3f, 5), {.color = GLOW, .low = BRASS, .round = 1.6f, .rim = 0.4f});
}

// ---- map

void draw_map_ground(Relief& into) { into.lay(Form::oval({49, 48.5f}, {48, 48}), NIGHT); }

Form round_frame(float outer, float inner) {
    constexpr Vec2 MIDDLE{53, 53};
    return Form::oval(MIDDLE, {outer, outer}).cut(Form::oval(MIDDLE, {inner, inner}));
}

void draw_map_ring(Relief& into) {
    into.add(round_frame(51.5f, 45.6f), {.color = "#4a4038"_color, .low = "#221d1c"_color, .round = 3, .rim = 0.4f});
    into.add(round_frame(51.8f, 50), GOLD);
    into.add(round_frame(47.2f, 45.4f), GOLD);
    for (float degrees : {0.f, 90.f, 180.f, 270.f}) {
        into.push({53, 53}, degrees);
        into.add(Form::shape({{0, -52.4f}, {3.6f, -48.6f}, {0, -44.6f}, {-3.6f, -48.6f}}, 0.4f),
                 {.color = degrees == 0 ? "#ff8a6a"_color : GLOW,
                  .low = degrees == 0 ? "#b8352c"_color : "#b07a2a"_color,
                  .round = 1.6f,
                  .rim = 0.5f});
        into.pop();
    }
}

// A lens: this opens the large map.
void draw_map_lens(Relief& into) {
    into.add(Form::oval({11, 11}, {10, 10}), GOLD);
    into.lay(Form::oval({11, 11}, {8.6f, 8.6f}), "#2a2430"_color);
    into.add(Form::line({{12.5f, 12.5f}, {16, 16}}, 2.6f), {.color = GLOW, .low = BRASS, .round = 1, .rim = 0.3f});
    into.add(Form::oval({9.6f, 9.6f}, {4.6f, 4.6f}).cut(Form::oval({9.6f, 9.6f}, {2.9f, 2.9f})),
             {.color = GLOW, .low = BRASS, .round = 1, .rim = 0.3f});
}

// ---- target

void draw_target_plate(Relief& into) {
    into.lay(Form::box({0.4f, 0.4f, 99.2f, 20.2f}, 4), "#c9a45a"_color.faded(0.9f));
    into.lay(Form::box({1.2f, 1.2f, 97.6f, 18.6f}, 3.4f), "#17140f"_color);
    into.lay(Form::box({2, 2, 96, 6}, 3), {1, 0.9f, 0.7f, 0.1f}, 3);
}

void draw_target_hollow(Relief& into) { into.lay(Form::box({0, 0, 96, 5}, 2), "#050506"_color); }

void draw_target_fill(Relief& into) {
    into.lay(Form::box({0, 0.3f, 96, 4.4f}, 1), "#d9302c"_color);
    into.lay(Form::box({0, 0.3f, 96, 1.8f}, 0.8f), "#ff8d78"_color);
}

// ---- menu

// Curves are made of pieces that would show at this size.
Form small_blob(std::vector<Vec2> points) {
    constexpr float FINER = 10;
    for (Vec2& point : points) {
        point *= FINER;
    }
    return Form::blob(points).placed(Placement2::sized({1 / FINER, 1 / FINER}));
}

void draw_bag(Relief& into) {
    constexpr Look LEATHER{.color = "#c98a4e"_color, .low = "#8d5530"_color, .round = 5, .rim = 0.9f};
    into.add(Form::line({{10, 9}, {11, 3.6f}, {19, 3.6f}, {20, 9}}, 2.2f),
             {.color = DARK_WOOD, .low = "#53331f"_color, .round = 1.4f, .rim = 0.5f});
    into.add(small_blob({{6, 9}, {24, 9}, {27, 20}, {24, 27}, {6, 27}, {3, 20}}), LEATHER);
    into.add(small_blob({{5, 8}, {25, 8}, {25.5f, 14}, {15, 18.5f}, {4.5f, 14}}),
             {.color = "#e0a868"_color, .low = "#b8793f"_color, .round = 3, .rim = 0.8f});
    into.add(Form::box({12.6f, 14.4f, 4.8f, 6.4f}, 1.5f), {.color = GLOW, .low = BRASS, .round = 1.4f, .rim = 0.6f});
}

void draw_person(Relief& into) {
    into.add(small_blob({{3.5f, 28}, {5, 20}, {15, 17}, {25, 20}, {26.5f, 28}}),
             {.color = TEAL.lightened(0.15f), .low = TEAL.darkened(0.25f), .round = 4, .rim = 0.8f});
    into.add(Form::shape({{11.5f, 18}, {18.5f, 18}, {15, 23}}, 0.6f), {.color = PAPER, .round = 1, .rim = 0.4f});
    into.add(Form::oval({15, 11.4f}, {7.4f, 7.8f}),
             {.color = "#f6d0a8"_color, .low = "#e3a57c"_color, .round = 5, .rim = 0.7f});
    into.add(small_blob({{7, 12}, {7.6f, 5}, {15, 1.8f}, {22.6f, 5}, {23, 12}, {20.5f, 8.6f}, {15, 8}, {10, 8.4f}}),
             {.color = "#8a5a3c"_color, .low = "#5a3626"_color, .round = 3, .rim = 0.7f});
    for (float x : {12.f, 18.f}) {
        into.lay(Form::oval({x, 12.4f}, {1, 1.5f}), INK);
    }
}

void draw_book(Relief& into) {
    into.add(Form::box({3, 8, 24, 19}, 2.4f),
             {.color = "#4c62a0"_color, .low = "#2f3e70"_color, .round = 3, .rim = 0.8f});
    for (float side : {-1.f, 1.f}) {
        into.add(small_blob({{15, 10},
                             {15 + side * 5, 7.6f},
                             {15 + side * 10.4f, 9},
                             {15 + side * 10.4f, 24},
                             {15 + side * 5, 22.6f},
                             {15, 25}}),
                 {.color = PAPER, .low = "#e2cfa8"_color, .round = 3, .rim = 0.6f});
    }
    into.glow({15, 11}, 10, GLOW.faded(0.5f));
    into.add(star({15, 11.2f}, 9.2f, 4, 5),
             {.color = "#ffe596"_color, .low = "#f0a032"_color, .round = 2.4f, .rim = 0.8f});
}

}  // namespace

void make_frames(const std::filesystem::path& folder) {
    PieceSheet sheet({512, 128}, 3);
    struct Bar {
        Color tag, fill;
    };
    constexpr Bar BARS[]{{"#a8323a"_color, "#e0393f"_color},
                         {"#2f5fae"_color, "#3a8df2"_color},
                         {"#2f7a48"_color, "#46b866"_color},
                         {"#7a5a9c"_color, "#b98cf0"_color}};
    float y = 0;
    for (const Bar& bar : BARS) {
        sheet.draw({0, y, 162, 14}, [&](Relief& into) { draw_gauge(into, bar.tag); });
        sheet.draw({168, y, 130, 13}, [&](Relief& into) { draw_fill(into, bar.fill); });
        y += 16;
    }
    sheet.draw({304, 0, 52, 14}, draw_level);
    sheet.draw({304, 16, 98, 97}, draw_map_ground);
    sheet.draw({404, 0, 106, 106}, draw_map_ring);
    sheet.draw({104, 88, 22, 22}, draw_map_lens);
    sheet.draw({0, 64, 100, 21}, draw_target_plate);
    sheet.draw({104, 64, 96, 5}, draw_target_hollow);
    sheet.draw({104, 72, 96, 5}, draw_target_fill);
    sheet.draw({0, 88, 30, 30}, draw_bag);
    sheet.draw({32, 88, 30, 30}, draw_person);
    sheet.draw({64, 88, 30, 30}, draw_book);
    sheet.save(folder / "ui/tex/hud.png");
}

}  // namespace assets
