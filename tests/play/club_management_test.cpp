#include "../app/played.h"
#include "core/players.h"
#include "engine/base/bytes.h"
#include "engine/base/text.h"
#include "engine/ui/text_area.h"
#include "engine/ui/text_field.h"
#include "hud/chat.h"
#include "models/actor.h"
#include "play/clubs/alliance.h"
#include "play/clubs/club_dialog.h"
#include "play/clubs/club_grades.h"
#include "play/clubs/club_marks.h"
#include "play/clubs/club_talk.h"
#include "play/clubs/club_wars.h"
#include "service/thai_clock.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

constexpr uint32_t GOLD = 0xffd34d;

struct ClubManagementTest : Played {
    ClubManagementTest() {
        take(R"({"t":"me","gaea":7,"id":31,"name":"น้ำผึ้ง","level":40})");
        Ui::main().resize({1600, 3200});  // all of it is in view
    }
    Club& club = app.part<Club>();

    void join(int64_t master = 31) {
        take(format(R"({"t":"club","id":5,"name":"ว่าวลม","master":%d,"masterName":"น้ำผึ้ง","rank":1,"notice":"คืนนี้"})",
                    master));
        take(R"({"t":"clubMembers","list":[
            {"db":31,"name":"น้ำผึ้ง","lv":40,"online":true,"grade":2,"nick":"ผึ้ง"},
            {"db":32,"name":"ใบเตย","lv":20,"online":true,"map":[1,0],"ch":0,"grade":4},
            {"db":33,"name":"สายฝน","lv":90,"online":false,"grade":1}]})");
        for (const char* grade : {R"("i":0,"name":"หน้าใหม่","flag":1)", R"("i":1,"name":" SKIP ","flag":0)",
                                  R"("i":2,"name":"","flag":70)"}) {
            take(format(R"({"t":"x43","k":"grade",%s})", grade));
        }
    }
    void open(std::string_view tab) {
        app.part<ClubDialog>().open(tab);
        wait(0.05);
        sent.clear();
    }
    void hear(const std::string& fields) {
        take(format(R"({"t":"x43",%s})", fields));
        wait(0.05);
    }
    static bool can_press(std::string_view what) {
        auto* button = dynamic_cast<Button*>(Hand::find(what));
        return button && !button->disabled();
    }
    static void type(std::string_view field, const char* text) {
        Ui::main().lay_out();
        auto* input = dynamic_cast<TextInput*>(Ui::main().root().find(field));
        ASSERT_TRUE(input) << field;
        input->set_text(text);
        input->changed(text);
        wait(0.05);
    }
    // On a pixel of the mark that is being drawn; the finger stays down.
    static void touch(int column, int row, Touch::Phase phase = Touch::PRESS) {
        Ui::main().lay_out();
        auto* canvas = static_cast<Control*>(Ui::main().root().find("mark canvas"));
        ASSERT_TRUE(canvas);
        Rect at = canvas->screen_rect();
        Vec2 point{at.x + at.w * (float(column) + 0.5f) / 16, at.y + at.h * (float(row) + 0.5f) / 11};
        Ui::main().take_input({Touch{.phase = phase, .position = point}, now()});
        wait(0.05);
    }
    static std::string mark_of(uint32_t first, uint32_t others) {
        MarkPixels pixels;
        pixels.fill(others);
        pixels[0] = first;
        return mk_b64(pixels);
    }
    MarkPixels sent_mark() {
        press("บันทึกโลโก้");
        EXPECT_THAT(screen(), HasSubstr("ใช้โลโก้นี้"));
        std::vector<KitButton*> answers = Ui::main().root().all<Dialog>().back()->all<KitButton>();
        (*std::ranges::find(answers, "บันทึกโลโก้", &Button::text))->press();
        wait(0.05);
        for (const Value& command : std::exchange(sent, {})) {
            if (text(command, "op") == "mark") {
                return read_mark(text(command, "argb")).value();
            }
        }
        ADD_FAILURE() << "no mark was sent";
        return {};
    }
};

