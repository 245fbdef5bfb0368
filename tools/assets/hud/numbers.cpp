#include "assets/hud/hud.h"

#include <map>
#include <string_view>

namespace assets {
namespace {

// On a grid of 24 x 40. A point that is named twice is a corner.
using Stroke = std::vector<Vec2>;
const std::map<char, std::vector<Stroke>> SIGNS{
    {'0', {{{12, 0}, {22, 8}, {24, 20}, {22, 32}, {12, 40}, {2, 32}, {0, 20}, {2, 8}, {12, 0}}}},
    {'1', {{{4, 8}, {14, 0}, {14, 0}, {14, 40}}}},
    {'2', {{{1, 9}, {6, 1}, {17, 0}, {23, 8}, {20, 18}, {2, 40}, {2, 40}, {24, 40}}}},
    {'3', {{{2, 4}, {12, 0}, {22, 6}, {20, 16}, {10, 19}}, {{10, 19}, {22, 23}, {23, 33}, {12, 40}, {1, 36}}}},
    {'4', {{{17, 40}, {17, 0}, {17, 0}, {0, 28}, {0, 28}, {24, 28}}}},
    {'5', {{{22, 0}, {4, 0}, {4, 0}, {2, 18}, {2, 18}, {14, 15}, {23, 24}, {20, 36}, {9, 40}, {0, 36}}}},
    {'6', {{{18, 0}, {5, 11}, {0, 26}, {5, 38}, {17, 39}, {23, 28}, {16, 18}, {4, 22}}}},
    {'7', {{{0, 0}, {24, 0}, {24, 0}, {9, 40}}}},
    {'8', {{{12, 0}, {21, 9}, {12, 18}, {3, 9}, {12, 0}}, {{12, 18}, {24, 29}, {12, 40}, {0, 29}, {12, 18}}}},
    {'9', {{{6, 40}, {19, 29}, {24, 14}, {19, 2}, {7, 1}, {1, 12}, {8, 22}, {20, 18}}}},
    {'A', {{{0, 40}, {12, 0}, {12, 0}, {24, 40}}, {{4, 27}, {20, 27}}}},
    {'C', {{{23, 7}, {12, 0}, {1, 12}, {1, 28}, {12, 40}, {23, 33}}}},
    {'I', {{{2, 0}, {2, 40}}}},
    {'L', {{{2, 0}, {2, 40}, {2, 40}, {21, 40}}}},
    {'M', {{{0, 40}, {0, 0}, {0, 0}, {12, 20}, {12, 20}, {24, 0}, {24, 0}, {24, 40}}}},
    {'R', {{{0, 40}, {0, 0}, {0, 0}, {14, 0}, {22, 10}, {14, 20}, {0, 21}}, {{11, 21}, {23, 40}}}},
    {'S', {{{22, 5}, {12, 0}, {2, 8}, {9, 18}, {17, 22}, {22, 32}, {12, 40}, {1, 35}}}},
    {'T', {{{0, 0}, {24, 0}}, {{12, 0}, {12, 40}}}}};

Form sign(char which, Vec2 corner, float size, float thickness) {
    Form all;
    bool first = true;
    for (Stroke stroke : SIGNS.at(which)) {
        for (Vec2& point : stroke) {
            point = corner + point * size;
        }
        Form line = Form::line(stroke, thickness);
        all = first ? line : all.joined(line);
        first = false;
    }
    return all;
}

struct Inks {
    Color high, low, edge;
};
constexpr Inks DEALT{"#fff6c8"_color, "#ffab2e"_color, "#5a2410"_color};
constexpr Inks TAKEN{"#ffd9d0"_color, "#f2402f"_color, "#4a0d14"_color};
constexpr Inks MISSED{"#ffffff"_color, "#a9c4de"_color, "#26384f"_color};
constexpr Inks CRITICAL{"#fff2a8"_color, "#ff6a2a"_color, "#5c1020"_color};

void draw_letters(Relief& sheet, std::string_view letters, Vec2 corner, float size, float step, const Inks& inks) {
    // All edges first: none of them covers its neighbour.
    std::vector<Form> forms;
    for (char letter : letters) {
        forms.push_back(sign(letter, corner, size, 9.5f * size));
        sheet.lay(forms.back().grown(4 * size), inks.edge);
        corner.x += letter == 'I' ? step * 0.45f : step;
    }
    for (const Form& form : forms) {
        sheet.add(form,
                  {.color = inks.high, .low = inks.low, .round = 5 * size, .gloss = 0.25f, .rim = 0, .shadow = 0});
    }
}

}  // namespace

void make_numbers(const std::filesystem::path& folder) {
    PieceSheet sheet({460, 184}, 1);
    for (int digit = 0; digit < 10; ++digit) {
        std::string written = std::to_string(digit);
        float x = float(digit) * 46;
        auto draw = [&](const Inks& inks) {
            return [&written, &inks](Relief& into) { draw_letters(into, written, {10, 10}, 1, 0, inks); };
        };
        sheet.draw({x, 0, 46, 60}, draw(DEALT));
        sheet.draw({x, 62, 46, 60}, draw(TAKEN));
    }
    sheet.draw({0, 124, 180, 60}, [](Relief& into) { draw_letters(into, "MISS", {14, 10}, 1, 43, MISSED); });
    sheet.draw({184, 124, 270, 60},
               [](Relief& into) { draw_letters(into, "CRITICAL", {12, 12}, 0.92f, 37, CRITICAL); });
    sheet.save(folder / "ui/tex/number.png");
}

}  // namespace assets
