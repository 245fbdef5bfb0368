#include "play/guide/guide.h"

#include "../app/on_the_green.h"
#include "engine/base/text.h"
#include "hud/hud_actions.h"
#include "lobby/session.h"
#include "play/bot/bot.h"
#include "play/guide/givers.h"
#include "play/guide/quest_goals.h"
#include "world/gates.h"
#include "world/movement.h"
#include "world/targeting.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

constexpr Id VILLAGE{1, 0}, HEADMAN{8, 1};

struct GuideTest : OnTheGreen {
    Guide& guide = app.part<Guide>();

    void stand_at(float x, float z) { player().set_position({x, 0, -z}); }
    void lead(std::vector<Vec2> places, Id villager = {}) {
        guide.lead_to({.label = "ทุ่ง", .places = {{VILLAGE, std::move(places)}}, .villager = villager});
    }
    bool shows(std::string_view text) { return Hand::screen_text().find(text) != std::string::npos; }
    int orders() { return int(take_sent({"move"}).size()); }
};

TEST_F(GuideTest, goes_to_the_nearest_place_and_says_how_far_it_is) {
    lead({{900, 0}, {400, 0}, {-410, 0}});
    EXPECT_NEAR(world.movement.path().back().x, 400, 0.1);
    wait(0.1);
    EXPECT_TRUE(shows("🧭 กำลังเดินไป ทุ่ง · อีก 40 ม.")) << Hand::screen_text();
    EXPECT_EQ(orders(), 1);
    wait(3);
    EXPECT_EQ(orders(), 0) << "it is on its way";
    stand_at(370, 0);
    wait(1.1);
    EXPECT_FALSE(guide.leads());
    EXPECT_THAT(take_lines(), ElementsAre("[นำทาง] ถึง ทุ่ง แล้ว"));
    EXPECT_TRUE(shows("🧭 ถึง ทุ่ง แล้ว"));
    wait(8);
    EXPECT_FALSE(shows("🧭"));
}

TEST_F(GuideTest, lets_go_at_the_first_touch) {
    auto still_leads_after = [&](auto touch) {
        lead({{400, 0}});
        touch();
        wait(1.5);
        return guide.leads();
    };
    auto push_stick = [&](float far) {
        return [this, far] {
            world.movement.joy = {far, 0};
            world.movement.steer(0.01);
            world.movement.joy = {};
            world.movement.steer(0.01);
        };
    };
    EXPECT_FALSE(still_leads_after(push_stick(0.31f)));
    EXPECT_TRUE(still_leads_after(push_stick(0.29f))) << "that was only brushed";
    EXPECT_FALSE(still_leads_after([&] { world.movement.send_to({0, 0, 50}); }));
    EXPECT_THAT(take_lines(), testing::Contains("[นำทาง] หยุดนำทาง (บังคับตัวละครเอง)").Times(2));
    EXPECT_NEAR(world.movement.path().back().z, 50, 0.1) << "it doesn't turn round";
    EXPECT_FALSE(still_leads_after([&] { guide.stop(); }));
    EXPECT_TRUE(still_leads_after([] { net().ended(); })) << "he comes back by himself";
    EXPECT_FALSE(still_leads_after([&] { app.session.leaving(); })) << "he may come back another day";
    EXPECT_THAT(take_lines(), IsEmpty());
}

TEST_F(GuideTest, a_fight_on_the_way_is_no_obstacle_but_a_wall_is) {
    world.targeting.auto_attack = true;
    lead({{400, 0}});
    EXPECT_FALSE(world.targeting.auto_attack) << "there was one before it began";
    for (int i = 0; i < 9; ++i) {
        world.targeting.auto_attack = true;
        world.movement.halt();
        wait(3);
        EXPECT_TRUE(guide.leads());
        world.targeting.auto_attack = false;
        wait(1);
    }
    EXPECT_EQ(orders(), 10) << "after each fight it goes on";

    lead({{0, 3900}});  // where there is no ground
    for (int i = 0; i < 8; ++i) {
        world.movement.follow_path(1000);
        wait(1);
    }
    EXPECT_EQ(orders(), 6);
    EXPECT_THAT(take_lines(), ElementsAre("[นำทาง] เดินไป ทุ่ง ไม่ได้ (ทางถูกบล็อก)"));
}

TEST_F(GuideTest, whoever_has_the_feet_for_a_moment_is_no_wall) {
    lead({{1400, 0}});
    for (float x = 10; x < 100; x += 10) {
        stand_at(x, 0);
        world.movement.joy = {0.2f, 0};
        world.movement.steer(0.01);
        world.movement.joy = {};
        world.movement.steer(0.01);
        wait(1.1);
        EXPECT_TRUE(guide.leads()) << x;
    }
}

