#include "play/events/dungeon/dungeons.h"

#include "core/party.h"
#include "event_game.h"
#include "hud/hud_actions.h"
#include "play/events/score_board.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

struct DungeonsTest : EventGame {
    DungeonsTest() { take(R"({"t":"me","gaea":7,"id":70,"name":"น้ำผึ้ง","level":200})"); }

    void join_party(int64_t master) {
        app.dispatcher.take(
            {{"t", "party"},
             {"pid", 5},
             {"master", master},
             {"members", List{{{"gaea", 7}}, {{"gaea", 8}, {"name", "ฝน"}}, {{"gaea", 9}, {"name", "ดาว"}}}}});
        wait(0.05);
    }
    static std::string scores(GameHost& game) {
        for (const Scores* scores : Scores::all()) {
            if (scores->order == Scores::DUNGEON) {
                return scores->write(game).value_or("nothing");
            }
        }
        return "nobody";
    }
    // Nothing in it takes a press at once.
    void answer(std::string_view what) {
        wait(1);
        press(what);
    }
};

TEST_F(DungeonsTest, only_the_leader_takes_the_party_in_and_everybody_is_asked) {
    app.hud_actions.open("PVE");
    wait(0.05);
    take_sent();
    EXPECT_THAT(screen(), HasSubstr("✗ มีปาร์ตี้\n✗ เป็นหัวหน้าปาร์ตี้\n✓ เลเวลถึง"));
    EXPECT_THAT(screen(), HasSubstr("2 รอบ\n"));
    Life life;
    life.start(app.part<Dungeons>().lead_in(DUNGEONS[0]));
    EXPECT_THAT(toast(), HasSubstr("ต้องตั้งปาร์ตี้ก่อน"));
    join_party(8);
    press("🏯 พาปาร์ตี้เข้า หอคอยร้อยด่าน");
    life.start(app.part<Dungeons>().lead_in(DUNGEONS[0]));
    EXPECT_THAT(toast(), HasSubstr("เฉพาะหัวหน้าปาร์ตี้"));
    wait(1);
    EXPECT_THAT(take_sent(), IsEmpty());
    join_party(7);
    life.start(app.part<Dungeons>().lead_in(DUNGEONS[1]));
    EXPECT_EQ(toast(), "ต้องเลเวล 210 ขึ้นไป");
    press("enter หอคอยร้อยด่าน");
    press("enter หอคอยร้อยด่าน");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"sys","type":1887,"mp":[7],"to":"a"})"));
    packet("NET_MSG_PVE_MAPTABLE_ACK_AC",
           "[[[0,71,233,0,9,0,0],[0,70,245,0,8,0,0],[0,70,233,0,7,1,0]],[[0,70,233,0,2,0,1]]]");
    EXPECT_THAT(screen(), HasSubstr("2 รอบ (ใช้ไปแล้ว 1)"));
    wait(1);
    press("เข้าดันเจี้ยน");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"x44","op":"pveEnter","map":233,"gate":2,"level":0,"num":1})"));

    packet("NET_MSG_PVE_ENTRANCE_ACK_AC", "[900,0]");
    EXPECT_THAT(screen(), HasSubstr("กำลังจะเข้า หอคอยร้อยด่าน — ยืนยัน"));
    answer("เข้าดันเจี้ยน");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"sys","type":1891,"mp":[70,1,900],"to":"f"})"));

    // Nothing came of it, and now somebody else leads.
    press("enter หอคอยร้อยด่าน");
    wait(1);
    press("เข้าดันเจี้ยน");
    EXPECT_THAT(take_sent(), testing::Contains(HasSubstr("pveEnter")));
    join_party(8);
    packet("NET_MSG_PVE_ENTRANCE_ACK_AC", "[901,0]");
    EXPECT_THAT(screen(), HasSubstr("กำลังจะเข้า ดันเจี้ยน — ยืนยัน"));
}

