// What is still true after a lost connection, and what for another character.
#include "core/party.h"
#include "core/players.h"
#include "core/revive.h"
#include "engine/base/text.h"
#include "engine/net/http_request.h"
#include "gateway/world/world.h"
#include "hud/chat_sheet.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "lobby/session.h"
#include "play/events/school_war/base_war.h"
#include "play/rides/vehicle_parts.h"
#include "player.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/pets.h"
#include "world/targeting.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::HasSubstr;
using testing::Not;

struct ReturnTest : PlayerWithGaps {
    static constexpr int WHEEL = 3;

    // On the square, where others stand, with a second character who has built a wheel into the same kind of board.
    ReturnTest() {
        stand_in_village({50, 0, -30});
        gateway.accounts.find("lom")->characters.back()["kept"] =
            Record{{"vehicle parts", {{std::to_string(WHEEL), {704, 15}}}}};
    }

    void say(std::string_view message) { gateway.player("lom")->say(*parse_json(message)); }
    Actor* fellow(std::string_view name) const {
        for (Actor* actor : world().actors.pcs.all()) {
            if (text(actor->info, "name") == name) {
                return actor;
            }
        }
        return nullptr;
    }
    bool is_foe(std::string_view name) const { return fellow(name) && world().targeting.foe_pc(*fellow(name)); }
    bool has_wheel() const { return bool(app->part<VehicleParts>().part_at(WHEEL)); }
    Task<> ride() {
        app->hud_actions.open("VEHICLE");
        for (double end = now() + 10; !world().actors.riding() && now() < end;) {
            co_await next_frame();
        }
        EXPECT_TRUE(world().actors.riding());
    }
    Task<> register_for_war() {
        HttpRequest page;
        co_await page.get("https://" + gateway.address() + "/practice/event?name=war");
        app->hud_actions.open("COMP");
        co_await hand.press("⚔ เข้าร่วมการแข่งขัน");
        co_await hand.see("รอเข้าสนามแข่งขัน");
        app->winl.close();
    }
};

TEST_P(ReturnTest, finds_only_what_is_still_true) {
    play([](ReturnTest& t) -> Task<> {
        co_await t.enter();
        co_await t.register_for_war();
        t.app->players.invite(integer(t.fellow("ต้นกล้า")->info, "id"), "ต้นกล้า");
        co_await t.hand.see("เข้าร่วมปาร์ตี้แล้ว");
        t.say(R"({"t":"gmEvent","ev":{"exp":{"r":3}}})");
        t.say(format(R"({"t":"pkAdd","cha":%d,"name":"น้ำค้าง"})", integer(t.fellow("น้ำค้าง")->info, "id")));
        t.say(R"({"t":"friendLure","name":"ฝน"})");
        co_await t.hand.see("ฝน ขอเพิ่มคุณเป็นเพื่อน");
        co_await t.hand.see("EXP x3");
        EXPECT_TRUE(t.is_foe("น้ำค้าง"));
        co_await t.ride();
        EXPECT_FALSE(t.has_wheel());
        t.app->phone->sheet.write_to("เดี๋ยวมา");

        co_await t.lose_line();
        EXPECT_TRUE(t.app->party.joined());
        EXPECT_EQ(t.app->phone->sheet.written(), "เดี๋ยวมา") << "the same player goes on writing";
        EXPECT_TRUE(Ui::main().root().find("event rates")) << "behind what he writes";
        EXPECT_THAT(Hand::screen_text(), Not(HasSubstr("ฝน ขอเพิ่มคุณเป็นเพื่อน")));
        EXPECT_TRUE(t.is_foe("น้ำค้าง"));
        EXPECT_TRUE(t.app->part<BaseWar>().joined);
        EXPECT_TRUE(t.world().pets.own_pet());

        t.app->session.do_leave();
        co_await t.sign_in_and_pick("lom");
        t.app->session.lob_start(1);
        co_await t.wait_for(Screen::GAME);
        co_await seconds(1);
        EXPECT_FALSE(t.app->party.joined());
        EXPECT_FALSE(t.app->phone->sheet.is_open());
        EXPECT_EQ(t.app->phone->sheet.written(), "");
        EXPECT_FALSE(t.app->part<BaseWar>().joined);
        co_await t.ride();
        EXPECT_TRUE(t.has_wheel()) << "though the last one rode the same kind of board";
    }(*this));
}

TEST_P(ReturnTest, who_comes_back_dead_can_get_up) {
    play([](ReturnTest& t) -> Task<> {
        co_await t.enter();
        gateway::Hero& hero = *t.gateway.world().hero(text(t.character(), "name"));
        hero.lose(hero.hp, hero);
        co_await t.hand.see("ฟื้นที่จุดเกิด");
        co_await t.lose_line();
        co_await t.hand.press("ฟื้นที่จุดเกิด");
        for (double end = now() + 10; t.world().actors.dead() && now() < end;) {
            co_await next_frame();
        }
        EXPECT_FALSE(t.world().actors.dead());
        EXPECT_FALSE(t.app->revive.shown());
    }(*this));
}

INSTANTIATE_TEST_SUITE_P(Server, ReturnTest, SERVERS, server_name);

}  // namespace
}  // namespace velkor
