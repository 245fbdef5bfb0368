#include "gateway/world/match_field.h"
#include "gateway/world/match_maker.h"
#include "hud/hud_actions.h"
#include "player.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/gates.h"

namespace velkor {
namespace {

struct MatchesFlow : PlayerWithGaps {
    // Never full, so it waits until it is told to go on. It could call the players while one of them has no line, and
    // he isn't always called again.
    MatchesFlow() {
        gateway.world().part<gateway::MatchMaker>().add(
            {.id = 1, .key = "MATCH_LANTERN_FLAG", .field = gateway::FLAG_FIELD, .places = 1000});
    }
    gateway::Caller outside{gateway};
    // Begins the match, and after that ends whatever part of it runs.
    void go_on() { EXPECT_EQ(outside.ask("/practice/event?name=flag").status, 200); }
    Task<> arrive() {
        co_await wait_for(Screen::LOADING);
        co_await wait_for(Screen::GAME);
    }
};

TEST_P(MatchesFlow, from_registering_to_the_result_and_home) {
    play([](MatchesFlow& t) -> Task<> {
        co_await t.enter();
        t.go_on();
        t.app->hud_actions.open("COMP");
        co_await t.hand.press("🚩 ชิงธง");
        co_await t.hand.press("สมัครเข้าร่วม");
        co_await t.hand.see("สมัครแล้ว — รอจับคู่");
        co_await t.lose_line();
        t.go_on();
        co_await t.hand.press("✓ พร้อม เข้าสนาม");
        co_await t.arrive();
        co_await t.hand.see("เตรียมตัว");
        double three = now();
        co_await t.hand.see("FIGHT!");
        EXPECT_LT(now() - three, 3.5);
        co_await t.hand.see("เริ่มการแข่งขัน!");
        co_await t.hand.see("โคมน้ำเงิน");
        co_await t.hand.see("➤");
        co_await t.lose_line();
        co_await t.hand.see("โคมน้ำเงิน");
        EXPECT_TRUE(t.app->now.world->actors.pcs.all().size() > 3);
        t.go_on();
        co_await t.hand.see("ทีมของเรา");
        co_await t.hand.see("ผลของเรา: ทีม แดง");
        co_await t.hand.press("ออกจากสนาม");
        co_await t.arrive();
        EXPECT_EQ(text(t.world().tables.map_info, "id"), "village");
        co_await seconds(2);
        EXPECT_FALSE(static_cast<Control*>(Ui::main().root().find("scores"))->visible());
    }(*this));
}

TEST_P(MatchesFlow, who_goes_through_a_gate_hears_the_call_behind_it) {
    stand_in_village({900, 20, 960});
    play([](MatchesFlow& t) -> Task<> {
        co_await t.enter();
        t.go_on();
        t.app->hud_actions.open("COMP");
        co_await t.hand.press("🚩 ชิงธง");
        co_await t.hand.press("สมัครเข้าร่วม");
        co_await t.hand.see("สมัครแล้ว — รอจับคู่");
        t.app->winl.close();
        const Value gate = t.world().tables.gates.as_array().front();
        t.world().gates.gate_go(integer(gate, "id"), 0);
        co_await t.wait_for(Screen::LOADING);
        t.go_on();
        co_await t.wait_for(Screen::GAME);
        co_await t.hand.press("✓ พร้อม เข้าสนาม");
        co_await t.arrive();
        co_await t.hand.see("โคมน้ำเงิน");
    }(*this));
}

INSTANTIATE_TEST_SUITE_P(Server, MatchesFlow, SERVERS, server_name);

}  // namespace
}  // namespace velkor
