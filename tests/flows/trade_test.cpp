// What costs something or brings something, with the server at the other end.
#include "core/bag.h"
#include "hud/hud_actions.h"
#include "play/market/own_stall.h"
#include "play/villagers/bus_window.h"
#include "player.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/movement.h"
#include "world/npc_talk.h"
#include "world/world_map.h"

namespace velkor {
namespace {

struct TradeFlowTest : Player {
    static constexpr Id BIG_POTION{1, 19}, STALL_CARD{200, 21}, TICKET{2, 2}, FISH{303, 32}, HONEY{303, 33};

    // In the bag from the start.
    void give(Id item, int64_t n) {
        List& bag = character()["bag"].as_array();
        auto cell = int64_t(bag.size());
        bag.push_back({{"x", cell % 6}, {"y", cell / 6}, {"id", item.pair()}, {"n", n}});
    }
    int64_t held(Id item) const { return app->bag.count_of(item); }

    Task<> wait_until(std::function<bool()> done, std::string what) {
        for (double end = now() + 40; !done() && now() < end && !hand.has_failed();) {
            co_await next_frame();
        }
        EXPECT_TRUE(done()) << what << "; on the screen:\n" << Hand::screen_text();
    }
    Actor& villager(std::string_view kind) const {
        return **std::ranges::find(world().actors.crows.all(), kind, &Actor::cid);
    }
    Task<> talk_with(std::string kind) {
        world().talk.talk_npc(villager(kind));
        co_await wait_until([this] { return app->winl.is_open(); }, "an answer of " + kind);
    }
};

TEST_F(TradeFlowTest, buys_from_a_stall_and_sells_from_an_own_one) {
    stand_in_village({-80, 0, -10});
    character()["money"] = 5000;
    give(STALL_CARD, 1);
    play([](TradeFlowTest& t) -> Task<> {
        co_await t.enter();
        co_await t.wait_until([&t] { return !t.world().actors.pm_titles.empty(); }, "somebody sells");
        int64_t seller = t.world().actors.pm_titles.begin()->first;
        t.world().signals.shop_tapped(*t.world().actors.pcs.find(seller));
        co_await t.hand.press("ซื้อ");
        co_await t.hand.press("ทั้งหมด (20)");
        co_await t.hand.press("ตกลง");
        co_await t.hand.press("ยืนยันซื้อ (900)");
        co_await t.wait_until([&t] { return t.held(BIG_POTION) == 20 && t.app->bag.money() == 4100; }, "20 for 900");
        t.app->winl.close();

        t.app->hud_actions.open("PMARKET");
        co_await t.hand.press("เพิ่มไอเทม");
        co_await t.hand.press("0");
        co_await t.hand.see("1,000");
        Ui::main().take_input({TypedText{"10"}, now()});
        co_await t.hand.press("ตกลง");
        co_await t.hand.press("ครึ่ง (10)");
        co_await t.hand.press("ตกลง");
        co_await t.hand.see("ราคา 10 / ชิ้น");
        co_await t.hand.press("เปิดร้าน");
        co_await t.hand.see("เปิดขายอยู่");
        EXPECT_TRUE(t.world().movement.still);
        co_await t.wait_until([&t] { return t.app->bag.money() >= 4110; }, "somebody buys");
        co_await t.hand.press("ปิดร้าน");
        co_await t.wait_until([&t] { return !t.world().movement.still; }, "the stall is closed");
    }(*this));
}

TEST_F(TradeFlowTest, takes_what_is_in_letters_and_in_the_bank) {
    stand_in_village({-80, 0, 150});
    character()["money"] = 500;
    play([](TradeFlowTest& t) -> Task<> {
        co_await t.enter();
        co_await t.talk_with("86,1");
        co_await t.hand.see("เปิดตู้แล้ว");
        co_await t.hand.press("อ่าน");
        co_await t.hand.press("รับของ (จ่าย 120)");
        co_await t.wait_until([&t] { return t.held({42, 1}) == 1 && t.app->bag.money() == 380; }, "a ring for 120");
        co_await t.hand.press("เขียนจดหมาย");
        co_await t.hand.press("เปิดกระเป๋า");
        co_await t.hand.see("แตะไอเทมเพื่อดูรายละเอียดและใช้งาน");
        t.app->winl.close();

        t.app->hud_actions.open("MENU_ITEMBANK_BUTTON");
        co_await t.hand.see("ทั้งหมด 33 ชิ้น");
        co_await t.hand.press("รับ");
        co_await t.wait_until([&t] { return t.held({8, 1}) == 1; }, "the first thing of the bank");
        co_await t.hand.see("ทั้งหมด 32 ชิ้น");
    }(*this));
}

TEST_F(TradeFlowTest, fish_become_honey) {
    stand_in_village({-440, 0, -480});
    give(FISH, 7);
    play([](TradeFlowTest& t) -> Task<> {
        co_await t.enter();
        co_await t.talk_with("8,7");
        co_await t.hand.press("▸ เอาปลามาแลกน้ำผึ้ง");
        co_await t.hand.press("+");
        co_await t.hand.press("แลก");
        co_await t.hand.see("แลกสำเร็จ 2 ครั้ง");
        EXPECT_EQ(std::pair(t.held(FISH), t.held(HONEY)), std::pair(int64_t(1), int64_t(2)));
    }(*this));
}

TEST_F(TradeFlowTest, the_bus_takes_a_ticket_and_the_player) {
    stand_in_village({370, 0, 28});
    give(TICKET, 2);
    play([](TradeFlowTest& t) -> Task<> {
        co_await t.enter();
        co_await t.talk_with("8,9");
        co_await t.hand.press("▸ รถประจำทางมาหรือยัง");
        co_await t.hand.press("ซุ้มทุ่งตะวันรอน");
        co_await t.wait_until([&t] { return t.held(TICKET) == 1 && !t.app->winl.is_open(); }, "the first ticket");
        co_await seconds(1);
        // A few steps from the stop: the character walks there first.
        Actor& guard = t.villager("8,9");
        EXPECT_GT(flat(t.world().actors.player->position(), guard.position()), 30);
        t.app->part<BusWindow>().bus_open({{&guard, {8, 9}}, "guard", 1, 0, {{"n", 3}}, 0});
        co_await t.hand.press("ลานโคม");
        auto is_there = [&t] {
            return flat(t.world().actors.player->position(), t.world().map.g2v({10, 0, -45})) < 30;
        };
        co_await t.wait_until(is_there, "the ride");
        EXPECT_EQ(t.held(TICKET), 0);
    }(*this));
}

}  // namespace
}  // namespace velkor
