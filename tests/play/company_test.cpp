#include "../app/on_the_green.h"
#include "core/players.h"
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "hud/hud_actions.h"
#include "models/model_view.h"
#include "play/company/equipment_view.h"
#include "play/company/group_chat.h"
#include "windows/win_layer.h"
#include "world/world.h"

namespace velkor {
namespace {

using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

struct CompanyTest : Played {
    CompanyTest() {
        take(R"({"t":"me","id":7,"gaea":70,"name":"น้ำผึ้ง","level":40,"hp":[50,50],"map":[2,3]})");
        take(R"({"t":"friends","list":[{"name":"สายฝน","db":31,"online":true,"group":1,"lv":9},
                                       {"name":"ใบตอง","db":32,"online":true},
                                       {"name":"กบ","db":33,"online":false},
                                       {"name":"ยุง","db":34,"online":true,"flag":-1}]})");
        Ui::main().resize({1600, 2400});
        sent.clear();
    }
    void hear(std::string_view kind, std::string_view rest) {
        take(format(R"({"t":"x43","k":"%s",%s})", kind, rest));
        wait(0.05);
    }
    std::string take_sent() {
        std::vector<std::string> all;
        for (const Value& command : std::exchange(sent, {})) {
            all.push_back(write_json(command));
        }
        return join(all, "\n");
    }
    static void write(std::string_view field, std::string_view text) {
        auto* input = dynamic_cast<TextField*>(Hand::find(field));
        ASSERT_TRUE(input) << Hand::screen_text();
        input->select_all();
        input->insert(text);
        input->changed(input->text());
    }
    static bool shows(std::string_view text) { return Hand::find(text) != nullptr; }
};

// ---- groups of friends

TEST_F(CompanyTest, friends_are_sorted_into_groups) {
    hear("fg", R"("n":1,"name":"ว่าว")");
    hear("fg", R"("n":2,"name":"<b>ดึก</b>","ev":"new")");
    EXPECT_EQ(toast(), "สร้างกลุ่ม <b>ดึก</b> แล้ว");
    app.hud_actions.open("MENU_FRIEND_BUTTON");
    wait(0.05);
    EXPECT_THAT(screen(), HasSubstr("ทั้งหมด 3")) << "without those who are blocked";
    EXPECT_THAT(screen(), HasSubstr("<b>ดึก</b> 0"));
    EXPECT_FALSE(shows("remove group"));
    press("group 1");
    EXPECT_TRUE(shows("friend สายฝน กลุ่ม"));
    EXPECT_FALSE(shows("friend ใบตอง กลุ่ม"));
    sent.clear();
    press("friend สายฝน กลุ่ม");
    EXPECT_FALSE(shows("ว่าว")) << "that is where she is";
    press("<b>ดึก</b>");
    EXPECT_EQ(take_sent(), R"({"c":"x43","op":"fgSet","db":31,"n":2})");
    hear("fgSet", R"("db":31,"n":2)");
    EXPECT_FALSE(shows("friend สายฝน กลุ่ม"));
    press("group 2");
    press("rename group");
    write("group name", "  ");
    press("บันทึก");
    EXPECT_EQ(toast(), "พิมพ์ชื่อกลุ่ม");
    write("group name", " เช้า ");
    press("บันทึก");
    EXPECT_EQ(take_sent(), R"({"c":"x43","op":"fgRen","n":2,"name":"เช้า"})");
    hear("fgDel", R"("n":2)");
    EXPECT_TRUE(shows("friend ใบตอง กลุ่ม")) << "all show again";
    EXPECT_EQ(integer(at(app.players.friends, "สายฝน"), "group"), 0);
}

TEST_F(CompanyTest, without_a_group_or_a_number_no_friend_moves) {
    app.hud_actions.open("MENU_FRIEND_BUTTON");
    wait(0.05);
    sent.clear();
    press("friend กบ กลุ่ม");
    EXPECT_THAT(screen(), HasSubstr("สร้างกลุ่มเพื่อนก่อน"));
    write("group name", "ว่าว");
    press("บันทึก");
    EXPECT_EQ(take_sent(), R"({"c":"x43","op":"fgNew","name":"ว่าว"})");
    set(app.players.friends["กบ"].as_object(), "db", nullptr);
    app.players.changed();
    wait(0.05);
    press("friend กบ กลุ่ม");
    EXPECT_EQ(toast(), "ยังโหลดข้อมูลตัวละครไม่ครบ");
    EXPECT_EQ(take_sent(), "");
}

// ---- group chat

