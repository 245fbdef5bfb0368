#include "core/quests.h"
#include "../app/on_the_green.h"
#include "../app/played.h"
#include "engine/base/text.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct QuestWindowTest : Played {
    QuestWindowTest() {
        take(R"({"t":"me","gaea":7,"name":"น้ำผึ้ง"})");
        app.hud_actions.open("MENU_QUEST_BUTTON");
        wait(0.05);
        sent.clear();
    }
};

TEST_F(QuestWindowTest, shows_the_step_and_offers_what_can_be_done) {
    EXPECT_TRUE(Hand::find("ยังไม่มีเควสที่กำลังทำ — คุยกับ NPC ที่มีเครื่องหมายเควสเพื่อรับ"));
    tell(R"({"t":"questProg","qid":3,"step":0,"prog":{"mobN":3}})");
    EXPECT_TRUE(Hand::find("กำลังทำ 1"));
    EXPECT_TRUE(Hand::find("ขั้นที่ 1: ปลุกเห็ดง่วง"));
    EXPECT_THAT(Hand::screen_text(), testing::HasSubstr("EXP 220 · เงิน 280 · แต้มสเตตัส 1 · "));
    EXPECT_FALSE(Hand::find("สำเร็จ (รับรางวัล)"));
    press("ซ่อนจากตัวช่วยเควส");
    EXPECT_TRUE(Hand::find("แสดงในตัวช่วยเควส"));
    press("ยกเลิกเควส");
    press("ยืนยันยกเลิก");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"questGiveup","qid":3})"));

    tell(R"({"t":"questCount","qid":3,"kind":"mob","n":12})");
    tell(R"({"t":"questProg","qid":3,"step":0,"prog":{"mobN":12}})");
    EXPECT_FALSE(Hand::find("ยกเลิกเควส"));
    press("collect 3");
    press("collect 3");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"x42","op":"questDone","qid":3})")) << "once is enough";
    wait(10);
    press("collect 3");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"x42","op":"questDone","qid":3})")) << "there was no answer";
    tell(R"({"t":"questComplete","qid":3,"fb":1})");
    tell(R"({"t":"questEnd","qid":3,"complete":true})");
    EXPECT_FALSE(Hand::find("ขั้นที่ 1: ปลุกเห็ดง่วง"));
    press("สำเร็จแล้ว");
    EXPECT_TRUE(Hand::find("quest 3"));
    EXPECT_FALSE(Hand::find("แสดงในตัวช่วยเควส"));
}

TEST_F(QuestWindowTest, a_line_of_the_hud_opens_its_own_quest) {
    enter_green(app);
    for (int64_t quest : {3, 1}) {
        tell(format(R"({"t":"questProg","qid":%d,"step":0})", quest));
    }
    press("สำเร็จแล้ว");
    for (int64_t quest : {1, 3}) {
        app.winl.close();
        wait(0.05);
        Rect strip = app.phone->quests.hits().front().control->screen_rect();
        app.phone->press(*app.phone->hit_at(strip.centre() + Vec2{0, strip.h * (quest == 3 ? -0.25f : 0.25f)}));
        wait(0.05);
        EXPECT_TRUE(Hand::find(format("quest details %d", quest)));
    }
}

TEST_F(QuestWindowTest, knows_what_to_do_about_unknown_quests_and_steps) {
    tell(R"({"t":"questProg","qid":9999,"step":-4,"prog":[]})");
    EXPECT_TRUE(Hand::find("เควส #9999"));
    EXPECT_FALSE(Hand::find("ยกเลิกเควส"));
    tell(R"({"t":"questProg","qid":3,"step":77,"prog":{"mobN":12}})");
    press("quest 3");
    EXPECT_FALSE(Hand::find("สำเร็จ (รับรางวัล)")) << "only the server can say so";
    tell(R"({"t":"questProg","qid":3,"step":77,"complete":true})");
    EXPECT_TRUE(Hand::find("สำเร็จ (รับรางวัล)"));
    tell(R"({"t":"questDel","qid":3})");
    EXPECT_TRUE(Hand::find("เควส #9999")) << "the first of those that are left";
    EXPECT_THAT(take_sent(), IsEmpty());
}

}  // namespace
}  // namespace velkor
