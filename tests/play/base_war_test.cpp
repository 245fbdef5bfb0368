#include "play/events/school_war/base_war.h"

#include "../app/on_the_green.h"
#include "core/current_world.h"
#include "engine/base/calendar.h"
#include "event_game.h"
#include "hud/phone.h"
#include "models/actor.h"
#include "play/events/comp_tab.h"
#include "play/events/school_war/base_war_plan.h"
#include "play/events/school_war/base_war_results.h"
#include "world/targeting.h"

namespace velkor {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

ByteRecord status(uint32_t phase, int64_t start, size_t size = 84) {
    return ByteRecord(size).u32(8, phase).u32(12, start).u16(16, 5).u16(18, 3).u32(32, 4).u32(64, 20).u32(76, 1);
}

struct BaseWarTest : EventGame {
    BaseWar& war = app.part<BaseWar>();

    BaseWarTest() { be(222); }

    void be(int map) {
        app.own_character.write({{"id", 7}, {"name", "ลม"}, {"school", 1}, {"level", 9}, {"map", {map, 0}}});
    }
    void stone(int which, int owner, uint32_t left = 5000, EventGame::Way way = LIVE) {
        packet("NET_MSG_CTF_CROW_AUTHED",
               ByteRecord(48)
                   .u16(16, 51)
                   .u16(18, uint32_t(29 + which))
                   .u32(20, left)
                   .u32(24, 5000)
                   .u32(28, 5000)
                   .u16(32, uint32_t(owner)),
               way);
    }
    std::optional<bool> foe(int school) const {
        Actor other(Actor::PC, 900);
        other.info = {{"school", school}};
        return war.ctf_foe(other);
    }
    static void skip(double time) { step_clock(time); }
};

TEST_F(BaseWarTest, it_is_announced_once) {
    packet("NET_MSG_CTF_READY_AC", ByteRecord(16).u32(12, 15));
    EXPECT_THAT(take_lines(), ElementsAre(HasSubstr("ในอีก 15 นาที — เปิดรับสมัครแล้ว")));
    packet("NET_MSG_CTF_READY_AC", ByteRecord(16).u32(8, 1).u32(12, 10));
    EXPECT_THAT(take_lines(), ElementsAre(Not(HasSubstr("สมัคร"))));
    double start = war.next_start();
    wait(2);
    packet("NET_MSG_CTF_READY_AC", ByteRecord(16).u32(8, 1).u32(12, 10), REPLAYED);
    EXPECT_THAT(take_lines(), IsEmpty());
    EXPECT_EQ(war.next_start(), start);
    EXPECT_EQ(war.ctf_now(), BaseWar::OPEN);
}

TEST_F(BaseWarTest, a_warning_is_heard_once) {
    packet("NET_MSG_CTF_WARNING4DROP_FC", ByteRecord(8));
    EXPECT_THAT(take_lines(), ElementsAre(HasSubstr("⚠")));
    packet("NET_MSG_CTF_WARNING4DROP_FC", ByteRecord(8), REPLAYED);
    EXPECT_THAT(take_lines(), IsEmpty());
}

TEST_F(BaseWarTest, the_last_word_counts_for_an_hour) {
    packet("NET_MSG_CTF_SYNC_STATUS_AC", status(BaseWar::RUNS, int64_t(unix_time())));
    skip(59 * 60);
    EXPECT_EQ(war.ctf_now(), BaseWar::RUNS);
    skip(2 * 60);
    EXPECT_EQ(war.ctf_now(), BaseWar::UNKNOWN);
    take(R"({"t": "sysInfo", "k": "ctf", "cfg": {"cycle": 3}})");
    EXPECT_EQ(war.ctf_now(), BaseWar::CLOSED);
}

TEST_F(BaseWarTest, the_plan_says_when_it_is) {
    auto phase = [](const char* plan, const char* when) {
        return planned_phase(parse_json(plan)->as_object(), double(*read_utc(when)));
    };
    constexpr const char* DAILY = R"({"tz": 420, "cfg": {"fixed": true, "bt": [[20, 0]]}})";
    constexpr const char* EACH_THREE_HOURS =
        R"({"cfg": {}, "stat": [{"State": 1, "LogDate": "2026-05-02 08:45:00"}, {"State": 2, "LogDate": "?"},
                                {"State": 2, "LogDate": "2020-05-02T09:00:00Z"}]})";
    EXPECT_EQ(phase(DAILY, "2026-05-02T12:44:59Z"), BaseWar::CLOSED);
    EXPECT_EQ(phase(DAILY, "2026-05-02T12:45:00Z"), BaseWar::OPEN);
    EXPECT_EQ(phase(DAILY, "2026-05-02T13:00:00Z"), BaseWar::RUNS);
    EXPECT_EQ(phase(DAILY, "2026-05-02T13:45:30Z"), BaseWar::REWARDS);
    EXPECT_EQ(phase(DAILY, "2026-05-02T13:46:00Z"), BaseWar::CLOSED);
    EXPECT_EQ(phase(EACH_THREE_HOURS, "2026-05-02T09:30:00Z"), BaseWar::RUNS);
    EXPECT_EQ(phase(EACH_THREE_HOURS, "2026-05-02T10:30:00Z"), BaseWar::CLOSED);
    EXPECT_EQ(phase(R"({"cfg": {"cycle": 0}, "stat": [{"State": 2, "LogDate": "2026-05-02 09:00"}]})",
                    "2026-05-02T09:30:00Z"),
              BaseWar::CLOSED);
}

