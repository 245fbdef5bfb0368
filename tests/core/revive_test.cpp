#include "core/revive.h"

#include "../app/played.h"
#include "engine/ui/button.h"
#include "engine/ui/hand.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

constexpr const char* AT_THE_START = "ฟื้นที่จุดเกิด";
constexpr const char* WITH_AN_ITEM = "ฟื้นที่เดิม (ใช้ไอเทมฟื้นชีพที่สวมอยู่)";
constexpr const char* WITHOUT_AN_ITEM = "ฟื้นที่เดิม — ต้องสวมไอเทมฟื้นชีพ";
constexpr const char* BY_A_FRIEND = "ฟื้นด้วยสกิลของเพื่อน";

struct ReviveTest : Played {
    // A button by its text: "+" when it can be pressed, "-" when not, nothing when there is none.
    static std::string offer(const char* text) {
        wait(0.01);
        auto* button = dynamic_cast<Button*>(Hand::find(text));
        return !button ? "" : button->disabled() ? "-" : "+";
    }
    static void press(const char* text) { static_cast<Button*>(Hand::find(text))->press(); }
    void die_and_look() const {
        app.revive.die();
        wait(0.8);
    }
};

TEST_F(ReviveTest, offers_what_the_server_allows) {
    die_and_look();
    EXPECT_EQ(offer(AT_THE_START) + offer(WITH_AN_ITEM) + offer(BY_A_FRIEND), "++") << "nothing was said yet";
    struct Case {
        int state;
        const char* at_the_start;
        const char* with_an_item;
        const char* by_a_friend;
    };
    for (Case c :
         {Case{0, "+", "-", ""}, {1, "+", "-", ""}, {16, "-", "-", ""}, {17, "+", "-", ""}, {12, "-", "+", "+"}}) {
        app.dispatcher.take({{"t", "resState"}, {"state", c.state}, {"time", 30}});
        EXPECT_EQ(offer(AT_THE_START), c.at_the_start) << c.state;
        EXPECT_EQ(offer(WITH_AN_ITEM) + offer(WITHOUT_AN_ITEM), c.with_an_item) << c.state;
        EXPECT_EQ(offer(BY_A_FRIEND), c.by_a_friend) << c.state;
        EXPECT_EQ(Hand::screen_text().find("อัตโนมัติ") != std::string::npos, c.state >= 16) << c.state;
    }
}

TEST_F(ReviveTest, the_last_blow_chooses_nothing) {
    constexpr const char* STATE = R"({"t":"resState","state":17,"time":30})";
    take(STATE);
    app.revive.die();
    Ui::main().lay_out();
    Vec2 place = Hand::find(AT_THE_START)->screen_rect().centre();
    auto tap = [place] {
        for (Touch::Phase phase : {Touch::PRESS, Touch::RELEASE}) {
            Ui::main().take_input({Touch{.phase = phase, .position = place}, now()});
        }
    };
    wait(0.6);
    take(STATE);
    EXPECT_EQ(offer(AT_THE_START), "-") << "he sees that it can't be pressed yet";
    tap();
    EXPECT_TRUE(sent.empty());
    wait(0.1);
    EXPECT_EQ(offer(AT_THE_START), "+");
    tap();
    EXPECT_EQ(sent.size(), 1u);
}

TEST_F(ReviveTest, one_choice_at_a_time_while_the_seconds_run) {
    take(R"({"t":"resState","state":21,"time":30})");
    app.revive.die();
    wait(3);
    press(WITH_AN_ITEM);
    EXPECT_EQ(offer(AT_THE_START) + offer(WITH_AN_ITEM), "--");
    EXPECT_THAT(Hand::screen_text(), HasSubstr("อัตโนมัติใน 27 วินาที"));
    take(R"({"t":"resFb","type":4,"result":3})");
    EXPECT_THAT(take_lines(), ElementsAre("ใช้ไอเทมฟื้นชีพในพื้นที่นี้ไม่ได้", HasSubstr("ใช้การฟื้นที่จุดเกิดแทน")));
    EXPECT_THAT(Hand::screen_text(), HasSubstr("ใช้ไอเทมฟื้นชีพในพื้นที่นี้ไม่ได้"));
    press(AT_THE_START);
    EXPECT_EQ(write_json(List(sent.begin(), sent.end())), R"([{"c":"resurrect","type":4},{"c":"resurrect","type":1}])");
    wait(5.5);
    EXPECT_EQ(offer(AT_THE_START), "-");
    wait(0.7);
    EXPECT_EQ(offer(AT_THE_START), "+") << "no answer came";
    EXPECT_THAT(Hand::screen_text(), HasSubstr("อัตโนมัติใน 21 วินาที"));
    wait(25);
    EXPECT_THAT(Hand::screen_text(), HasSubstr("อัตโนมัติใน 0 วินาที"));
    app.revive.die();
    EXPECT_THAT(Hand::screen_text(), Not(HasSubstr("อัตโนมัติ"))) << "he comes back dead, and that time is over";
}

TEST_F(ReviveTest, goes_when_the_character_lives_or_the_player_has_left) {
    die_and_look();
    press(AT_THE_START);
    take(R"({"t":"resurrect","hp":5})");
    EXPECT_FALSE(app.revive.shown());
    wait(3);
    die_and_look();
    press(AT_THE_START);
    wait(4);
    EXPECT_EQ(offer(AT_THE_START), "-") << "the wait of the last death is over";
    app.now.left();
    EXPECT_FALSE(app.revive.shown());
    EXPECT_THAT(Hand::screen_text(), Not(HasSubstr(AT_THE_START)));
}

}  // namespace
}  // namespace velkor
