// Portraits of the own character, as its figure looks (people/face.cpp, people/hair.cpp): a sheet with the faces, and
// one with the hair that comes over them. Hair is nearly white, as the game dyes it.
#include "assets/hud/hud.h"
#include "assets/icons/palette.h"

#include <array>
#include <string>

namespace assets {
namespace {

constexpr int CELLS = 8;  // in a sheet; who has a higher number looks like one of these

enum class Mouth { SMILE, SMIRK, LAUGH, CALM, CAT };

struct Face {
    Color eyes, behind;
    Mouth mouth = Mouth::SMILE;
    float lid = 0;  // how far it covers the eye
    bool freckles = false;
    float frown = 0;  // how far the brows come down at the nose
};

constexpr std::array<Face, 3> MEN{{{"#7a4428"_color, "#f0c37c"_color},
                                   {"#3f8a78"_color, "#8fbcc4"_color, Mouth::SMIRK, 0, false, 3.5f},
                                   {"#b07a34"_color, "#e9d2a0"_color, Mouth::CAT, 4, true}}};
constexpr std::array<Face, 3> WOMEN{{{"#7a4428"_color, "#f3cf94"_color},
                                     {"#76509a"_color, "#d39a9a"_color, Mouth::LAUGH},
                                     {"#4a76a8"_color, "#94c0bc"_color, Mouth::CALM, 3}}};

// ---- hair

constexpr Look HAIR{.color = "#fbf4fa"_color, .low = "#a596ac"_color, .round = 12, .rim = 2};
constexpr Look BEHIND{.color = "#b9acbe"_color, .low = "#85778c"_color, .round = 12, .rim = 2};

// What lies around the head without hair: nothing of what is behind it comes over it.
Form head() {
    Form face = Form::blob({{21, 44}, {30, 20}, {50, 14}, {70, 20}, {79, 44}, {74, 66}, {50, 80}, {26, 66}});
    return face.joined(Form::box({39, 70, 22, 24}, 3));
}

void tousled(Relief& into) {
    into.add(Form::blob({{19, 52},
                         {16, 32},
                         {28, 13},
                         {52, 7},
                         {74, 14},
                         {84, 32},
                         {81, 52},
                         {76, 38},
                         {70, 42},
                         {60, 33},
                         {54, 41},
                         {44, 29},
                         {36, 40},
                         {30, 32},
                         {24, 40}}),
             HAIR);
}

// Of its short tail only the tip shows, beside the neck.
void tied(Relief& into) {
    into.add(Form::line({{70, 68}, {75, 75}, {75, 83}}, {8, 7, 1}).cut(head()), BEHIND);
    into.add(Form::blob({{20, 49},
                         {15, 32},
                         {25, 14},
                         {44, 5},
                         {66, 7},
                         {83, 20},
                         {80, 49},
                         {75, 35},
                         {67, 27},
                         {52, 25},
                         {36, 29},
                         {26, 36}}),
             HAIR);
    into.add(Form::line({{64, 13}, {40, 17}, {25, 35}}, {13, 12, 2}), HAIR);
    into.add(Form::line({{58, 12}, {72, 20}, {76, 37}}, {10, 9, 2}), HAIR);
}

void bowl(Relief& into) {
    into.add(Form::blob({{15, 62},
                         {12, 36},
                         {26, 12},
                         {50, 6},
                         {74, 12},
                         {88, 36},
                         {85, 62},
                         {77, 56},
                         {74, 41},
                         {62, 39},
                         {50, 41},
                         {38, 39},
                         {26, 41},
                         {23, 56}}),
             HAIR);
}

void wild(Relief& into) {
    into.add(Form::shape({{17, 50},
                          {10, 34},
                          {19, 27},
                          {17, 11},
                          {34, 14},
                          {45, 2},
                          {57, 12},
                          {75, 4},
                          {78, 20},
                          {91, 26},
                          {83, 50},
                          {75, 37},
                          {66, 43},
                          {58, 31},
                          {48, 43},
                          {40, 31},
                          {29, 43},
                          {25, 37}},
                         2),
             HAIR);
}

// Falls over the forehead from a parting.
Form fringe() {
    return Form::blob({{18, 58},
                       {15, 34},
                       {28, 13},
                       {50, 8},
                       {72, 13},
                       {85, 34},
                       {82, 58},
                       {76, 43},
                       {62, 38},
                       {46, 25},
                       {46, 25},
                       {38, 38},
                       {24, 43}});
}

void bob(Relief& into) {
    Form side = Form::blob({{20, 34}, {11, 52}, {12, 72}, {22, 79}, {28, 72}, {24, 56}, {25, 40}});
    into.add(side.mirrored(), BEHIND);
    into.add(fringe(), HAIR);
}

// Combed back: the forehead is free.
Form swept() {
    return Form::blob({{19, 54},
                       {15, 33},
                       {28, 13},
                       {50, 7},
                       {72, 13},
                       {85, 33},
                       {81, 54},
                       {77, 37},
                       {66, 26},
                       {50, 22},
                       {34, 26},
                       {23, 37}});
}

void ponytail(Relief& into) {
    into.add(Form::blob({{74, 18}, {92, 18}, {99, 40}, {95, 66}, {85, 82}, {84, 58}, {80, 36}}).cut(head()), BEHIND);
    into.add(swept(), HAIR);
    into.add(Form::line({{58, 14}, {40, 24}, {27, 46}}, {12, 12, 2}), HAIR);
    into.add(Form::line({{58, 14}, {70, 26}, {76, 52}}, {9, 8, 1}), HAIR);
}

void braids(Relief& into) {
    for (float y : {62.f, 73.f, 84.f, 94.f}) {
        into.add(Form::oval({14 - (y - 62) * 0.12f, y}, {8.5f - (y - 62) * 0.05f, 7}).mirrored(), BEHIND);
    }
    Form half = Form::blob({{50, 8}, {50, 8}, {28, 12}, {14, 34}, {17, 60}, {25, 44}, {40, 32}, {50, 17}, {50, 17}});
    into.add(half.mirrored(), HAIR);
}

void flowing(Relief& into) {
    Form fall = Form::blob({{18, 40}, {26, 16}, {50, 8}, {74, 16}, {82, 40}, {90, 80}, {84, 98}, {16, 98}, {10, 80}});
    into.add(fall.cut(head()).cut(Form::shape({{38, 70}, {62, 70}, {70, 104}, {30, 104}}, 3)), BEHIND);
    into.add(fringe(), HAIR);
}

// ---- faces

void draw_eye(Relief& into, float x, const Face& face, bool lashes) {
    into.lay(Form::oval({x, 55}, {6.6f, 8.4f}), "#fffaf2"_color);
    into.lay(Form::oval({x, 56}, {5.2f, 7.4f}), face.eyes);
    into.lay(Form::oval({x, 55}, {3, 4.6f}), INK);
    into.lay(Form::oval({x + 2, 52 + face.lid * 0.4f}, {1.9f, 2.3f}), PAPER);
    float lid = 46.4f + face.lid;
    if (face.lid > 0) {
        into.lay(Form::box({x - 8, 44, 16, lid - 44}), "#f3c9a2"_color);
    }
    into.lay(Form::line({{x - 7, 51}, {x, lid}, {x + 7, 51}}, lashes ? 3.2f : 2.2f), INK);
}

void draw_mouth(Relief& into, Mouth mouth) {
    constexpr Color LINE = "#a84a3c"_color;
    switch (mouth) {
        case Mouth::SMIRK:
            return void(into.lay(Form::line({{45, 72}, {51, 72.4f}, {57, 68.6f}}, 2), LINE));
        case Mouth::LAUGH:
            return void(into.lay(Form::blob({{43, 68}, {50, 69.5f}, {57, 68}, {50, 76}}), LINE));
        case Mouth::CALM:
            return void(into.lay(Form::line({{46, 71}, {50, 71.6f}, {54, 71}}, 2), LINE));
        case Mouth::CAT:
            return void(into.lay(Form::line({{43.5f, 69}, {47, 72}, {50, 69.6f}, {53, 72}, {56.5f, 69}}, 2), LINE));
        case Mouth::SMILE:
            return void(into.lay(Form::line({{44.5f, 69}, {50, 72.4f}, {55.5f, 69}}, 2), LINE));
    }
}

void draw_face(Relief& into, const Face& face, bool woman) {
    constexpr Color SKIN = "#f8d3ac"_color;
    into.lay(Form::box({-5, -5, 110, 110}), face.behind.darkened(0.25f));
    into.glow({50, 40}, 60, face.behind.lightened(0.25f));
    into.add(Form::blob({{8, 104}, {16, 88}, {36, 80}, {64, 80}, {84, 88}, {92, 104}}),
             {.color = PAPER, .low = CREAM.darkened(0.1f), .round = 9, .rim = 2});
    into.add(Form::shape({{40, 74}, {60, 74}, {61, 84}, {50, 92}, {39, 84}}, 3),
             {.color = SKIN.darkened(0.1f), .round = 6, .rim = 1, .shadow = 0});
    if (!woman) {
        into.add(Form::oval({20.5f, 55}, {5, 7.5f}).mirrored(), {.color = SKIN, .round = 6, .rim = 1.8f});
    }
    into.add(Form::blob({{21, 44}, {30, 20}, {50, 14}, {70, 20}, {79, 44}, {74, 66}, {50, 80}, {26, 66}}),
             {.color = SKIN, .low = SKIN.darkened(0.08f), .round = 16, .rim = 1.8f});
    for (float x : {31.f, 69.f}) {
        into.lay(Form::oval({x, 66}, {6, 4}), "#f0907a"_color.faded(0.55f), 4);
    }
    for (float side : {-1.f, 1.f}) {
        draw_eye(into, 50 + side * 14, face, woman);
        into.lay(Form::line({{50 + side * 8, 42 + face.frown}, {50 + side * 14, 39.6f}, {50 + side * 21, 42}},
                            woman ? 1.8f : 2.8f),
                 "#6b4236"_color);
        if (face.freckles) {
            into.lay(Form::oval({50 + side * 17, 66.5f}, {1, 1}), "#c9825c"_color);
            into.lay(Form::oval({50 + side * 12, 68}, {1, 1}), "#c9825c"_color);
        }
    }
    draw_mouth(into, face.mouth);
}

void save_sheet(const std::filesystem::path& file, const std::function<void(Relief& into, size_t cell)>& draw) {
    constexpr float SIDE = 100;
    PieceSheet sheet({SIDE * CELLS, SIDE}, 1);
    for (size_t i = 0; i < CELLS; ++i) {
        sheet.draw({SIDE * float(i), 0, SIDE, SIDE}, [&](Relief& into) { draw(into, i); });
    }
    sheet.save(file);
}

}  // namespace

void make_faces(const std::filesystem::path& folder) {
    constexpr std::array MENS_HAIR{tousled, tied, bowl, wild}, WOMENS_HAIR{bob, ponytail, braids, flowing};
    for (bool woman : {false, true}) {
        std::filesystem::path name = folder / "ui/tex" / (woman ? "w_" : "m_");
        save_sheet(name.string() + "face_form.png", [&](Relief& into, size_t cell) {
            draw_face(into, (woman ? WOMEN : MEN)[cell % MEN.size()], woman);
        });
        save_sheet(name.string() + "hair_form.png", [&](Relief& into, size_t cell) {
            (woman ? WOMENS_HAIR : MENS_HAIR)[cell % MENS_HAIR.size()](into);
        });
    }
}

}  // namespace assets
