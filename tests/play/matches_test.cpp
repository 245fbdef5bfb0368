#include "play/events/match/matches.h"

#include "engine/base/text.h"
#include "engine/ui/scroll.h"
#include "event_game.h"
#include "play/events/comp_tab.h"
#include "play/events/match/instance_text.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

struct MatchesTest : EventGame {
    Matches& matches = app.part<Matches>();

    void match(int id, int state, const std::string& name, Way way = LIVE) {
        packet("NET_MSG_GCTRL_MATCHING_MSGPACK_SYSTEM",
               format(R"([12, 0, %d, 0, %d, [190, 0], "main", "", {"hex": "%s"}, "", 0, 0, 0,
                          [[1, 14, 0, 30], [0, 20, 5, 30], [1]], 0, 0, 0, 0, 10])",
                      id, state, to_hex(to_tis620(name))),
               way);
    }
    void system(const ByteRecord& bytes, Way way = LIVE) { packet("NET_MSG_GCTRL_MATCHING_SYSTEM", bytes, way); }
    void call(int id, float patience, bool called_off = false, Way way = LIVE) {
        ByteRecord packet(25);
        system(packet.u32(8, 8).u32(16, id).f32(20, patience).put(24, called_off ? "\1" : ""), way);
    }
    void own_state(int id, int state) { system(ByteRecord(20).u32(8, 22).u32(12, state).u32(16, id)); }
};

TEST_F(MatchesTest, one_registers_with_one_press) {
    open_competitions(app, "tour");
    EXPECT_THAT(screen(), HasSubstr("ยังไม่ได้รับรายการ"));
    match(5, Match::NOT_YET, "FLAG_GAME");
    EXPECT_THAT(screen(), testing::AllOf(HasSubstr("อา. 14:00 · ทุกวัน 20:05"), HasSubstr("ปิดรับสมัคร")));
    match(5, Match::OPEN, "FLAG_GAME");
    EXPECT_THAT(take_lines(), ElementsAre("🚩 ชิงธง (Capture the Flag) เปิดรับสมัครแล้ว (เมนู › กิจกรรมแข่งขัน)"));
    packet("NET_MSG_GCTRL_MATCHING_UPDATE_JOIN_COUNT_AC", ByteRecord(16).u32(8, 5).u32(12, 4));
    EXPECT_THAT(screen(), HasSubstr("4 / 10"));

    // The same command would take it back.
    take_sent();
    static_cast<ScrollArea*>(Ui::main().root().find("comp tour body"))->scroll_to_end();
    wait(0.05);
    press("สมัครเข้าร่วม");
    matches.join(5);
    EXPECT_TRUE(dynamic_cast<Button*>(Hand::find("สมัครเข้าร่วม"))->disabled());
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"match","op":"join","script":5})"));
    own_state(5, Matches::OUT);
    EXPECT_TRUE(matches.waits_for_answer(5)) << "that was said before the command arrived";
    own_state(5, Matches::REGISTERED);
    EXPECT_FALSE(matches.waits_for_answer(5));
    wait(1.6);
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"match","op":"info"})"));
    press("ยกเลิกการสมัคร");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"match","op":"join","script":5})"));

    own_state(5, Matches::REGISTERED);
    net().ended();
    EXPECT_EQ(matches.own_state(5), Matches::REGISTERED) << "the same command would take it back";
    app.own_character.anew();
    EXPECT_EQ(matches.own_state(5), Matches::OUT);
}

TEST_F(MatchesTest, an_unknown_match_is_asked_for) {
    system(ByteRecord(20).u32(8, 20).u32(12, 3).u32(16, 9));
    system(ByteRecord(20).u32(8, 20).u32(12, 3).u32(16, 9));
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"match","op":"info"})"));
    match(9, Match::OPEN, "MATCH_CLUB_ARENA");
    system(ByteRecord(20).u32(8, 21).u32(12, 3).u32(16, 9));
    EXPECT_EQ(matches.find(9)->state, Match::RUNS);
    EXPECT_EQ(matches.find(9)->shown_name(), "ศึกรวมคลับ");
}

