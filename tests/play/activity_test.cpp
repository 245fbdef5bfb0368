#include "play/activity/activity.h"
#include "../app/played.h"
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "hud/hud_actions.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct ActivityTest : Played {
    ActivityTest() { feed("E|1\\nA|1\\nN|a|มาแล้ว\\nH|ว่าว\\nL|y|ลมแรง\\nI|4\\nB|ทักทาย|greet\\nT|ดี|มาก"); }
    void feed(const char* text) {
        take(format(R"({"t":"feed","text":"%s"})", text));
        wait(0.05);
    }
    static TextField& field() { return *Ui::main().root().all<TextField>().back(); }
    Activity& activity = app.part<Activity>();
};

TEST_F(ActivityTest, shows_what_the_server_describes_and_sends_what_was_typed) {
    EXPECT_TRUE(activity.on);
    EXPECT_TRUE(activity.unread);
    EXPECT_THAT(take_lines(), ElementsAre("[กิจกรรม] มาแล้ว"));
    app.hud_actions.open("ACTIVITY");
    app.hud_actions.open("ACTIVITY");
    wait(0.05);
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"feed"})")) << "not twice in ten seconds";
    EXPECT_THAT(Hand::screen_text(), HasSubstr("ดี|มาก"));
    EXPECT_FALSE(activity.unread);

    field().set_text("กab");
    field().changed("กab");
    feed("E|1\\nN|a|มาแล้ว\\nI|4\\nB|ทักทาย|greet\\nR|g|ทักแล้ว|ยิ้ม");
    EXPECT_THAT(take_lines(), ElementsAre("[กิจกรรม] ทักแล้ว|ยิ้ม"));
    EXPECT_EQ(field().text(), "กab") << "nothing takes a typed word";
    press("ทักทาย");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"feed","t":"greet","v":"a16162"})"));
    EXPECT_EQ(field().text(), "");
    feed("H|half of one");
    EXPECT_THAT(Hand::screen_text(), HasSubstr("ทักแล้ว"));
}

}  // namespace
}  // namespace velkor