TEST_F(BaseWarTest, a_press_counts_once_until_the_server_answers) {
    war.join();
    war.join();
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"sys","type":1418,"hex":"01000000"})"));
    EXPECT_EQ(toast(), "กรุณาลองใหม่ภายหลัง");
    EXPECT_TRUE(war.waits_for_answer());
    packet("NET_MSG_CTF_JOIN_RESULT_AC", ByteRecord(20).u32(8, 1).u32(12, -1).u32(16, 2));
    EXPECT_FALSE(war.joined || war.waits_for_answer());
    EXPECT_THAT(toast(), HasSubstr("จัดที่ CH1 เท่านั้น"));
    packet("NET_MSG_CTF_JOIN_RESULT_AC", ByteRecord(20).u32(8, 1).u32(12, 3));
    EXPECT_TRUE(war.joined);
    EXPECT_EQ(war.queue, 3);
    war.cancel();
    packet("NET_MSG_CTF_JOIN_RESULT_AC", ByteRecord(20));
    EXPECT_FALSE(war.joined);
}

TEST_F(BaseWarTest, what_happens_to_the_stones_is_told) {
    packet("NET_MSG_CTF_SYNC_STATUS_AC", status(BaseWar::RUNS, int64_t(unix_time())));
    stone(0, 1, 0);
    stone(2, 3);
    EXPECT_THAT(take_lines(), ElementsAre(HasSubstr("ตะวัน ยึด")));
    stone(2, 1, 5000, REPLAYED);
    take(R"({"t": "crow", "cid": [51, 30], "gid": 4, "pos": [10, 0, 5], "ctf": [10, 20, 30, 9]})");
    take(R"({"t": "crow", "cid": [51, 32], "gid": 5, "pos": [1, 0, 5], "ctf": [1, 2, 3, 0]})");
    EXPECT_THAT(take_lines(), IsEmpty());
    EXPECT_THAT(war.owned(), ElementsAre(0, 2, 0));
    EXPECT_EQ(war.stones[1].place, (Vec3{10, 0, 5}));
    EXPECT_EQ(war.stones[1].owner, NO_SCHOOL);
    EXPECT_EQ(war.stones[0].left[0], 0u);
    EXPECT_EQ(war.stones[0].most, 5000u);
}

