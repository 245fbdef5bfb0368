/*
 * Builds small control trees under root, lays them out and compares the resulting rects with
 * numbers worked out by hand. The container tests give a container and a size to places(), which
 * runs the pass and collects the rects of the children. The later tests call ui.lay_out()
 * themselves, because they change a text, the visibility or the window between two passes. Words
 * has a height that depends on its width and counts how often it is measured, so a test can see
 * that an untouched subtree was left alone.
 */
#include "fixture.h"

namespace engine {
namespace {

// Wraps as a text would: so many words of 10 x 10.
class Words : public Control {
public:
    explicit Words(int count) : _count(count) {}
    void set_count(int count) {
        _count = count;
        // The count is a plain field, so the layout has to be told that the height may differ now.
        relayout();
    }
    // Goes up with each call of content_height(); a test compares it before and after a pass.
    int measured = 0;

protected:
    float content_width() override { return 10; }
    float content_height(float width) override {
        ++measured;
        // At least one word stands in a line, which also keeps the division below from dividing by
        // zero when the width is under 10.
        int in_line = std::max(1, int(width / 10));
        // Rounds up to whole lines: 25 words at a width of 100 give (25 + 9) / 10 = 3 lines, so a
        // height of 30.
        return float((_count + in_line - 1) / in_line) * 10;
    }

private:
    int _count;
};

class Layout : public UiTest {
protected:
    // The places of the children, after the container got this size.
    std::vector<Rect> places(Control& container, Vec2 size) {
        // The size comes before the pass, because the children are placed within it.
        container.set_rect({0, 0, size.x, size.y});
        ui.lay_out();
        std::vector<Rect> found;
        for (Node* child : container.children()) {
            // The cast is unchecked, so the container may hold nothing but controls.
            found.push_back(static_cast<Control*>(child)->rect());
        }
        return found;
    }
    using Places = std::vector<Rect>;
};

// Room that is left after gaps and fixed lengths is split by shares. With {10, 1.25} and {30, 1}
// in 180, one share is 180 / 2.25 = 80, so the lengths are 100 and 80. With shares 1, 1, 2 in 150
// a part would be 37.5, but the second child needs 90; it gets that, and the other 60 are split as
// 20 and 40. A gap of -10 gives room back: 100 + 20 - 60 = 60 for the last.
TEST_F(Layout, rows_divide_what_is_left_by_shares) {
    struct Case {
        const char* what;
        std::vector<std::pair<float, float>> widths_and_shares;
        float gap, room;
        std::vector<float> expected;
    };
    const Case CASES[] = {
        {"no shares: least widths from the start", {{30, 0}, {50, 0}}, 10, 200, {30, 50}},
        {"shares are relations of the whole lengths", {{10, 1.25f}, {30, 1}}, 0, 180, {100, 80}},
        {"who needs more than the part gets it", {{0, 1}, {90, 1}, {0, 2}}, 0, 150, {20, 90, 40}},
        {"fixed ones and gaps go first", {{40, 0}, {0, 1}, {0, 1}}, 5, 150, {40, 50, 50}},
        {"too little room: nobody below the least width", {{80, 1}, {40, 1}}, 0, 60, {80, 40}},
        {"a negative gap overlaps", {{30, 0}, {30, 0}, {0, 1}}, -10, 100, {30, 30, 60}},
    };
    for (const Case& c : CASES) {
        SCOPED_TRACE(c.what);
        // Runs the same numbers as a Row and, with the axes swapped, as a Column.
        for (bool down : {false, true}) {
            // The cast gives both branches a common type, as a Row and a Column don't convert to
            // each other.
            Line& line = down ? static_cast<Line&>(root.add<Column>(c.gap)) : root.add<Row>(c.gap);
            for (auto [length, share] : c.widths_and_shares) {
                // Across the line a brick asks for 7, yet 20 is expected below: without a set fit
                // it fills that direction.
                line.add<Brick>(down ? 7 : length, down ? length : 7).set_share(share);
            }
            float at = 0;
            Places expected;
            for (float length : c.expected) {
                expected.push_back(down ? Rect{0, at, 20, length} : Rect{at, 0, length, 20});
                at += length + c.gap;
            }
            EXPECT_EQ(places(line, down ? Vec2{20, c.room} : Vec2{c.room, 20}), expected);
        }
    }
}

// The first two keep their 20, so the last, with the one share, owns 40 to 100 and is centred
// there at 40 + (60 - 20) / 2 = 60. Downwards, 10 in a height of 50 lands at 20 for the centre and
// at 40 for the end.
TEST_F(Layout, places_children_as_their_fit_says) {
    Row& row = root.add<Row>();
    row.add<Brick>(20, 10).set_fit(Fit::FILL, Fit::CENTRE);
    row.add<Brick>(20, 10).set_fit(Fit::FILL, Fit::END);
    Brick& last = row.add<Brick>(20, 10);
    last.set_share(1);
    last.set_fit(Fit::CENTRE, Fit::START);
    EXPECT_EQ(places(row, {100, 50}), (Places{{0, 20, 20, 10}, {20, 40, 20, 10}, {60, 0, 20, 10}}));
}

TEST_F(Layout, other_containers) {
    // Two columns with gaps of 6 across and 4 down. The widest and the tallest decide: 30 + 6 + 20
    // = 56 and 20 + 4 + 5 = 29.
    Grid& grid = root.add<Grid>(2, 6, 4);
    for (Vec2 size : {Vec2{10, 10}, {20, 20}, {30, 5}}) {
        grid.add<Brick>(size.x, size.y);
    }
    EXPECT_EQ(grid.least_size(), Vec2(56, 29));
    EXPECT_EQ(places(grid, {100, 100}), (Places{{0, 0, 30, 20}, {36, 0, 20, 20}, {0, 24, 30, 5}}));
    // A share of one child stretches its whole column to 100 - 6 - 20 = 74, so the second column
    // starts at 80.
    static_cast<Control*>(grid.children()[0])->set_share(1);
    EXPECT_EQ(places(grid, {100, 100})[1], (Rect{80, 0, 20, 20}));

    // Two of 40 take 86 with the gap, and a third would need 132, so it wraps. The gap counts
    // between lines too: 3 * 10 + 2 * 6 = 42.
    WrappingRow& wrapping = root.add<WrappingRow>(6);
    for (float width : {40, 40, 40, 95}) {
        wrapping.add<Brick>(width, 10);
    }
    EXPECT_EQ(wrapping.least_height(100), 42);
    EXPECT_EQ(places(wrapping, {100, 42}), (Places{{0, 0, 40, 10}, {46, 0, 40, 10}, {0, 16, 40, 10}, {0, 32, 95, 10}}));

    // Margins go left, top, right, bottom: 10 + 1 + 3 = 14 wide and 10 + 2 + 4 = 16 high.
    Panel& panel = root.add<Panel>(StyleBox{.margins = {1, 2, 3, 4}});
    panel.add<Brick>(10, 10);
    EXPECT_EQ(panel.least_size(), Vec2(14, 16));
    EXPECT_EQ(places(panel, {50, 50}), (Places{{1, 2, 46, 44}}));

    Centre& centre = root.add<Centre>();
    centre.add<Brick>(10, 20);
    EXPECT_EQ(places(centre, {50, 50}), (Places{{20, 15, 10, 20}}));

    // The 2 is width over height, so 100 of width allow 50 of height, centred at 25.
    Aspect& aspect = root.add<Aspect>(2);
    aspect.add<Brick>(1, 1);
    EXPECT_EQ(places(aspect, {100, 100}), (Places{{0, 25, 100, 50}}));
}

// The panel is 110 wide with margins of 5, so the text gets 100, ten words a line. 25 words make
// 30 + 2 + 10 + 10 = 52 of height; 41 words need five lines and make it 72. One pass has to carry
// that change up to the panel and down to the brick below the text.
TEST_F(Layout, is_right_in_the_frame_of_the_change_and_only_there) {
    auto& panel = root.add<Panel>(StyleBox{.margins = Margins::all(5)});
    panel.set_least_size({110, 0});
    auto& column = panel.add<Column>(2);
    auto& text = column.add<Words>(25);
    auto& below = column.add<Brick>(10, 10);
    // Stands in a column of its own, which the change of the text doesn't concern.
    auto& other = root.add<Column>().add<Words>(3);
    ui.lay_out();
    EXPECT_EQ(panel.size(), Vec2(110, 52));  // three lines of ten words
    EXPECT_EQ(below.position(), Vec2(0, 32));

    int before = other.measured;
    text.set_count(41);
    ui.lay_out();
    EXPECT_EQ(panel.size(), Vec2(110, 72));
    EXPECT_EQ(below.position(), Vec2(0, 52));
    EXPECT_EQ(other.measured, before);

    // A hidden child takes its gap along: 10 for the brick and 10 for the margins remain.
    text.hide();
    ui.lay_out();
    EXPECT_EQ(panel.size(), Vec2(110, 20));
    text.set_count(5);
    text.show();
    // Gives the new size at once, without a call of ui.lay_out(): 10 + 2 + 10 + 10 = 32.
    panel.shrink_to_content();
    EXPECT_EQ(panel.size(), Vec2(110, 32));
}

TEST_F(Layout, free_placement_follows_the_parent) {
    auto& strip = root.add<Brick>(10, 10);
    // Four fractions of the parent's size, then four offsets in the same order: left, top, right,
    // bottom. In a width of 1000 the strip runs from 500 - 320 = 180 to 500 + 320 = 820.
    strip.set_anchors({0.5f, 0, 0.5f, 0, -320, 0, 320, 70});
    auto& bottom = root.add<Brick>(10, 10);
    bottom.set_anchors({0, 1, 1, 1, 0, -90, 0, 0});
    auto& badge = root.add<Brick>(30, 10);
    badge.set_position({5, 6});
    auto& centred = root.add<Brick>(30, 10);
    centred.set_anchors(Anchors::fill());
    centred.set_fit(Fit::CENTRE, Fit::END);
    ui.lay_out();
    EXPECT_EQ(strip.rect(), (Rect{180, 0, 640, 70}));
    EXPECT_EQ(bottom.rect(), (Rect{0, 410, 1000, 90}));
    EXPECT_EQ(badge.rect(), (Rect{5, 6, 30, 10}));
    EXPECT_EQ(centred.rect(), (Rect{485, 490, 30, 10}));

    std::vector<std::string> order;
    // The window is announced before the children that are anchored to it, and a size set in this
    // handler holds after the same pass.
    ui.resized.connect(life, [&](Vec2 size) {
        order.push_back("window");
        badge.set_size(size / 10);
    });
    bottom.resized.connect(life, [&] { order.push_back("bottom"); });
    input(Resized{{500, 300}});
    ui.lay_out();
    EXPECT_EQ(bottom.rect(), (Rect{0, 210, 500, 90}));
    EXPECT_EQ(badge.rect(), (Rect{5, 6, 50, 30}));
    EXPECT_EQ(order, (std::vector<std::string>{"window", "bottom"}));
    // The size can't go below the least size of the brick, which is 30 x 10.
    badge.set_size({1, 1});
    EXPECT_EQ(badge.size(), Vec2(30, 10));
}

// Scales multiply on the way up, 0.5 * 2 = 1, and a scale works around the pivot. The button keeps
// a pivot in its middle, so it shrinks to 50 x 25 at (35, 22.5) inside the layer, which is (170,
// 45) on the screen. The point (165, 50) therefore belongs to the layer, though the unscaled
// button would cover it.
TEST_F(Layout, knows_where_things_are_on_the_screen) {
    auto& layer = root.add<Control>();
    layer.set_rect({100, 0, 400, 200});
    layer.set_pivot({0, 0});
    layer.set_scale(2);
    auto& button = layer.add<Control>();
    button.set_rect({10, 10, 100, 50});
    button.set_scale(0.5f);
    EXPECT_EQ(button.screen_rect(), (Rect{170, 45, 100, 50}));
    EXPECT_FLOAT_EQ(button.screen_scale(), 1);
    EXPECT_EQ(ui.at({175, 50}), &button);
    EXPECT_EQ(ui.at({165, 50}), &layer);
}

}  // namespace
}  // namespace engine
