#include "../app/on_the_green.h"
#include "core/bag.h"
#include "core/quests.h"
#include "engine/base/text.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "items/item_db.h"
#include "items/item_grid.h"
#include "play/villagers/shop_goods.h"
#include "play/villagers/talk_conditions.h"
#include "play/villagers/talk_table.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/world.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr Id SMITH{8, 2}, HERBALIST{8, 4}, HEADMAN{8, 1}, TAILOR{8, 3};

struct VillagersTest : Played {
    VillagersTest() {
        take(R"({"t":"me","gaea":7,"name":"น้ำผึ้ง","level":40,"money":1000,"invLine":0,"cls":2})");
        net().test_sink = [this](const Value& command) {
            bool is_asked_for_now_and_then = text(command, "c") == "feed";
            is_asked_for_now_and_then ? void() : sent.push_back(command);
        };
    }

    // He stands before the player and is ready to talk.
    void talk_with(Id kind) {
        World& world = enter_green(app);
        Actor& villager = world.actors.make_actor(Actor::NPC, 77);
        villager.cid = kind.key();
        villager.info = {{"name", "ลุงใจดี"}};
        app.now.npc_near = &villager;
        app.dispatcher.take({{"t", "npcfb"}, {"fb", 1}, {"npc", kind.pair()}});
        wait(0.05);
    }
    void open_shop(Id kind, std::string_view answer) {
        talk_with(kind);
        press(answer);
        sent.clear();
    }
    static ItemGrid& grid() { return *Ui::main().root().all<ItemGrid>().front(); }
    void give(std::string_view item) {
        take(format(R"({"t":"invadd","item":%s})", item));
        wait(0.05);
    }
};

TEST_F(VillagersTest, answers_lead_on_or_do_something) {
    talk_with(SMITH);
    EXPECT_TRUE(Hand::find("ลุงใจดี"));
    press("▸ อาวุธแบบไหนเหมาะกับฉัน");
    EXPECT_TRUE(Hand::find("▸ กลับไปดูของต่อ"));
    press("▸ กลับไปดูของต่อ");
    press("▸ แวะมาทักเฉยๆ");
    EXPECT_FALSE(app.winl.is_open());
    talk_with(HERBALIST);
    press("▸ ช่วยรักษาแผลให้หน่อย");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"npcBasic","action":2,"npc":77,"talk":1})"));
    EXPECT_FALSE(app.winl.is_open());
    talk_with({8, 99});
    EXPECT_TRUE(Hand::find("...")) << "a stranger has nothing to say";
    press("ปิด");
}

TEST_F(VillagersTest, whoever_was_asked_last_talks) {
    talk_with(HEADMAN);
    app.winl.close();
    app.now.npc_near = &app.now.world->actors.make_actor(Actor::NPC, 78);
    app.now.npc_near->cid = SMITH.key();
    for (Id kind : {HERBALIST, SMITH}) {
        app.dispatcher.take({{"t", "npcfb"}, {"fb", 1}, {"npc", kind.pair()}});
        wait(0.05);
        EXPECT_EQ(app.winl.is_open(), kind == SMITH) << kind.key();
    }
}

TEST_F(VillagersTest, a_double_tap_gives_one_answer) {
    talk_with(TAILOR);
    wait(0.4);
    Vec2 place = Hand::find("▸ ป้าดูเหนื่อยๆ นะ นอนไม่พอหรือ (เควส)")->screen_rect().centre();
    for (int tap = 0; tap < 2; ++tap) {
        for (Touch::Phase phase : {Touch::PRESS, Touch::RELEASE}) {
            Ui::main().take_input({Touch{.phase = phase, .position = place}, now()});
            wait(0.05);
        }
    }
    EXPECT_TRUE(Hand::find("▸ รอเดี๋ยวนะป้า")) << "the way out lies where the first tap was";
}

TEST_F(VillagersTest, only_what_belongs_to_a_place_closes_with_it) {
    talk_with(SMITH);
    app.now.left();
    EXPECT_FALSE(app.winl.is_open()) << "he stayed behind";
    app.hud_actions.open("MENU_INVENTORY_BUTTON");
    app.winl.confirm("ทำลายไอเทม?", {{"ทำลาย", [] {}}});
    app.now.left();
    wait(0.05);
    EXPECT_TRUE(is_open("inv"));
    EXPECT_TRUE(Hand::find("ทำลาย"));
}