TEST_F(DungeonsTest, an_offer_goes_when_it_is_called_off) {
    packet("NET_MSG_PVE_ENTRANCE_ACK_AC", "[900,0]", REPLAYED);
    packet("NET_MSG_PVE_ENTRANCE_ACK_AC", "{}");
    EXPECT_THAT(screen(), Not(HasSubstr("ยืนยันเข้าดันเจี้ยน")));
    packet("NET_MSG_PVE_ENTRANCE_ACK_AC", "[901,0]");
    packet("NET_MSG_PVE_ENTRANCE_ACK_AC", "[902,0]");
    EXPECT_THAT(screen(), HasSubstr("กำลังจะเข้า ดันเจี้ยน — ยืนยัน")) << "who doesn't lead can't know which";
    packet("NET_MSG_PVE_ENTRANCE_CONFIRM_ACK_AC", "[0]");
    EXPECT_THAT(screen(), HasSubstr("ยืนยันเข้าดันเจี้ยน")) << "others have agreed";
    packet("NET_MSG_PVE_ENTRANCE_CONFIRM_ACK_AC", "[2]");
    EXPECT_THAT(screen(), Not(HasSubstr("ยืนยันเข้าดันเจี้ยน?")));
    EXPECT_EQ(toast(), "มีสมาชิกปาร์ตี้ยกเลิกการเข้าดันเจี้ยน");
    packet("NET_MSG_PVE_ENTRANCE_ACK_AC", "[902,0]");
    wait(100);
    EXPECT_THAT(take_sent(), IsEmpty()) << "nobody refuses but he himself";
    packet("NET_MSG_PVE_ENTRANCE_ACK_AC", "[903,4]");
    EXPECT_THAT(toast(), HasSubstr("เข้าดันเจี้ยนไม่ได้"));
}

TEST_F(DungeonsTest, not_yet_is_no_answer_to_who_leads_and_keeps_no_party_out) {
    join_party(8);
    for (int i = 0; i < 3; ++i) {
        packet("NET_MSG_PVE_ENTRANCE_ACK_AC", "[900,0]");
        answer("ไม่เข้า");
        EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"sys","type":1891,"mp":[70,0,900],"to":"f"})"));
        packet("NET_MSG_PVE_ENTRANCE_CONFIRM_ACK_AC", "[2]");
    }
    for (const char* kind : {"friendLure", "conftAsk"}) {
        take(format(R"({"t":"%s","name":"ฝน"})", kind));
        answer("ปฏิเสธ");
    }
    take_sent();
    packet("NET_MSG_PVE_ENTRANCE_ACK_AC", "[901,0]");
    answer("เข้าดันเจี้ยน");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"sys","type":1891,"mp":[70,1,901],"to":"f"})"))
        << "he wanted no duel with him";
}

TEST_F(DungeonsTest, inside_one_sees_the_stage_and_can_leave) {
    packet("NET_MSG_PVE_ENTRANCE_ACK_AC", "[900,0]");
    answer("ไม่เข้า");
    packet("NET_MSG_PVE_ENTRANCE_STATE_FC", "[3,5,600]");
    EXPECT_EQ(scores(app), "nothing");
    packet("NET_MSG_PVE_ENTRANCE_STATE_FC", "[3,5,600,4]");
    wait(60);
    packet("NET_MSG_PVE_ENTRANCE_STATE_FC", "[3,5,600,4]", REPLAYED);
    EXPECT_THAT(scores(app), HasSubstr("หอคอยร้อยด่าน[/color][/b]  8:5")) << "no clock begins anew";
    EXPECT_THAT(scores(app), HasSubstr("\nด่าน 4 · ผู้เล่น 3/5"));
    app.hud_actions.open("PVE");
    packet("NET_MSG_PVE_MSG_START_STAGE_FC", "[5]");
    EXPECT_THAT(take_lines(), ElementsAre("🏯 ด่านที่ 5 เริ่ม!"));
    EXPECT_THAT(screen(), HasSubstr("ด่านที่ 4\nอยู่ในดันเจี้ยน\nผู้เล่นในด่าน\n3/5"));
    take_sent();
    press("leave");
    press("ออก");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"sys","type":1916,"mp":[70,900],"to":"f"})"));
    packet("NET_MSG_PVE_REMOVE_INDUN_AC", "[]");
    EXPECT_EQ(scores(app), "nothing");
    EXPECT_THAT(screen(), Not(HasSubstr("อยู่ในดันเจี้ยน")));
}

}  // namespace
}  // namespace velkor
