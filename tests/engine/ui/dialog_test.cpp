#include "fixture.h"

#include <functional>

namespace engine {
namespace {

// A dialog as games write them: a veil, a panel in the middle, a body that scrolls once it is too high, buttons.
class Dialog : public Control {
public:
    Dialog(Vec2 layer, std::function<void(Column&)> build) : _build(std::move(build)) {
        set_pointer_mode(PointerMode::STOP);
        set_anchors(Anchors::fill());
        auto& panel = add<Panel>(StyleBox{.margins = {14, 10, 14, 12}});
        panel.name = "panel";
        panel.set_anchors(Anchors::fill());
        panel.set_fit(Fit::CENTRE, Fit::CENTRE);
        panel.set_least_size({std::min(520.f, layer.x - 30), 0});
        auto& column = panel.add<Column>(8);
        column.add<Brick>(10, 20);
        auto& scroll = column.add<ScrollArea>();
        scroll.set_most_height(layer.y - 140);
        _body = &scroll.add<Column>(6);
        auto& buttons = column.add<Row>(8);
        for (const char* name : {"cancel", "ok"}) {
            buttons.add<Knob>(name, 10.f, 42.f).set_share(1);
        }
        _build(*_body);
    }
    void redraw_body() {
        _body->free_children();
        _build(*_body);
    }

private:
    std::function<void(Column&)> _build;
    Column* _body;
};

TEST_F(UiTest, a_dialog_is_as_high_as_its_body_up_to_a_limit) {
    auto& layer = root.add<Control>();
    layer.set_rect({0, 0, 892, 412});
    int lines = 3;
    auto& dialog = layer.add<Dialog>(Vec2{892, 412}, [&](Column& body) {
        for (int i = 0; i < lines; ++i) {
            body.add<Knob>("line", 10.f, 34.f);
        }
    });
    auto& panel = *static_cast<Panel*>(dialog.find("panel"));
    auto& scroll = *dialog.first<ScrollArea>();
    ui.lay_out();
    EXPECT_EQ(panel.size(), Vec2(520, 22 + 20 + 8 + 114 + 8 + 42));
    EXPECT_EQ(panel.position(), (Vec2{892, 412} - panel.size()) / 2);
    EXPECT_EQ(static_cast<Control*>(dialog.find("ok"))->rect(), (Rect{250, 0, 242, 42}));

    lines = 30;
    dialog.redraw_body();
    ui.lay_out();
    EXPECT_EQ(scroll.size().y, 272);
    EXPECT_LE(panel.size().y, 412);
    scroll.set_offset({0, 500});
    dialog.redraw_body();
    frame();
    EXPECT_EQ(scroll.offset(), Vec2(0, 500));

    Knob& below = layer.add<Knob>("below");
    below.move_to(0);
    tap({5, 5});
    EXPECT_EQ(below.clicks, 0);
}

}  // namespace
}  // namespace engine