TEST_F(ClubManagementTest, rights_and_names_come_from_the_grades) {
    auto& grades = app.part<ClubGrades>();
    join();
    EXPECT_TRUE(grades.can(ClubRight::MARK)) << "the master may do everything";
    EXPECT_EQ(grades.grade_name(0), "หน้าใหม่");
    EXPECT_EQ(grades.grade_name(1), "สมาชิก");
    EXPECT_EQ(grades.grade_name(12), "ยศ 13");
    join(32);
    EXPECT_TRUE(grades.can(ClubRight::NOTICE));
    EXPECT_FALSE(grades.can(ClubRight::MARK));
    hear(R"("k":"memberGrade","db":31,"i":4000000000)");
    EXPECT_TRUE(grades.can(ClubRight::NOTICE));
    hear(R"("k":"memberGrade","db":31,"i":9)");
    EXPECT_FALSE(grades.can(ClubRight::NOTICE));
    hear(R"("k":"grade","i":4000000000,"name":"x")");
    hear(R"("k":"gradeFlags","list":[[-1,1],[99,1],"x",null])");
    EXPECT_EQ(grades.shown().size(), 3U);
    hear(R"("k":"cdCert","db":32)");
    EXPECT_EQ(grades.mem_grade_txt(club.members[32]), "[หัวหน้า][เสียบแผ่น]");
    EXPECT_EQ(thai_date_text(0), "");
    EXPECT_EQ(thai_date_text(1'700'000'000), "15/11 05:13");
}

TEST_F(ClubManagementTest, an_edit_of_grades_gives_nothing_back_that_others_took) {
    join();
    open("manage");
    press("✎ แก้ไขยศ");
    press("grade 0 right 4");
    type("grade name 1", "เพื่อน, เก่า");
    type("grade name 0", "x");
    type("grade name 0", "หน้าใหม่");
    hear(R"("k":"gradeFlags","list":[[0,0],[2,64]],"by":"ใบเตย")");
    hear(R"("k":"gradeName","name":"มือใหม่")");
    press("บันทึกยศ");
    EXPECT_EQ(toast(), "ชื่อยศห้ามมีเครื่องหมายพิเศษ");
    EXPECT_THAT(take_sent(), IsEmpty());
    type("grade name 1", " เพื่อน เก่า ");
    press("บันทึกยศ");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"x43","op":"gradeName","i":1,"name":"เพื่อน เก่า"})"));
    wait(0.4);
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"x43","op":"gradeFlag","list":[[0,4],[1,0],[2,64]]})"));
    hear(R"("k":"gradeNameFb","ok":false)");
    EXPECT_TRUE(Hand::find("เพื่อน เก่า")) << "what was refused can be mended";
    press("ยกเลิก");
    press("✎ แก้ไขยศ");
    press("บันทึกยศ");
    EXPECT_EQ(toast(), "ไม่มีการเปลี่ยนแปลง");
    EXPECT_FALSE(Hand::find("grade 0 right 4")) << "who only reads has nothing to press";
    EXPECT_THAT(screen(), HasSubstr("แก้ยศสมาชิก"));
}

TEST_F(ClubManagementTest, an_answer_that_was_lost_with_the_connection_is_not_waited_for) {
    join();
    open("manage");
    auto rename = [](std::string_view grade, const char* name) {
        press("✎ แก้ไขยศ");
        type(grade, name);
        press("บันทึกยศ");
        wait(0.4);
    };
    rename("grade name 0", "ต้นกล้า");
    lose_line();
    join();
    open("manage");
    rename("grade name 1", "ต้นไม้");
    hear(R"("k":"gradeNameFb","ok":false)");
    EXPECT_TRUE(Hand::find("ต้นไม้"));
    EXPECT_FALSE(Hand::find("ต้นกล้า"));
}