TEST_F(VillagersTest, quests_are_offered_while_there_is_something_to_them) {
    talk_with(TAILOR);
    EXPECT_FALSE(Hand::find("▸ เอาปุยนุ่นมาให้แล้ว (ส่งเควส)")) << "nobody asked for it";
    press("▸ ป้าดูเหนื่อยๆ นะ นอนไม่พอหรือ (เควส)");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"questNpc","start":true,"npc":77,"talk":1,"qid":1})"));
    EXPECT_TRUE(Hand::find("▸ รอเดี๋ยวนะป้า"));
    take(R"({"t":"questProg","qid":1,"step":0})");
    talk_with(TAILOR);
    EXPECT_FALSE(Hand::find("▸ ป้าดูเหนื่อยๆ นะ นอนไม่พอหรือ (เควส)"));
    press("▸ เอาปุยนุ่นมาให้แล้ว (ส่งเควส)");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"questNpc","start":false,"npc":77,"talk":2,"qid":1})"));
    take(R"({"t":"questEnd","qid":1,"complete":true})");
    talk_with(TAILOR);
    EXPECT_FALSE(Hand::find("▸ ป้าดูเหนื่อยๆ นะ นอนไม่พอหรือ (เควส)"));
    EXPECT_TRUE(Hand::find("▸ แวะมาดูว่าป้าตื่นหรือยัง")) << "she knows who brought the fluff";
    take(R"({"t":"questEnd","qid":11,"complete":true})");
    EXPECT_TRUE(talk_ok(app, "guard", 1, 1, *parse_json(R"({"n":6,"a":3,"q":[11]})"))) << "this one may be done again";
    take(R"({"t":"questEnd","qid":5,"complete":true})");
    EXPECT_FALSE(talk_ok(app, "teacher", 1, 0, *parse_json(R"({"n":2,"a":3,"q":[5]})"))) << "but not that one";
}

TEST_F(VillagersTest, conditions_compare_what_the_player_is_and_has) {
    take(R"({"t":"skills","list":[[1,3,1]]})");
    take(R"({"t":"questProg","qid":3,"step":1})");
    take(R"({"t":"questEnd","qid":4,"complete":true})");
    give(R"({"x":0,"y":0,"id":[1,18],"n":5})");
    auto holds = [this](std::string_view condition) { return cond_ok(app, *parse_json(condition)); };
    for (const char* condition : {
             R"("none")",
             R"({"u":1})",
             R"({"u":1,"sl":4,"lv":40})",
             R"({"u":1,"cls":6})",
             R"({"u":1,"sc":3})",
             R"({"u":1,"q":[3,1]})",
             R"({"u":1,"dq":[4],"xq":[5]})",
             R"({"u":1,"it":[[1,18,5]]})",
             R"({"u":1,"sk":[[1,3,2]],"xs":[[1,4]]})",
             R"({"u":1,"m":1000})",
             R"({"u":1,"t":[0,23]})",
         }) {
        EXPECT_TRUE(holds(condition)) << condition;
    }
    for (const char* condition : {
             R"({})",
             R"({"u":1,"sl":3,"lv":40})",
             R"({"u":1,"sl":9})",
             R"({"u":1,"cls":5})",
             R"({"u":1,"q":[3,0]})",
             R"({"u":1,"xq":[3]})",
             R"({"u":1,"xq":[4]})",
             R"({"u":1,"dq":[3]})",
             R"({"u":1,"it":[[1,18,6]]})",
             R"({"u":1,"it":[[1,19,0]]})",
             R"({"u":1,"sk":[[1,3,3]]})",
             R"({"u":1,"xs":[[1,3]]})",
             R"({"u":1,"f":[[1,3]]})",
             R"({"u":1,"m":1001})",
             R"({"u":1,"pt":2})",
             R"({"u":1,"t":[24,4]})",
         }) {
        EXPECT_FALSE(holds(condition)) << condition;
    }
    EXPECT_EQ(talk_place("headman", 2, 0, 1), 7) << "after a case of four answers and one of three";
}

TEST_F(VillagersTest, buys_and_says_so_once_the_goods_have_come) {
    open_shop(HERBALIST, "▸ ซื้อยา");
    EXPECT_TRUE(Hand::find("💰 1,000"));
    grid().double_tapped(0);
    wait(0.05);
    press("+10");
    press("+");
    EXPECT_TRUE(Hand::find("รวม 144 · มีเงิน 1,000"));
    press("ซื้อ");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"buy","mid":8,"sid":4,"id":77,"page":0,"x":0,"y":0,"n":12})"));
    EXPECT_THAT(lines, IsEmpty());
    take(R"({"t":"money","money":856})");
    give(R"({"x":0,"y":0,"id":[1,18],"n":12})");
    EXPECT_THAT(take_lines(), ElementsAre("ซื้อ น้ำแดงขวดเล็ก x12"));
    EXPECT_TRUE(Hand::find("💰 856"));

    grid().double_tapped(0);
    wait(0.05);
    press("ซื้อ");
    take(R"({"t":"invnum","x":0,"y":0,"n":11})");
    wait(9);
    EXPECT_THAT(take_lines(), ElementsAre(HasSubstr("ยังไม่ตอบ"))) << "nobody knows whether it failed";

    grid().double_tapped(0);
    wait(0.05);
    press("สูงสุด");
    EXPECT_TRUE(Hand::find("รวม 852 · มีเงิน 856"));
    press("+");
    EXPECT_TRUE(Hand::find("รวม 864 · มีเงิน 856"));
    sent.clear();
    press("ซื้อ");
    EXPECT_THAT(take_sent(), IsEmpty()) << "for want of money";
}

