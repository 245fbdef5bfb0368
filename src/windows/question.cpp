#include "windows/question.h"

#include "engine/ui/picture_box.h"
#include "engine/ui/scroll.h"
#include "ui_toolkit/ui_kit.h"

#include <algorithm>

namespace velkor {

Question::Question(std::string title, Rect room) {
    constexpr float MOST_WIDTH = 380, GAP = 8, TITLE_LINES = 4;
    constexpr Margins MARGINS{14, 12, 14, 12};
    name = "question";
    set_anchors(Anchors::fill());
    add<ColorBox>(Color{0, 0, 0, 0.45f}).set_anchors(Anchors::fill());

    auto& centre = add<Centre>();
    centre.set_rect(room);
    auto& panel = centre.add<PcBox>(BoxKind::BG2);
    panel.set_margins(MARGINS);
    float width = std::min(MOST_WIDTH, room.w - 40);
    panel.set_least_size({width, 0});

    auto& column = panel.add<Column>(GAP);
    auto& heading = column.add(UiKit::label(std::move(title), 14, {1, 1, 1}, true));
    heading.set_wrap(true, int(TITLE_LINES));
    heading.set_overflow(Overflow::ELLIPSIS);

    float around = MARGINS.height() + heading.least_height(width - MARGINS.width()) + BUTTON_HEIGHT + 2 * GAP;
    auto& list = column.add<ScrollArea>();
    list.set_most_height(room.h - around - 2 * GAP);
    _rows = &list.add<Column>(GAP);
    column.add(UiKit::btn("ยกเลิก", [this] { left(); }, BoxKind::BTN, 13, BUTTON_HEIGHT));
}

void Question::add_choice(std::string label, std::function<void()> chosen) {
    _rows->add(UiKit::btn(std::move(label), std::move(chosen), BoxKind::ON, 13, BUTTON_HEIGHT));
}

}  // namespace velkor
