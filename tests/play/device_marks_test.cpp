#include "play/company/device_marks.h"
#include "../app/on_the_green.h"
#include "core/settings.h"
#include "models/plate_marks.h"
#include "world/actors.h"
#include "world/looks.h"
#include "world/world.h"

namespace velkor {
namespace {

struct DeviceMarksTest : Played {
    World& world = enter_green(app);

    Actor& comes(int64_t character) {
        Actor& actor = world.actors.make_actor(Actor::PC, character);
        actor.info = {{"id", character}};
        world.actors.pcs.add(actor);
        world.looks.remodelled(actor);
        return actor;
    }
    static Picture sign(const Actor& actor) {
        const auto* marks = actor.find_attached<PlateMarks>();
        return marks ? marks->device : Picture();
    }
    void choose(std::string_view setting, bool on) {
        set(app.settings.stg, setting, on);
        app.settings.cfg_apply();
    }
};

TEST_F(DeviceMarksTest, show_what_each_plays_on_unless_somebody_hides_it) {
    Actor &phone = comes(500), &browser = comes(501), &hidden = comes(503);
    EXPECT_FALSE(sign(phone)) << "the server has said nothing yet";
    app.now.entered(0);
    wait(1.3);
    EXPECT_EQ(write_json(sent.back()), R"({"c":"dev","k":"m","hide":false})") << "it answers who stands in the world";
    take(R"({"t":"devs","list":[[500,"m"],[501,"w"],[502,"p"],[503,"h"],[504]]})");
    Actor &desktop = comes(502), &unknown = comes(900), &own = *world.actors.player;
    EXPECT_TRUE(sign(phone) && sign(browser) && sign(desktop));
    EXPECT_FALSE(sign(phone) == sign(browser) || sign(phone) == sign(desktop) || sign(browser) == sign(desktop));
    EXPECT_EQ(sign(unknown), sign(desktop));
    EXPECT_EQ(sign(own), sign(phone));
    EXPECT_FALSE(sign(hidden));

    choose("devhide", true);
    EXPECT_EQ(write_json(sent.back()), R"({"c":"dev","k":"m","hide":true})");
    EXPECT_FALSE(sign(own));
    EXPECT_TRUE(sign(phone));
    choose("devv", false);
    EXPECT_FALSE(sign(phone));
}

}  // namespace
}  // namespace velkor
