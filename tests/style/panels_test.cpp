/*
 * Drives the item grid and the handle of movable panels with simulated fingers, frames and passing
 * time. Taps are collected through the grid's signals, and their order shows how single, double
 * and ignored taps are told apart. Changes of layout are mostly checked after frame(), and pass()
 * sets the gaps between taps. The panel test also reads and writes vkh.json in a folder of its
 * own.
 */
#include "../engine/ui/fixture.h"
#include "engine/files/json_files.h"
#include "engine/ui/button.h"
#include "engine/ui/rich_label.h"
#include "items/item_grid.h"
#include "items/vkh.h"

#include <filesystem>

namespace velkor {
namespace {

using testing::ElementsAre;

class PanelsTest : public UiTest {};

TEST_F(PanelsTest, TheGridTellsWhichCellWasTapped) {
    auto& grid = ui.root().add<ItemGrid>();
    grid.set_rect({0, 0, 382, 150});  // six columns
    // Thirteen cells at six a row fill rows of 6, 6 and 1. The most offset of 38 means the content
    // is 188 high in a view of 150.
    grid.set_cells(std::vector<ItemCell>(13));
    std::vector<std::string> heard;
    grid.tapped.connect([&](int i) { heard.push_back("tap " + std::to_string(i)); });
    grid.double_tapped.connect([&](int i) { heard.push_back("double " + std::to_string(i)); });
    frame();
    EXPECT_EQ(grid.most_offset().y, 38);

    // The second tap completes a double, and the third starts over as a single one. The quick tap
    // on cell 7 counts as a single tap too, because it hits another cell.
    tap({20, 20});
    pass(0.3);
    tap({20, 20});
    pass(0.3);
    tap({20, 20});
    tap({90, 80});    // another cell at once
    tap({68, 20});    // between two cells
    tap({370, 130});  // in the last row, where there is none
    EXPECT_THAT(heard, ElementsAre("tap 0", "double 0", "tap 0", "tap 7"));

    heard.clear();
    grid.set_cells(std::vector<ItemCell>(2));
    // Room for 42 at six a row is seven rows, though only two cells are filled, so the grid can
    // still be scrolled.
    grid.set_room(42);
    frame();
    EXPECT_GT(grid.most_offset().y, 250) << "empty cells have their place";
    tap({20, 80});
    EXPECT_THAT(heard, ElementsAre()) << "but there is nothing to tap";
    press({20, 80});
    drag({20, 60});
    drag({20, 40});
    release();
    EXPECT_GT(grid.offset().y, 10);
    EXPECT_THAT(heard, ElementsAre());
}

TEST_F(PanelsTest, AFingerThatGoesOnTappingOnlyLooksAtWhatComesToLieThere) {
    constexpr Id POTION{1, 18}, SWORD{0, 1};
    auto& grid = ui.root().add<ItemGrid>();
    grid.set_rect({0, 0, 382, 150});
    grid.set_cells({{POTION}, {SWORD}});
    int sold = 0;
    grid.double_tapped.connect([&](int) {
        ++sold;
        grid.set_cells({{SWORD}});
    });
    frame();
    // The first two taps sell the potion, and the sword moves into its place. Without a pause the
    // other four must do nothing; counted in pairs they would bring sold to 3.
    for (int quick_taps = 0; quick_taps < 6; ++quick_taps) {
        tap({20, 20});
        pass(0.15);
    }
    EXPECT_EQ(sold, 1);
    pass(0.5);
    tap({20, 20});
    tap({20, 20});
    EXPECT_EQ(sold, 2);
}

TEST_F(PanelsTest, AFingerOnItsWayDoesNotTakeWhatComesToLieThere) {
    constexpr Id POTION{1, 18}, SWORD{0, 1}, SCROLL{1, 4};
    // Index 2 changes from SWORD to SCROLL, while 0 and 1 hold the same in both lists. So THIRD
    // must be ignored for a while after the change, and FIRST and SECOND must work at once.
    const std::vector<ItemCell> all{{POTION}, {SWORD}, {SWORD}, {SCROLL}}, left{{POTION}, {SWORD}, {SCROLL}};
    constexpr Vec2 FIRST{20, 20}, SECOND{90, 20}, THIRD{150, 20};
    ItemGrid* grid = nullptr;
    std::vector<int> tapped;
    auto show = [&](const std::vector<ItemCell>& cells) {
        // The old grid is freed and a new one of the same name is built, so what lay where has to
        // be remembered outside the control.
        if (grid) {
            grid->free();
        }
        grid = &ui.root().add<ItemGrid>();
        grid->name = "bag";
        grid->set_rect({0, 0, 382, 150});
        grid->set_cells(cells);
        grid->tapped.connect([&](int i) { tapped.push_back(i); });
        frame();
    };
    show(all);
    tap(THIRD);
    EXPECT_THAT(tapped, ElementsAre(2)) << "what has just opened is awake";
    pass(1);
    press(THIRD);
    show(left);
    release();
    tap(THIRD);
    EXPECT_THAT(tapped, ElementsAre(2));
    tap(SECOND);
    tap(FIRST);
    EXPECT_THAT(tapped, ElementsAre(2, 1, 0)) << "the same still lies there";
    pass(0.4);
    tap(THIRD);
    EXPECT_THAT(tapped, ElementsAre(2, 1, 0, 2));
}

TEST_F(PanelsTest, APanelStaysWhereThePlayerPutIt) {
    std::string home = testing::TempDir() + "panels";
    std::filesystem::remove_all(home);
    set_user_folder(home);
    user_files().write("vkh.json", R"({"lost":{"x":1e300,"y":-7}})");
    auto& lost = ui.root().add<Control>();
    lost.set_size({200, 100});
    Vkh::attach(lost, "lost", "");
    auto& panel = ui.root().add<Control>();
    panel.set_size({200, 100});
    Vkh& handle = Vkh::attach(panel, "board", "บอร์ด");
    handle.def_pos = {300, 50};
    int step = -1;
    handle.with_sizes([&](int chosen) { step = chosen; });
    frame();
    frame();
    EXPECT_EQ(panel.position(), Vec2(300, 50));
    EXPECT_EQ(lost.position(), Vec2(ui.root().size().x - 30, 0)) << "a damaged file leaves it within reach";
    // Both panels have handles, and press_sign() searches the whole tree, so the other one has to
    // go before signs are pressed.
    lost.free();
    frame();

    // Takes the last visible control that shows the sign and leaves the finger down, so the caller
    // decides between a drag and a release.
    auto press_sign = [&](const char* sign) {
        Control* on_it = nullptr;
        for (Control* control : ui.root().all<Control>()) {
            on_it = control->shown_text() == sign && control->visible_in_tree() ? control : on_it;
        }
        ASSERT_TRUE(on_it) << sign;
        see(on_it->screen_rect().centre());
        press(on_it->screen_rect().centre());
    };
    press_sign("✥");
    drag({2000, 300});
    release();
    frame();
    EXPECT_EQ(panel.position().x, 800) << "it must stay on the screen";
    ui.resize({500, 500});
    frame();
    // The place is kept as a share of the width: 400 is 0.8 of the new 500.
    EXPECT_EQ(panel.position().x, 400) << "the same part of the way across";

    press_sign("Aa");
    release();
    EXPECT_EQ(step, 2);
    press_sign("–");
    release();
    frame();
    EXPECT_FALSE(panel.visible());
    EXPECT_TRUE(as_truth(at(at(read_json_file(user_files(), "vkh.json"), "board"), "hide")));
    // While the panel is hidden, its title is the sign that brings it back.
    press_sign("บอร์ด");
    release();
    EXPECT_TRUE(panel.visible());
    press_sign("↺");
    release();
    EXPECT_EQ(panel.position(), Vec2(300, 50));
    handle.want = false;
    frame();
    EXPECT_FALSE(panel.visible());
}

TEST_F(PanelsTest, APanelThatIsWrittenAnewTakesItsRoomAtOnce) {
    auto& panel = ui.root().add<Button>();
    auto& text = panel.add<RichLabel>("one", 11.f, 12.f);
    text.set_wrap(false);
    Vkh& handle = Vkh::attach(panel, "news", "");
    frame();
    text.set_markup("one\ntwo\nthree");
    panel.shrink_to_content();
    // No frame() runs between the new text and this call, so the handle's area has to take the new
    // height from place() itself.
    handle.place();
    EXPECT_EQ(handle.areas({}).front().h, panel.least_size().y);
    panel.free();
}

}  // namespace
}  // namespace velkor
