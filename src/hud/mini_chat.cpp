#include "hud/mini_chat.h"

#include "engine/base/text.h"
#include "engine/ui/label.h"
#include "looks/fit_text.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr size_t SHOWN_LINES = 3;
constexpr float HEIGHT = 76, BELOW_STATUS = 150;

}  // namespace

MiniChat::MiniChat(HudFrame& frame, ChatLog& log) : HudPart(frame, "mchat"), _log(log) {
    log.added.connect(life, [this] { show_lines(); });
    log.cleared.connect(life, [this] { show_lines(); });
}

float MiniChat::lowest(const HudFrame& frame) {
    constexpr float STICK = 144;
    return std::max(BELOW_STATUS, frame.css.y - STICK - HEIGHT);
}

void MiniChat::build() {
    float width = std::min(250.f, frame().css.x * 0.34f);
    constexpr float EDGE = 6;
    float left = frame().left_handed ? frame().css.x - EDGE - width : EDGE;
    stand({left, std::clamp(_top, BELOW_STATUS, lowest(frame())), width, HEIGHT});

    StyleBox style;
    style.fill = {0, 0, 0, 0.6f};
    style.set_border({0, 0, 0, 0.53f}, 1);
    style.radius = 3;
    auto& box = add<Panel>(style);
    box.set_pointer_mode(PointerMode::IGNORE);
    box.set_rect({0, 0, width, 50});
    add_hit(box, "chat");

    _lines = &add<Label>("", 12.f);
    _lines->set_color("#eef2fb"_color);
    _lines->set_outline(1.5f, {0, 0, 0, 0.85f});
    _lines->set_align(TextAlign::LEFT, Fit::END);
    _lines->set_overflow(Overflow::ELLIPSIS);
    _lines->set_line_spacing(-3);
    _lines->set_rect({7, 2, width - 14, 46});
    show_lines();

    PcBox& pill = add_box(*this, {0, 53, 62, 21}, BoxKind::BTN, 10.5f);
    add_text(pill, {0, 0, 62, 21}, "💬 แชท", 11, "#e9e9e9"_color, TextAlign::CENTRE, 2);
    add_hit(pill, "chat");
}

void MiniChat::stand_below(float y) {
    if (_top != y) {
        _top = y;
        build_anew();
    }
}

void MiniChat::show_lines() {
    if (!_lines) {
        return;
    }
    std::vector<std::string> last;
    const auto& lines = _log.lines();
    for (size_t i = lines.size() - std::min(lines.size(), SHOWN_LINES); i < lines.size(); ++i) {
        last.push_back(lines[i].text);
    }
    _lines->set_text(join(last, "\n"));
}

}  // namespace velkor
