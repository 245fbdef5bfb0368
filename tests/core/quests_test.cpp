#include "core/quests.h"

#include "../app/played.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct QuestsTest : Played {
    Quests& quests = app.quests;

    // "step complete mobN useN lvN talk qitem zone" of a quest.
    std::string progress(int64_t quest) const {
        const QuestProgress* p = quests.progress(quest);
        return p ? write_json(List{p->step, p->complete, p->mob_n, p->use_n, p->lv_n, p->talk, p->qitem, p->zone}) : "";
    }
};

TEST_F(QuestsTest, a_quest_from_the_first_word_to_its_end) {
    take(R"({"t":"questProg","qid":1,"prog":{"mobN":2,"lvN":4}})");
    EXPECT_THAT(take_lines(), ElementsAre("รับเควส: หมอนใบใหม่ของป้าไหม"));
    take(R"({"t":"questCount","qid":1,"kind":"mob","n":3})");
    take(R"({"t":"questCount","qid":1,"kind":"mood","n":9})");
    take(R"({"t":"questFlag","qid":1,"kind":"talk","on":false})");
    take(R"({"t":"questFlag","qid":1,"kind":"zone"})");
    EXPECT_EQ(progress(1), "[0,false,3,0,4,true,false,true]");
    take(R"({"t":"questStep","qid":1,"step":0})");
    EXPECT_EQ(progress(1), "[0,false,3,0,4,true,false,true]");
    take(R"({"t":"questStep","qid":1,"step":9})");
    EXPECT_EQ(progress(1), "[9,false,0,0,4,false,false,false]");
    EXPECT_THAT(take_lines(), IsEmpty()) << "there is no such step";
    take(R"({"t":"questProg","qid":1,"complete":true})");
    EXPECT_EQ(progress(1), "[9,true,0,0,0,false,false,false]");
    take(R"({"t":"questComplete","qid":1,"fb":1})");
    EXPECT_THAT(take_lines(), ElementsAre("ทำเควส หมอนใบใหม่ของป้าไหม สำเร็จ!"));
    ASSERT_TRUE(quests.progress(1));
    take(R"({"t":"questEnd","qid":1})");
    EXPECT_EQ(progress(1), "");
    EXPECT_THAT(quests.q_help, IsEmpty());
    ASSERT_EQ(quests.q_ends.size(), 1);
    EXPECT_TRUE(quests.q_ends[0].completed);
    take(R"({"t":"questEnd","qid":1,"complete":false})");
    EXPECT_FALSE(quests.q_ends.at(0).completed);
    take(R"({"t":"questProg","qid":1})");
    EXPECT_THAT(quests.q_ends, IsEmpty());
    take(R"({"t":"questCount","qid":5,"kind":"mob","n":3})");
    EXPECT_EQ(progress(5), "");
}

TEST_F(QuestsTest, the_hud_reminds_of_three) {
    for (int quest : {11, 12, 13, 14}) {
        app.dispatcher.take({{"t", "questProg"}, {"qid", quest}, {"join", true}});
    }
    EXPECT_THAT(take_lines(), IsEmpty()) << "known since last time";
    EXPECT_THAT(quests.q_help, ElementsAre(11, 12, 13));
    quests.quest_help_toggle(14);
    EXPECT_EQ(toast(), "แสดงในตัวช่วยเควสได้สูงสุด 3 เควส");
    quests.quest_help_toggle(12);
    quests.quest_help_toggle(14);
    EXPECT_THAT(quests.q_help, ElementsAre(11, 13, 14));
    take(R"({"t":"questDel","qid":11})");
    take(R"({"t":"questReset"})");
    for (int quest : {12, 13, 15}) {
        app.dispatcher.take({{"t", "questProg"}, {"qid", quest}, {"join", true}});
    }
    EXPECT_THAT(quests.q_help, ElementsAre(13, 14, 15)) << "the player doesn't want 12 there";
    quests.quest_help_toggle(12);
    EXPECT_THAT(quests.q_help, ElementsAre(13, 15, 12)) << "there is no 14 any more";
}

TEST_F(QuestsTest, steps_say_what_is_left_to_do) {
    auto shown = [](std::string_view step, const QuestProgress& progress) {
        std::string all;
        for (const Objective& o : objectives(*parse_json(step), progress)) {
            all += (o.done ? "✔ " : "• ") + o.text + "\n";
        }
        return all;
    };
    EXPECT_EQ(shown(R"({"mob":65536,"mobn":10,"npc":65544,"qi":[[1,18,2]],"oqi":"ยา","reach":[1,0,3,3],
                        "use":1179649,"usen":2,"ouse":"ดื่ม","lv":5})",
                    {.mob_n = 12, .use_n = 1, .talk = true}),
              "✔ กำจัด ปุยนุ่น (10/10)\n"
              "✔ คุยกับ ผู้ใหญ่ทองดี\n"
              "• ยา\n"
              "• ดื่ม (1/2)\n"
              "• เลเวล 5\n");
    EXPECT_EQ(shown(R"({"mob":4294967295,"mobn":3,"npc":99,"use":5,"reach":[1,0,3,3],"ozone":"ไปที่บ่อ","lv":65535})",
                    {.talk = true}),
              "✔ คุยกับ เป้าหมาย\n"
              "• ไปที่บ่อ\n");
}

}  // namespace
}  // namespace velkor
