#include "../app/on_the_green.h"
#include "world/scenery.h"

namespace velkor {
namespace {

struct HappeningsTest : OnTheGreen {
    HappeningsTest() {
        app.now.in_world = true;
        world.tables.map_info = parse_json(R"({"id": "village"})").value();
        world.scenery.weather = &world.add<Weather>(world);
    }
    ~HappeningsTest() { Weather::hear({{"t", "weather"}, {"w", 0}}); }

    int sounds(const std::string& file) const {
        auto heard = world.wfx.fx.sounds().find(file);
        return heard == world.wfx.fx.sounds().end() ? 0 : heard->second;
    }
    // What plays because of it.
    int effects(std::string_view message) {
        int before = world.wfx.fx.played();
        take(message);
        wait(0.1);
        return world.wfx.fx.played() - before;
    }
};

TEST_F(HappeningsTest, it_thunders_here_and_in_the_rain_only) {
    take(R"({"t":"whimsical","w":16})");
    take(R"({"t":"weather","w":1})");
    take(R"({"t":"whimsical","w":16,"map":[2,0]})");
    take(R"({"t":"whimsical","w":1})");
    EXPECT_EQ(sounds("thunder.mp3"), 0);
    Node* foremost = app.screens.hud->children().back();
    take(R"({"t":"whimsical","w":16,"map":[1,0]})");
    EXPECT_EQ(sounds("thunder.mp3"), 1);
    EXPECT_EQ(app.screens.hud->children().back(), foremost) << "the lightning blinds whoever reads in a window";
    wait(1);
}

TEST_F(HappeningsTest, others_see_what_happens_where_it_happens) {
    EXPECT_EQ(effects(R"({"t":"vehicleFb","fb":1,"on":true})"), 1);
    EXPECT_EQ(effects(R"({"t":"vehicleFb","fb":2,"on":true})"), 0);
    EXPECT_EQ(effects(R"({"t":"fcBrd","id":[0,4],"pos":[5,0,5]})"), 1);
    EXPECT_EQ(effects(R"({"t":"fcBrd","id":[1,18],"pos":[5,0,5]})"), 0);
    EXPECT_EQ(effects(R"({"t":"crow","gid":9,"cid":[0,1],"pos":[5,0,5],"gem":true})"), 1);
    EXPECT_EQ(effects(R"({"t":"sys","name":"NET_MSG_ACTIVITY_COMPLETED","hex":""})"), 1);
    EXPECT_EQ(effects(R"({"t":"sys","name":"NET_MSG_ACTIVITY_COMPLETED","hex":"","replay":true})"), 0);
    take(R"({"t":"pickMoney","got":5})");
    EXPECT_EQ(sounds("07000570.mp3"), 1);
    take(R"({"t":"invadd","item":{"x":0,"y":0,"id":[2,1]}})");
    EXPECT_EQ(sounds("07000570.mp3"), 1) << "it was only moved";
    take(R"({"t":"invadd","isNew":true,"item":{"x":0,"y":0,"id":[2,1]}})");
    EXPECT_EQ(sounds("07000570.mp3"), 2);
}

}  // namespace
}  // namespace velkor