TEST_F(CompanyTest, who_is_invited_may_come_and_talk) {
    hear("gcInvite", R"("owner":"สายฝน","key":31,"whom":7)");
    wait(1);
    press("เข้าร่วม");
    EXPECT_EQ(take_sent(), R"({"c":"x43","op":"gcAns","key":31,"whom":7,"ok":true})");
    hear("gcSync", R"("key":31,"list":[{"db":31,"name":"สายฝน"},{"db":7,"name":"น้ำผึ้ง"}])");
    wait(1);
    EXPECT_THAT(screen(), HasSubstr("เริ่มคุยกันได้เลย"));
    write("group message", "   ");
    press("ส่ง");
    EXPECT_EQ(take_sent(), "");
    write("group message", " ฝนตกไหม ");
    hear("gcMsg", R"("key":31,"db":31,"text":"[color=red]แดด[/color]")");
    EXPECT_THAT(screen(), HasSubstr("สายฝน: [color=red]แดด[/color]"));
    press("ส่ง");
    EXPECT_EQ(take_sent(), R"({"c":"x43","op":"gcMsg","key":31,"text":"ฝนตกไหม"})")
        << "others' lines take nothing away";
    EXPECT_THAT(screen(), Not(HasSubstr("น้ำผึ้ง: ฝนตกไหม"))) << "the server says it";
    hear("gcMsg", R"("key":31,"db":7,"text":"ฝนตกไหม")");
    for (int i = 1; i <= 41; ++i) {
        hear("gcMsg", format(R"("key":31,"db":7,"text":"บรรทัด-%d.")", i));
    }
    EXPECT_THAT(screen(), Not(HasSubstr("บรรทัด-1.")));
    EXPECT_THAT(screen(), HasSubstr("น้ำผึ้ง: บรรทัด-2."));
    press("สมาชิก 2");
    EXPECT_FALSE(shows("kick 31")) << "the room is hers";
    EXPECT_FALSE(shows("invite 31")) << "she is there";
    EXPECT_FALSE(shows("invite 33")) << "he is away";
    EXPECT_FALSE(shows("invite 34")) << "blocked";
    press("invite 32");
    EXPECT_EQ(take_sent(), R"({"c":"x43","op":"gcInvite","db":32})");
}

TEST_F(CompanyTest, an_owner_decides_who_stays_and_rooms_are_left) {
    hear("gcSync", R"("key":31,"list":[{"db":31,"name":"สายฝน"},{"db":7,"name":"น้ำผึ้ง"}])");
    hear("gcSync", R"("key":7,"list":[{"db":7,"name":"น้ำผึ้ง"},{"db":32,"name":"ใบตอง"}])");
    hear("gcMsg", R"("key":7,"db":32,"text":"มาแล้ว")");
    write("group message", "ถึงสายฝน");
    hear("gcInviteFb", R"("ok":true,"key":7)");
    EXPECT_EQ(Hand::find("group message")->shown_text(), "ถึงสายฝน") << "nobody else gets that";
    EXPECT_THAT(screen(), HasSubstr("น้ำผึ้ง (1)"));
    press("น้ำผึ้ง (1)");
    EXPECT_EQ(dynamic_cast<TextField*>(Hand::find("group message"))->text(), "");
    EXPECT_THAT(screen(), HasSubstr("ใบตอง: มาแล้ว"));
    EXPECT_THAT(screen(), Not(HasSubstr("(1)")));
    press("สมาชิก 2");
    EXPECT_FALSE(shows("kick 7"));
    press("kick 32");
    press("เตะออก");
    EXPECT_EQ(take_sent(), R"({"c":"x43","op":"gcKick","db":32})");
    hear("gcUpd", R"("key":7,"db":32,"name":"ใบตอง","join":false)");
    EXPECT_THAT(screen(), HasSubstr("· ใบตอง ออกจากห้อง"));
    press("ออกจากห้อง");
    EXPECT_EQ(take_sent(), R"({"c":"x43","op":"gcQuit","key":7})");
    EXPECT_TRUE(shows("สมาชิก 2")) << "the other room";
    press("สมาชิก 2");
    EXPECT_TRUE(shows("ออกจากห้อง"));
    hear("gcQuit", R"("key":31)");
    EXPECT_FALSE(shows("ออกจากห้อง")) << "he was removed from it";
    EXPECT_EQ(toast(), "คุณไม่ได้อยู่ในห้องแชทกลุ่มของ สายฝน แล้ว");
    EXPECT_THAT(screen(), HasSubstr("ยังไม่มีห้องแชทกลุ่ม"));
    hear("gcInviteFb", R"("ok":false)");
    EXPECT_EQ(toast(), "อีกฝ่ายปฏิเสธคำเชิญแชทกลุ่ม");
    app.part<GroupChat>().invite(0, "กบ");
    EXPECT_EQ(toast(), "ยังโหลดข้อมูลตัวละครไม่ครบ");
    EXPECT_EQ(take_sent(), "");
}

TEST_F(CompanyTest, a_room_opens_over_nothing_that_the_player_answers) {
    app.winl.confirm("ลบเพื่อน?", {{"ลบ", [] {}}});
    hear("gcInviteFb", R"("ok":true,"key":7)");
    EXPECT_EQ(toast(), "อีกฝ่ายเข้าห้องแชทกลุ่มแล้ว");
    wait(5);
    EXPECT_THAT(screen(), Not(HasSubstr("เริ่มคุยกันได้เลย")));
    app.winl.end_question();
    wait(0.1);
    EXPECT_THAT(screen(), HasSubstr("เริ่มคุยกันได้เลย"));
}

