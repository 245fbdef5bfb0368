#include "engine/ui/drop_down.h"

#include "widgets.h"

namespace engine {
namespace {

class DropDownTest : public WidgetTest {
protected:
    DropDown& add_drop_down(int entries, float y) {
        auto& layer = root.add<Control>();
        layer.set_rect({0, 0, 500, 250});
        layer.set_pivot({0, 0});
        layer.set_scale(2);
        std::vector<std::string> texts;
        for (int i = 0; i < entries; ++i) {
            texts.push_back("แผนที่ " + std::to_string(i));
        }
        auto& drop_down = layer.add<DropDown>(std::move(texts), 0);
        drop_down.set_rect({300, y, 100, 40});
        drop_down.chosen.connect([this](int index) { chosen.push_back(index); });
        frame();
        return drop_down;
    }
    // An entry of the open list that can be tapped.
    Control* entry(const std::string& text) {
        ui.lay_out();
        for (Button* row : root.all<Button>()) {
            Vec2 at = row->screen_rect().centre();
            if (row->text() == text && ui.at(at) == row && !dynamic_cast<DropDown*>(row)) {
                return row;
            }
        }
        return nullptr;
    }
    std::vector<int> chosen;
};

TEST_F(DropDownTest, opens_above_everything_and_fits_the_screen) {
    for (float y : {0.f, 100.f, 210.f}) {
        DropDown& drop_down = add_drop_down(300, y);
        auto& window = root.add<Knob>("window", 1000.f, 500.f);
        window.move_to(0);
        tap(drop_down);
        ASSERT_TRUE(drop_down.is_open());
        frame();
        auto* panel = root.first<ScrollArea>()->above<Panel>();
        Rect all{0, 0, 1000, 500};
        EXPECT_EQ(panel->screen_rect().cut(all), panel->screen_rect());

        Vec2 middle = panel->screen_rect().centre();
        swipe(middle, middle - Vec2{0, 200});
        EXPECT_TRUE(drop_down.is_open());
        root.first<ScrollArea>()->scroll_to_end();
        tap(*entry("แผนที่ 299"));
        EXPECT_FALSE(drop_down.is_open());
        EXPECT_EQ(drop_down.selected(), 299);
        EXPECT_EQ(drop_down.text(), "แผนที่ 299");
        frame();

        // The chosen one shows when it opens again, and a tap beside the list does nothing but close it.
        drop_down.open();
        EXPECT_TRUE(entry("แผนที่ 299"));
        see({20, 250});
        tap({20, 250});
        EXPECT_FALSE(drop_down.is_open());
        EXPECT_EQ(window.clicks, 0);
        root.free_children();
        frame();
    }
    EXPECT_THAT(chosen, testing::ElementsAre(299, 299, 299));
}

TEST_F(DropDownTest, stays_open_while_its_window_is_built_anew_and_goes_with_it) {
    DropDown& old = add_drop_down(6, 50);
    old.select(2);
    old.select(0);
    tap(old);
    frame();
    Node* layer = old.parent();
    layer->free();
    DropDown& heir = add_drop_down(6, 50);
    pass(0.2);
    ASSERT_TRUE(heir.is_open());
    tap(*entry("แผนที่ 3"));
    EXPECT_EQ(heir.selected(), 3);
    EXPECT_THAT(chosen, testing::ElementsAre(3));

    heir.open();
    heir.parent()->free();
    pass(0.2);
    EXPECT_TRUE(root.children().empty());
}

}  // namespace
}  // namespace engine
