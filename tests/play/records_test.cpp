#include "core/sys_info.h"
#include "engine/files/ini_file.h"
#include "engine/ui/text_field.h"
#include "event_game.h"
#include "hud/hud_actions.h"
#include "play/events/records/achievements.h"
#include "play/events/records/attendance.h"
#include "play/events/records/titles.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

struct RecordsTest : EventGame {
    RecordsTest() { arrive("น้ำผึ้ง ป่า"); }

    void arrive(const std::string& name, int character = 70) {
        app.dispatcher.take({{"t", "me"}, {"gaea", 7}, {"id", character}, {"name", name}, {"level", 12}});
    }
    static void write(std::string_view field, std::string words) {
        auto* found = dynamic_cast<TextField*>(Hand::find(field));
        ASSERT_TRUE(found);
        found->set_text(words);
        found->changed(words);
        wait(0.05);
    }
    Titles& titles = app.part<Titles>();

    static ByteRecord completed(std::vector<uint32_t> ids, uint32_t count) {
        ByteRecord bytes(132);
        for (size_t i = 0; i < ids.size(); ++i) {
            bytes.u32(8 + 4 * i, ids[i]);
        }
        return bytes.u32(128, count);
    }

    struct Owned {
        uint32_t index, grade, chosen;
        std::string key;
    };
    // One of several packets.
    void own(const std::vector<Owned>& all, uint32_t sequence = 1, uint32_t last = 1, Way way = LIVE) {
        constexpr size_t WIDTH = 48;
        ByteRecord bytes(20 + WIDTH * all.size());
        bytes.u16(8, sequence).u16(10, last).u32(12, int64_t(all.size()));
        for (size_t i = 0; i < all.size(); ++i) {
            size_t at = 20 + WIDTH * i;
            bytes.u32(at, all[i].index)
                .u32(at + 4, all[i].grade)
                .u32(at + 8, all[i].chosen)
                .text(at + 12, 36, all[i].key);
        }
        packet("NET_MSG_ACTIVITY_REWARD_BADGE_SYNC", bytes, way);
    }
    void answer_choice(uint32_t result, Way way = LIVE) {
        packet("NET_MSG_ACTIVITY_CHANGE_BADGE_FB", ByteRecord(12).u32(8, result), way);
    }
    std::string own_title() const { return std::string(text(app.own_character.me, "title")); }

    static ByteRecord& put_task(ByteRecord& bytes, size_t at, uint32_t number, uint32_t kind, uint32_t done) {
        return bytes.u32(at + 4, number).u32(at + 8, kind).u32(at + 12, 20).u32(at + 16, 25).u32(at + 20, done);
    }
};

// ---- achievements

TEST_F(RecordsTest, achievements_are_told_once_and_the_book_shows_how_far_one_is) {
    packet("NET_MSG_ACTIVITY_REWARD_POINT_SYNC", ByteRecord(32).u32(8, 1).u32(16, 2).u32(24, 3000));
    packet("NET_MSG_ACTIVITY_UPDATE_VALUE", ByteRecord(16).u32(8, 11).u32(12, 17));
    packet("NET_MSG_ACTIVITY_UPDATE_COMPLETED", ByteRecord(131).u32(8, 12).put(128, "\x01"));
    EXPECT_THAT(take_lines(), IsEmpty()) << "its count isn't whole";
    ByteRecord two = completed({2, 999}, 40);
    packet("NET_MSG_ACTIVITY_UPDATE_COMPLETED", two);
    packet("NET_MSG_ACTIVITY_UPDATE_COMPLETED", two, REPLAYED);
    EXPECT_THAT(take_lines(), ElementsAre("🏅 ทำสำเร็จ: รุ่นพี่แล้วนะ — ได้ฉายา「รุ่นพี่ใจดี」 (+20 แต้ม)"));
    EXPECT_TRUE(app.part<Achievements>().progress(999).done);

    app.hud_actions.open("RECORD");
    tell(R"({"t":"sysInfo","k":"act","a":[[11,0,5],[13,1,10]],"closed":[3,13],"o":[[3,10]],"pt":[9,9,9],"b":[]})");
    EXPECT_THAT(screen(), HasSubstr("/ 17 สำเร็จ"));
    EXPECT_THAT(screen(), HasSubstr("3,000"));
    EXPECT_THAT(screen(), HasSubstr("5 / 5   +5 แต้ม")) << "everybody knows his own level";
    press("ล่ามอนสเตอร์");
    write("achievement search", "หมอน");
    EXPECT_THAT(screen(), HasSubstr("17 / 30   +5 แต้ม")) << "what was told since the answer counts";
    write("achievement search", "");
    press("ยังไม่สำเร็จ");
    EXPECT_THAT(screen(), Not(HasSubstr("ตำนานที่ยังหายใจ"))) << "nobody can any more";
    press("สำเร็จแล้ว");
    EXPECT_THAT(screen(), HasSubstr("✓ รุ่นพี่แล้วนะ"));
    EXPECT_THAT(screen(), Not(HasSubstr("แขนเริ่มมีกล้าม")));
    press("เลเวล");
    write("achievement search", "ตำนานลม");
    EXPECT_THAT(screen(),
                HasSubstr("ปิดแล้ว (มีคนทำครบจำนวนแล้ว)   +100 แต้ม · ฉายา「ตำนานลมทอง」 · เฉพาะ 10 คนแรก (ทำแล้ว 10)"));
}

