#include "../app/on_the_green.h"
#include "core/bag.h"
#include "engine/base/text.h"
#include "hud/hud_actions.h"
#include "hud/hud_feed.h"
#include "models/turntable.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/looks.h"
#include "world/world.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct CharWindowTest : Played {
    CharWindowTest() {
        Ui::main().resize({1600, 1400});  // so high that nothing has to be scrolled
        take(R"({"t":"me","gaea":7,"cha":1,"name":"น้ำผึ้ง","cls":1,"level":10,"statPoint":3,"skillPoint":5,
                 "hp":[50,80],"stats":[0,0,0,0,0,0],"puton":{"5":[0,1],"1":[51,4]},"grade":{"5":3},"look":{"1":[51,5],"5":[0,0]},
                 "invLine":0})");
    }

    void open(std::string_view key) {
        app.hud_actions.open(key);
        wait(0.05);
        sent.clear();
    }
    static bool can(std::string_view what) {
        auto* button = dynamic_cast<Button*>(Hand::find(what));
        return button && !button->disabled();
    }
};

TEST_F(CharWindowTest, points_are_given_out_in_one_go) {
    open("MENU_CHARACTER_BUTTON");
    EXPECT_FALSE(can("ยืนยัน"));
    press("POW +");
    press("DEX +5");
    EXPECT_TRUE(Hand::find("0  +3"));
    EXPECT_FALSE(can("STA +"));
    EXPECT_FALSE(can("STA −"));
    press("POW −");
    press("DEX +");
    press("อุปกรณ์");
    press("สถานะ");
    press("ยืนยัน (3)");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"statsUp","add":[0,0,0,3,0,0]})"));
    take(R"({"t":"statsFb","add":[0,0,0,3,0,0],"point":0})");
    wait(0.05);
    EXPECT_TRUE(Hand::find("0"));
    EXPECT_FALSE(can("ยืนยัน"));
    take(R"({"t":"mystate","hp":[9000,80]})");
    wait(0.05);
    EXPECT_TRUE(Hand::find("9,000 / 80"));
}

TEST_F(CharWindowTest, points_on_their_way_stay_given_out_until_the_answer_comes) {
    open("MENU_CHARACTER_BUTTON");
    press("POW +");
    press("ยืนยัน (1)");
    EXPECT_TRUE(Hand::find("กำลังเพิ่ม…"));
    EXPECT_TRUE(Hand::find("2  +1"));
    for (const char* button : {"กำลังเพิ่ม…", "ล้าง", "POW +", "POW −"}) {
        EXPECT_FALSE(can(button)) << button;
    }
    wait(8.5);
    EXPECT_THAT(take_lines(), testing::Contains(HasSubstr("ยังไม่ตอบ")));
    EXPECT_TRUE(Hand::find("3"));
    EXPECT_TRUE(can("POW +"));
    EXPECT_THAT(take_sent(), testing::SizeIs(1));
}

TEST_F(CharWindowTest, the_server_tells_what_only_it_can_work_out) {
    app.hud_actions.open("MENU_CHARACTER_BUTTON");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"x43","op":"refer","name":"น้ำผึ้ง","gaea":7})"));
    take(R"({"t":"x43","k":"referInfo","name":"น้ำผึ้ง","crit":0.07,"move":1.1})");
    take(R"({"t":"x43","k":"referInfo","name":"ดาว","crit":0.5,"move":1})");
    take(R"({"t":"bright","v":-3})");
    wait(0.05);
    for (const char* shown : {"7%", "110%", "-3"}) {
        EXPECT_TRUE(Hand::find(shown)) << shown;
    }
}

TEST_F(CharWindowTest, what_was_not_confirmed_is_forgotten_with_the_character) {
    open("MENU_CHARACTER_BUTTON");
    press("POW +");
    open("MENU_CHARACTER_BUTTON");
    EXPECT_TRUE(Hand::find("3")) << "opened anew";
    press("POW +");
    press("สกิล");
    press("+ 0,0");
    EXPECT_TRUE(can("ยืนยันเพิ่มสกิล (1)"));
    open("MENU_SKILL_BUTTON");
    EXPECT_TRUE(can("ยืนยันเพิ่มสกิล (1)")) << "picked levels stay";
    app.own_character.replace();
    take(R"({"t":"me","gaea":8,"cha":2,"name":"ใบข้าว","cls":1,"level":10,"statPoint":3,"skillPoint":5})");
    wait(0.05);
    EXPECT_FALSE(app.winl.cur());
    open("MENU_SKILL_BUTTON");
    EXPECT_TRUE(Hand::find("ยืนยันเพิ่มสกิล"));
    EXPECT_FALSE(can("ยืนยันเพิ่มสกิล"));
}

TEST_F(CharWindowTest, skills_are_learned_in_the_order_in_which_they_were_picked) {
    take(R"({"t":"skills","list":[[0,0,0]]})");
    open("MENU_SKILL_BUTTON");
    EXPECT_TRUE(Hand::find("Lv. 1 / 5"));
    EXPECT_FALSE(can("ล้าง"));
    press("+ 0,0");
    press("+ 0,1");
    EXPECT_TRUE(Hand::find("Lv. 1 → 2 / 5"));
    press("− 0,0");
    press("+ 0,0");
    press("+ 0,0");
    EXPECT_TRUE(Hand::find("แต้มสกิลคงเหลือ 2"));
    press("ยืนยันเพิ่มสกิล (3)");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"skillUp","list":[[0,1],[0,0],[0,0]]})"));
    EXPECT_EQ(take_lines().back(), "ส่งคำขอเพิ่มสกิล 3 ระดับ");
    take(R"({"t":"skills","list":[[0,0,2],[0,1,0]]})");
    wait(0.05);
    EXPECT_TRUE(Hand::find("Lv. 3 / 5")) << "as soon as the server says so";

    press("+ 0,0");
    press("ยืนยันเพิ่มสกิล (1)");
    EXPECT_FALSE(can("+ 0,0"));
    take(R"({"t":"skillupFb","check":2,"id":[0,0]})");
    wait(0.1);
    EXPECT_TRUE(can("+ 0,0")) << "a refusal is an answer";

    press("about 0,0");
    EXPECT_TRUE(Hand::find("เงื่อนไขระดับถัดไป (Lv. 4)"));
    EXPECT_TRUE(Hand::find("✔ เลเวลตัวละคร 10"));
}