TEST_F(GuideTest, looks_for_the_way_anew_from_wherever_the_player_has_come) {
    guide.lead_to({.label = "ป่า", .places = {{Id{2, 0}, {{0, 0}}}}});
    stand_at(900, 960);
    wait(2);
    EXPECT_EQ(take_sent({"gate"}).size(), 1u);
    app.own_character.write({{"map", {233, 0}}});  // by a card
    wait(0.2);
    EXPECT_TRUE(guide.leads());

    app.own_character.write({{"map", {1, 0}}});
    lead({{400, 0}});
    app.own_character.replaced();
    EXPECT_FALSE(guide.leads()) << "the next character has goals of its own";

    world.movement.still = true;
    orders();
    lead({{400, 0}});
    wait(2);
    EXPECT_FALSE(guide.leads());
    EXPECT_EQ(orders(), 0) << "nobody walks away from his stall";
}

TEST_F(GuideTest, tells_why_it_cant) {
    guide.lead_to({.label = "ดวงจันทร์", .places = {{Id{99, 0}, {{0, 0}}}}});
    EXPECT_THAT(take_lines(), ElementsAre("[นำทาง] ไม่มีเส้นทางจาก หมู่บ้านลมทอง ไป ดวงจันทร์ (ต้องไปทางรถ / NPC วาร์ป)"));
    lead({});
    EXPECT_THAT(take_lines(), ElementsAre("[นำทาง] ไม่พบตำแหน่ง ทุ่ง ในแผนที่นี้"));
    lead({{400, 0}});
    player().kill();
    wait(0.2);
    EXPECT_THAT(take_lines(), ElementsAre("[นำทาง] ตัวละครล้ม — หยุดนำทาง"));
    app.now.in_world = false;
    lead({{400, 0}});
    EXPECT_EQ(toast(), "ต้องอยู่ในเกมก่อน");
    EXPECT_FALSE(guide.leads());
}

TEST_F(GuideTest, a_gate_on_the_way_asks_nothing_and_is_used_once) {
    guide.lead_to({.label = "ป่า", .places = {{Id{2, 0}, {{0, 0}}}}});
    int asked = 0;
    Life life;
    world.signals.gate_enter.connect(life, [&](const Value&) { ++asked; });
    world.tables.gates = at(app.tables.gates_tab(), "1,0");
    stand_at(900, 960);
    wait(3);
    world.gates.tick(1);
    EXPECT_EQ(asked, 0);
    EXPECT_THAT(take_sent({"gate"}), ElementsAre(R"({"c":"gate","id":1,"index":0})"));
    wait(9);
    EXPECT_THAT(take_sent({"gate"}), ElementsAre(R"({"c":"gate","id":1,"index":0})")) << "there was no answer";
    guide.stop();
    world.gates.tick(1);
    EXPECT_EQ(asked, 1) << "who stays is asked like everybody";
}

TEST_F(GuideTest, guide_and_bot_never_pull_at_the_same_character) {
    auto& bot = app.part<Bot>();
    lead({{400, 0}});
    bot.toggle_run(true);
    EXPECT_FALSE(guide.leads());
    lead({{400, 0}});
    EXPECT_FALSE(bot.on());
    bot.toggle_run(true);
    bot.guide.start("1,0", {400, 0, 0});
    EXPECT_TRUE(bot.on() && guide.leads()) << "that is its way back";
}

// ---- quests

TEST_F(GuideTest, knows_where_each_step_of_a_quest_is_done) {
    struct Case {
        const char* progress;
        int quest;
        std::string label;
        Id map;
        Vec2 place;
        std::string why_not;
    };
    const Case CASES[] = {
        {R"("qid":0,"step":0)", 0, "ผู้ใหญ่ทองดี", VILLAGE, {0, 130}, ""},
        {R"("qid":0,"step":1)", 0, "", {}, {}, "เควสนี้ทำครบแล้ว — กดสำเร็จเพื่อรับรางวัล"},
        {R"("qid":2,"step":0)", 2, "ไปที่ลานหินใหญ่", VILLAGE, {825, 375}, ""},
        {R"("qid":3,"step":0,"prog":{"mobN":2})", 3, "เห็ดง่วง", VILLAGE, {520, 330}, ""},
        {R"("qid":1,"step":0)", 1, "ปุยนุ่น", VILLAGE, {520, -60}, ""},
        {R"("qid":5,"step":0)", 5, "ฤๅษีตะเกียง", {2, 0}, {55, -60}, ""},
        {R"("qid":7,"step":0)", 7, "", {}, {}, "ขั้นนี้ไม่มีจุดให้เดินไป (เก็บของ / ใช้ไอเทม / เลเวล)"},
    };
    for (const Case& one : CASES) {
        take(format(R"({"t":"questProg",%s})", one.progress));
        Goal goal = quest_goal(app, one.quest);
        EXPECT_EQ(goal.label, one.label);
        EXPECT_EQ(goal.why_not, one.why_not);
        if (one.map) {
            ASSERT_FALSE(goal.places[one.map].empty()) << one.label;
            EXPECT_EQ(goal.places[one.map].front(), one.place) << one.label;
        }
    }
}

