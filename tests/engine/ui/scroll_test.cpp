/*
 * Moves a list by finger, by wheel and by program and checks offset, velocity and clicks. The
 * fixture builds a window with a vertical list, whose first row is a strip that scrolls sideways.
 * press_at() sets the place of the finger, and drag_by() moves it on from there, one frame per
 * step, so the velocity follows from the way per frame. build() can be called again in the middle
 * of a gesture; list and strip then point to the new areas, which take over from the old ones of
 * the same name.
 */
#include "fixture.h"

namespace engine {
namespace {

// A list of 300 x 200 with 20 buttons of 300 x 50, and a strip of 10 tabs on top that moves sideways.
class Scrolling : public UiTest {
protected:
    Scrolling() {
        build();
        // Lays everything out once, so that the first press of a test finds the rows in their
        // places.
        frame();
    }

    void build() {
        if (window) {
            window->free();
        }
        window = &root.add<Control>();
        window->set_rect({0, 0, 300, 200});
        // Scaling then starts at the top left corner, so a place in the window times the scale is
        // the place on the screen.
        window->set_pivot({0, 0});
        list = &window->add<ScrollArea>();
        list->name = "list";
        list->set_anchors(Anchors::fill());
        auto& rows = list->add<Column>();
        strip = &rows.add<ScrollArea>(ScrollArea::ACROSS);
        strip->name = "strip";
        auto& tabs = strip->add<Row>();
        for (int i = 0; i < 10; ++i) {
            tabs.add<Knob>("tab", 100.f, 50.f);
        }
        for (int i = 0; i < 20; ++i) {
            rows.add<Knob>("row " + std::to_string(i), 300.f, 50.f).clicked.connect(life, [this] { ++clicks; });
        }
    }
    // Moves in steps of one frame each.
    void drag_by(Vec2 by, int frames) {
        for (int i = 0; i < frames; ++i) {
            // Time has to pass before the step, otherwise all steps would fall into one moment and
            // give no speed.
            frame();
            at = at + by / float(frames);
            drag(at);
        }
    }
    void press_at(Vec2 place) { press(at = place); }

