/*
 * Checks how values snap to the steps of a range, and how a slider and a number box turn touches
 * and typing into such values. The tests play fingers, mouse clicks and text into the widgets,
 * then compare the value with what the changed event told. Values set by the program stay silent,
 * so the lists of heard numbers hold just what the player did.
 */
#include "engine/ui/slider.h"
#include "engine/ui/number_box.h"

#include "widgets.h"

#include <limits>

namespace engine {
namespace {

TEST(ValueRange, takes_the_nearest_step) {
    struct Case {
        ValueRange range;
        double given, fitted;
    };
    // NaN compares false with both ends of a range, so clamping alone could let it through; it has
    // to come out as the lower end.
    constexpr double NONE = std::numeric_limits<double>::quiet_NaN();
    for (const Case& c : {Case{{0, 100, 5}, 52.4, 50},
                          {{0, 100, 5}, 52.6, 55},
                          {{5, 95, 5}, 0, 5},
                          {{5, 95, 5}, 99, 95},
                          {{1, 10, 0.1}, 1.32, 1.3},
                          {{1, 10, 0.1}, 0.3 + 7.6, 7.9},
                          {{0, 1, 0}, 0.123, 0.123},
                          {{0, 10, 4}, 10, 10},
                          {{40, 400, 10}, 1e300, 400},
                          {{3, 1, 1}, 2, 3},
                          {{0, 9, 1}, NONE, 0}}) {
        // Doubles are compared exactly here: 0.3 + 7.6 gives 7.8999999999999995 and must come out
        // as the very double written 7.9. A step of 0 leaves 0.123 alone, and the end 10 stays
        // within reach though steps of 4 miss it.
        EXPECT_EQ(c.range.fitted(c.given), c.fitted) << c.given;
    }
}

class SliderTest : public WidgetTest {
protected:
    void listen(Slider& slider) {
        slider.changed.connect([this](double value) { heard.push_back(value); });
    }
    std::vector<double> heard;
};

TEST_F(SliderTest, tells_every_step_of_a_drag_once) {
    auto& slider = root.add<Slider>(ValueRange{0, 100, 25}, 0);
    // The knob's middle runs from x 112 to 512, so one step of 25 is 100 pixels.
    slider.set_rect({100, 100, 424, 30});
    listen(slider);
    slider.set_value(60);
    EXPECT_EQ(slider.value(), 50);
    slider.set_value(0);
    EXPECT_TRUE(heard.empty());

    // Ten moves of 78.8 pixels: the second and third, at x 269.6 and 348.4, both fit to 50, which
    // is told once. Past 512 the value stays 100.
    swipe({112, 115}, {900, 200});
    EXPECT_THAT(heard, testing::ElementsAre(25, 50, 75, 100));
    heard.clear();
    tap({313, 110});
    EXPECT_THAT(heard, testing::ElementsAre(50));
    // Whoever touches the knob beside its middle doesn't move it.
    tap({322, 110});
    // The press alone sets the value; the check comes before the release.
    input(MouseClick{MouseButton::LEFT, true, {112, 115}});
    EXPECT_THAT(heard, testing::ElementsAre(50, 0));
    input(MouseClick{MouseButton::LEFT, false, {112, 115}});
    slider.set_disabled(true);
    tap({313, 110});
    EXPECT_EQ(slider.value(), 0);
}

TEST_F(SliderTest, leaves_fingers_that_go_down_to_the_list) {
    auto& list = root.add<ScrollArea>();
    list.set_rect({0, 0, 300, 100});
    auto& rows = list.add<Column>();
    auto& slider = rows.add<Slider>(ValueRange{0, 100, 1}, 0);
    rows.add<Brick>(10, 500);
    listen(slider);
    frame();
    // 60 up against 10 across belongs to the list; 60 across against 30 down, further below,
    // belongs to the slider.
    swipe({150, 10}, {160, -50});
    EXPECT_GT(list.offset().y, 0);
    EXPECT_TRUE(heard.empty());
    // A list still rolling from the swipe would carry the slider away from under the next one.
    list.stop();
    list.set_offset({});
    swipe({150, 10}, {210, 40});
    EXPECT_EQ(list.offset().y, 0);
    EXPECT_FALSE(heard.empty());
}

TEST_F(SliderTest, number_boxes_step_and_can_be_typed_into) {
    auto& box = root.add<NumberBox>(ValueRange{1, 10, 0.1}, 1.5);
    box.set_rect({100, 100, 200, 44});
    std::vector<double> numbers;
    box.changed.connect([&](double value) { numbers.push_back(value); });
    box.set_value(1.7);
    frame();
    auto& less = static_cast<Control&>(*box.children().front());
    auto& more = static_cast<Control&>(*box.children().back());
    tap(more);
    tap(less);
    tap(less);
    EXPECT_THAT(numbers, testing::ElementsAre(1.8, 1.7, 1.6));

    // A finger that stays goes on stepping, and lifting it is no further step.
    press(more.screen_rect().centre());
    pass(1);
    double reached = box.value();
    release();
    EXPECT_GT(reached, 2);
    EXPECT_EQ(box.value(), reached);

    TextField& field = *box.first<TextField>();
    tap(field);
    field.select_all();
    input(TypedText{"25,000"});
    // The value is held within the range at once, but the text stays as typed until the focus
    // leaves.
    EXPECT_EQ(box.value(), 10);
    EXPECT_EQ(field.text(), "25,000");
    field.release_focus();
    EXPECT_EQ(field.text(), "10");
    tap(field);
    field.select_all();
    press_key(Key::BACKSPACE);
    EXPECT_EQ(box.value(), 10);

    input(TypedText{"2."});
    box.free();
    auto& next = root.add<NumberBox>(ValueRange{1, 10, 0.1}, 2);
    next.set_rect({100, 100, 200, 44});
    frame();
    input(TypedText{"5"});
    EXPECT_EQ(next.first<TextField>()->text(), "2.5") << "made anew, it doesn't finish what is being typed";
    EXPECT_EQ(next.value(), 2.5);
}

}  // namespace
}  // namespace engine