TEST_F(MatchesTest, a_call_is_answered_exactly_once) {
    match(5, Match::OPEN, "FLAG_GAME");
    auto answers = [this] {
        wait(1);
        return take_sent();
    };
    call(5, 300);
    EXPECT_THAT(screen(), testing::AllOf(HasSubstr("ชิงธง"), HasSubstr("พร้อมเข้าสนามแข่งขันหรือไม่?")));
    wait(1);
    press("✓ พร้อม เข้าสนาม");
    EXPECT_THAT(answers(), ElementsAre(R"({"c":"match","op":"ruok","script":5,"ok":true})"));
    wait(61);
    EXPECT_THAT(answers(), IsEmpty());

    // Not at all if somebody else wasn't ready, whatever is said again of earlier ones.
    call(5, 30);
    own_state(5, Matches::PLAYS);  // some servers say so at once
    EXPECT_THAT(screen(), HasSubstr("พร้อมเข้าสนามแข่งขันหรือไม่?"));
    call(5, 0, true);
    EXPECT_THAT(screen(), Not(HasSubstr("พร้อมเข้าสนามแข่งขันหรือไม่?")));
    EXPECT_THAT(toast(), HasSubstr("มีผู้เล่นไม่พร้อม"));
    call(5, 2);
    call(5, 0, true, REPLAYED);
    EXPECT_THAT(screen(), HasSubstr("พร้อมเข้าสนามแข่งขันหรือไม่?"));
    EXPECT_THAT(answers(), IsEmpty());
    wait(2.5);
    EXPECT_THAT(answers(), ElementsAre(R"({"c":"match","op":"ruok","script":5,"ok":false})"));

    call(5, 30);
    net().ended();
    EXPECT_THAT(screen(), HasSubstr("พร้อมเข้าสนามแข่งขันหรือไม่?")) << "he may be back in time";
    app.own_character.anew();
    EXPECT_THAT(screen(), Not(HasSubstr("พร้อมเข้าสนามแข่งขันหรือไม่?")));
}

TEST_F(MatchesTest, faults_are_told) {
    system(ByteRecord(24).u32(8, 0).u32(16, 2));
    EXPECT_THAT(toast(), HasSubstr("คิวการแข่งขันเต็มแล้ว"));
    system(ByteRecord(24).u32(8, 0).u32(16, 40));
    EXPECT_THAT(toast(), HasSubstr("ข้อผิดพลาด 40"));
    system(ByteRecord(49).u32(8, 7).text(16, 33, "ERROR_FULL"));
    EXPECT_THAT(toast(), HasSubstr("ERROR_FULL"));
    system(ByteRecord(50).u32(8, 7).text(16, 33, "ERROR_FULL").put(49, "\1"));
    EXPECT_THAT(toast(), HasSubstr("คนเต็มแล้ว"));
}

// ---- what the scripts say

struct InstanceWordsTest : EventGame {
    void say(std::string_view values, Way way = LIVE) { packet("NET_MSG_GCTRL_INSTANCE_SYSTEM_MSGPACK", values, way); }
};

TEST_F(InstanceWordsTest, texts_are_filled_in) {
    auto text = [](std::string_view reference) { return instance_text(*parse_json(reference)); };
    EXPECT_EQ(text(R"(["STAGE", 0, 0, ["3", "%1%"]])"), "ด่านที่ 3: %1%");
    EXPECT_EQ(text(R"(["GUARDIAN_DOWN", 7, 9, ["ยักษ์"]])"), "ยักษ์ ล้มแล้ว เหลืออีก %d ตัว");
    EXPECT_EQ(text(R"(["LANTERNS_OUT", 2, -1, [4]])"), "โคมดับไปแล้ว 4 ดวง");
    EXPECT_EQ(text(R"(["NOBODY_KNOWS", 1, 0, ["a", "b"]])"), "NOBODY_KNOWS a b");
    EXPECT_EQ(text("7"), "");
}

TEST_F(InstanceWordsTest, a_question_sends_back_what_it_came_with) {
    constexpr const char* QUESTION = R"([26, 0, "ออกไหม", "", "", 3, 4, 5, 6, 9999])";
    say(QUESTION, REPLAYED);
    EXPECT_THAT(screen(), Not(HasSubstr("ออกไหม")));
    say(QUESTION);
    EXPECT_THAT(take_lines(), ElementsAre("ออกไหม"));
    EXPECT_THAT(screen(), testing::AllOf(HasSubstr("เหลือเวลา 600 วินาที"), HasSubstr("ตกลง"), HasSubstr("ยกเลิก")));
    wait(1);
    press("ยกเลิก");
    say(R"([26, 0, "", "ไป", "", 3, 4, 5, 6, 0])");
    wait(1.1);
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"timerBox","dest":3,"inst":4,"p1":5,"p2":6,"ans":1})",
                                         R"({"c":"timerBox","dest":3,"inst":4,"p1":5,"p2":6,"ans":2})"));
}

TEST_F(InstanceWordsTest, notices_wait_to_be_read) {
    say(R"([24, "ข้อแรก"])");
    say(R"([25, ["LANTERNS_OUT", 2, 0, [4]]])");
    say(R"([24, ""])");
    EXPECT_FALSE(app.winl.is_open()) << "who fights meanwhile goes on";
    EXPECT_THAT(screen(), HasSubstr("ข้อแรก"));
    press("ปิด");
    EXPECT_THAT(screen(), testing::AllOf(Not(HasSubstr("ข้อแรก")), HasSubstr("โคมดับไปแล้ว 4 ดวง")));
    press("ปิด");
    EXPECT_FALSE(app.winl.asks());
    say(R"([21, 4278255360, ["TIME_LEFT", 0, 0, ["5"]]])");
    EXPECT_THAT(take_lines(), ElementsAre("เหลือเวลา 5 นาที"));
}

}  // namespace
}  // namespace velkor
