#include "windows/question.h"

#include "engine/ui/picture_box.h"
#include "engine/ui/scroll.h"
#include "ui_toolkit/ui_kit.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

constexpr float GAP = 8;
// Lists cut off what reaches out of them, and around a button may be light.
constexpr float GLOW = 6;

// Where a list ends within a button, one sees that it goes on. The button's text is still whole.
float end_within_button(float most_height) {
    constexpr float ROW = Question::BUTTON_HEIGHT + GAP, SHOWN = 0.75f * Question::BUTTON_HEIGHT - GLOW;
    return std::floor((most_height - SHOWN) / ROW) * ROW + SHOWN;
}

}  // namespace

Question::Question(std::string title, Rect room) {
    constexpr float MOST_WIDTH = 380, AROUND = 40;
    constexpr Margins MARGINS{14 - GLOW, 12, 14 - GLOW, 12};
    constexpr int TITLE_LINES = 4;
    name = "question";
    set_anchors(Anchors::fill());
    add<ColorBox>(Color{0, 0, 0, 0.45f}).set_anchors(Anchors::fill());

    auto& centre = add<Centre>();
    centre.set_rect(room);
    auto& panel = centre.add<PcBox>(BoxKind::BG2);
    panel.set_margins(MARGINS);
    float width = std::min(MOST_WIDTH, room.w - AROUND);
    panel.set_least_size({width, 0});

    auto& column = panel.add<Column>(GAP - GLOW);
    auto& above = column.add<Padding>(GLOW, 0.f, GLOW, 0.f);
    auto& heading = above.add(UiKit::label(std::move(title), 14, {1, 1, 1}, true));
    heading.set_wrap(true, TITLE_LINES);
    heading.set_overflow(Overflow::ELLIPSIS);

    auto& list = column.add<ScrollArea>();
    list.set_margins(Margins::all(GLOW));
    _rows = &list.add<Column>(GAP);
    auto& below = column.add<Padding>(GLOW, 0.f, GLOW, 0.f);
    below.add(UiKit::btn("ยกเลิก", [this] { left(); }, BoxKind::BTN, 13, BUTTON_HEIGHT));

    float rest = MARGINS.height() + above.least_height(width) + BUTTON_HEIGHT + 4 * GAP;
    list.set_most_height(end_within_button(room.h - rest));
}

void Question::add_choice(std::string label, std::function<void()> chosen) {
    _rows->add(UiKit::btn(std::move(label), std::move(chosen), BoxKind::ON, 13, BUTTON_HEIGHT));
}

}  // namespace velkor
