#include "assets/hud/hud.h"
#include "assets/icons/palette.h"
#include "assets/icons/parts.h"

namespace assets {
namespace {

constexpr Vec2 MIDDLE{8, 5.5f};

void draw_badge(Relief& into, Color color) {
    into.lay(Form::box({0.3f, 0.3f, 15.4f, 10.4f}, 3), color.darkened(0.55f));
    into.lay(Form::box({1, 1, 14, 9}, 2.4f), color);
}

// Two gusts, one above the other.
void draw_wind(Relief& into) {
    draw_badge(into, "#d0453a"_color);
    into.lay(Form::line({{3.4f, 4.6f}, {10, 4.6f}, {11.6f, 3.6f}, {10.6f, 2.6f}}, 1.3f), {1, 1, 1});
    into.lay(Form::line({{4.6f, 6.8f}, {11.4f, 6.8f}, {12.8f, 7.6f}, {11.8f, 8.6f}}, 1.3f), {1, 1, 1});
}

void draw_sun(Relief& into) {
    draw_badge(into, "#3a82d0"_color);
    into.lay(star(MIDDLE, 4.2f, 2.5f, 8), "#ffd75a"_color);
}

void draw_moon(Relief& into) {
    draw_badge(into, "#3fa455"_color);
    into.lay(Form::oval(MIDDLE, {3.7f, 3.7f}).cut(Form::oval({9.9f, 4.7f}, {3.1f, 3.1f})), "#fff3c4"_color);
}

}  // namespace

void make_school_marks(const std::filesystem::path& folder) {
    PieceSheet sheet({512, 486}, 2);
    float x = 182;
    for (void (*mark)(Relief&) : {draw_wind, draw_sun, draw_moon}) {
        sheet.draw({x, 474, 16, 11}, mark);
        x += 17;
    }
    sheet.save(folder / "ui/tex/interface_main.png");
}

}  // namespace assets