TEST_F(VillagersTest, two_quick_taps_on_buying_do_not_close_what_they_opened) {
    open_shop(HERBALIST, "▸ ซื้อยา");
    grid().double_tapped(0);
    auto touch_beside = [] {
        for (Touch::Phase phase : {Touch::PRESS, Touch::RELEASE}) {
            Ui::main().take_input({Touch{.phase = phase, .position = {5, 5}}, now()});
        }
        wait(0.05);
    };
    wait(0.05);
    touch_beside();
    EXPECT_TRUE(Hand::find("+10")) << "the second tap, where the button was";
    wait(0.8);
    touch_beside();
    EXPECT_FALSE(Hand::find("+10"));
}

TEST_F(VillagersTest, who_was_asked_twice_does_not_take_the_shop_away) {
    open_shop(HERBALIST, "▸ ซื้อยา");
    app.dispatcher.take({{"t", "npcfb"}, {"fb", 1}, {"npc", HERBALIST.pair()}});
    wait(0.05);
    EXPECT_TRUE(Hand::find("ขายของ"));
    app.winl.close();
    talk_with(HERBALIST);
    EXPECT_TRUE(Hand::find("▸ ซื้อยา"));
}

TEST_F(VillagersTest, whoever_does_something_else_on_the_way_is_spoken_to_all_the_same) {
    app.hud_actions.open("MENU_INVENTORY_BUTTON");
    talk_with(HERBALIST);
    EXPECT_TRUE(is_open("talk"));
    app.winl.close();
    take(R"({"t":"npcfb","fb":1,"npc":[8,4]})");
    EXPECT_FALSE(app.winl.is_open()) << "he tapped twice";

    app.phone->sheet.write_to("รอด้วย");
    talk_with(HERBALIST);
    EXPECT_FALSE(app.winl.is_open());
    app.phone->sheet.close();
    app.phone->sheet.open();
    app.winl.tick();
    EXPECT_TRUE(Hand::find("▸ ซื้อยา"));
    app.winl.close();
    EXPECT_EQ(app.phone->sheet.written(), "รอด้วย");
}

TEST_F(VillagersTest, a_sword_has_come_also_when_its_count_is_0) {
    open_shop(SMITH, "▸ ขอดูอาวุธ หินตีบวก และวัตถุดิบ");
    grid().double_tapped(0);
    wait(0.05);
    press("ซื้อ");
    give(R"({"x":0,"y":0,"id":[0,0],"n":0})");
    EXPECT_THAT(take_lines(), ElementsAre(HasSubstr("ซื้อ ")));
}

TEST_F(VillagersTest, selling_asks_for_dear_pieces_and_never_sells_another_one) {
    open_shop(SMITH, "▸ ขอดูอาวุธ หินตีบวก และวัตถุดิบ");
    press("ขายของ");
    give(R"({"x":0,"y":0,"id":[0,1],"n":1})");
    for (int quick_taps = 0; quick_taps < 2; ++quick_taps) {
        grid().tapped(0);
        wait(0.05);
        press("sell 0,0 0,1");
    }
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"sell","mid":8,"sid":2,"id":77,"x":0,"y":0})"));
    wait(3);  // on a bad line
    take(R"({"t":"invdel","x":0,"y":0})");
    wait(0.4);
    EXPECT_TRUE(grid().cells().empty());
    EXPECT_THAT(toast(), HasSubstr("ขาย ดาบไม้ไผ่ ได้ "));
    EXPECT_TRUE(Hand::find("↩ ซื้อคืนของที่ขายไป")) << "it may have been a mistake";

    give(R"({"x":0,"y":0,"id":[0,1],"n":1,"dmg":3})");
    grid().double_tapped(0);
    wait(0.05);
    EXPECT_THAT(take_sent(), IsEmpty());
    give(R"({"x":0,"y":0,"id":[0,1],"n":1,"dmg":9})");
    press("ยืนยันขาย");
    EXPECT_THAT(take_sent(), IsEmpty()) << "another one lies there by now";

    give(R"({"x":0,"y":0,"id":[310,1],"n":1})");
    grid().double_tapped(0);
    wait(0.05);
    EXPECT_THAT(take_sent(), IsEmpty());
    EXPECT_THAT(lines.back(), HasSubstr("ไอเทมนี้ขายให้ NPC ไม่ได้"));
}

TEST_F(VillagersTest, the_bag_says_how_much_more_it_holds) {
    int pile = item_db().get_def({1, 18}).pile;
    give(R"({"x":0,"y":0,"id":[1,18],"n":4})");
    EXPECT_EQ(room_for(app.bag, {1, 18}), 41 * pile + pile - 4);
    EXPECT_EQ(room_for(app.bag, {0, 1}), 41);
    app.dispatcher.take({{"t", "land"}, {"comm", 2.5}});
    EXPECT_THAT(lines.back(), HasSubstr("2.5%"));
    std::vector<SalePage> pages = sale_pages(SMITH);
    EXPECT_EQ(pages.front().label, "อาวุธ");
    EXPECT_EQ(pages.front().offers[2].price(), 734) << "its usual price, and two per cent";
    EXPECT_EQ(pages.front().offers[17].way(), Offer::BUNDLES);
    EXPECT_THAT(sale_pages(HEADMAN), IsEmpty());
}

}  // namespace
}  // namespace velkor
