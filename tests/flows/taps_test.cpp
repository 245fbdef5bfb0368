#include "hud/hud_actions.h"
#include "player.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/targeting.h"

namespace velkor {
namespace {

using TapsTest = Player;

TEST_F(TapsTest, one_tap_sends_the_character_into_a_fight_and_another_out_of_it) {
    stand_on_meadow();
    play([](Player& t) -> Task<> {
        co_await t.enter();
        World& world = t.world();
        Vec3 before = world.actors.player->position();
        Ref<Actor> foe = world.targeting.nearest_mob(200);
        EXPECT_TRUE(foe);
        co_await t.tap_on(foe);
        EXPECT_EQ(world.targeting.target, foe);
        for (double end = now() + 30; foe && !foe->dead && now() < end;) {
            co_await next_frame();
        }
        EXPECT_TRUE(!foe || foe->dead);
        EXPECT_FALSE(world.targeting.auto_attack);

        auto left = [&] { return before - world.actors.player->position(); };
        for (double end = now() + 60; length(left()) > 5 && now() < end; co_await seconds(3)) {
            if (!world.targeting.auto_attack) {  // another monster may stand just there by now
                // Turned that way, so that no button lies over the place.
                world.camera.cam_yaw = std::atan2(-left().x, -left().z);
                co_await frames(2);
                co_await t.tap(world.camera.project(before).value_or(Vec2{}));
            }
        }
        EXPECT_LT(length(left()), 5);
    }(*this));
}

TEST_F(TapsTest, whoever_taps_twice_to_close_a_window_opens_nothing_behind_it) {
    play([](TapsTest& t) -> Task<> {
        co_await t.enter();
        t.app->hud_actions.open("MENU_QUEST_BUTTON");
        co_await seconds(1);
        Vec2 way_out = Hand::find("✕")->screen_rect().centre();
        for (int quick_taps = 0; quick_taps < 2; ++quick_taps) {
            co_await t.tap(way_out);
            co_await seconds(0.12);
        }
        EXPECT_FALSE(t.app->winl.is_open());
        co_await seconds(0.5);
        co_await t.tap(way_out);
        co_await frames(2);
        EXPECT_TRUE(t.app->winl.is_open()) << "the map, for whoever means it";
    }(*this));
}

}  // namespace
}  // namespace velkor