// ---- titles

TEST_F(RecordsTest, a_title_is_chosen_and_stays_on_this_device) {
    own({{4, 2, 0, "ACTIVITY_REWARDTITLE_0_3"}}, 1, 2);
    own({{2, 1, 1, "ACTIVITY_REWARDTITLE_0_0"}}, 2, 2);
    EXPECT_EQ(own_title(), "รุ่นพี่ใจดี");
    sent.clear();
    app.hud_actions.open("TITLE");
    wait(0.05);
    EXPECT_THAT(screen(), HasSubstr("✓ 「รุ่นพี่ใจดี」 · ปกติ\n「นักกล่อมยักษ์」 · ยาก"));
    press("title ACTIVITY_REWARDTITLE_0_0");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"sysInfo","k":"act"})")) << "he has it already";
    press("title ACTIVITY_REWARDTITLE_0_3");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"sys","type":1411,"hex":"04000000"})"));
    own({{4, 2, 0, "ACTIVITY_REWARDTITLE_0_3"}, {2, 1, 1, "ACTIVITY_REWARDTITLE_0_0"}});
    answer_choice(1);
    EXPECT_EQ(own_title(), "นักกล่อมยักษ์");
    EXPECT_THAT(screen(), HasSubstr("✓ 「นักกล่อมยักษ์」"));
    EXPECT_THAT(take_lines(), ElementsAre("เปลี่ยนฉายาแล้ว"));

    press("no title");
    answer_choice(0);
    EXPECT_EQ(toast(), "เปลี่ยนฉายาไม่สำเร็จ");
    EXPECT_EQ(own_title(), "นักกล่อมยักษ์");

    // The server has forgotten it.
    take_sent();
    take_lines();
    own({{9, 2, 0, "ACTIVITY_REWARDTITLE_0_3"}, {2, 1, 1, "ACTIVITY_REWARDTITLE_0_0"}});
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"sys","type":1411,"hex":"09000000"})"));
    answer_choice(1);
    EXPECT_THAT(take_lines(), IsEmpty()) << "the player did nothing";
}

TEST_F(RecordsTest, a_title_is_kept_whose_answer_got_lost_with_the_line) {
    own({{4, 2, 0, "ACTIVITY_REWARDTITLE_0_3"}, {2, 1, 1, "ACTIVITY_REWARDTITLE_0_0"}});
    titles.choose(&titles.owned()[0]);
    answer_choice(1);
    EXPECT_EQ(own_title(), "นักกล่อมยักษ์");

    titles.choose(&titles.owned()[1]);
    lose_line();
    arrive("น้ำผึ้ง ป่า");
    sent.clear();
    own({{4, 2, 1, "ACTIVITY_REWARDTITLE_0_3"}, {2, 1, 0, "ACTIVITY_REWARDTITLE_0_0"}});
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"sys","type":1411,"hex":"02000000"})"));
}

TEST_F(RecordsTest, no_title_is_a_choice_too_and_everybody_has_his_own) {
    own({{2, 1, 1, "ACTIVITY_REWARDTITLE_0_0"}});
    titles.choose(nullptr);
    answer_choice(1);
    EXPECT_EQ(own_title(), "");
    EXPECT_EQ(IniFile(user_files(), "titles.cfg").text("t", "น้ำผึ้ง ป่า"), "-");
    own({{2, 1, 1, "ACTIVITY_REWARDTITLE_0_0"}}, 1, 1, REPLAYED);
    EXPECT_EQ(own_title(), "") << "that was before";
    sent.clear();
    own({{2, 1, 1, "ACTIVITY_REWARDTITLE_0_0"}});
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"sys","type":1411,"hex":"ffffffff"})"));

    app.own_character.replace();
    EXPECT_THAT(titles.owned(), IsEmpty());
    arrive("สายฝน", 71);
    own({{2, 1, 1, "ACTIVITY_REWARDTITLE_0_0"}});
    EXPECT_THAT(take_sent(), IsEmpty());
    EXPECT_EQ(own_title(), "รุ่นพี่ใจดี");
}

