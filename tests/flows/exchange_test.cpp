#include "core/bag.h"
#include "engine/base/text.h"
#include "items/item_grid.h"
#include "play/bag/locker.h"
#include "play/trade/trade.h"
#include "player.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/npc_talk.h"

namespace velkor {
namespace {

struct ExchangeFlowTest : Player {
    static constexpr Id POTION{1, 18};

    ExchangeFlowTest() { stand_in_village({50, 0, -30}); }

    // By name, or a villager by his sort.
    static Actor* who(const Roster& roster, std::string_view name) {
        for (Actor* actor : roster.all()) {
            if (text(actor->info, "name") == name || actor->cid == name) {
                return actor;
            }
        }
        return nullptr;
    }
    Task<> until(std::string what, std::function<bool()> done) {
        for (double end = now() + 60; !done() && now() < end && !hand.has_failed();) {
            co_await next_frame();
        }
        EXPECT_TRUE(done()) << what << "\n" << Hand::screen_text();
    }
    void tap_cell(std::string_view grid, int cell) {
        auto* found = dynamic_cast<ItemGrid*>(Ui::main().root().find(grid));
        ASSERT_TRUE(found) << grid;
        found->tapped(cell);
    }
};

TEST_F(ExchangeFlowTest, potions_change_hands_when_both_agree) {
    play([](ExchangeFlowTest& t) -> Task<> {
        co_await t.enter();
        const auto& trade = t.app->part<Trade>();
        int64_t held = t.app->bag.count_of(POTION), money = t.app->bag.money();
        co_await t.tap_on(t.who(t.world().actors.pcs, "ต้นกล้า"));
        co_await t.hand.press("ขอเทรด");
        co_await t.hand.see("เทรดกับ ต้นกล้า");
        co_await t.until("he offers something", [&] { return !trade.theirs().pieces.empty(); });
        int64_t got = trade.theirs().pieces.begin()->second.item.n;
        t.tap_cell("trade bag", 0);
        co_await t.until("the own piece lies there", [&] { return !trade.mine().pieces.empty(); });
        int64_t given = trade.mine().pieces.begin()->second.item.n;
        EXPECT_EQ(trade.mine().pieces.begin()->second.item.id, POTION);
        co_await t.hand.press("ใส่เงิน");
        co_await t.hand.press(format("ครึ่ง (%d)", money / 2));
        co_await t.hand.press("ตกลง");
        co_await t.until("the money lies there", [&] { return trade.mine().money == money / 2; });
        co_await t.hand.press("ล็อก");
        co_await t.until("both are locked", [&] { return trade.mine().is_locked && trade.theirs().is_locked; });
        co_await seconds(3);
        co_await t.hand.press("ตกลงเทรด");
        co_await t.until("it is over", [&] { return !trade.is_open(); });
        EXPECT_FALSE(t.app->winl.is_open());
        EXPECT_EQ(t.app->bag.count_of(POTION), held - given + got);
        EXPECT_EQ(t.app->bag.money(), money - money / 2);
    }(*this));
}

TEST_F(ExchangeFlowTest, a_trade_ends_with_the_connection_and_nothing_is_lost) {
    play([](ExchangeFlowTest& t) -> Task<> {
        co_await t.enter();
        const auto& trade = t.app->part<Trade>();
        int64_t held = t.app->bag.count_of(POTION);
        co_await t.tap_on(t.who(t.world().actors.pcs, "ต้นกล้า"));
        co_await t.hand.press("ขอเทรด");
        co_await t.hand.see("เทรดกับ ต้นกล้า");
        t.tap_cell("trade bag", 0);
        co_await t.until("the own piece lies there", [&] { return !trade.mine().pieces.empty(); });
        t.gateway.kick(*t.gateway.player("lom"));
        co_await t.wait_for(Screen::LOGIN);
        EXPECT_FALSE(t.app->winl.is_open());

        co_await t.enter();
        EXPECT_FALSE(trade.is_open());
        EXPECT_EQ(t.app->bag.count_of(POTION), held);
        co_await t.tap_on(t.who(t.world().actors.pcs, "ต้นกล้า"));
        co_await t.hand.press("ขอเทรด");
        co_await t.hand.see("เทรดกับ ต้นกล้า");
        EXPECT_TRUE(trade.mine().pieces.empty());
        co_await t.hand.press("ยกเลิก");
        co_await t.until("it is over", [&] { return !trade.is_open(); });
    }(*this));
}

TEST_F(ExchangeFlowTest, things_and_money_lie_in_the_locker_until_they_are_fetched) {
    play([](ExchangeFlowTest& t) -> Task<> {
        co_await t.enter();
        const auto& locker = t.app->part<Locker>();
        int64_t held = t.app->bag.count_of(POTION), money = t.app->bag.money();
        const auto& items = locker.channel(0).items;
        t.world().talk.talk_npc(*t.who(t.world().actors.crows, "8,10"));
        co_await t.hand.press("▸ เปิดล็อกเกอร์");
        co_await t.until("the locker is open", [&] { return locker.channel(4).has_come; });
        t.tap_cell("locker bag", 0);
        co_await t.until("the potions are in", [&] { return items.size() == 1 && t.app->bag.count_of(POTION) == 0; });
        co_await t.hand.press("ฝากเงิน");
        co_await t.hand.press(format("ทั้งหมด (%d)", money));
        co_await t.hand.press("ตกลง");
        co_await t.until("the money is in", [&] { return locker.money() == money && t.app->bag.money() == 0; });
        co_await frames(2);
        t.tap_cell("in locker 0", 0);
        co_await t.hand.press("✂ แยกกองในคลัง…");
        co_await t.hand.press("แยกกอง");
        co_await t.until("there are two stacks", [&] { return items.size() == 2; });
        co_await frames(2);
        t.tap_cell("in locker 0", 0);
        co_await t.hand.press("ถอนเข้ากระเป๋า");
        co_await t.until("one is back", [&] { return t.app->bag.count_of(POTION) == held - held / 2; });
    }(*this));
}

}  // namespace
}  // namespace velkor
