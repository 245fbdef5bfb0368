/*
 * Plays the bag from the player's side, with a server that answers: potions are used, split,
 * sorted and dropped, and a piece lies in the rebuild while the bag is sorted. Each test sets up
 * the character first, then runs a coroutine that enters the game, presses buttons and waits for
 * the bag to follow. What counts is the bag's content after the answers, not what the windows
 * show.
 */
#include "core/bag.h"
#include "hud/hud_actions.h"
#include "items/item_grid.h"
#include "play/crafting/rebuild.h"
#include "player.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

struct BagFlowTest : Player {
    static constexpr Id POTION{1, 18};

    Task<> choose(int index) {
        // Tells the grid's listeners of a tap directly, without a finger, then gives the window
        // two frames to show the item.
        Ui::main().root().all<ItemGrid>().front()->tapped(index);
        co_await frames(2);
    }
    // How many stacks there are of it, and how many in all.
    Task<> wait_for_potions(int64_t stacks, int64_t count) {
        std::pair<int64_t, int64_t> now_held, wanted{stacks, count};
        for (double end = now() + 10; now_held != wanted && now() < end; co_await next_frame()) {
            now_held = {
                std::ranges::count(app->bag.in_order(), POTION, [](const Bag::Lying& lying) { return lying.item.id; }),
                app->bag.count_of(POTION)};
        }
        EXPECT_EQ(now_held, wanted);
    }
};

TEST_F(BagFlowTest, potions_are_drunk_split_put_together_and_dropped) {
    character()["petOut"] = true;
    // The test comes in as a parameter, not as a capture: a coroutine keeps its parameters, while
    // captures would be gone with the lambda, which ends before the coroutine does.
    play([](BagFlowTest& t) -> Task<> {
        co_await t.enter();
        t.app->hud_actions.open("MENU_INVENTORY_BUTTON");
        int64_t held = t.app->bag.count_of(POTION);
        co_await t.choose(0);
        co_await t.hand.press("ใช้");
        co_await t.wait_for_potions(1, held - 1);
        co_await t.hand.press("แยกกอง");
        // The first press opens the choice of how many, this takes one off, and the next press
        // splits. The stacks grow to two while the sum stays the same, and sorting brings them
        // together again.
        co_await t.hand.press("-1");
        co_await t.hand.press("แยกกอง");
        co_await t.wait_for_potions(2, held - 1);
        co_await t.hand.press("sort");
        co_await t.wait_for_potions(1, held - 1);
        co_await t.hand.press("วางลงพื้น");
        co_await t.wait_for_potions(0, 0);
        co_await seconds(3);
        co_await t.wait_for_potions(0, 0);  // the pet leaves them there
        co_await t.hand.see("แตะไอเทมเพื่อดูรายละเอียดและใช้งาน");
    }(*this));
}

// The server remembers only the cell of what lies in the rebuild.
TEST_F(BagFlowTest, a_sort_never_puts_a_better_piece_into_the_rebuild) {
    // Each piece has one entry of its own, type 1 or type 3, so it can be told later which of them
    // was rolled.
    character()["bag"] = {{{"x", 0}, {"y", 0}, {"id", {0, 1}}, {"ro", {{1, 2}}}},
                          {{"x", 1}, {"y", 0}, {"id", {0, 14}}, {"ro", {{3, 4}}}},
                          {{"x", 2}, {"y", 0}, {"id", {200, 44}}, {"n", 5}}};
    play([](BagFlowTest& t) -> Task<> {
        co_await t.enter();
        auto& rebuild = t.app->part<Rebuild>();
        rebuild.open(BagSpot(t.app->bag, {0, 2}));
        co_await t.hand.press("piece 0,1 0,0 เลือก");
        co_await seconds(1);
        EXPECT_TRUE(rebuild.piece().id);
        t.app->hud_actions.open("MENU_INVENTORY_BUTTON");
        // Sorting may move the better piece into the cell where the chosen one lay. A roll that
        // went by the old cell would then change the wrong piece.
        co_await t.hand.press("sort");
        co_await seconds(1);
        co_await rebuild.roll();
        co_await seconds(1);
        Id better{0, 14};
        OwnedItem piece = t.app->bag.item(*t.app->bag.find(better));
        // Still its one entry of type 3, so the roll has not touched it.
        EXPECT_EQ(piece.ro.size(), 1u);
        EXPECT_EQ(piece.ro.front().type, 3);
        // One of the five is used up, which shows that a roll took place; without this the test
        // would also pass if nothing had happened.
        EXPECT_EQ(t.app->bag.count_of({200, 44}), 4) << "but it has rolled";
    }(*this));
}

}  // namespace
}  // namespace velkor
