#include "hud/buff_row.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/ui/text_style.h"
#include "hud/skill_icon.h"

#include <cmath>

namespace velkor {
namespace {

constexpr float SIDE = 28, STEP = SIDE + 3, HEIGHT = 42;
constexpr int SOON = 10;  // seconds

std::string time_left(int seconds) {
    if (seconds >= 3600) {
        return format("%dh", seconds / 3600);
    }
    return seconds >= 60 ? format("%dm", seconds / 60) : format("%ds", seconds);
}

}  // namespace

BuffRow::BuffRow(HudFrame& frame) : _frame(frame) { set_pointer_mode(PointerMode::IGNORE); }

void BuffRow::show(const List& buffs) {
    std::vector<Icon> icons;
    for (const Value& buff : buffs) {
        int left = int(std::ceil(real(buff, "until") - now()));
        if (left > 0) {
            icons.push_back({skill_icon(_frame.atlas, text(buff, "key")), left});
        }
    }
    set_visible(!icons.empty());
    if (icons != _icons) {
        _icons = std::move(icons);
        set_size({STEP * float(_icons.size()), HEIGHT});
        redraw();
    }
}

void BuffRow::draw(Canvas& canvas) {
    float x = 0;
    for (const Icon& icon : _icons) {
        bool ends_soon = icon.seconds <= SOON;
        if (icon.picture) {
            bool dimmed = ends_soon && icon.seconds % 2 == 0;
            canvas.picture(icon.picture, {x, 0, SIDE, SIDE}, Color{1, 1, 1, dimmed ? 0.55f : 1}, PictureFit::CONTAIN);
        }
        if (default_font()) {
            Color color = ends_soon ? "#ff8a7a"_color : Color();
            canvas.text(*default_font(), 11, time_left(icon.seconds), {x, HEIGHT - 3},
                        {.color = color, .outline = 2, .outline_color = {0, 0, 0, 0.85f}}, TextAlign::CENTRE, SIDE);
        }
        x += STEP;
    }
}

}  // namespace velkor