TEST_F(CharWindowTest, says_what_is_missing_for_a_skill) {
    take(R"({"t":"skp","point":0})");
    open("MENU_SKILL_BUTTON");
    EXPECT_FALSE(can("+ 0,1"));
    EXPECT_TRUE(Hand::find("ขาด: แต้มสกิล 1, สกิล หมัดตรง Lv. 1"));
    take(R"({"t":"skp","point":9})");
    wait(0.05);
    EXPECT_FALSE(can("+ 0,1"));
    press("+ 0,0");
    EXPECT_TRUE(can("+ 0,1")) << "what it needs is picked too";
    press("skill page 1");
    press("about 1,2");
    EXPECT_THAT(screen(), HasSubstr("ความแข็งแรง 18 (มี 16 · ขาดอีก 2)"));
}

TEST_F(CharWindowTest, a_skill_is_laid_on_a_button_of_the_page_that_shows) {
    take(R"({"t":"skills","list":[[0,0,0]]})");
    app.hud_feed.next_page();
    open("MENU_SKILL_BUTTON");
    press("ตั้งปุ่ม 0,0");
    press("2-1");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"skillq","slot":16,"mid":0,"sid":0})"));
    EXPECT_EQ(app.hud_feed.slot_key(6), "0,0");
    EXPECT_EQ(take_lines().back(), "ตั้งสกิลไว้ปุ่ม หน้า 2 ช่อง 1");
    EXPECT_TRUE(Hand::find("ตั้งปุ่ม 0,0"));
}

TEST_F(CharWindowTest, shows_what_is_worn_and_takes_it_off) {
    app.hud_actions.open("CHARACTER_EQUIPMENT");
    wait(0.05);
    EXPECT_FALSE(Hand::find("slot 11"));
    press("slot 0");
    EXPECT_THAT(take_lines().back(), HasSubstr("ช่องนี้ว่าง"));
    press("slot 1");
    EXPECT_TRUE(Hand::find("ชุดแฟชั่น: เสื้องานลอยโคม")) << Hand::screen_text();
    app.winl.go_back();
    press("slot 5");
    EXPECT_TRUE(Hand::find("ดาบไม้ไผ่ +3"));
    EXPECT_FALSE(Hand::find("ชุดแฟชั่น: ดาบฝึกหัด")) << "0,0 is no costume";
    press("ถอด");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"unequip","slot":5,"x":0,"y":0})"));

    press("slot 5");
    take(R"({"t":"myputon","slot":5,"id":[0,14]})");
    take(R"({"t":"myputon","slot":12,"id":[0,1]})");
    wait(0.05);
    press("ถอด");
    EXPECT_THAT(take_sent(), IsEmpty()) << "something else is worn there now";
    EXPECT_TRUE(Hand::find("slot 11"));

    List all;
    for (int i = 0; i < app.bag.rows() * BagCell::COLUMNS; ++i) {
        BagCell cell = BagCell::at_index(i);
        all.push_back({{"x", cell.x}, {"y", cell.y}, {"id", {1, 18}}});
    }
    app.dispatcher.take({{"t", "inven"}, {"list", std::move(all)}});
    press("slot 5");
    press("ถอด");
    EXPECT_THAT(take_sent(), IsEmpty());
    EXPECT_EQ(toast(), "ช่องเก็บของเต็ม");
}

TEST_F(CharWindowTest, the_figure_stays_as_it_was_turned_when_its_clothes_change) {
    World& world = enter_green(app);
    Actor& player = *world.actors.player;
    auto dress = [&](std::string name) {
        auto model = make<Node3D>();
        model->name = std::move(name);
        model->set_position({0, 6, -4});  // in the saddle
        player.set_model(std::move(model));
        world.looks.remodelled(player);
        wait(0.05);
    };
    dress("rags");
    open("CHARACTER_EQUIPMENT");
    auto view = [] { return Ui::main().root().all<Turntable>().front(); };
    ASSERT_TRUE(view()->find("rags"));
    view()->turn(1);
    dress("silk");
    auto* figure = dynamic_cast<Node3D*>(view()->find("silk"));
    ASSERT_TRUE(figure);
    EXPECT_NEAR(figure->global().x.z, -std::sin(1), 0.001);
    EXPECT_EQ(figure->position(), Vec3{}) << "in the middle, whatever it rides on";

    Ui::main().resize({1600, 600});
    wait(0.05);
    auto* area = dynamic_cast<ScrollArea*>(view()->parent());
    for (Node* above = view()->parent(); !area; above = above->parent()) {
        area = dynamic_cast<ScrollArea*>(above);
    }
    area->set_offset({0, 40});
    wait(0.05);
    EXPECT_EQ(area->offset().y, 40);
    EXPECT_GE(view()->screen_rect().y, area->screen_rect().y) << "one sees what one puts on";
}

}  // namespace
}  // namespace velkor
