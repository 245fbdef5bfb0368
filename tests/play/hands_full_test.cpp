// What opens without the player's finger, while his hands are full.
#include "../app/on_the_green.h"
#include "core/service_answers.h"
#include "engine/base/text.h"
#include "engine/scene/stage.h"
#include "engine/ui/finger.h"
#include "engine/ui/text_field.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/movement.h"
#include "world/targeting.h"
#include "world/world.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct HandsFullTest : Played {
    World& world = enter();
    Phone& phone = *app.phone;
    Finger thumb{[](InputEvent::What what) { Ui::main().take_input({std::move(what), now()}); }};
    int round = 0;

    World& enter() {
        app.own_character.write({{"gaea", 7}, {"name", "ลม"}, {"cls", 2}, {"hp", {9, 9}}, {"map", {1, 0}}});
        World& made = play_on_green(app);
        pass(0.2);
        return made;
    }
    void steer() {
        thumb.press(phone.stick.centre_on_screen());
        thumb.move({phone.stick.radius_on_screen(), 0});
        pass(0.3);
    }
    void write(std::string_view line) {
        phone.sheet.open();
        phone.sheet.first<TextField>()->grab_focus();
        phone.sheet.insert(line);
        pass(0.1);
    }
    void begin_war() {
        take(write_json({{"t", "feed"}, {"kind", "war"}, {"text", format("Z|live\nO|on\nK|%d\nS|x|a|b", ++round)}}));
        pass(0.1);
    }
    std::string asked() const { return app.winl.top_dialog() ? app.winl.top_dialog()->name : ""; }
};

TEST_F(HandsFullTest, the_board_of_a_war_waits_until_his_hands_are_free_and_comes_once) {
    begin_war();
    EXPECT_EQ(asked(), "war board") << "he does nothing else";
    app.winl.close();

    struct Case {
        const char* what;
        std::function<void()> begin, end;
    };
    for (const Case& one :
         {Case{"steers", [&] { steer(); }, [&] { thumb.lift(); }},
          Case{"strikes", [&] { world.targeting.auto_attack = true; }, [&] { world.targeting.auto_attack = false; }},
          Case{"duels", [&] { take(R"({"t":"conftStart","name":"ฝน","tar":8})"), take(R"({"t":"conftFight"})"); },
               [&] { take(R"({"t":"conftEnd","why":1})"); }},
          Case{"writes", [&] { write("ขายดาบ"); }, [&] { phone.sheet.close(); }},
          Case{"answers", [&] { app.winl.confirm("ลบเพื่อน?", {{"ลบ", [] {}}}); }, [&] { app.winl.end_question(); }}}) {
        SCOPED_TRACE(one.what);
        pass(2);
        world.set_updating(false);  // nobody stands there to be struck
        one.begin();
        pass(0.1);
        std::string before = asked();
        begin_war();
        EXPECT_THAT(toast(), HasSubstr("สงครามเริ่มแล้ว"));
        pass(3);
        EXPECT_EQ(asked(), before);
        one.end();
        pass(0.1);
        EXPECT_EQ(asked(), "war board");
        world.set_updating(true);
        app.winl.close();
        pass(3);
        EXPECT_EQ(asked(), "") << "once is enough";
    }
}

TEST_F(HandsFullTest, what_he_has_asked_for_opens_at_once_whatever_his_hands_do) {
    take(R"({"t":"inven","list":[{"x":0,"y":0,"id":[200,50],"n":9},{"x":1,"y":0,"id":[0,1],"n":1}]})");
    app.own_character.write({{"actionQuick", {{{"item", {200, 50}}}}}});
    auto open_bin = [&](double answered_after) {
        app.hud_actions.act("potion", 0);
        pass(answered_after);
        take(R"({"t":"garbageOpenFb","fb":1})");
        pass(0.1);
    };
    auto is_open = [] { return Hand::screen_text().find("เลือกไอเทมที่จะทำลาย") != std::string::npos; };
    auto leave_line = [&] {
        write("ขายดาบ");
        Ui::main().set_focus(nullptr);
    };
    struct Case {
        const char* what;
        std::function<void()> begin, end;
    };
    for (const Case& one :
         {Case{"steers", [&] { steer(); }, [&] { thumb.lift(); }},
          Case{"has steered", [&] { steer(), thumb.lift(); }, [] {}},
          Case{"strikes", [&] { world.targeting.auto_attack = true; }, [&] { world.targeting.auto_attack = false; }},
          Case{"has a half-written line", leave_line, [&] { phone.sheet.close(); }}}) {
        SCOPED_TRACE(one.what);
        pass(2);
        world.set_updating(false);  // nobody stands there to be struck
        one.begin();
        open_bin(4);
        EXPECT_TRUE(is_open());
        one.end();
        world.set_updating(true);
        app.winl.close();
    }
    pass(2);
    app.hud_actions.act("potion", 0);
    app.hud_actions.open("RANK");
    take(R"({"t":"garbageOpenFb","fb":1})");
    pass(0.1);
    EXPECT_TRUE(is_open()) << "above the window";
    app.winl.close();
    pass(2);
    write("ขายดาบ");
    open_bin(0.5);
    EXPECT_FALSE(is_open()) << "he types";
    Ui::main().set_focus(nullptr);
    pass(0.1);
    EXPECT_TRUE(is_open());
}

