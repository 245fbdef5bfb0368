#include "../app/on_the_green.h"
#include "core/revive.h"
#include "engine/base/text.h"
#include "engine/ui/finger.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "world/gates.h"
#include "world/movement.h"
#include "world/world.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// What comes or moves without the player's finger, which is on its way to something else.
struct UnaskedTest : OnTheGreen {
    Finger thumb{[](InputEvent::What what) { Ui::main().take_input({std::move(what), now()}); }, 0};

    static Vec2 place_of(std::string_view what) {
        Ui::main().lay_out();
        const Control* control = Hand::find(what);
        EXPECT_TRUE(control) << what << " in " << screen();
        return control ? control->screen_rect().centre() : Vec2();
    }
    std::vector<std::string> tap(Vec2 place) {
        take_sent({});
        thumb.press(place);
        pass(0.05);
        thumb.lift();
        pass(0.05);
        return take_sent({"x45", "resurrect", "partyLeave"});
    }
};

TEST_F(UnaskedTest, a_gate_leads_nobody_away_who_taps_on_the_ground) {
    const Value gate{{"id", 4}, {"dests", {{{"mid", 2}, {"sid", 0}}}}};
    pass(0.1);
    world.signals.gate_enter(gate);
    pass(0.05);
    Vec2 button = place_of("เข้าสู่แผนที่ ›");
    tap(button);
    pass(0.1);
    tap(button);
    EXPECT_TRUE(Hand::find("gate_card")) << "nobody has gone through";
    pass(0.4);
    tap(button);
    EXPECT_FALSE(Hand::find("gate_card"));
}

TEST_F(UnaskedTest, loot_is_given_up_on_purpose_only) {
    take(
        R"({"t":"party","pid":5,"master":8,"members":[{"gaea":7,"name":"ลม","lv":3},{"gaea":8,"name":"ฝน","lv":3}],"opt":[5,1,1]})");
    take(R"({"t":"x45","k":"tenderAdd","id":1,"item":{"id":[1,1],"n":1}})");
    pass(0.05);
    Vec2 first = place_of("ทอย 1");
    EXPECT_THAT(tap(first), IsEmpty());
    take(R"({"t":"x45","k":"tenderAdd","id":2,"item":{"id":[1,1],"n":1}})");
    pass(1);
    take(R"({"t":"x45","k":"tenderFb","id":1,"owner":0})");
    pass(0.05);
    EXPECT_THAT(tap(first), IsEmpty()) << "another roll stands there by now";
    pass(0.4);
    EXPECT_EQ(tap(first).size(), 1u);
}

TEST_F(UnaskedTest, who_leads_no_longer_doesnt_leave_his_party_for_it) {
    take(
        R"({"t":"party","pid":5,"master":7,"members":[{"gaea":7,"name":"ลม","lv":3},{"gaea":8,"name":"ฝน","lv":3}],"opt":[5,1,1]})");
    app.hud_actions.open("MENU_PARTY_BUTTON");
    pass(2);
    Vec2 rule = place_of("เปลี่ยนกติกาแบ่งไอเทม");
    take(R"({"t":"partyMaster","pid":5,"old":7,"master":8})");
    for (double end = now() + 2; Hand::find("เปลี่ยนกติกาแบ่งไอเทม") && now() < end;) {
        pass(0.02);
    }
    pass(0.05);
    ASSERT_TRUE(Hand::find("ออกจากปาร์ตี้")->screen_rect().contains(rule));
    EXPECT_THAT(tap(rule), IsEmpty());
    pass(0.4);
    EXPECT_EQ(tap(rule).size(), 1u);
}

TEST_F(UnaskedTest, a_question_is_awake_while_the_window_below_follows_what_it_shows) {
    app.hud_actions.open("MENU_SKILL_BUTTON");
    pass(1);
    app.winl.confirm("ทิ้งของ?", {{"ใช่เลย", [] {}}});
    pass(1);
    Vec2 answer = place_of("ใช่เลย");
    int frames_asleep = 0;
    for (int i = 0; i < 60; ++i) {
        take(R"({"t":"mystate","hp":[49,50]})");
        pass(0.03);
        frames_asleep += !Ui::main().is_meant(answer, now());
    }
    EXPECT_EQ(frames_asleep, 0);
}

TEST_F(UnaskedTest, the_friend_who_offers_to_help_moves_no_button_under_the_finger) {
    take(R"({"t":"resState","state":5,"time":60})");
    app.revive.die();
    pass(1);
    take(R"({"t":"resState","state":13,"time":60})");
    pass(0.1);
    Vec2 start = place_of("ฟื้นที่จุดเกิด");
    EXPECT_THAT(tap(start), IsEmpty());
    pass(0.4);
    EXPECT_EQ(tap(start).size(), 1u);
}

TEST_F(UnaskedTest, who_is_killed_behind_a_window_sees_it_coming_and_how_to_get_up) {
    app.hud_actions.open("MENU_INVENTORY_BUTTON");
    app.own_character.write({{"hp", {50, 50}}});
    pass(6);
    const auto& life = *static_cast<Control*>(Ui::main().root().find("life above windows"));
    EXPECT_FALSE(life.visible());
    app.own_character.suffer(19);
    pass(0.1);
    EXPECT_TRUE(life.visible());
    EXPECT_EQ(life.shown_text(), "HP 31 / 50");
    pass(6);
    EXPECT_FALSE(life.visible());

    auto is_above = [](std::string_view what) { return Ui::main().at(place_of(what)) == Hand::find(what); };
    EXPECT_TRUE(is_above("close"));
    world.signals.me_dead();
    pass(1);
    EXPECT_TRUE(is_above("ฟื้นที่จุดเกิด"));
    EXPECT_FALSE(is_above("close"));
    app.revive.hide();
    pass(0.1);
    EXPECT_TRUE(is_above("close")) << "it is as he left it";
}

TEST_F(UnaskedTest, who_taps_while_a_map_loads_drinks_nothing) {
    std::vector<std::string> pressed;
    Life life;
    app.phone->act.connect(life, [&](const std::string& action, const Value&) { pressed.push_back(action); });
    pass(0.1);
    const HudHit& slot = app.phone->potions.hits().front();
    Vec2 potion = slot.control->screen_rect().centre();
    std::string drink = slot.action;
    app.screens.show(Screen::LOADING);
    pass(0.5);
    app.screens.show(Screen::GAME);
    pass(0.05);
    tap(potion);
    EXPECT_THAT(pressed, IsEmpty());
    thumb.press(app.phone->stick.centre_on_screen() + Vec2{app.phone->stick.radius_on_screen(), 0});
    pass(0.05);
    EXPECT_GT(world.movement.joy.x, 0.5f) << "but he may walk at once";
    thumb.lift();
    pass(0.8);
    tap(potion);
    EXPECT_THAT(pressed, ElementsAre(drink));
}

}  // namespace
}  // namespace velkor