// ---- looking for players

TEST_F(CompanyTest, players_are_found_by_name) {
    enter_green(app);
    app.hud_actions.open("MSEARCH");
    wait(0.05);
    write("player name", " ab ");
    press("ค้นหา");
    EXPECT_EQ(toast(), "พิมพ์ชื่ออย่างน้อย 3 ตัวอักษร");
    EXPECT_EQ(take_sent(), "");
    press("เฉพาะแผนที่นี้");
    write("player name", " สายลม ");
    press("ค้นหา");
    EXPECT_EQ(take_sent(), format(R"({"c":"x43","op":"msName","name":"สายลม","map":%d})", 2 + 3 * 65536));
    wait(0.5);
    EXPECT_THAT(take_sent(), HasSubstr(R"({"c":"x43","op":"msInfo","name":"สายลม"})"));
    hear("msInfo", R"("name":"สายลม","lv":12,"cls":1,"school":1,"club":"<i>ว่าว</i>","gaea":90)");
    EXPECT_TRUE(shows("found สายลม")) << "also without a row of her own";
    EXPECT_THAT(screen(), HasSubstr("คลับ <i>ว่าว</i>"));
    press("📍 ดูตำแหน่ง");
    hear("msPos", R"("name":"สายลม","map":2)");
    EXPECT_THAT(toast(), HasSubstr("สายลม อยู่ที่ "));
    press("＋ เพื่อน");
    EXPECT_THAT(take_sent(), HasSubstr(R"({"c":"friendAdd","name":"สายลม"})"));
    hear("msRow", R"("name":"สายฝน","lv":9)");
    press("found สายฝน");
    EXPECT_FALSE(shows("＋ เพื่อน")) << "she is one";
    press("🛡 ดูอุปกรณ์");
    EXPECT_THAT(take_sent(), HasSubstr(R"({"c":"x43","op":"refer","name":"สายฝน","gaea":0})"));
    press("ปิด");
    EXPECT_TRUE(shows("found สายฝน")) << "the search is still there";
    press("ค้นหา");
    wait(4.2);
    EXPECT_THAT(screen(), HasSubstr("ไม่พบผู้เล่นที่ออนไลน์ชื่อนี้"));
}

// ---- what others wear

TEST_F(CompanyTest, equipment_is_that_of_the_one_who_shows) {
    auto& view = app.part<EquipmentView>();
    view.refer("สายฝน", 90);
    view.refer("ใบตอง");
    hear("referPuton", R"("name":"สายฝน","list":[{"slot":0,"id":[30,1]}])");
    hear("referInfo", R"("name":"สายฝน","lv":9)");
    hear("referInfo", R"("name":"น้ำผึ้ง","lv":40)");
    EXPECT_THAT(screen(), HasSubstr("กำลังโหลดข้อมูล ใบตอง…")) << "these answers are about others";
    hear("referPuton", R"("list":[{"slot":1,"id":[51,4],"def":5},{"slot":13,"id":[1,1]},{"slot":2,"id":[65535,0]}])");
    hear("referInfo", R"("name":"ใบตอง","lv":20,"cls":2,"atk":1234,"stats":[1,2,3,4,5,6],"crit":0.051,"move":1.2)");
    EXPECT_THAT(screen(), HasSubstr("เสื้อออกเดินทาง +5"));
    EXPECT_THAT(screen(), HasSubstr("พาหนะ"));
    EXPECT_THAT(screen(), Not(HasSubstr("หมวก")));
    EXPECT_THAT(screen(), HasSubstr("พลังโจมตี  1,234"));
    EXPECT_THAT(screen(), HasSubstr("ปัญญา 5 · อดทน 6 · คริ 5% · ความเร็ว 120%"));
    view.refer("กบ");
    hear("referFb", R"("name":"กบ","res":2)");
    EXPECT_THAT(screen(), HasSubstr("🔒 กบ ปิดการให้ผู้อื่นดูข้อมูล"));
    view.refer("ยุง");
    wait(6.6);
    EXPECT_THAT(screen(), HasSubstr("ไม่ได้รับข้อมูล"));
}

TEST_F(CompanyTest, another_character_knows_nothing_of_all_this) {
    hear("fg", R"("n":1,"name":"ว่าว")");
    hear("gcSync", R"("key":31,"list":[{"db":31,"name":"สายฝน"}])");
    app.own_character.anew();
    app.own_character.replace();
    app.hud_actions.open("GCHAT");
    wait(0.05);
    EXPECT_THAT(screen(), HasSubstr("ยังไม่มีห้องแชทกลุ่ม"));
    app.hud_actions.open("MENU_FRIEND_BUTTON");
    wait(0.05);
    EXPECT_FALSE(shows("group 1"));
}

}  // namespace
}  // namespace velkor