TEST_F(HandsFullTest, who_presses_a_card_again_on_a_slow_line_is_asked_once) {
    take(R"({"t":"inven","list":[{"x":0,"y":0,"id":[200,28],"n":9},{"x":1,"y":0,"id":[200,70],"n":9}]})");
    take(R"({"t":"productTypes","list":[1,2]})");
    app.own_character.write({{"actionQuick", {{{"item", {200, 28}}}, {{"item", {200, 70}}}}}});
    for (int slot : {0, 1}) {
        SCOPED_TRACE(slot);
        app.hud_actions.act("potion", slot);
        pass(0.8);
        app.hud_actions.act("potion", slot);
        pass(0.8);
        take(slot == 0 ? R"({"t":"friends","list":[{"name":"สายฝน","db":31,"online":true,"group":1,"lv":9}]})"
                       : R"({"t":"productTypes","list":[1,2]})");
        pass(0.1);
        EXPECT_EQ(asked(), WinLayer::QUESTION);
        app.winl.end_question();
        pass(3);
        EXPECT_EQ(asked(), "");
        app.winl.close();
    }
}

TEST_F(HandsFullTest, the_server_hears_no_when_a_fight_closes_what_it_has_asked) {
    write("ขายดาบ");
    take(R"({"t":"productFb","st":15,"key":5})");
    pass(0.2);
    EXPECT_EQ(asked(), "");
    phone.sheet.close();
    pass(0.1);
    ASSERT_EQ(asked(), WinLayer::QUESTION);
    take_sent();
    take(R"({"t":"conftStart","name":"ฝน","tar":8})");
    pass(0.1);
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"productCancel"})"));
    EXPECT_EQ(asked(), "");
}

TEST_F(HandsFullTest, a_fight_that_begins_by_itself_is_seen_and_keeps_what_was_written) {
    write("ขายดาบ");
    take(R"({"t":"conftStart","name":"ฝน","tar":8})");
    pass(0.2);
    EXPECT_FALSE(phone.sheet.is_open());
    EXPECT_FALSE(Ui::main().typing());
    take(R"({"t":"conftEnd","why":1})");
    phone.sheet.open();
    EXPECT_EQ(phone.sheet.written(), "ขายดาบ");
    phone.sheet.close();
    phone.editor.open();
    take(R"({"t":"conftStart","name":"ฝน","tar":8})");
    EXPECT_FALSE(phone.editor.is_open());
}

TEST_F(HandsFullTest, a_trade_comes_in_place_of_a_window_and_above_no_question) {
    app.hud_actions.open("RANK");
    take(R"({"t":"tradeFb","ans":0,"name":"ดาว","tar":8})");
    EXPECT_TRUE(is_open("trade"));
    take(R"({"t":"tradeCancel","why":0})");
    app.winl.confirm("ลบเพื่อน?", {{"ลบ", [] {}}});
    take(R"({"t":"tradeFb","ans":0,"name":"ดาว","tar":8})");
    pass(1);
    EXPECT_FALSE(is_open("trade"));
    app.winl.end_question();
    pass(0.1);
    EXPECT_TRUE(is_open("trade"));
}

TEST_F(HandsFullTest, who_agrees_to_a_trade_while_he_writes_gets_its_window_and_keeps_his_line) {
    write("ขายดาบ");
    for (const char* answer : {"ปฏิเสธ", "ตกลง"}) {
        EXPECT_TRUE(Ui::main().typing());
        take(R"({"t":"tradeAsk","name":"ดาว"})");
        pass(1);
        press(answer);
    }
    take(R"({"t":"tradeFb","ans":0,"name":"ดาว","tar":8})");
    EXPECT_TRUE(is_open("trade"));
    take(R"({"t":"tradeCancel","why":0})");
    phone.sheet.open();
    EXPECT_EQ(phone.sheet.written(), "ขายดาบ");
}

TEST_F(HandsFullTest, who_steers_while_a_window_opens_by_itself_stands_still) {
    steer();
    app.hud_actions.open("RANK");
    pass(0.1);
    ASSERT_TRUE(app.winl.is_open());
    float x = world.actors.player->position().x;
    thumb.move({5, 0});
    pass(1);
    EXPECT_EQ(world.actors.player->position().x, x);
    thumb.lift();
    app.winl.close();
    pass(0.5);
    steer();
    EXPECT_GT(world.actors.player->position().x, x) << "the next touch steers again";
    thumb.lift();
}

TEST_F(HandsFullTest, a_late_answer_of_a_villager_takes_no_question_away) {
    app.winl.confirm("ลบเพื่อน?", {{"ลบ", [] {}}});
    pass(1);
    app.now.npc_near = &world.actors.make_actor(Actor::NPC, 77);
    app.now.npc_near->cid = "8,2";
    app.service_answers.talk_open(Id{8, 2});
    pass(0.2);
    EXPECT_EQ(asked(), WinLayer::QUESTION);
    app.winl.end_question();
    pass(0.2);
    EXPECT_TRUE(is_open("talk"));
}

}  // namespace
}  // namespace velkor
