#include "play/clubs/club.h"
#include "../app/played.h"
#include "core/bag.h"
#include "core/players.h"
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "hud/hud_actions.h"
#include "items/item_grid.h"
#include "play/villagers/villager_service.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

struct ClubTest : Played {
    ClubTest() {
        take(R"({"t":"me","gaea":7,"id":31,"name":"น้ำผึ้ง","level":40,"money":120000})");
        app.hud_actions.open("MENU_GUILD_BUTTON");
        wait(0.05);
        sent.clear();
    }
    Club& club = app.part<Club>();

    void join(int64_t master = 31) {
        take(
            format(R"({"t":"club","id":5,"name":"ว่าวลม","master":%d,"masterName":"น้ำผึ้ง","rank":1,"notice":"คืนนี้สองทุ่ม"})",
                   master));
        take(R"({"t":"clubMembers","list":[
            {"db":31,"name":"น้ำผึ้ง","lv":40,"online":true},
            {"db":32,"name":"ใบเตย","lv":20,"online":true,"map":[2,0]},
            {"db":33,"name":"สายฝน","lv":90,"online":false,"map":[2,0]}]})");
        wait(TO_FOLLOW);
    }
    // Also one that has to be scrolled to, or whose words stand elsewhere too.
    static void press_button(std::string_view text) {
        std::vector<Button*> all = Ui::main().root().all<Button>();
        auto found = std::ranges::find(all, text, &Button::text);
        ASSERT_NE(found, all.end());
        (*found)->press();
        wait(0.05);
    }
    void ask_villager(int64_t service, const char* answer = "{}") {
        VillagerService::find(service)->deed(app, {.set = "x", .answer = *parse_json(answer)});
        wait(0.05);
    }
};

TEST_F(ClubTest, shows_members_and_lets_the_master_kick_them) {
    EXPECT_THAT(screen(), HasSubstr("ยังไม่ได้อยู่ในคลับ"));
    join();
    EXPECT_THAT(screen(), HasSubstr("2/3 ออนไลน์"));
    EXPECT_THAT(screen(), HasSubstr("หัวหน้า น้ำผึ้ง · อันดับ 2"));
    EXPECT_THAT(screen(), HasSubstr("Lv.90 · ออฟไลน์"));
    EXPECT_THAT(screen(), Not(HasSubstr("ออกจากคลับ"))) << "the master can't";
    EXPECT_FALSE(Hand::find("member 31 เตะ"));
    EXPECT_FALSE(Hand::find("member 31 กระซิบ"));
    EXPECT_FALSE(Hand::find("member 33 กระซิบ")) << "nobody hears it";

    press("member 33 เตะ");
    press("ยืนยัน");
    take_sent();
    lose_line();  // and the answer with it
    join();
    app.hud_actions.open("MENU_GUILD_BUTTON");
    wait(0.05);

    for (int member : {32, 33}) {
        press(format("member %d เตะ", member));
        press("ยืนยัน");
    }
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"clubKick","cha":32})", R"({"c":"clubKick","cha":33})"));
    take(R"({"t":"clubDelFb","fb":0})");
    EXPECT_EQ(toast(), "เตะสมาชิกไม่สำเร็จ");
    tell(R"({"t":"clubDelFb","fb":1})");
    EXPECT_THAT(screen(), HasSubstr("ใบเตย"));
    EXPECT_THAT(screen(), Not(HasSubstr("สายฝน"))) << "the server sends no new list";
}

TEST_F(ClubTest, follows_the_player_in_and_out) {
    take(R"({"t":"clubAsk","master":"ใบเตย","club":"ว่าวลม"})");
    wait(50);
    EXPECT_THAT(take_sent(), IsEmpty()) << "it has time";
    press("เข้าร่วม");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"clubAnswer","ok":true})"));
    take(R"({"t":"clubAsk","master":"ดาว","club":"สายรุ้ง"})");
    join(32);
    EXPECT_THAT(screen(), Not(HasSubstr("สายรุ้ง"))) << "who has one can't join another";
    EXPECT_THAT(take_lines(), testing::Contains("คุณเข้าคลับ ว่าวลม แล้ว"));
    press_button("ออกจากคลับ");
    press("ยืนยันออก");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"clubLeave"})"));
    take(R"({"t":"clubLeaveFb","fb":1})");
    take(R"({"t":"clubDel"})");
    EXPECT_EQ(toast(), "ออกจากคลับแล้ว");
    EXPECT_FALSE(club.joined());
    take(R"({"t":"club","id":4294967295})");
    EXPECT_FALSE(club.joined());
    take_lines();
    join();
    EXPECT_THAT(take_lines(), IsEmpty()) << "he may just have come back";
    take(R"({"t":"clubDel"})");
    EXPECT_THAT(take_lines(), ElementsAre("คุณไม่ได้อยู่ในคลับ ว่าวลม แล้ว"));
    join();
    app.own_character.anew();
    EXPECT_FALSE(club.joined()) << "the next character has nothing to do with it";
}