TEST_F(GuideTest, the_quest_window_begins_and_ends_the_way) {
    take(R"({"t":"questProg","qid":3,"step":0,"join":false})");
    app.hud_actions.open("MENU_QUEST_BUTTON");
    press("▶ เดินไปทำเควสนี้");
    EXPECT_FALSE(Hand::find("▶ เดินไปทำเควสนี้")) << "the window makes room";
    EXPECT_TRUE(shows("▶ เห็ดหลับขวางทาง"));
    EXPECT_EQ(guide.quest(), 3);
    app.hud_actions.open("MENU_QUEST_BUTTON");
    wait(0.05);
    EXPECT_TRUE(Hand::find("■ หยุดนำทาง"));
    guide.stop("ถึงแล้ว");
    wait(0.05);
    press("▶ เดินไปทำเควสนี้");
    app.hud_actions.open("MENU_QUEST_BUTTON");
    press("■ หยุดนำทาง");
    EXPECT_TRUE(Hand::find("▶ เดินไปทำเควสนี้"));
    EXPECT_FALSE(guide.leads());
}

TEST_F(GuideTest, signs_vanish_with_the_word_that_settles_them) {
    auto sign_of = [&](Id villager) {
        for (const Giver& giver : app.part<Givers>().on_map(VILLAGE)) {
            if (giver.villager == villager) {
                return std::string(giver.sign());
            }
        }
        return std::string();
    };
    constexpr Id TAILOR{8, 3}, TEACHER{8, 8};
    EXPECT_EQ(sign_of(TEACHER), "!");
    EXPECT_EQ(sign_of(HEADMAN), "");
    take(R"({"t":"questProg","qid":0,"step":0})");
    EXPECT_EQ(sign_of(HEADMAN), "?");
    EXPECT_TRUE(can_report(app, HEADMAN));
    take(R"({"t":"questEnd","qid":0,"complete":true})");
    EXPECT_EQ(sign_of(HEADMAN), "");
    EXPECT_FALSE(can_report(app, HEADMAN));

    EXPECT_EQ(sign_of(TAILOR), "!");
    take(R"({"t":"questProg","qid":1,"step":0})");
    EXPECT_EQ(sign_of(TAILOR), "…") << "she still waits for the fluff";
    EXPECT_FALSE(can_report(app, TAILOR));
    take(R"({"t":"questFlag","qid":1,"kind":"qitem","on":true})");
    EXPECT_EQ(sign_of(TAILOR), "?");
    take(R"({"t":"questEnd","qid":1,"complete":true})");
    EXPECT_EQ(sign_of(TAILOR), "") << "she sleeps well now";
}

TEST_F(GuideTest, the_list_of_those_with_quests_leads_to_them) {
    take(R"({"t":"questProg","qid":0,"step":0})");
    take(R"({"t":"crow","gid":41,"cid":[8,1],"pos":[0,0,130]})");
    app.hud_actions.open("QUEST_GIVERS");
    wait(0.05);
    EXPECT_TRUE(shows("ผู้ใหญ่ทองดี  · 13 ม."));
    EXPECT_TRUE(shows("ส่ง: ก้าวแรกที่ลมทอง"));
    press("walk to 8,1");
    EXPECT_FALSE(shows("ส่ง: "));
    stand_at(0, 103);
    wait(1.5);
    EXPECT_THAT(take_sent({"npc"}), ElementsAre(HasSubstr(R"("id":41)"))) << "he is spoken to";
    EXPECT_THAT(take_lines(), testing::Contains("[นำทาง] ถึง ผู้ใหญ่ทองดี แล้ว"));
}

}  // namespace
}  // namespace velkor