TEST_F(BaseWarTest, two_stones_are_a_warning_unless_all_is_decided) {
    constexpr double SOON_AFTER = 6;
    packet("NET_MSG_CTF_SYNC_STATUS_AC", status(BaseWar::RUNS, int64_t(unix_time())));
    stone(0, 1);
    stone(2, 1);
    wait(SOON_AFTER);
    EXPECT_THAT(screen(), HasSubstr("เหลืออีกอันเดียว!"));
    wait(SOON_AFTER);
    stone(2, 3);
    stone(2, 1);
    packet("NET_MSG_CTF_DONE_AF_AC", ByteRecord(10).u16(8, 1));
    wait(SOON_AFTER);
    EXPECT_THAT(screen(), Not(HasSubstr("เหลืออีกอันเดียว!")));
}

TEST_F(BaseWarTest, other_schools_are_foes_on_the_field) {
    EXPECT_EQ(foe(0), std::nullopt);
    packet("NET_MSG_CTF_DONE_AF_AC", ByteRecord(10).u16(8, 9));
    EXPECT_EQ(foe(0), true);
    EXPECT_EQ(foe(1), false);
    be(1);
    EXPECT_EQ(foe(0), std::nullopt);
    EXPECT_EQ(war.status.holder, NO_SCHOOL);
}

