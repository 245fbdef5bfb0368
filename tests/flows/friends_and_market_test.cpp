/*
 * Plays three errands among other people through the windows, as a player would: buying from a far
 * shop, talking with and sorting friends, and looking up a player. What a character owns or knows
 * is put into its record before it enters. After that the tests press buttons by their labels and
 * wait for text on the screen, or for the app's own state where the next step depends on it.
 */
#include "core/bag.h"
#include "core/own_character.h"
#include "core/players.h"
#include "hud/chat.h"
#include "hud/hud_actions.h"
#include "player.h"
#include "windows/item_actions.h"

namespace velkor {
namespace {

constexpr Id SEARCH_CARD{200, 71}, HAT{30, 3};

struct CompanyFlowTest : Player {
    CompanyFlowTest() { stand_in_village({50, 0, -30}); }

    static Task<> until(std::function<bool()> done) {
        // Looks once each frame for at most 30 seconds. The condition is asked once more
        // afterwards, so a timeout fails with the text then on the screen.
        for (double end = now() + 30; !done() && now() < end; co_await next_frame()) {
        }
        EXPECT_TRUE(done()) << Hand::screen_text();
    }
};

TEST_F(CompanyFlowTest, finds_something_in_a_far_shop_and_buys_it) {
    // A single card, so that the count of zero at the end shows that the search used it up.
    character()["bag"] = List{{{"x", 0}, {"y", 0}, {"id", SEARCH_CARD.pair()}, {"n", 1}}};
    character()["money"] = 5000;
    play([](CompanyFlowTest& t) -> Task<> {
        co_await t.enter();
        co_await seconds(3);  // until the shop is open
        use_item(*t.app, BagSpot(t.app->bag, {0, 0}));
        co_await t.hand.press("ค้นหา");
        co_await t.hand.see("หน้า 1/2");
        co_await t.hand.press("▶");
        co_await t.hand.see("หน้า 2/2");
        co_await seconds(0.5);
        // The beginning of the hat's full name, which is pressed in the results below.
        co_await t.write("market name", "มงกุฎ");
        co_await t.hand.press("ค้นหา");
        co_await t.hand.press("มงกุฎดอกหางนกยูง");
        co_await t.hand.press("ซื้อเลย");
        // The hat has to be in the bag before money and card are compared, because buying takes
        // some frames.
        co_await until([&t] { return t.app->bag.count_of(HAT) == 1; });
        // The hat costs 900: 5000 - 900 = 4100.
        EXPECT_EQ(t.app->bag.money(), 4100);
        EXPECT_EQ(t.app->bag.count_of(SEARCH_CARD), 0);
    }(*this));
}

TEST_F(CompanyFlowTest, talks_in_a_room_with_friends_and_sorts_them) {
    character()["friends"] = List{"ต้นกล้า"};
    play([](CompanyFlowTest& t) -> Task<> {
        co_await t.enter();
        net().send({{"c", "friendList"}});
        // The button that adds this friend to the room is pressed next, so the list has to be
        // there first.
        co_await until([&t] { return t.app->players.friends.contains("ต้นกล้า"); });
        t.app->hud_actions.open("GCHAT");
        co_await t.hand.press("＋ ต้นกล้า");
        co_await t.hand.see("สมาชิก 2");
        co_await seconds(1);
        co_await t.write("group message", "หวัดดี");
        co_await t.hand.press("ส่ง");
        co_await t.hand.see("ต้นกล้า: ได้ยินแล้ว");
        co_await t.hand.press("ปิด");

        t.app->hud_actions.open("MENU_FRIEND_BUTTON");
        co_await t.hand.press("＋ กลุ่ม");
        co_await t.write("group name", "เพื่อนเล่นว่าว");
        co_await t.hand.press("บันทึก");
        co_await t.hand.see("เพื่อนเล่นว่าว 0");
        co_await t.hand.press("friend ต้นกล้า กลุ่ม");
        co_await t.hand.press("เพื่อนเล่นว่าว");
        // The number behind the group's name goes from 0 to 1 once the friend is moved into it.
        co_await t.hand.see("เพื่อนเล่นว่าว 1");
    }(*this));
}

TEST_F(CompanyFlowTest, finds_a_player_and_looks_at_what_he_wears) {
    play([](CompanyFlowTest& t) -> Task<> {
        co_await t.enter();
        t.app->hud_actions.open("MSEARCH");
        // Only the first letters of the name; the search has to find the whole one.
        co_await t.write("player name", "ต้นก");
        co_await t.hand.press("ค้นหา");
        co_await t.hand.press("found ต้นกล้า");
        co_await t.hand.press("📍 ดูตำแหน่ง");
        co_await t.hand.see("ต้นกล้า อยู่ที่");
        co_await t.hand.press("🛡 ดูอุปกรณ์");
        co_await t.hand.see("พลังโจมตี");
        co_await t.hand.see("กางเกงออกเดินทาง");
    }(*this));
}

}  // namespace
}  // namespace velkor