TEST_F(RecordsTest, broken_titles_are_none) {
    packet("NET_MSG_ACTIVITY_REWARD_BADGE_SYNC", ByteRecord(60).u32(12, 4'000'000'000));
    packet("NET_MSG_ACTIVITY_REWARD_BADGE_SYNC", ByteRecord(14));
    EXPECT_THAT(titles.owned(), IsEmpty());
}

// ---- attendance

TEST_F(RecordsTest, the_reward_of_a_daily_task_is_taken_once) {
    app.hud_actions.open("ATTEND");
    wait(0.05);
    EXPECT_THAT(screen(), HasSubstr("วันนี้เซิร์ฟเวอร์ยังไม่ได้แจกภารกิจ"));
    packet("NET_MSG_ATTENDANCE_TASK_COMPLETED_FC", ByteRecord(12).u32(8, 1));
    EXPECT_THAT(take_lines(), ElementsAre("📅 ภารกิจเช็คชื่อสำเร็จ — รับรางวัลได้ที่หน้าต่างเช็คชื่อ"));
    ByteRecord bytes(199);  // the third record isn't whole
    bytes.u32(12, 3).u32(16, 6);
    put_task(bytes, 20, 501, 0, 0).u32(20 + 36, 12500).u32(20 + 40, 18 * 65536 + 1).u32(20 + 44, -1);
    put_task(bytes, 80, 502, 77, 0);
    packet("NET_MSG_ATTENDANCE_SYNC_FAC", bytes);
    EXPECT_EQ(app.part<Attendance>().tasks().size(), 2u);
    EXPECT_THAT(screen(), HasSubstr("วันที่ 4"));
    EXPECT_THAT(screen(), HasSubstr("มอนสเตอร์ที่ต้องล่า : 20\nล่าแล้ว : 25/20\n🎁 เงิน +12,500 · "));
    EXPECT_THAT(screen(), HasSubstr("ภารกิจ 20\nความคืบหน้า : 25/20"));
    packet("NET_MSG_ATTENDANCE_TASK_UPDATE_FC", ByteRecord(16).u32(8, 9).u32(12, 1));
    packet("NET_MSG_ATTENDANCE_TASK_COMPLETED_FC", ByteRecord(12).u32(8, 0));
    EXPECT_THAT(take_lines(), ElementsAre("📅 เช็คชื่อวันนี้สำเร็จ!"));
    EXPECT_THAT(screen(), HasSubstr("ล่าแล้ว : 20/20"));
    sent.clear();
    press("take 501");
    press("take 501");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"sys","type":1383,"hex":"f5010000"})"));
    packet("NET_MSG_ATTENDANCE_TAKEREWARD_FB", ByteRecord(16).u32(8, 0).u32(12, 1));
    EXPECT_THAT(screen(), HasSubstr("รับแล้ว ✓"));
    tell(R"({"t":"sysInfo","k":"att","tasks":[],"info":[{"DayN":4}]})");
    EXPECT_THAT(screen(), HasSubstr("วันที่ 5"));
}

TEST_F(RecordsTest, the_last_days_of_attendance_are_listed) {
    app.hud_actions.open("ATTEND");
    tell(R"({"t":"sysInfo","k":"att","log":[{"LogDate":"2026-03-05T14:45:00Z","DayN":3,"Status":1},
                                            {"LogDate":"?","LoadType":"SAVE_DAY"}]})");
    EXPECT_THAT(screen(), HasSubstr("3\nเช็คชื่อสำเร็จ\n-\n0\nบันทึกความคืบหน้า"));
}

TEST_F(RecordsTest, services_that_are_off_say_so_until_the_server_speaks_of_them) {
    app.hud_actions.open("LOTTO");
    wait(0.05);
    EXPECT_THAT(screen(), HasSubstr("ปิดที่เซิร์ฟเวอร์"));
    packet("NET_MSG_LOTTO_ROUND", "[]", REPLAYED);
    packet("NET_MSG_MINIGAME_STATE", "[]");
    wait(TO_FOLLOW);
    EXPECT_THAT(screen(), HasSubstr("เซิร์ฟเวอร์ส่งข้อมูลมา"));
    EXPECT_THAT(screen(), HasSubstr("(ได้รับข้อมูลจากเซิร์ฟเวอร์ 1 ครั้ง)"));
}

}  // namespace
}  // namespace velkor