TEST_F(BaseWarTest, allies_come_in_several_packets) {
    ByteRecord some = ByteRecord(28 + 3 * 12).u32(12, 4'000'000'000).f32(28, 5).f32(40, NAN);
    packet("NET_MSG_CTF_UPDATE_PLAYERS_VECTOR_FC", some);
    packet("NET_MSG_CTF_UPDATE_PLAYERS_VECTOR_FC", ByteRecord(40).u32(8, 1).u32(12, 1).f32(28, 7));
    EXPECT_EQ(war.allies.size(), 3u);
    packet("NET_MSG_CTF_UPDATE_PLAYERS_VECTOR_FC", ByteRecord(28));
    EXPECT_THAT(war.allies, IsEmpty());
}

// ---- windows

TEST_F(BaseWarTest, one_registers_in_the_window) {
    open_competitions(app, "ctf");
    wait(0.1);
    EXPECT_THAT(screen(), HasSubstr("กำลังโหลด…"));
    EXPECT_THAT(take_sent(), testing::IsSupersetOf({R"({"c":"sysReplay"})", R"({"c":"sysInfo","k":"ctf"})"}));
    be(1);
    packet("NET_MSG_CTF_SYNC_STATUS_AC", status(BaseWar::OPEN, int64_t(unix_time()) + 90));
    EXPECT_THAT(screen(), HasSubstr("หลังจาก 1:"));
    press("⚔ เข้าร่วมการแข่งขัน");
    EXPECT_THAT(take_sent(), ElementsAre(HasSubstr("1418")));
    packet("NET_MSG_CTF_JOIN_RESULT_AC", ByteRecord(20).u32(8, 1).u32(12, 3));
    EXPECT_THAT(screen(), HasSubstr("รอเข้าสนามแข่งขัน · คิวที่ 3"));
    EXPECT_THAT(screen(), HasSubstr("ยกเลิกการสมัคร"));
    // On the field the same button leads out.
    be(222);
    packet("NET_MSG_CTF_START_2PLAYERS_FC", ByteRecord(50));
    open_competitions(app, "ctf");
    wait(0.1);
    press("ออกจากสนาม");
    EXPECT_THAT(screen(), HasSubstr("จะกลับไปที่โรงเรียนของคุณ"));
}

TEST_F(BaseWarTest, who_still_strikes_a_stone_sees_the_result) {
    World& world = enter_green(app);
    world.targeting.auto_attack = true;
    packet("NET_MSG_CTF_STATISTICS_FC", ByteRecord(224).u16(8, 1).u32(12, 2));
    EXPECT_TRUE(is_open("base war result")) << "nothing hurts the stone any more";
}

TEST_F(BaseWarTest, who_cannot_take_part_is_told_why) {
    struct Case {
        const char* why;
        ByteRecord status;
    };
    int64_t start = int64_t(unix_time()) + 90;
    for (const Case& c : {Case{"Lv 50", status(BaseWar::OPEN, start).u16(16, 50)},
                          Case{"ติดต่อกันครบกำหนด", status(BaseWar::OPEN, start).u16(18, 1).u32(68, 1).u32(76, 0)},
                          Case{"ปิด", status(BaseWar::CLOSED, start)}}) {
        be(1);
        packet("NET_MSG_CTF_SYNC_STATUS_AC", c.status);
        open_competitions(app, "ctf");
        wait(0.1);
        EXPECT_THAT(screen(), HasSubstr(c.why));
        EXPECT_THAT(screen(), HasSubstr("ไม่สามารถสมัครได้"));
        EXPECT_TRUE(dynamic_cast<Button*>(Hand::find("⚔ เข้าร่วมการแข่งขัน"))->disabled()) << c.why;
    }
}

TEST_F(BaseWarTest, the_board_tells_the_score_and_leads_on) {
    app.phone->quests.set_text("◆ จดหมาย");
    packet("NET_MSG_CTF_SYNC_STATUS_AC", status(BaseWar::OPEN, int64_t(unix_time()) + 75));
    wait(1);
    EXPECT_THAT(screen(), HasSubstr("◆ จดหมาย"));
    EXPECT_THAT(screen(), HasSubstr("ผู้ชนะ: ไม่มี\nเริ่มในอีก 1:"));
    press("scores");
    EXPECT_TRUE(is_open("comp"));
    app.winl.close();
    packet("NET_MSG_CTF_START_2ALL_AC", ByteRecord(12).u32(8, int64_t(unix_time())));
    stone(0, 1, 5000);
    stone(0, 1, 2500);
    EXPECT_THAT(screen(), HasSubstr("ฐานตะวันตก TW  SL 50% TW 100% JT 100%"));
    EXPECT_THAT(screen(), HasSubstr("SL 0  ▶TW 1  JT 0"));
    EXPECT_THAT(screen(), Not(HasSubstr("◆ จดหมาย"))) << "it makes room";
    wait(0.5);
    ASSERT_TRUE(Hand::find("ตะวัน ยึดได้!"));
    EXPECT_FALSE(Hand::find("ตะวัน ยึดได้!")->screen_rect().overlaps(Hand::find("scores")->screen_rect()));
    press("scores");
    EXPECT_THAT(screen(), HasSubstr("จะกลับไปที่โรงเรียนของคุณ"));
    be(1);
    wait(1.1);
    EXPECT_FALSE(static_cast<Control*>(Ui::main().root().find("scores"))->visible());
}

TEST_F(BaseWarTest, results_show_who_did_most) {
    auto line = [](ByteRecord& all, size_t number, const char* name, uint32_t points, uint32_t damage,
                   uint32_t healing) {
        size_t at = 16 + number * 104;
        all.u32(at + 20, points).u32(at + 12, damage).u32(at + 16, healing).u32(at + 28, 2).text(at + 34, 33, name);
    };
    ByteRecord first(16 + 2 * 104), second(16 + 104);
    line(first.u16(8, 1).u32(12, 99), 0, "หนึ่ง", 5, 90, 0);
    line(first, 1, "สอง", 5, 0, 10);
    line(second.u16(8, 2).u32(12, 1), 0, "ลม", 50, 0, 0);
    packet("NET_MSG_CTF_DONE_AF_AC", ByteRecord(10).u16(8, 1));
    packet("NET_MSG_CTF_STATISTICS_FC", first);
    packet("NET_MSG_CTF_STATISTICS_FC", second);
    wait(0.1);
    ASSERT_TRUE(is_open("base war result"));
    std::string shown = screen();
    EXPECT_THAT(shown, HasSubstr("TW ตะวัน"));
    EXPECT_LT(shown.find("ลม"), shown.find("สอง"));
    EXPECT_LT(shown.find("สอง"), shown.find("หนึ่ง"));
    take_sent();
    press("ตกลง (ออกจากสนาม)");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"sys","type":1435,"hex":"00000000"})"));
    EXPECT_FALSE(app.winl.is_open());
}

}  // namespace
}  // namespace velkor
