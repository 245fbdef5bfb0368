#include "windows/window_frame.h"

#include "engine/base/text.h"
#include "engine/ui/picture_box.h"
#include "items/coins.h"
#include "style/ui_kit.h"

#include <algorithm>

namespace velkor {
namespace {

class Border final : public Control {
public:
    Border() { set_pointer_mode(PointerMode::IGNORE); }

protected:
    void draw(Canvas& canvas) override {
        PcBox::draw_border(canvas, {0, 0, size().x, size().y}, {.kind = BoxKind::BG2});
    }
};

}  // namespace

WindowFrame::WindowFrame(const GameWindow::Heading& heading) {
    set_anchors(Anchors::fill());
    auto& veil = add<ColorBox>(VkTheme::t().veil);
    veil.name = "veil";
    veil.set_anchors(Anchors::fill());
    veil.pointed.connect([this](PointerEvent& event) {
        if (event.left_press()) {
            left();
        }
    });

    _box = &add<PcBox>(BoxKind::BG2);
    _box->name = "window";
    _box->set_pointer_mode(PointerMode::STOP);
    auto& column = _box->add<Column>();
    add_header(column, heading);
    // What scrolls stays within the round corners, and the border lies above all of it.
    float corner = VkTheme::is_pc() ? 1 : 4;
    auto& inside = column.add<Padding>(1.f, 0.f, 1.f, corner);
    inside.set_share(1);
    _body = &inside.add<Column>();
    _box->add<Border>();
}

void WindowFrame::place(Rect room, float most_width) {
    constexpr float GAP = 6;
    float width = std::min(most_width, room.w - 2 * GAP);
    _box->set_rect({room.right() - GAP - width, room.y + GAP, width, room.h - 2 * GAP});
}

const Control& WindowFrame::box() const { return *_box; }

float WindowFrame::title_end() const { return _after_title->screen_rect().x; }

void WindowFrame::add_header(Column& column, const GameWindow::Heading& heading) {
    constexpr float HEIGHT = 52, EDGE = 4;
    auto& header = column.add<PcBox>(BoxKind::HD, 2.f);
    header.set_least_size({0, HEIGHT});
    auto& row = header.add<Row>(10);
    row.add<Space>(EDGE);
    row.add(UiKit::label(heading.title, 15, {1, 1, 1}, true));
    auto add_count = [&] { row.add(UiKit::label(heading.count, 12, heading.count_color.value_or(UiKit::GOLD))); };
    if (heading.money) {
        row.add<Space>();
        _after_title = &row.add(UiKit::label("💰 " + with_commas(*heading.money), 13, COINS, true));
        add_count();
    } else {
        add_count();
        row.add<Space>();
    }
    auto& close = row.add(UiKit::btn("✕", [this] { left(); }, BoxKind::FLAT, 18, 44));
    close.name = "close";
    close.set_least_size({44, 44});
    close.set_fit(Fit::FILL, Fit::CENTRE);
    _after_title = heading.money ? _after_title : &close;
    row.add<Space>(EDGE / 2);
}

}  // namespace velkor
