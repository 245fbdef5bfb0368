#include "hud/mini_chat.h"

#include "engine/base/time.h"
#include "engine/ui/afterimage.h"
#include "engine/ui/label.h"
#include "hud/chat_colors.h"
#include "style/fit_text.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr size_t SHOWN_LINES = 3;
constexpr float HEIGHT = 76, BELOW_STATUS = 150;

}  // namespace

MiniChat::MiniChat(HudFrame& frame, ChatLog& log) : HudPart(frame, "mchat"), _log(log) {
    log.added.connect(life, [this] {
        _moved = now();
        show_lines();
    });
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
    for (size_t i = 0; i < SHOWN_LINES; ++i) {
        constexpr float HIGH = 50.f / SHOWN_LINES, GAP = 0.5f;
        auto& line = add<Control>();
        line.set_pointer_mode(PointerMode::IGNORE);
        line.set_rect({0, HIGH * float(i), width, HIGH - GAP});
        add_hit(line, "chat", i);
    }

    _lines = &add<Control>();
    _lines->set_pointer_mode(PointerMode::IGNORE);
    _lines->set_rect({7, 0, width - 14, 48});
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

std::string MiniChat::whisperer(size_t line) const {
    const auto& lines = _log.lines();
    size_t from_end = SHOWN_LINES - line + (now() < _moved + Afterimage::BLINK);  // it has moved up under the finger
    return line < SHOWN_LINES && from_end <= lines.size() ? lines[lines.size() - from_end].with : "";
}

void MiniChat::show_lines() {
    if (!_lines) {
        return;
    }
    constexpr float HEIGHT_OF_ONE = 18, FROM_ONE_TO_THE_NEXT = 15;
    _lines->free_children();
    const auto& lines = _log.lines();
    size_t count = std::min(lines.size(), SHOWN_LINES);
    float y = _lines->size().y - HEIGHT_OF_ONE - FROM_ONE_TO_THE_NEXT * (float(count) - 1);
    for (size_t i = lines.size() - count; i < lines.size(); ++i) {
        // What only some can hear looks so: who answers it in the open tells everybody.
        bool is_for_all = lines[i].kind == "sys" || lines[i].kind == "chat";
        auto& line = _lines->add<Label>(lines[i].text, 12.f);
        line.set_color(color_of_chat(is_for_all ? "chat" : lines[i].kind));
        line.set_outline(1.5f, {0, 0, 0, 0.85f});
        line.set_align(TextAlign::LEFT, Fit::END);
        line.set_overflow(Overflow::ELLIPSIS);
        line.set_rect({0, y, _lines->size().x, HEIGHT_OF_ONE});
        y += FROM_ONE_TO_THE_NEXT;
    }
}

}  // namespace velkor
