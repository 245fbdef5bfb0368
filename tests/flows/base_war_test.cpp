#include "play/events/school_war/base_war.h"
#include "core/own_character.h"
#include "engine/net/http_request.h"
#include "hud/hud_actions.h"
#include "player.h"
#include "world/actors.h"
#include "world/targeting.h"

namespace velkor {
namespace {

struct BaseWarTest : PlayerWithGaps {
    Task<> go_on() {
        HttpRequest page;
        HttpAnswer answer = co_await page.get("https://" + gateway.address() + "/practice/event?name=war");
        EXPECT_TRUE(answer.ok());
    }
    Task<> go_to_war() {
        co_await enter();
        co_await go_on();
        app->hud_actions.open("COMP");
        co_await hand.press("⚔ เข้าร่วมการแข่งขัน");
        co_await hand.see("รอเข้าสนามแข่งขัน");
        co_await go_on();
        co_await stand_on(222);
    }
    Task<> stand_on(int64_t map) {
        for (double end = now() + 60; now() < end; co_await next_frame()) {
            if (app->now.shown() && as_integer(at(at(app->own_character.me, "map"), size_t(0))) == map) {
                co_return;
            }
        }
        ADD_FAILURE() << "never on map " << map;
    }
};

TEST_P(BaseWarTest, one_goes_to_war_and_comes_home) {
    stand_in_village({0, 0, -70});
    play([](BaseWarTest& t) -> Task<> {
        co_await t.go_to_war();
        co_await t.hand.see("ฐานตะวันตก");
        co_await t.lose_line();
        const auto& war = t.app->part<BaseWar>();
        EXPECT_TRUE(war.fights);
        EXPECT_FALSE(war.allies.empty());
        // Those of other schools can be fought.
        bool foe = false;
        for (const Actor* other : t.world().actors.pcs.all()) {
            foe = foe || t.world().targeting.foe_pc(*other);
        }
        EXPECT_TRUE(foe);
        co_await t.go_on();
        co_await t.go_on();
        co_await t.hand.press("ตกลง (ออกจากสนาม)");
        co_await t.stand_on(1);
        EXPECT_FALSE(war.joined);
    }(*this));
}

INSTANTIATE_TEST_SUITE_P(Server, BaseWarTest, SERVERS, server_name);

}  // namespace
}  // namespace velkor
