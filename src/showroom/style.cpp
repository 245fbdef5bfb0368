/*
 * Supplies the boxes, button looks and labelled parts that the showroom's windows share. A card is
 * a panel with a column inside; card() gives the column its heading and hands back the column, so
 * callers add their rows below the title.
 */
#include "showroom/style.h"

namespace showroom {

using namespace engine;

namespace {

constexpr float CARD_WIDTH = 282;

StyleBox box(Color fill, Color edge, float radius, const Margins& margins) {
    StyleBox box;
    box.fill = fill;
    box.set_border(edge, 1);
    box.radius = radius;
    box.margins = margins;
    return box;
}

}  // namespace

StyleBox window_box() {
    StyleBox window = box(neutral::WINDOW, neutral::EDGE, 14, {16, 12, 16, 16});
    window.shadow = {0, 0, 0, 0.5f};
    window.shadow_size = 24;
    window.shadow_offset = {0, 6};
    return window;
}

// Made on the first call and kept until the program ends, so callers may hold on to the reference.
const SharedLook<ButtonLook>& main_button() {
    static const SharedLook<ButtonLook> LOOK = ButtonLook(neutral::ACCENT, neutral::ON_ACCENT);
    return LOOK;
}

const SharedLook<ButtonLook>& warning_button() {
    static const SharedLook<ButtonLook> LOOK = ButtonLook("#8c3640"_color, "#ffe3df"_color);
    return LOOK;
}

Column& card(Control& into, std::string title) {
    auto& panel = into.add<Panel>(box(neutral::CARD, neutral::CONTROL, 12, {14, 10, 14, 14}));
    // The width is a lower bound; 0 sets none for the height.
    panel.set_least_size({CARD_WIDTH, 0});
    auto& column = panel.add<Column>(8);
    heading(column, std::move(title));
    return column;
}

Label& heading(Control& into, std::string text, float size) {
    auto& label = into.add<Label>(std::move(text), size);
    label.set_color(GOLD);
    label.set_bold(true);
    return label;
}

// The label is returned so that callers can align it or change its text later.
Label& note(Control& into, std::string text) {
    auto& label = into.add<Label>(std::move(text), 12.f);
    label.set_color(neutral::DIM);
    label.set_wrap(true);
    return label;
}

}  // namespace showroom