TEST_F(ClubManagementTest, marks_of_clubs_come_once_and_broken_ones_never) {
    auto& marks = app.part<ClubMarks>();
    EXPECT_FALSE(marks.mark_tex(0));
    EXPECT_FALSE(marks.mark_tex(-1));
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(marks.mark_tex(9, 3));
    }
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"clubMark","id":9})"));
    auto answer = [&](const std::string& argb, int version) {
        take(format(R"({"t":"clubMark","club":9,"ver":%d,"argb":"%s"})", version, argb));
    };
    std::string pixels(704, '\x7f');
    for (const std::string& bad : {to_base64(pixels.substr(1)), to_base64(std::string(704, '\0')), std::string("%%%"),
                                   to_base64(std::string(3'000'000, 'x')), std::string()}) {
        answer(bad, 3);
        EXPECT_FALSE(marks.mark_image(9)) << bad.substr(0, 20);
    }
    pixels.replace(0, 4, {'\x0a', '\x14', '\x1e', '\0'});
    answer(to_base64(pixels), 3);
    ASSERT_TRUE(marks.mark_image(9));
    EXPECT_EQ(marks.mark_image(9)->front(), 0x1e140aU);
    for (int version : {0, 3, 4, 3, 4}) {
        EXPECT_TRUE(marks.mark_tex(9, version));
    }
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"clubMark","id":9})"));
    std::string written = from_base64(mark_of(0xff4a4a, 0));
    EXPECT_EQ(to_hex(written.substr(0, 8)), "4a4affff000000ff");
    EXPECT_EQ(written.size(), 704U);
}

TEST_F(ClubManagementTest, a_mark_is_drawn_with_the_finger_and_survives_refusals) {
    join();
    open("manage");
    EXPECT_FALSE(can_press("บันทึกโลโก้"));
    take(format(R"({"t":"clubMark","own":true,"ver":1,"argb":"%s"})", mark_of(0xff0000, 0x1f8f5a)));
    wait(0.05);

    touch(3, 2);
    hear(R"("k":"chaOn","db":33,"ch":1)");  // all is built anew under the finger
    touch(4, 2, Touch::DRAG);
    touch(4, 2, Touch::RELEASE);
    EXPECT_TRUE(can_press("บันทึกโลโก้"));
    EXPECT_TRUE(can_press("↶ ย้อน"));
    MarkPixels mark = sent_mark();
    EXPECT_EQ(mark[0], 0xff0000U) << "the club's own came while the editor was open";
    EXPECT_EQ(mark[2 * 16 + 3], GOLD);
    EXPECT_EQ(mark[2 * 16 + 4], GOLD) << "the stroke went on";
    EXPECT_FALSE(can_press("บันทึกโลโก้"));

    hear(R"("k":"markFb","fb":2)");
    EXPECT_TRUE(can_press("บันทึกโลโก้"));
    open("manage");
    press("🪣 เท");
    touch(10, 8);
    touch(10, 8, Touch::RELEASE);
    mark = sent_mark();
    EXPECT_EQ(mark[0], 0xff0000U);
    EXPECT_EQ(mark[175], GOLD);
    EXPECT_EQ(mark[2 * 16 + 3], GOLD) << "it was still there";
    hear(R"("k":"markFb","fb":1)");
    EXPECT_EQ(toast(), "เปลี่ยนโลโก้คลับแล้ว");
    EXPECT_EQ(text(sent.back(), "c"), "clubMark");
}

TEST_F(ClubManagementTest, marks_are_undone_and_colours_picked) {
    join();
    open("manage");
    take(format(R"({"t":"clubMark","own":true,"ver":1,"argb":"%s"})", mark_of(0xff0000, 0x1f8f5a)));
    wait(0.05);
    press("💧 ดูดสี");
    touch(0, 0);
    touch(0, 0, Touch::RELEASE);
    EXPECT_FALSE(can_press("↶ ย้อน")) << "nothing was drawn yet";
    for (int i = 0; i < 31; ++i) {
        touch(i % 16, 5 + i / 16);
        touch(i % 16, 5 + i / 16, Touch::RELEASE);
    }
    for (int i = 0; i < 30; ++i) {
        press("↶ ย้อน");
    }
    EXPECT_FALSE(can_press("↶ ย้อน"));
    MarkPixels mark = sent_mark();
    EXPECT_EQ(mark[5 * 16], 0xff0000U) << "the oldest stroke is too long ago";
    EXPECT_EQ(mark[5 * 16 + 1], 0x1f8f5aU);
    press("preset ดาว");
    press("คืนค่าเดิม");
    EXPECT_FALSE(can_press("บันทึกโลโก้"));
    press("↶ ย้อน");
    EXPECT_EQ(sent_mark()[0], 0x1b2342U);
}

