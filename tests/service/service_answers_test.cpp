/*
 * Feeds the server's answers into the running app and checks what comes of them: a toast, a line
 * in the chat, a signal to open something, or a further command. take() hands over a message as
 * text, while app.dispatcher.take() gets one that was built in place. A toast of "-" serves as a
 * mark: if toast() still returns it afterwards, no other toast was raised. Chat lines gather until
 * take_lines() fetches them, so old ones have to be fetched before a new answer is judged.
 */
#include "core/service_answers.h"

#include "../app/on_the_green.h"
#include "core/bag.h"
#include "play/crafting/rebuild.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Some codes have words of their own, such as petFail 5. Others fall back to a general sentence
// with the number in brackets, such as conftFb 12, and a few answers, such as garbageFb 9, give no
// number. A missing fb is not the same everywhere: petFail then shows 0, but petLearnFb shows 1.
TEST_F(Played, services_answer_in_words) {
    struct Case {
        std::string_view message, says;
    };
    // The first entry has to name Case, because the type of the list cannot be worked out from
    // entries that are bare braces. The others follow it.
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
             {R"({"t":"takeFb","fb":2})", "ช่องเก็บของเต็ม"},
             {R"({"t":"cureFb"})", "รักษาไม่สำเร็จ"},
             {R"({"t":"resetFb"})", "รีเซ็ตไม่สำเร็จ"},
         }) {
        take(c.message);
        EXPECT_EQ(toast(), c.says) << c.message;
    }
    // One mark is enough for all seven messages below: a toast from any of them would replace it,
    // and the check at the end would see that.
    app.notices.toast("-");
    // For these five a 1 is no failure, so they must not raise a toast.
    for (const char* silent : {"busFb", "conftFb", "friendWarpFb", "npcfb", "npcBasicFb"}) {
        app.dispatcher.take({{"t", silent}, {"fb", 1}});
    }
    // Here a missing fb stays silent, unlike petLearnFb and cureFb above, where it is told as a
    // failure. One default shared by all answers would break one group or the other.
    take(R"({"t":"petSkFb"})");
    take(R"({"t":"takeFb"})");
    EXPECT_EQ(toast(), "-");
}

// Whatever code a later server thinks of.
TEST_F(OnTheGreen, no_answer_is_without_a_word) {
    // An item in the bag, a trade answer and an open Rebuild come before the loop, so
    // rebuildResult, tradeAgree and the like do not arrive in an empty game. The app is not set up
    // anew between the answers, so each one meets what those before it have left.
    take(R"({"t":"inven","list":[{"x":0,"y":0,"id":[200,44]}]})");
    take(R"({"t":"tradeFb","ans":0,"name":"ฟ้า"})");
    app.part<Rebuild>().open(BagSpot(app.bag, {}));
    for (std::string_view answer : {"bankGetFb",
                                    "boostFb",
                                    "boostLearn",
                                    "busFb",
                                    "clubDelFb",
                                    "clubLeaveFb",
                                    "clubNewFb",
                                    "clubRankFb",
                                    "clubReqFb",
                                    "conftEnd",
                                    "conftFb",
                                    "cureFb",
                                    "friendAddFb",
                                    "friendBlockFb",
                                    "friendDelFb",
                                    "friendWarpFb",
                                    "garbageFb",
                                    "grindFb",
                                    "hireFc",
                                    "invFb",
                                    "lookFb",
                                    "npcBasicFb",
                                    "npcTradeFb",
                                    "npcfb",
                                    "partyError",
                                    "partyLureFb",
                                    "petFail",
                                    "petFoodFb",
                                    "petLearnFb",
                                    "petSkFb",
                                    "petSlot",
                                    "pmBuyFb",
                                    "pmOpenFb",
                                    "pmReg",
                                    "postBoxFb",
                                    "postReturnFb",
                                    "postSendFb",
                                    "postTakeFb",
                                    "productFb",
                                    "psBuyFb",
                                    "questComplete",
                                    "questStartFb",
                                    "rebuildResult",
                                    "remodelFb",
                                    "regenFb",
                                    "resFb",
                                    "resetFb",
                                    "rideFb",
                                    "skillfb",
                                    "skillupFb",
                                    "storageCardFb",
                                    "takeFb",
                                    "tradeAgree",
                                    "tradeCancel",
                                    "tradeFb",
                                    "vehicleFb",
                                    "x42/loud",
                                    "x42/pmCard",
                                    "x42/pmFb",
                                    "x42/reset",
                                    "x42/selbox",
                                    "x42/taxi",
                                    "x43/allyDelFb",
                                    "x43/allyDisFb",
                                    "x43/allyFb",
                                    "x43/allySecFb",
                                    "x43/armFb",
                                    "x43/authFb",
                                    "x43/battleFb",
                                    "x43/cdFb",
                                    "x43/disFb",
                                    "x43/gcErr",
                                    "x43/markFb",
                                    "x43/nickFb",
                                    "x43/noticeFb",
                                    "x43/subFb",
                                    "x44/battery",
                                    "x44/cleanser",
                                    "x44/costumeColor",
                                    "x44/csrel",
                                    "x44/cstat",
                                    "x44/disguise",
                                    "x44/disjunction",
                                    "x44/expCapsule",
                                    "x44/expCompressor",
                                    "x44/firecracker",
                                    "x44/lockbox",
                                    "x44/petColor",
                                    "x44/petDual",
                                    "x44/petRename",
                                    "x44/petSkin",
                                    "x44/petStyle",
                                    "x44/school",
                                    "x44/storageCard",
                                    "x44/tlGrind",
                                    "x44/unwrap",
                                    "x44/vehColor",
                                    "x44/wrap",
                                    "x45/rebuyFb"}) {
        // Both places where words can appear are emptied for each answer. A chat line left over
        // from the answer before would let a silent one pass.
        app.notices.toast("-");
        take_lines();
        // The part after a slash goes into "k": "x42/loud" becomes t "x42" with k "loud". Without
        // a slash find() gives npos, and substr(0, npos) is the whole name.
        size_t slash = answer.find('/');
        Record message{{"t", answer.substr(0, slash)}, {"kind", "skill"}};
        if (slash != answer.npos) {
            message.emplace("k", answer.substr(slash + 1));
        }
        // The answers do not agree on the name of the field that holds their code. All ten names
        // get the same 99, so one message shape serves the whole list, and whichever field is read
        // gives the unusual code.
        for (std::string_view field : {"fb", "res", "ans", "code", "result", "r", "fc", "st", "why", "check"}) {
            message.emplace(field, 99);
        }
        app.dispatcher.take(message);
        // Either place will do, a toast or a chat line. The test does not care what is said, only
        // that something is.
        EXPECT_TRUE(toast() != "-" || !lines.empty()) << answer;
    }
}

