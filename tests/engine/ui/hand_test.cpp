#include "engine/ui/hand.h"

#include "fixture.h"

namespace engine {
namespace {

class Sign : public Brick {
public:
    explicit Sign(std::string text) : Brick(100, 20), _text(std::move(text)) { set_pointer_mode(PointerMode::IGNORE); }
    std::string_view shown_text() const override { return _text; }

private:
    std::string _text;
};

class HandTest : public UiTest {
protected:
    HandTest() {
        hand.failed.connect([this](const std::string& why) { failure = why; });
        hand.patience = 1;
    }
    // Lets a flow run to its end, and hands over the input of each frame.
    void run(Task<> task) {
        bool done = false;
        life.start([](Task<> steps, bool& end) -> Task<> {
            co_await steps;
            end = true;
        }(std::move(task), done));
        for (int i = 0; i < 200 && !done; ++i) {
            for (InputEvent::What& what : std::exchange(queue, {})) {
                input(std::move(what));
            }
            frame();
        }
        EXPECT_TRUE(done);
    }

    std::vector<InputEvent::What> queue;
    Hand hand{[this](InputEvent::What what) { queue.push_back(std::move(what)); }};
    std::string failure;
};

TEST_F(HandTest, presses_what_a_player_could_press) {
    Knob& button = root.add<Knob>("buy");
    button.add<Sign>("ซื้อ");
    run(hand.press("ซื้อ"));
    run(hand.press("buy"));
    EXPECT_EQ(button.clicks, 2);

    // It waits for what comes later.
    button.hide();
    after(0.3, [&] { button.show(); });
    run(hand.press("buy"));
    EXPECT_EQ(button.clicks, 3);
    EXPECT_FALSE(hand.has_failed());
}

TEST_F(HandTest, says_what_is_in_the_way_and_stops) {
    Knob& button = root.add<Knob>("buy");
    auto& veil = root.add<Panel>();
    veil.name = "veil";
    veil.set_anchors(Anchors::fill());
    run(hand.press("buy"));
    EXPECT_EQ(failure, "\"buy\" is covered by Panel \"veil\"");
    veil.free();
    run(hand.press("buy"));
    EXPECT_EQ(button.clicks, 0);

    Hand second([](InputEvent::What) {});
    second.patience = 0.1;
    second.failed.connect([this](const std::string& why) { failure = why; });
    run(second.see("ขาย"));
    EXPECT_EQ(failure, "\"ขาย\" never came");
}

TEST_F(HandTest, finds_what_a_list_holds_out_of_view) {
    auto& list = root.add<ScrollArea>();
    list.set_rect({0, 0, 200, 100});
    auto& rows = list.add<Column>();
    for (int i = 0; i < 10; ++i) {
        rows.add<Knob>("row " + std::to_string(i));
    }
    run(hand.press("row 9"));
    EXPECT_EQ(dynamic_cast<Knob&>(*rows.find("row 9")).clicks, 1);
    run(hand.press("row 0"));
    EXPECT_EQ(dynamic_cast<Knob&>(*rows.find("row 0")).clicks, 1);
}

TEST_F(HandTest, drags_and_reads) {
    auto& list = root.add<ScrollArea>();
    list.name = "list";
    list.set_rect({0, 0, 200, 100});
    auto& rows = list.add<Column>();
    for (int i = 0; i < 10; ++i) {
        rows.add<Sign>("row " + std::to_string(i));
    }
    EXPECT_EQ(Hand::screen_text(), "row 0\nrow 1\nrow 2\nrow 3\nrow 4\n");
    run(hand.drag("list", {0, -60}, 0.5));
    EXPECT_GT(list.offset().y, 40);
    pass(3);
    EXPECT_EQ(Hand::find("row 0"), nullptr);
}

}  // namespace
}  // namespace engine
