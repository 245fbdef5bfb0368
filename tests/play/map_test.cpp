#include "../app/on_the_green.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "play/guide/big_map.h"
#include "play/guide/map_window.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/movement.h"
#include "world/world.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct MapWindowTest : Played {
    World& world = enter_green(app);

    void show_land(std::string_view land) {
        app.phone->minimap.show_map(&world, nullptr, parse_json(land)->as_object());
    }
    // Part of the way from the upper left corner.
    void tap(Vec2 part) {
        Ui::main().lay_out();
        auto* map = Ui::main().root().all<BigMap>().front();
        Rect area = map->screen_rect();
        float side = std::min(area.w, area.h);
        Vec2 corner = area.centre() - Vec2{side, side} / 2;
        for (Touch::Phase phase : {Touch::PRESS, Touch::RELEASE}) {
            Ui::main().take_input({Touch{.phase = phase, .position = corner + part * side}, now()});
        }
        wait(0.05);
    }
};

TEST_F(MapWindowTest, a_tap_sends_the_player_there_unless_somebody_else_takes_it) {
    show_land(R"({"x":[-1000,2000],"z":[-500,2000]})");
    app.hud_actions.act("bigmap", nullptr);
    wait(0.05);
    tap({0.06f, 0.97f});
    EXPECT_THAT(take_lines(), ElementsAre("เดินไปยัง 2/1"));
    ASSERT_FALSE(world.movement.path().empty());
    EXPECT_NEAR(world.movement.path().back().x, -880, 3);
    EXPECT_NEAR(world.movement.path().back().z, 440, 3);
    EXPECT_TRUE(app.winl.is_open());

    Life life;
    std::vector<int> taken;
    app.part<MapWindow>().tapped.connect(life, [&](MapTap& tap) {
        taken = {int(tap.x), int(tap.z)};
        tap.taken = true;
    });
    tap({0.5f, 0.5f});
    EXPECT_THAT(taken, ElementsAre(testing::AnyOf(0, -1, 1), testing::AllOf(testing::Ge(498), testing::Le(502))));
    EXPECT_THAT(take_lines(), IsEmpty());
    life.cut();
    world.actors.player->dead = true;
    tap({0.5f, 0.5f});
    EXPECT_THAT(take_lines(), IsEmpty()) << "the dead go nowhere";
}

TEST_F(MapWindowTest, where_nobody_lives_the_gates_still_lead_home) {
    world.tables.gates = parse_json(R"([{"id":1,"flags":0,"min":[0,0,0],"max":[9,0,9],"dests":[{"mid":1,"sid":0}]},
        {"id":2,"flags":2,"min":[100,-20,-60],"max":[140,40,-20],"dests":[{"mid":1,"sid":0}]}])")
                             .value();
    app.hud_actions.open("MENU_LARGEMAP_BUTTON");
    wait(0.05);
    EXPECT_FALSE(Hand::find("gate 1")) << "it is shut";
    press("gate 2");
    EXPECT_FALSE(app.winl.is_open());
    ASSERT_FALSE(world.movement.path().empty());
    EXPECT_NEAR(world.movement.path().back().x, 120, 3);
    EXPECT_NEAR(world.movement.path().back().z, 40, 3);
}

TEST_F(MapWindowTest, whoever_is_sent_to_the_letter_box_finds_it_open) {
    world.on_event({{"t", "crow"}, {"gid", 3}, {"cid", {86, 1}}, {"pos", {60, 0, 0}}});
    app.hud_actions.open("MENU_LARGEMAP_BUTTON");
    wait(0.05);
    press("visit ตู้ไปรษณีย์");
    EXPECT_FALSE(app.winl.is_open());
    pass(10);
    EXPECT_TRUE(is_open("mail"));
}

TEST_F(MapWindowTest, lists_everyone_once_by_name) {
    show_land(R"({"x":[0,0],"z":"?"})");
    app.hud_actions.open("MENU_LARGEMAP_BUTTON");
    wait(0.05);
    EXPECT_TRUE(Hand::find("ไม่มี NPC ในระยะมองเห็น"));
    tap({0.5f, 0.5f});
    EXPECT_THAT(take_lines(), IsEmpty()) << "there is no land";
    app.now.world = nullptr;
    app.winl.close();
    app.hud_actions.open("MENU_LARGEMAP_BUTTON");
    EXPECT_FALSE(app.winl.is_open());
}

}  // namespace
}  // namespace velkor