TEST_F(ClubManagementTest, what_is_written_stays_until_it_was_taken) {
    join();
    open("info");
    type("club notice", " พรุ่งนี้ [b]เที่ยง[/b] ");
    type("club nick", "ผึ้ง.น้อย");
    take(R"({"t":"clubNotice","notice":"ของคนอื่น"})");
    wait(0.05);
    press("บันทึกประกาศ");
    press("ตั้งชื่อเล่น");
    EXPECT_EQ(toast(), "ชื่อเล่นห้ามมีช่องว่างหรือเครื่องหมายพิเศษ");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"x43","op":"notice","text":"พรุ่งนี้ [b]เที่ยง[/b]"})"));
    hear(R"("k":"noticeFb","fb":2)");
    open("info");
    auto written = [] { return Ui::main().root().all<TextArea>().front()->text(); };
    EXPECT_EQ(written(), " พรุ่งนี้ [b]เที่ยง[/b] ");
    press("บันทึกประกาศ");
    hear(R"("k":"noticeFb","fb":1,"text":"พรุ่งนี้ [b]เที่ยง[/b]")");
    EXPECT_EQ(written(), "พรุ่งนี้ [b]เที่ยง[/b]");
    take(R"({"t":"clubNotice","notice":"ของคนอื่น"})");
    wait(0.05);
    EXPECT_EQ(written(), "ของคนอื่น");
    type("club notice", "ก");
    type("club notice", "ของคนอื่น");
    take(R"({"t":"clubNotice","notice":"ใหม่กว่า"})");
    wait(0.05);
    EXPECT_EQ(written(), "ใหม่กว่า") << "what was typed was taken back";
}

TEST_F(ClubManagementTest, wars_are_seen_as_they_go) {
    join();
    hear(R"("k":"battleAsk","club":"[b]พายุ[/b]","min":90,"db":88,"ally":0)");
    EXPECT_THAT(screen(), HasSubstr("⚔ คลับ [b]พายุ[/b] ท้าสงครามคลับกับคลับของคุณ เป็นเวลา 1 ชม. 30 นาที"));
    wait(1);
    sent.clear();
    press("รับคำท้า");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"x43","op":"battleAns","db":88,"ok":true,"ally":0})"));
    open("war");
    hear(R"("k":"lobbyBattle","list":[{"club":4294967295,"name":"x"},5,{"club":0}])");
    EXPECT_THAT(screen(), HasSubstr("ตอนนี้ไม่มีสงครามคลับ"));
    hear(R"("k":"battleOn","club":9,"name":"พายุ","end":1700000000)");
    EXPECT_EQ(toast(), "⚔ CLUB BATTLE vs พายุ");
    hear(R"("k":"battlePt","club":9,"kill":true)");
    hear(R"("k":"battlePt","club":9,"kill":false)");
    hear(R"("k":"battlePt","club":10,"kill":false)");
    hear(R"("k":"battleOn","club":9,"name":"พายุ","end":1700000000)");
    EXPECT_THAT(screen(), HasSubstr("สิ้นสุด 15/11 05:13 · ฆ่า 1 ตาย 1"));
    EXPECT_EQ(app.part<ClubWars>().battles.size(), 1U);

    take(R"({"t":"friends","list":[{"name":"เมฆ","db":88,"flag":-1}]})");
    hear(R"("k":"armAsk","club":9,"req":88)");
    EXPECT_THAT(screen(), HasSubstr("พายุ ขอสงบศึก")) << "it is about all who fight, though he is blocked";
    press("ยอมสงบศึก");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"x43","op":"armAns","club":9,"req":88,"ok":true,"ally":0})"));

    press("war 9 ขอสงบศึก");
    press("ส่งคำขอสงบศึก");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"x43","op":"arm","club":9,"ally":0})"));
    hear(R"("k":"battleOver","club":9,"fb":99,"kill":1,"death":1)");
    EXPECT_EQ(toast(), "VICTORY · Club Battle vs พายุ");
    EXPECT_THAT(screen(), HasSubstr("ตอนนี้ไม่มีสงครามคลับ")) << "the dialog is still there";
}