TEST_F(ClubTest, invites_others_and_says_why_they_did_not_come) {
    auto offers = [&] {
        std::vector<PlayerDeed> menu;
        for (const auto& deed : app.players.deeds) {
            deed({.gaea = 9, .character = 32, .name = "ใบเตย"}, menu);
        }
        return std::ranges::find(menu, PlayerDeed::CLUB, &PlayerDeed::place) != menu.end();
    };
    EXPECT_FALSE(offers());
    join(32);
    EXPECT_FALSE(offers());
    join();
    EXPECT_TRUE(offers());
    take(R"({"t":"clubReqFb","fb":4,"name":"ใบเตย"})");
    EXPECT_EQ(toast(), "ใบเตย: คลับเต็ม");
    take(R"({"t":"clubReqFb","name":"ใบเตย"})");
    EXPECT_EQ(toast(), "ใบเตย เข้าคลับแล้ว");
}

TEST_F(ClubTest, is_founded_under_a_name) {
    ask_villager(7);
    EXPECT_THAT(screen(), HasSubstr("✔ เลเวล 30 ขึ้นไป (ตอนนี้ 40)"));
    EXPECT_THAT(screen(), HasSubstr("✖ เงิน 1,000,000"));
    auto type = [](const char* text) { Ui::main().root().all<TextField>().back()->set_text(text); };
    type(" ว ");
    Ui::main().root().all<TextField>().back()->changed(" ว ");
    press_button("สร้างคลับ");
    EXPECT_EQ(toast(), "ชื่อคลับต้องมีอย่างน้อย 2 ตัวอักษร");
    EXPECT_THAT(take_sent(), IsEmpty());
    Ui::main().root().all<TextField>().back()->changed(" ว่าว ");
    press_button("สร้างคลับ");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"clubNew","npc":0,"name":"ว่าว"})"));
}

TEST_F(ClubTest, gives_out_what_it_keeps) {
    ask_villager(11);
    EXPECT_EQ(toast(), "ต้องอยู่ในคลับก่อน");
    join();
    app.hud_actions.open("MENU_GUILD_BUTTON");
    wait(0.05);
    press("📦 คลังคลับ (ไอเทม · เงินคลับ)");
    take(R"({"t":"cstReset"})");
    take(R"({"t":"cstItem","ch":0,"item":{"x":1,"y":2,"id":[1,18],"n":12}})");
    take(R"({"t":"cstItem","ch":9,"item":{"x":1,"y":2,"id":[1,18]}})");
    take(R"({"t":"cstItem","ch":0,"item":{"x":1,"y":4,"id":[1,18]}})");
    take(R"({"t":"cstMoney","money":5000,"income":20})");
    take(R"({"t":"inven","list":[{"x":0,"y":0,"id":[0,1]}]})");
    wait(0.05);
    sent.clear();
    EXPECT_THAT(screen(), HasSubstr("เงินคลับ 5,000 · รายได้ 20"));
    auto tap = [](int cell) { Ui::main().root().all<ItemGrid>().front()->tapped(cell); };
    tap(0);
    tap(13);
    tap(13);
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"cstTake","ch":0,"x":1,"y":2,"ix":1,"iy":0})"));
    wait(4.1);
    EXPECT_THAT(toast(), HasSubstr("สมาชิกที่ได้รับสิทธิ์")) << "there was room";
    List full;
    for (int i = 0; i < app.bag.rows() * BagCell::COLUMNS; ++i) {
        full.push_back({{"x", i % 6}, {"y", i / 6}, {"id", {0, 1}}});
    }
    app.dispatcher.take({{"t", "inven"}, {"list", full}});
    wait(0.05);
    tap(13);
    wait(4.1);
    EXPECT_THAT(toast(), HasSubstr("ช่องเก็บของเต็ม"));
}

TEST_F(ClubTest, a_villager_offers_creatures_for_hire) {
    ask_villager(19, R"({"hs":[85,21]})");
    press("จ้าง");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"hireSummon","mid":85,"sid":21})"));
    take(R"({"t":"hireFc","fc":0})");
    ask_villager(19);
    EXPECT_THAT(screen(), HasSubstr("ตอนนี้จ้างอยู่: จิ้งจอกน้อยถือโคม"));
    EXPECT_FALSE(Hand::find("จ้าง"));
}

}  // namespace
}  // namespace velkor