    Ref<Control> window;
    Ref<ScrollArea> list, strip;
    int clicks = 0;
    Vec2 at;
};

TEST_F(Scrolling, a_drag_counts_beyond_the_slop_at_any_scale) {
    int began = 0, ended = 0;
    list->began.connect(life, [&] { ++began; });
    list->ended.connect(life, [&] { ++ended; });
    for (float scale : {1.f, 2.f}) {
        SCOPED_TRACE(scale);
        window->set_scale(scale);
        began = ended = clicks = 0;
        // Scaled along with the window, so the finger meets the same row both times.
        press_at(Vec2{50, 170} * scale);
        // 7 is still a tap and 9 below is a drag, measured in units of the list: at scale 2 these
        // are 14 and 18 on the screen.
        drag_by({0, -7 * scale}, 1);
        release();
        EXPECT_EQ(clicks, 1);
        EXPECT_EQ(list->offset(), Vec2());
        EXPECT_EQ(began, 0);

        press_at(Vec2{50, 170} * scale);
        drag_by({0, -9 * scale}, 1);
        EXPECT_EQ(list->offset(), Vec2());  // the step that crossed it is not applied
        EXPECT_EQ(began, 1);
        // The sideways part is dropped, and 40 on the screen at scale 2 move the list by 20.
        drag_by({30, -20 * scale}, 4);
        EXPECT_EQ(list->offset(), Vec2(0, 20));
        pass(0.1);
        release();
        EXPECT_EQ(ended, 1);
        EXPECT_EQ(clicks, 1);
        EXPECT_EQ(list->velocity(), Vec2());  // the finger had come to rest
        list->set_offset({});
    }
}

TEST_F(Scrolling, the_direction_of_a_drag_picks_the_area) {
    press_at({150, 25});
    // Ten to the left per step: the first step crosses the slop and is lost, the other five move
    // the strip by 50. The 5 downwards don't reach the list.
    drag_by({-60, 5}, 6);
    EXPECT_EQ(strip->offset(), Vec2(50, 0));
    EXPECT_EQ(list->offset(), Vec2());
    pass(0.1);
    release();
    press_at({150, 25});
    drag_by({5, -60}, 6);
    EXPECT_EQ(list->offset(), Vec2(0, 50));
    EXPECT_EQ(strip->offset(), Vec2(50, 0));
    pass(0.1);
    release();

    // Nothing can move sideways here: the gesture is over, and clicks nothing.
    press_at({50, 150});
    drag_by({60, 0}, 3);
    // Turning to a direction that could scroll doesn't revive the gesture.
    drag_by({0, -60}, 3);
    release();
    EXPECT_EQ(list->offset(), Vec2(0, 50));
    EXPECT_EQ(clicks, 0);
}

TEST_F(Scrolling, an_area_whose_content_fits_leaves_the_drag_to_the_outer_one) {
    auto& inner = list->children()[0]->add<ScrollArea>();
    inner.add<Knob>("", 300.f, 100.f);
    // The content is 100 high, less than the most height, so the area takes 100 and has nothing to
    // scroll.
    inner.set_most_height(150);
    inner.move_to(0);
    frame();
    EXPECT_EQ(inner.size().y, 100);
    press_at({50, 50});
    drag_by({0, -30}, 3);
    EXPECT_EQ(list->offset(), Vec2(0, 20));
    EXPECT_EQ(inner.offset(), Vec2());
}

TEST_F(Scrolling, a_flick_glides_and_comes_to_rest) {
    auto flick = [&](float speed) {
        press_at({50, 180});
        // A frame is 1/64 of a second: a speed of 1024 means 16 per frame, 128 over the eight.
        drag_by({0, -speed / 64 * 8}, 8);
        release();
    };
    flick(1024);
    EXPECT_NEAR(list->velocity().y, 1024, 1);
    float start = list->offset().y;
    pass(1);
    // 0.135 is about e^-2, so the speed falls as e^(-2t). The whole way is then 1024 / 2 = 512,
    // which the check of the offset below allows for.
    EXPECT_NEAR(list->velocity().y, 1024 * 0.135, 5);
    pass(1.5);
    EXPECT_EQ(list->velocity(), Vec2());
    EXPECT_FALSE(list->updating());
    EXPECT_NEAR(list->offset().y - start, 510, 15);

    list->set_offset({});
    // Moves less than 4 in all, within the slop, so it isn't a drag and leaves no velocity.
    flick(30);
    EXPECT_EQ(list->velocity(), Vec2());
    // The list can't move sideways, so x is dropped, and y is cut to the highest speed.
    list->fling({500, 90000});
    EXPECT_EQ(list->velocity().x, 0);
    EXPECT_FLOAT_EQ(list->velocity().y, 7000);
    // At 7000 the glide would cover about 1150 in this time, more than the 850 there are.
    pass(0.2);
    EXPECT_EQ(list->offset(), list->most_offset());  // stops at the end, without a bounce
    EXPECT_EQ(list->velocity(), Vec2());
}

TEST_F(Scrolling, a_tap_on_a_fast_list_only_stops_it) {
    list->fling({0, 500});
    frame();
    tap({50, 150});
    EXPECT_EQ(clicks, 0);
    EXPECT_EQ(list->velocity(), Vec2());
    float offset = list->offset().y;
    pass(0.1);
    EXPECT_EQ(list->offset().y, offset);

    list->fling({0, 500});
    frame();
    offset = list->offset().y;
    press_at({50, 150});
    drag_by({0, -60}, 3);
    // 60 in three steps, less the 20 of the first one.
    EXPECT_EQ(list->offset().y, offset + 40) << "whoever swipes again moves on";
    release();
    EXPECT_EQ(clicks, 0);
    list->stop();

    list->fling({0, 50});
    // About 50 * e^-0.24 = 39 is left: still moving, but slow enough that a tap both stops the
    // list and clicks.
    pass(0.12);
    ASSERT_LT(list->velocity().y, 60);
    ASSERT_GT(list->velocity().y, 12);
    tap({50, 150});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(list->velocity(), Vec2());
}

TEST_F(Scrolling, goes_on_when_the_window_is_built_anew) {
    press_at({50, 150});
    drag_by({0, -40}, 4);
    float before = list->offset().y;
    defer([&] { build(); });
    // The first frame of the drag runs the rebuild. The new list goes on with the same drag, so
    // all 40 count and no step is lost to the slop again.
    drag_by({0, -40}, 4);
    EXPECT_EQ(list->offset().y, before + 40);
    defer([&] { build(); });
    drag_by({0, -40}, 4);
    release();
    EXPECT_GT(list->velocity().y, 300);
    Vec2 velocity = list->velocity();
    build();
    frame();
    frame();
    // Two frames of gliding take about 6 percent, so the speed was handed over and not started
    // anew.
    EXPECT_GT(list->velocity().y, velocity.y * 0.9);
    EXPECT_GT(list->offset().y, before + 80);
    EXPECT_EQ(clicks, 0);

    // Also when that happens twice before anybody has looked.
    list->stop();
    before = list->offset().y;
    build();
    // The list in the middle hasn't been through a frame when it is freed, and still has to hand
    // on the offset.
    build();
    frame();
    EXPECT_EQ(list->offset().y, before);

    // A press that a rebuild came between still presses, and the next finger finds no leftovers.
    list->stop();
    press_at({50, 150});
    defer([&] { build(); });
    frame();
    release();
    EXPECT_EQ(clicks, 1);
    before = list->offset().y;
    press_at({50, 150});
    drag_by({0, -30}, 3);
    // One step is lost to the slop again, so this press began afresh.
    EXPECT_EQ(list->offset().y, before + 20);
}

TEST_F(Scrolling, wheel_and_program_move_it_too) {
    input(MouseClick{MouseButton::WHEEL_DOWN, true, {50, 150}});
    input(MouseClick{MouseButton::WHEEL_DOWN, false, {50, 150}});
    EXPECT_EQ(list->offset(), Vec2(0, 60));
    list->scroll_to_end();
    EXPECT_EQ(list->offset(), list->most_offset());
    // The strip and 20 rows are 21 * 50 = 1050 high, less the 200 in sight.
    EXPECT_EQ(list->most_offset(), Vec2(0, 850));
    Node& rows = *list->children()[0];
    // Child 0 is the strip, so child 3 starts at 150. Coming from below, the list moves just until
    // its top is in sight.
    list->reveal(static_cast<Control&>(*rows.children()[3]));
    EXPECT_EQ(list->offset(), Vec2(0, 150));
    // Child 9 ends at 500, so its bottom edge decides this time: 500 - 200 = 300.
    list->reveal(static_cast<Control&>(*rows.children()[9]));
    EXPECT_EQ(list->offset(), Vec2(0, 300));

    // A log that grows stays at its end until the player moves away.
    list->set_follows_end(true);
    list->scroll_to_end();
    rows.add<Knob>("", 10.f, 50.f);
    frame();
    EXPECT_EQ(list->offset(), Vec2(0, 900));
    // Away from the end, the next row must not pull the list down.
    list->set_offset({0, 100});
    rows.add<Knob>("", 10.f, 50.f);
    frame();
    EXPECT_EQ(list->offset(), Vec2(0, 100));
    // Without content there is nothing to scroll, so the offset falls back to zero.
    rows.free_children();
    frame();
    EXPECT_EQ(list->offset(), Vec2());
}

}  // namespace
}  // namespace engine
