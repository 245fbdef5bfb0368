#include "assets/hud/hud.h"
#include "assets/icons/palette.h"

#include <array>
#include <string>

namespace assets {
namespace {

// How the hair falls, in front and behind.
enum class Cut { SHORT, SPIKY, PARTED, ROUND, LONG, TAILS, BUN };

struct Person {
    Cut cut;
    Color hair, eyes, shirt, behind;
    bool smiles = true;
    bool freckles = false;
};

constexpr Color BLACK_HAIR = "#463a44"_color, BROWN_HAIR = "#8a5638"_color, FAIR_HAIR = "#e2b25e"_color;
constexpr Color RED_HAIR = "#c8603c"_color, SILVER_HAIR = "#c9d0dc"_color, PLUM_HAIR = "#7c4c80"_color;
constexpr Color BROWN = "#7a4428"_color, BLUE = "#3f6ea8"_color, GREEN = "#3f8a78"_color, VIOLET = "#76509a"_color;

constexpr std::array<Person, 7> MEN{{{Cut::SHORT, BROWN_HAIR, BROWN, TEAL, "#f0c37c"_color},
                                     {Cut::SPIKY, BLACK_HAIR, GREEN, RED, "#8fbcc4"_color, false},
                                     {Cut::PARTED, FAIR_HAIR, BROWN, INDIGO, "#c58f76"_color, true, true},
                                     {Cut::ROUND, RED_HAIR, GREEN, LEAF, "#e9d2a0"_color, true, true},
                                     {Cut::SPIKY, SILVER_HAIR, BLUE, PLUM, "#6d7aa6"_color, false},
                                     {Cut::PARTED, BLACK_HAIR, VIOLET, ORANGE, "#a7b97c"_color},
                                     {Cut::SHORT, PLUM_HAIR, BLUE, BRASS, "#9a7fae"_color}}};
constexpr std::array<Person, 6> WOMEN{{{Cut::LONG, BROWN_HAIR, BROWN, RED, "#f3cf94"_color},
                                       {Cut::TAILS, FAIR_HAIR, VIOLET, TEAL, "#d39a9a"_color},
                                       {Cut::BUN, BLACK_HAIR, BLUE, BRASS, "#94c0bc"_color, false},
                                       {Cut::LONG, PLUM_HAIR, GREEN, PAPER, "#e7b98c"_color},
                                       {Cut::TAILS, RED_HAIR, GREEN, INDIGO, "#b7c88a"_color, true, true},
                                       {Cut::BUN, SILVER_HAIR, VIOLET, PLUM, "#8d94c0"_color}}};

Look hair_look(Color color) {
    return {.color = color.lightened(0.14f), .low = color.darkened(0.24f), .round = 12, .rim = 2};
}

void draw_hair_behind(Relief& into, const Person& who) {
    Look look = hair_look(who.hair.darkened(0.16f));
    if (who.cut == Cut::LONG) {
        into.add(Form::blob({{18, 46}, {26, 16}, {50, 8}, {74, 16}, {82, 46}, {86, 84}, {50, 88}, {14, 84}}), look);
    } else if (who.cut == Cut::TAILS) {
        into.add(Form::blob({{20, 40}, {8, 40}, {3, 60}, {10, 82}, {20, 70}, {24, 54}}).mirrored(), look);
    } else if (who.cut == Cut::BUN) {
        into.add(Form::oval({50, 10}, {15, 12}), look);
    }
}

Form fringe(Cut cut) {
    switch (cut) {
        case Cut::SPIKY:
            return Form::shape({{17, 50},
                                {14, 28},
                                {22, 24},
                                {24, 10},
                                {38, 14},
                                {46, 3},
                                {57, 13},
                                {72, 6},
                                {75, 20},
                                {87, 26},
                                {83, 50},
                                {75, 37},
                                {66, 42},
                                {58, 31},
                                {48, 42},
                                {40, 31},
                                {29, 42},
                                {25, 37}},
                               2);
        case Cut::PARTED:
        case Cut::LONG:
            return Form::blob({{18, 58},
                               {15, 34},
                               {28, 13},
                               {50, 8},
                               {72, 13},
                               {85, 34},
                               {82, 58},
                               {76, 42},
                               {62, 34},
                               {42, 20},
                               {42, 20},
                               {36, 34},
                               {24, 42}});
        case Cut::ROUND:
        case Cut::BUN:
            return Form::blob({{18, 56},
                               {15, 34},
                               {28, 13},
                               {50, 8},
                               {72, 13},
                               {85, 34},
                               {82, 56},
                               {77, 40},
                               {64, 37},
                               {50, 39},
                               {36, 37},
                               {23, 40}});
        default:
            return Form::blob({{19, 50},
                               {16, 32},
                               {28, 13},
                               {52, 7},
                               {74, 14},
                               {84, 32},
                               {81, 50},
                               {76, 38},
                               {60, 36},
                               {44, 29},
                               {30, 37},
                               {24, 38}});
    }
}

void draw_eye(Relief& into, float x, Color iris, bool lashes) {
    into.lay(Form::oval({x, 55}, {6.6f, 8.4f}), "#fffaf2"_color);
    into.lay(Form::oval({x, 56}, {5.2f, 7.4f}), iris);
    into.lay(Form::oval({x, 55}, {3, 4.6f}), INK);
    into.lay(Form::oval({x + 2, 52}, {1.9f, 2.3f}), PAPER);
    into.lay(Form::line({{x - 7, 51}, {x, 46.4f}, {x + 7, 51}}, lashes ? 3.2f : 2.2f), INK);
}

void draw_portrait(Relief& into, const Person& who, bool woman) {
    constexpr Color SKIN = "#f8d3ac"_color;
    into.lay(Form::box({-5, -5, 110, 110}), who.behind.darkened(0.25f));
    into.glow({50, 40}, 60, who.behind.lightened(0.25f));
    draw_hair_behind(into, who);
    into.add(Form::blob({{8, 104}, {16, 88}, {36, 80}, {64, 80}, {84, 88}, {92, 104}}),
             {.color = who.shirt.lightened(0.1f), .low = who.shirt.darkened(0.2f), .round = 9, .rim = 2});
    into.add(Form::shape({{40, 74}, {60, 74}, {61, 84}, {50, 92}, {39, 84}}, 3),
             {.color = SKIN.darkened(0.1f), .round = 6, .rim = 1, .shadow = 0});
    into.add(Form::blob({{21, 44}, {30, 20}, {50, 14}, {70, 20}, {79, 44}, {74, 66}, {50, 80}, {26, 66}}),
             {.color = SKIN, .low = SKIN.darkened(0.08f), .round = 16, .rim = 1.8f});
    for (float x : {31.f, 69.f}) {
        into.lay(Form::oval({x, 66}, {6, 4}), "#f0907a"_color.faded(0.55f), 4);
    }
    for (float side : {-1.f, 1.f}) {
        draw_eye(into, 50 + side * 14, who.eyes, woman);
        into.lay(Form::line({{50 + side * 8, 42}, {50 + side * 14, 39.6f}, {50 + side * 21, 42}}, woman ? 1.8f : 2.8f),
                 who.hair.darkened(0.35f));
        if (who.freckles) {
            into.lay(Form::oval({50 + side * 17, 66.5f}, {1, 1}), "#c9825c"_color);
            into.lay(Form::oval({50 + side * 12, 68}, {1, 1}), "#c9825c"_color);
        }
    }
    float corner = who.smiles ? 69 : 71;
    into.lay(Form::line({{44.5f, corner}, {50, 72.4f}, {55.5f, corner}}, 2), "#a84a3c"_color);
    into.add(fringe(who.cut), hair_look(who.hair));
}

template <size_t N>
void make_sheet(const std::filesystem::path& file, const std::array<Person, N>& people, bool women) {
    constexpr float SIDE = 100;
    constexpr int COLUMNS = 8;
    PieceSheet sheet({SIDE * COLUMNS, SIDE}, 1);
    for (size_t i = 0; i < N; ++i) {
        sheet.draw({SIDE * float(i), 0, SIDE, SIDE}, [&](Relief& into) { draw_portrait(into, people[i], women); });
    }
    sheet.save(file);
}

}  // namespace

void make_faces(const std::filesystem::path& folder) {
    make_sheet(folder / "ui/tex/m_face_form.png", MEN, false);
    make_sheet(folder / "ui/tex/w_face_form.png", WOMEN, true);
}

}  // namespace assets
