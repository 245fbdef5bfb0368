#include "player.h"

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

        // Turned that way, so that no button lies over the place.
        Vec3 way = before - world.actors.player->position();
        world.camera.cam_yaw = std::atan2(-way.x, -way.z);
        co_await frames(2);
        co_await t.tap(world.camera.project(before).value_or(Vec2{}));
        co_await seconds(3);
        EXPECT_LT(flat(world.actors.player->position(), before), 5);
    }(*this));
}

}  // namespace
}  // namespace velkor
