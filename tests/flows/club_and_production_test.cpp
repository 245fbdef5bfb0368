#include "core/bag.h"
#include "hud/chat.h"
#include "hud/hud_actions.h"
#include "items/item_grid.h"
#include "play/clubs/club.h"
#include "play/crafting/batch.h"
#include "player.h"

namespace velkor {
namespace {

struct CraftAndClubFlow : Player {
    CraftAndClubFlow() { stand_in_village({50, 0, -30}); }

    static Task<> until(std::function<bool()> done) {
        for (double end = now() + 30; !done() && now() < end; co_await next_frame()) {
        }
        EXPECT_TRUE(done()) << Hand::screen_text();
    }
};

TEST_F(CraftAndClubFlow, iron_is_made_from_what_monsters_leave) {
    constexpr Id SHELL{300, 3}, IRON{303, 22};
    character()["bag"] = List{{{"x", 0}, {"y", 0}, {"id", SHELL.pair()}, {"n", 5}}};
    character()["money"] = 100;
    play([](CraftAndClubFlow& t, Id shell, Id iron) -> Task<> {
        co_await t.enter();
        t.app->hud_actions.open("PRODUCT");
        co_await t.hand.press("only possible");
        co_await t.hand.press("recipe 1001");
        co_await t.hand.press("สูงสุด");
        co_await t.hand.press("ผลิต");
        const auto& batch = t.app->part<Batch>();
        co_await until([&] { return batch.run().has_value(); });
        co_await until([&] { return !batch.run(); });
        EXPECT_EQ(t.app->bag.count_of(iron), 6);
        EXPECT_EQ(t.app->bag.count_of(shell), 1);
        EXPECT_EQ(t.app->bag.money(), 90);
        co_await t.hand.see("ผลิตเสร็จ: สำเร็จ 2");
    }(*this, SHELL, IRON));
}

TEST_F(CraftAndClubFlow, who_speaks_of_clubs_is_invited_and_shares_what_it_keeps) {
    play([](CraftAndClubFlow& t) -> Task<> {
        co_await t.enter();
        const auto& club = t.app->part<Club>();
        int64_t money = t.app->bag.money();
        size_t held = t.app->bag.in_order().size();
        t.app->chat.chat_send("มีคลับไหม");
        co_await t.hand.press("เข้าร่วม");
        co_await until([&] { return club.joined() && club.members.size() == 3; });
        t.app->hud_actions.open("MENU_GUILD_BUTTON");
        co_await t.hand.press("📦 คลังคลับ (ไอเทม · เงินคลับ)");
        co_await t.hand.see("เงินคลับ 50,000 · รายได้ 300");
        Ui::main().root().all<ItemGrid>().front()->tapped(2);
        co_await until([&] { return t.app->bag.in_order().size() == held + 1; });
        co_await t.hand.press("ถอนเงินคลับ");
        co_await t.hand.press("ครึ่ง (25,000)");
        co_await t.hand.press("ตกลง");
        co_await until([&] { return t.app->bag.money() == money + 25'000; });
    }(*this));
}

}  // namespace
}  // namespace velkor
