#include "../app/on_the_green.h"
#include "hud/buff_row.h"
#include "hud/phone.h"
#include "play/activity/activity.h"

namespace velkor {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

struct NewsRowTest : OnTheGreen {
    NewsRowTest() {
        app.now.in_world = true;
        app.now.entered(0);
    }
    std::string seen() {
        wait(0.6);
        return Hand::screen_text();
    }
};

TEST_F(NewsRowTest, the_pet_is_there_while_it_is_out) {
    world.on_event({{"t", "petMe"}, {"guid", 5}, {"dbnum", 3}, {"petId", {64, 2}}, {"name", "ใบบัว"}, {"full", 199}});
    EXPECT_THAT(seen(), AllOf(HasSubstr("ใบบัว"), HasSubstr("อิ่ม 19%")));
    take_sent({});
    wait(0.4);
    Vec2 place = Hand::find("pet home")->screen_rect().centre();
    for (auto kind : {Touch::PRESS, Touch::RELEASE}) {
        Ui::main().take_input({.what = Touch{kind, 0, place}, .time = now()});
        wait(0.05);
    }
    EXPECT_FALSE(app.winl.cur()) << "the box around the button opens the pet's window";
    EXPECT_THAT(take_sent({"petUnuse"}), testing::ElementsAre(R"({"c":"petUnuse","guid":5,"dbnum":3})"));
    world.on_event({{"t", "petGone"}, {"guid", 5}});
    EXPECT_THAT(seen(), Not(HasSubstr("อิ่ม")));
}

// Both begin beside the status.
TEST_F(NewsRowTest, buffs_stand_below_it) {
    world.on_event({{"t", "petMe"}, {"guid", 5}, {"petId", {64, 2}}, {"name", "ใบบัว"}, {"full", 500}});
    app.dispatcher.take({{"t", "skillhold"}, {"id", app.own_character.gaea()}, {"skill", {1, 1}}, {"slot", 0}});
    wait(0.6);
    app.phone->rebuild();
    Ui::main().lay_out();
    std::vector<BuffRow*> buffs = app.phone->all<BuffRow>();
    auto* row = dynamic_cast<Control*>(app.phone->find("news"));
    ASSERT_TRUE(row && buffs.size() == 1 && buffs[0]->visible());
    EXPECT_GE(buffs[0]->screen_rect().y, row->screen_rect().bottom());
    EXPECT_LT(row->screen_rect().right(), app.phone->top.screen_rect().x);
}

TEST_F(NewsRowTest, the_activity_is_asked_for_and_shown_while_it_is_on) {
    take_sent({});
    wait(13);
    EXPECT_THAT(take_sent({"feed"}), testing::Contains(R"({"c":"feed"})"));
    EXPECT_THAT(seen(), Not(HasSubstr("🎉")));
    app.part<Activity>().on = app.part<Activity>().unread = true;
    EXPECT_THAT(seen(), HasSubstr("🎉"));
    take(R"({"t":"features","activity":0})");
    EXPECT_THAT(seen(), Not(HasSubstr("🎉")));
}

TEST_F(NewsRowTest, game_masters_have_their_tools_at_hand) {
    EXPECT_THAT(seen(), Not(HasSubstr("🛠 GM")));
    app.own_character.write({{"userLvl", 11}});
    EXPECT_THAT(seen(), HasSubstr("🛠 GM"));
}

}  // namespace
}  // namespace velkor
