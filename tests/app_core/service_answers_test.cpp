#include "app_core/service_answers.h"

#include "played.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(Played, services_answer_in_words) {
    struct Case {
        std::string_view message, says;
    };
    for (Case c : {
             Case{R"({"t":"petFail","fb":5})", "แมพนี้เรียกสัตว์เลี้ยงไม่ได้"},
             {R"({"t":"petFail"})", "เรียกสัตว์เลี้ยงไม่สำเร็จ (0)"},
             {R"({"t":"petSkFb","fb":7})", "เปลี่ยนสกิลสัตว์เลี้ยงไม่สำเร็จ (7)"},
             {R"({"t":"petLearnFb"})", "เรียนสกิลไม่สำเร็จ (1)"},
             {R"({"t":"garbageFb","fb":9})", "ทิ้งไอเทมไม่สำเร็จ"},
             {R"({"t":"busFb","fb":-3})", "ขึ้นรถไม่สำเร็จ — เดินเข้าไปใกล้ป้ายรถเมล์แล้วลองใหม่"},
             {R"({"t":"busFb","fb":9})", "ค่า PK สูงเกินไป ขึ้นรถไม่ได้"},
             {R"({"t":"conftFb","fb":15})", "ลงจากพาหนะก่อนประลอง"},
             {R"({"t":"conftFb","fb":12})", "ประลองไม่สำเร็จ (12)"},
             {R"({"t":"friendWarpFb"})", "วาร์ปไปหาเพื่อนไม่สำเร็จ"},
             {R"({"t":"npcfb","fb":4})", "คุยกับ NPC ไม่ได้ (4)"},
             {R"({"t":"npcBasicFb","fb":2,"action":4})", "เงินไม่พอ"},
         }) {
        take(c.message);
        EXPECT_EQ(toast(), c.says) << c.message;
    }
    app.notices.toast("-");
    for (const char* silent : {"busFb", "conftFb", "friendWarpFb", "npcfb", "npcBasicFb"}) {
        app.dispatcher.take({{"t", silent}, {"fb", 1}});
    }
    take(R"({"t":"petSkFb"})");
    EXPECT_EQ(toast(), "-");
}

TEST_F(Played, a_good_answer_leads_on) {
    std::vector<std::string> opened;
    Life life;
    app.service_answers.talk_open.connect(life, [&](Id npc) { opened.push_back("talk " + npc.key()); });
    app.service_answers.locker_open.connect(life,
                                            [&](int64_t npc) { opened.push_back("locker " + std::to_string(npc)); });
    take(R"({"t":"npcfb","fb":1,"npc":[8,2]})");
    take(R"({"t":"npcfb","fb":0,"npc":[8,2]})");
    take(R"({"t":"npcfb","fb":1,"npc":5})");
    take(R"({"t":"npcBasicFb","fb":1,"action":0,"npc":33})");
    EXPECT_THAT(opened, ElementsAre("talk 8,2", "locker 33"));
    EXPECT_THAT(sent, IsEmpty());
    take(R"({"t":"npcBasicFb","fb":1,"action":2,"npc":33,"talk":1})");
    ASSERT_EQ(sent.size(), 1);
    EXPECT_EQ(write_json(sent[0]), R"({"c":"npcAction","action":2,"npc":33,"talk":1})");
}

}  // namespace
}  // namespace velkor