TEST_F(ClubManagementTest, tabs_stay_where_they_are_however_much_is_in_them) {
    Ui::main().resize({1280, 720});
    join();
    open("info");
    auto top = [] {
        Ui::main().lay_out();
        return Hand::find("⚔ สงคราม")->screen_rect().y;
    };
    float before = top();
    press("⚔ สงคราม");
    EXPECT_EQ(top(), before);
    press("⚙ จัดการ");
    EXPECT_EQ(top(), before);
    press("✎ แก้ไขยศ");
    EXPECT_EQ(top(), before);
}

TEST_F(ClubManagementTest, a_war_that_ended_without_the_player_is_over) {
    join();
    hear(R"("k":"battleOn","club":9,"name":"พายุ","end":9000000000)");
    hear(R"("k":"battleOn","club":10,"name":"เมฆ","end":9000000000)");
    lose_line();  // meanwhile one makes peace
    join();
    hear(R"("k":"lobbyBattle","list":[{"club":10,"name":"เมฆ","end":9000000000}])");
    const auto& wars = app.part<ClubWars>();
    EXPECT_FALSE(wars.battle(9));
    EXPECT_TRUE(wars.battle(10));
}

TEST_F(ClubManagementTest, masters_of_other_clubs_are_challenged_and_asked_to_stand_together) {
    Actor& other = Tree::main().root().add<Actor>(Actor::PC, 9);
    auto offers = [&](const char* info) {
        other.info = parse_json(info)->as_object();
        std::vector<PlayerDeed> menu;
        for (const auto& deed : app.players.deeds) {
            deed({.actor = &other, .gaea = 9, .character = 88, .name = "พายุ"}, menu);
        }
        std::vector<std::string> titles;
        for (const PlayerDeed& deed : menu) {
            if (deed.place == PlayerDeed::CLUB_WAR) {
                titles.push_back(deed.title);
            }
        }
        return titles;
    };
    join();
    EXPECT_THAT(offers(R"({"club":4294967295})"), IsEmpty());
    EXPECT_THAT(offers(R"({"club":5})"), IsEmpty());
    EXPECT_THAT(offers(R"({"club":9,"cmaster":1})"), ElementsAre("ขอเป็นพันธมิตร"));
    EXPECT_THAT(offers(R"({"club":9,"cmaster":88})"), ElementsAre("ท้าดวลแบบคลับแบทเทิล", "ขอเป็นพันธมิตร"));
    auto ally = [this](int club, const char* name) {
        hear(format(R"("k":"allyAdd","chief":5,"chiefName":"ว่าวลม","club":%d,"name":"%s","master":"เมฆ")", club, name));
    };
    ally(9, "พายุ");
    EXPECT_EQ(app.part<Alliance>().allies.size(), 2U);
    EXPECT_THAT(screen(), Not(HasSubstr("เข้าร่วมพันธมิตร"))) << "they came with the club: old news";
    wait(6);
    ally(8, "สายรุ้ง");
    EXPECT_THAT(screen(), HasSubstr("สายรุ้ง เข้าร่วมพันธมิตร"));
    hear(R"("k":"allyDel","club":8)");
    EXPECT_THAT(offers(R"({"club":9})"), ElementsAre("ท้าดวลแบบคลับแบทเทิล", "ท้าดวลแบบ Alliance Battle"));
    open("ally");
    press("ally 9 ปลดออก");
    press("ปลดออก");
    hear(R"("k":"allyDel","club":5)");
    EXPECT_THAT(screen(), HasSubstr("ยังไม่มีพันธมิตร"));
    other.free();
}

