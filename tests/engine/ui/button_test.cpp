#include "engine/ui/button.h"
#include "engine/ui/check_box.h"
#include "engine/ui/switch.h"

#include "widgets.h"

namespace engine {
namespace {

class ButtonTest : public WidgetTest {
protected:
    Button& add_button(Rect rect) {
        auto& button = root.add<Button>("ซื้อ");
        button.set_rect(rect);
        button.pressed.connect([this] { ++presses; });
        return button;
    }
    int presses = 0;
};

TEST_F(ButtonTest, counts_where_the_finger_is_lifted) {
    Button& button = add_button({100, 100, 100, 50});
    tap({150, 120});
    EXPECT_EQ(presses, 1);

    press({150, 120});
    EXPECT_TRUE(button.held());
    drag({150, 300});
    EXPECT_FALSE(button.held());
    release();
    EXPECT_EQ(presses, 1);

    press({150, 120});
    drag({150, 300});
    drag({160, 130});
    EXPECT_TRUE(button.held());
    release();
    EXPECT_EQ(presses, 2);

    press({150, 120});
    button.set_disabled(true);
    release();
    tap({150, 120});
    button.press();
    EXPECT_EQ(presses, 2);
    EXPECT_FALSE(button.held());
    button.set_disabled(false);
    button.press();
    EXPECT_EQ(presses, 3);
}

TEST_F(ButtonTest, may_free_its_window_at_every_moment) {
    for (int moment = 0; moment < 3; ++moment) {
        auto& window = root.add<Control>();
        window.set_rect({0, 0, 400, 400});
        auto& button = window.add<Button>("ปิด");
        button.set_rect({100, 100, 100, 50});
        button.pressed.connect([this] { ++presses; });
        Event<>* moments[] = {&button.went_down, &button.went_up, &button.pressed};
        moments[moment]->connect([&window] { window.free(); });
        see({150, 120});
        tap({150, 120});
        frame();
        EXPECT_TRUE(root.children().empty());
    }
    EXPECT_EQ(presses, 1);
}

TEST_F(ButtonTest, a_press_goes_over_to_the_button_of_a_rebuilt_window) {
    add_button({100, 100, 100, 50});
    press({150, 120});
    frame();
    root.free_children();
    Button& heir = add_button({100, 100, 100, 50});
    frame();
    EXPECT_TRUE(heir.held());
    release();
    EXPECT_EQ(presses, 1);
}

TEST_F(ButtonTest, grows_with_its_text_and_what_lies_on_it) {
    auto& row = root.add<Row>();
    auto& small = row.add<Button>("ก");
    auto& big = row.add<Button>("กระเป๋าเต็ม ต้องการขยายหรือไม่");
    auto& wrapped = row.add<Button>("กระเป๋าเต็ม ต้องการขยายหรือไม่");
    wrapped.set_wrap(true);
    wrapped.set_least_size({120, 0});
    auto& loaded = row.add<Button>();
    loaded.add<Brick>(200, 60);
    frame();
    EXPECT_GT(big.size().x, small.size().x + 100);
    EXPECT_EQ(wrapped.size().x, 120);
    EXPECT_GT(wrapped.least_size().y, small.least_size().y * 1.5f);
    EXPECT_EQ(loaded.least_size(), (Vec2{200, 60} + Vec2{28, 18}));
}

TEST_F(ButtonTest, toggles_tell_what_the_player_did_and_let_lists_scroll) {
    auto& list = root.add<ScrollArea>();
    list.set_rect({0, 0, 300, 100});
    auto& rows = list.add<Column>();
    auto& sound = rows.add<Switch>(true);
    auto& save = rows.add<CheckBox>("จำชื่อผู้ใช้");
    rows.add<Brick>(10, 500);
    std::vector<std::string> heard;
    sound.changed.connect([&](bool on) { heard.push_back(on ? "sound" : "silence"); });
    save.changed.connect([&](bool on) { heard.push_back(on ? "save" : "forget"); });

    sound.set_on(false);
    sound.set_on(true);
    EXPECT_TRUE(heard.empty());
    tap(sound);
    tap(save);
    EXPECT_THAT(heard, testing::ElementsAre("silence", "save"));

    for (Control* toggle : {static_cast<Control*>(&sound), static_cast<Control*>(&save)}) {
        Vec2 at = toggle->screen_rect().centre();
        swipe(at, at - Vec2{0, 40});
        EXPECT_GT(list.offset().y, 0);
        list.stop();
        list.set_offset({});
    }
    EXPECT_EQ(heard.size(), 2u);
    EXPECT_FALSE(sound.on());
    EXPECT_TRUE(save.on());
}

}  // namespace
}  // namespace engine