// The general sentence for an unknown code must not claim a failure for these two. It has to show
// the number, 99, and leave out the Thai for "not successful", which the fallbacks of other
// answers do contain.
TEST_F(Played, a_code_that_nobody_knows_may_be_a_success) {
    for (std::string_view answer : {"questComplete", "questStartFb"}) {
        app.notices.toast("-");
        app.dispatcher.take({{"t", answer}, {"fb", 99}});
        EXPECT_THAT(toast(), testing::AllOf(testing::HasSubstr("99"), testing::Not(testing::HasSubstr("ไม่สำเร็จ"))));
    }
}

TEST_F(Played, good_news_is_kept_in_the_chat) {
    // The starting values that the next messages are measured against: hp 5 of 100 and bright 10.
    take(R"({"t":"me","gaea":7,"hp":[5,100],"bright":10})");
    take(R"({"t":"cureFb","fb":1,"hp":[100,100]})");
    // The line tells the difference, not the new value: from 10 to 7 is 3 points lost. The same 7
    // once more is a difference of 0 and adds no line.
    take(R"({"t":"bright","v":7})");
    take(R"({"t":"bright","v":7})");
    take(R"({"t":"pickItem","id":[1,18]})");
    // Success is 0 here but 1 for cureFb above, so the codes cannot be read by one common rule.
    take(R"({"t":"resetFb","fb":0,"stats":12,"skill":3})");
    // Only one of the two skillupFb messages leaves a line, since five lines are expected in all.
    // The lv of 1 is shown to the player as Lv. 2, one higher than sent.
    take(R"({"t":"skillupFb","check":0,"id":[0,0],"lv":1})");
    take(R"({"t":"skillupFb","check":2,"id":[0,0],"lv":1})");
    // The hp pair that came with the cure has replaced the [5,100] from the start.
    EXPECT_EQ(value_text(at(app.own_character.me, "hp")), "[100,100]");
    EXPECT_THAT(take_lines(),
                ElementsAre("รักษาเรียบร้อย", "ถูกหักค่าความดี ไป '3' แต้ม", testing::StartsWith("ได้รับไอเท็ม น้ำแดง"),
                            "รีเซ็ตแล้ว: แต้มสเตตัส 12 แต้มสกิล 3", testing::EndsWith("เป็น Lv. 2")));
}

TEST_F(Played, a_good_answer_leads_on) {
    std::vector<std::string> opened;
    // Declared after opened, so it is destroyed before it. The callbacks write into opened by
    // reference, and the app outlives this test body.
    Life life;
    app.service_answers.talk_open.connect(life, [&](Id npc) { opened.push_back("talk " + npc.key()); });
    app.service_answers.locker_open.connect(life,
                                            [&](int64_t npc) { opened.push_back("locker " + std::to_string(npc)); });
    // Of the three npcfb messages only the first opens a talk. The second has fb 0, and the third
    // has the right fb but a plain number where the pair of an Id is needed.
    take(R"({"t":"npcfb","fb":1,"npc":[8,2]})");
    take(R"({"t":"npcfb","fb":0,"npc":[8,2]})");
    take(R"({"t":"npcfb","fb":1,"npc":5})");
    take(R"({"t":"npcBasicFb","fb":1,"action":0,"npc":33})");
    EXPECT_THAT(opened, ElementsAre("talk 8,2", "locker 33"));
    // Drops whatever the answers above may have sent, so that the single command counted below
    // belongs to the next message.
    sent.clear();
    // With action 2 a good answer is not the end: the client sends npcAction back with the same
    // action, npc and talk. With action 0 above it opened the locker instead.
    take(R"({"t":"npcBasicFb","fb":1,"action":2,"npc":33,"talk":1})");
    ASSERT_EQ(sent.size(), 1);
    EXPECT_EQ(write_json(sent[0]), R"({"c":"npcAction","action":2,"npc":33,"talk":1})");
}

}  // namespace
}  // namespace velkor
