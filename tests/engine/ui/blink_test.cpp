// What has stood there for less than a blink takes no press.
#include "engine/ui/button.h"
#include "fixture.h"

namespace engine {
namespace {

struct BlinkTest : UiTest {
    std::string pressed;
    Button& add(std::string text, Rect rect) {
        auto& button = root.add<Button>(text);
        button.set_rect(rect);
        button.pressed.connect([this, text] { pressed += text; });
        return button;
    }
    std::string tap_at(Vec2 place) {
        tap(place);
        return std::exchange(pressed, "");
    }
    static constexpr Vec2 HERE{150, 120};
    static constexpr Rect PLACE{100, 100, 100, 50};
};

TEST_F(BlinkTest, whatever_brings_something_there) {
    Button& a = add("a", PLACE);
    pass(1);
    EXPECT_EQ(tap_at(HERE), "a");
    Button& b = add("b", PLACE);  // covers it
    pass(0.2);
    EXPECT_EQ(tap_at(HERE), "");
    pass(0.2);
    EXPECT_EQ(tap_at(HERE), "b");
    pass(1);
    b.hide();
    pass(0.2);
    EXPECT_EQ(tap_at(HERE), "") << "uncovered";
    pass(0.2);
    EXPECT_EQ(tap_at(HERE), "a");
    b.show();
    b.set_position({400, 100});
    pass(1);
    b.set_position({100, 100});
    pass(0.2);
    EXPECT_EQ(tap_at(HERE), "") << "moved";
    b.free();
    pass(1);
    a.free();
    add("a", PLACE);
    pass(0.02);
    EXPECT_EQ(tap_at(HERE), "a") << "built anew, it is the same";
}

TEST_F(BlinkTest, who_opens_something_himself_may_press_elsewhere_in_it_at_once) {
    add("open", PLACE).pressed.connect([this] {
        auto& window = root.add<Control>();
        window.set_pointer_mode(PointerMode::STOP);
        window.set_rect({0, 0, 1000, 500});
        for (float x : {100.f, 400.f}) {
            auto& button = window.add<Button>(x < 200 ? "here" : "there");
            button.set_rect({x, 100, 100, 50});
            button.pressed.connect([this, text = button.text()] { pressed += text; });
        }
    });
    pass(1);
    tap(HERE);
    pass(0.1);
    pressed.clear();
    EXPECT_EQ(tap_at(HERE), "") << "the second of two quick taps";
    EXPECT_EQ(tap_at({450, 120}), "there");
    pass(0.4);
    EXPECT_EQ(tap_at(HERE), "here");
}

TEST_F(BlinkTest, who_scrolls_presses_at_once) {
    auto& list = root.add<ScrollArea>();
    list.set_rect({0, 0, 300, 200});
    auto& rows = list.add<Column>(0);
    for (int i = 0; i < 40; ++i) {
        auto& row = rows.add<Button>(std::string(1, char('a' + i % 26)));
        row.set_least_size({0, 40});
        row.pressed.connect([this, text = row.text()] { pressed += text; });
    }
    pass(1);
    press({50, 180});
    for (int i = 0; i < 15; ++i) {
        drag({50, 180 - float(i) * 10});
        frame();
    }
    pass(0.2);  // the finger rests, so the list doesn't glide
    release();
    frame();
    EXPECT_NE(tap_at({50, 100}), "");

    pass(1);
    Vec2 bar{296, 200 * list.offset().y / (list.most_offset().y + 200) + 3};
    input(MouseClick{MouseButton::LEFT, true, bar});
    input(MouseMotion{bar + Vec2{0, 50}, {0, 50}, bit(MouseButton::LEFT)});
    frame();
    input(MouseClick{MouseButton::LEFT, false, bar + Vec2{0, 50}});
    EXPECT_GT(list.offset().y, 500) << "the mouse draws the mark at its edge";
    EXPECT_NE(tap_at({50, 100}), "");
    input(MouseMotion{{990, 490}, {}});

    list.fling({0, 7000});
    pass(0.5);
    ASSERT_EQ(list.offset(), list.most_offset());
    list.set_offset(list.most_offset() - Vec2{0, 300});
    list.fling({0, 7000});
    pass(0.1);
    ASSERT_EQ(list.velocity(), Vec2());
    EXPECT_EQ(tap_at({50, 100}), "") << "it flew, and the finger came to stop it";
    pass(0.4);
    EXPECT_NE(tap_at({50, 100}), "");
}

TEST_F(BlinkTest, two_quick_presses_are_a_double_tap_and_hammering_is_none) {
    Button& button = add("a", PLACE);
    std::string heard;
    button.pressed.connect([&] { heard += ui.taps_twice() ? 'D' : '1'; });
    auto tap_after = [&](double rest, Vec2 place = HERE) {
        pass(rest);
        tap(place);
    };
    tap_after(1);
    tap_after(0.2);
    tap_after(0.2);
    tap_after(0.2);
    EXPECT_EQ(std::exchange(heard, ""), "1D11");
    tap_after(0.5);
    tap_after(0.2, HERE + Vec2{40, 0});
    EXPECT_EQ(std::exchange(heard, ""), "11") << "in two places";
    tap_after(0.5);
    tap_after(0.5);
    EXPECT_EQ(std::exchange(heard, ""), "11") << "slowly";
    button.hide();
    pass(1);
    button.show();
    tap_after(0.3);
    tap_after(0.1);
    tap_after(0.1);
    EXPECT_EQ(heard, "11") << "the first of them did nothing";
}

}  // namespace
}  // namespace engine