TEST_F(ClubManagementTest, members_have_a_menu_by_ones_rights) {
    join(32);
    open("mem");
    press("club member 31");
    EXPECT_EQ(toast(), "นี่คือตัวละครของคุณ");
    press("club member 33");  // of a lower grade, and offline
    EXPECT_FALSE(Hand::find("💬 กระซิบ"));
    press("🎖 ปรับยศ");
    press("หน้าใหม่  ➕");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"x43","op":"memberGrade","db":33,"i":0})"));
    join(31);
    press("club member 32");
    press("👑 โอนหัวหน้า");
    press("มอบหัวหน้า");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"x43","op":"auth","db":32})"));
    hear(R"("k":"authNew","db":32)");
    EXPECT_FALSE(club.leads());
}

TEST_F(ClubManagementTest, a_long_list_of_members_stays_where_it_was) {
    Ui::main().resize({1600, 720});
    join();
    List many;
    for (int i = 100; i < 200; ++i) {
        many.push_back({{"db", i}, {"name", format("คนที่ %d", i)}, {"online", false}, {"lv", 300 - i}});
    }
    app.dispatcher.take({{"t", "clubMembers"}, {"list", many}});
    open("mem");
    auto& list = *static_cast<ScrollArea*>(Ui::main().root().find("club management body"));
    EXPECT_THAT(screen(), HasSubstr("น้ำผึ้ง 👑"));
    list.scroll_to_end();
    wait(0.1);
    EXPECT_THAT(screen(), HasSubstr("คนที่ 199"));
    hear(R"("k":"chaOn","db":32,"ch":1)");
    EXPECT_THAT(screen(), HasSubstr("คนที่ 199"));
}

TEST_F(ClubManagementTest, messages_without_sense_do_no_harm) {
    const List values{
        nullptr, true, -1, 3, INT64_MIN, INT64_MAX, 1e300, "[b]\n<x>", List{1, List{2, INT64_MAX}, Record{{"club", 7}}},
        Record()};
    for (const char* tab : {"info", "mem", "war", "ally", "manage"}) {
        join();
        open(tab);
        for (const char* kind :
             {"clubInfo",   "clubInfoEx", "disInfo",     "masterNew",   "clubOnline", "chaOn",   "log",
              "noticeFb",   "nickFb",     "disFb",       "markFb",      "cdCert",     "cdFb",    "grade",
              "gradeFlags", "gradeName",  "gradeNameFb", "memberGrade", "authFb",     "authNew", "lobbyBattle",
              "battleOn",   "battleKill", "battlePt",    "battleOver",  "allyAdd",    "allyDel"}) {
            for (const Value& value : values) {
                Record message{{"t", "x43"}, {"k", kind}};
                for (const char* key :
                     {"id",   "db",   "i",     "n",   "at",  "fb",  "club", "chief", "name",   "text", "list",
                      "flag", "kill", "death", "end", "org", "dis", "w",    "rank",  "master", "ch",   "map"}) {
                    message[key] = value;
                }
                app.dispatcher.take(message);
            }
            wait(0.02);
        }
        EXPECT_THAT(screen(), HasSubstr("🛡 จัดการคลับ"));
    }
}

TEST_F(ClubManagementTest, who_leaves_takes_nothing_along) {
    join(32);
    hear(R"("k":"battleOn","club":9,"name":"พายุ")");
    hear(R"("k":"log","n":1,"at":1700000000,"text":"พายุมา")");
    open("info");
    EXPECT_THAT(screen(), HasSubstr("พายุมา"));
    open("mem");
    press("club member 32");
    EXPECT_EQ(app.winl.top_dialog()->name, WinLayer::QUESTION);
    take(R"({"t":"clubDel"})");
    wait(0.05);
    EXPECT_NE(app.winl.top_dialog()->name, WinLayer::QUESTION) << "nobody there is a member any more";
    EXPECT_THAT(screen(), HasSubstr("ไม่ได้อยู่ในคลับแล้ว"));
    EXPECT_THAT(app.part<ClubWars>().battles, IsEmpty());
    EXPECT_FALSE(app.part<ClubGrades>().known());
    app.winl.close();
    app.part<ClubDialog>().open();
    EXPECT_THAT(toast(), HasSubstr("ยังไม่ได้อยู่ในคลับ"));
}

}  // namespace
}  // namespace velkor
