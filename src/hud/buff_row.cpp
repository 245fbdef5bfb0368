#include "hud/buff_row.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/ui/text_style.h"
#include "hud/skill_icon.h"

#include <algorithm>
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

void BuffRow::show(const List& buffs, float width) {
    auto in_row = size_t(std::max(1.f, width / STEP));
    std::vector<Icon> icons;
    for (const Value& buff : buffs) {
        int left = int(std::ceil(real(buff, "until") - now()));
        if (left > 0) {
            icons.push_back({skill_icon(_frame.atlas, text(buff, "key")), left});
        }
    }
    set_visible(!icons.empty());
    if (icons != _icons || in_row != _in_row) {
        _icons = std::move(icons);
        _in_row = in_row;
        size_t rows = (_icons.size() + in_row - 1) / in_row;
        set_size(Vec2{STEP * float(std::min(in_row, _icons.size())), HEIGHT * float(rows)});
        redraw();
    }
}

void BuffRow::draw(Canvas& canvas) {
    for (size_t i = 0; i < _icons.size(); ++i) {
        const Icon& icon = _icons[i];
        auto column = i % _in_row, row = i / _in_row;
        float x = STEP * float(column), y = HEIGHT * float(row);
        bool ends_soon = icon.seconds <= SOON;
        if (icon.picture) {
            bool dimmed = ends_soon && icon.seconds % 2 == 0;
            canvas.picture(icon.picture, {x, y, SIDE, SIDE}, Color{1, 1, 1, dimmed ? 0.55f : 1}, PictureFit::CONTAIN);
        }
        if (default_font()) {
            Color color = ends_soon ? "#ff8a7a"_color : Color();
            canvas.text(*default_font(), 11, time_left(icon.seconds), {x, y + HEIGHT - 3},
                        {.color = color, .outline = 2, .outline_color = {0, 0, 0, 0.85f}}, TextAlign::CENTRE, SIDE);
        }
    }
}

}  // namespace velkor
