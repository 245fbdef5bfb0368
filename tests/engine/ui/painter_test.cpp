/*
 * Renders control trees into a headless window, reads the picture back and compares single pixels.
 * The fixture opens the window once for the suite; show() runs a frame, draws and captures, and
 * at() reads from the picture of the last show(), so it has to come after one. Paint counts its
 * draw() calls, which tells a picture that was put together from earlier painting from one that
 * was painted afresh.
 */
#include "engine/os/window.h"
#include "engine/render/graphics.h"
#include "engine/ui/progress_bar.h"

#include "fixture.h"

#include <cstdlib>
#include <fstream>

namespace engine {
namespace {

constexpr Color RED{1, 0, 0, 1}, GREEN{0, 1, 0, 1}, BLACK{0, 0, 0, 1};

// One colour, and how often it was painted.
class Paint : public Control {
public:
    Paint(Rect rect, Color color) : _color(color) { set_rect(rect); }
    int painted_times = 0;

protected:
    void draw(Canvas& canvas) override {
        // Counts paintings, not pictures: a control that is shown again unchanged doesn't come
        // through here.
        ++painted_times;
        canvas.fill({0, 0, size().x, size().y}, _color);
    }

private:
    Color _color;
};

class PainterTest : public UiTest {
protected:
    static void SetUpTestSuite() {
        // Being static, the window is opened once and lives until the program ends.
        static const std::unique_ptr<Window> WINDOW = Window::open({.title = "test", .headless = true});
        // Leaves before graphics are started when there is no window to start them on.
        ASSERT_TRUE(WINDOW);
        start_graphics();
    }
    const Image& show() {
        // The frame comes first, so that layout and updates are done before anything is drawn.
        frame();
        prepare_graphics();
        begin_screen({1000, 500}, true, BLACK);
        ui.draw();
        // The next call overwrites this picture, and with it what the returned reference shows.
        picture = capture_screen();
        return picture;
    }
    Color at(int x, int y) {
        const uint8_t* p = picture.at(x, y);
        // Alpha is set to 1, so comparisons concern red, green and blue alone.
        return {float(p[0]) / 255, float(p[1]) / 255, float(p[2]) / 255, 1};
    }
    Image picture;
};

// At (100, 100) with scale 2 the layer covers x from 100 to 500. Its child covers 100 to 300, and
// the grandchild starts at 200 and would reach 1000, but the layer clips it at 500.
TEST_F(PainterTest, draws_in_tree_order_with_all_that_lies_above) {
    auto& layer = root.add<Control>();
    layer.set_rect({100, 100, 200, 100});
    layer.set_pivot({0, 0});
    layer.set_scale(2);
    layer.set_clips(true);
    auto& back = layer.add<Paint>(Rect{0, 0, 100, 50}, RED);
    auto& front = back.add<Paint>(Rect{50, 0, 400, 50}, GREEN);
    show();
    EXPECT_EQ(at(99, 150), BLACK);
    EXPECT_EQ(at(110, 150), RED);
    EXPECT_EQ(at(210, 150), GREEN);
    EXPECT_EQ(at(499, 150), GREEN);
    EXPECT_EQ(at(501, 150), BLACK);  // cut

    // 0.2 is 51 / 255, so it survives the eight bits of a channel. The front is made fully
    // transparent, so the tinted back shows where green was.
    back.set_own_tint({0.2f, 0, 0, 1});
    front.set_tint({1, 1, 1, 0});
    show();
    EXPECT_EQ(at(110, 150), (Color{0.2f, 0, 0, 1}));
    EXPECT_EQ(at(210, 150), (Color{0.2f, 0, 0, 1}));
}

TEST_F(PainterTest, bars_have_the_colour_that_they_were_given) {
    auto& bar = root.add<ProgressBar>();
    bar.set_rect({0, 0, 100, 20});
    bar.set_value(0.5);
    // The second colour shows that a new box replaces what was painted for the first one. At half
    // the value the fill ends at x = 50, between the two pixels.
    for (Color color : {RED, GREEN}) {
        bar.set_boxes({}, {.fill = color});
        show();
        EXPECT_EQ(at(25, 10), color);
        EXPECT_EQ(at(75, 10), BLACK);
    }
}

TEST_F(PainterTest, paints_only_what_changed) {
    auto &a = root.add<Paint>(Rect{0, 0, 10, 10}, RED), &b = root.add<Paint>(Rect{20, 0, 10, 10}, GREEN);
    show();
    // Moving and tinting reuse the painting, so this one stays at 1, while redraw() forces a
    // second painting of the other.
    a.set_position({0, 50});
    a.set_tint({1, 1, 1, 0.5f});
    b.redraw();
    show();
    EXPECT_EQ(a.painted_times, 1);
    EXPECT_EQ(b.painted_times, 2);
    // A new size does need new painting; the pixel at y = 15 lies beyond the old height of 10.
    b.set_size({10, 20});
    show();
    EXPECT_EQ(b.painted_times, 3);
    EXPECT_EQ(at(25, 15), GREEN);

    // While it grows it is left as it is; where it comes to rest it is made sharp.
    for (float scale : {1.2f, 1.4f, 1.6f}) {
        a.set_scale(scale);
        show();
    }
    EXPECT_EQ(a.painted_times, 1);
    // With the scale unchanged over these pictures, it is painted once more, and not once per
    // picture.
    show();
    show();
    show();
    EXPECT_EQ(a.painted_times, 2);
}

// 20 rows of 50 lie in an area 100 high, so two are in sight. At the end these are rows 18 and 19,
// and the even one on top is green. The paints are 50 wide, which leaves x = 98 free for the mark.
TEST_F(PainterTest, spends_nothing_on_rows_that_are_out_of_sight) {
    auto& list = root.add<ScrollArea>();
    list.set_rect({0, 0, 100, 100});
    auto& rows = list.add<Column>();
    std::vector<Paint*> paints;
    for (int i = 0; i < 20; ++i) {
        auto& row = rows.add<Row>();
        paints.push_back(&row.add<Paint>(Rect{}, i % 2 ? RED : GREEN));
        paints.back()->set_least_size({50, 50});
    }
    show();
    EXPECT_EQ(at(25, 25), GREEN);
    EXPECT_EQ(at(25, 75), RED);
    EXPECT_EQ(at(25, 125), BLACK);
    EXPECT_EQ(paints[19]->painted_times, 0);
    list.scroll_to_end();
    show();
    EXPECT_EQ(paints[19]->painted_times, 1);
    EXPECT_EQ(at(25, 25), GREEN);
    EXPECT_NE(at(98, 95), BLACK);  // the mark that tells where one is
    EXPECT_EQ(at(98, 5), BLACK);
}

}  // namespace
}  // namespace engine
