#include "world/picking.h"
#include "engine/scene/stage.h"
#include "green.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/combat.h"
#include "world/drops.h"
#include "world/movement.h"
#include "world/targeting.h"

namespace velkor {
namespace {

class PickingTest : public GreenTest {
protected:
    PickingTest() {
        table("npcpick", R"({"8,2": [10, 40, 0], "8,3": "broken"})");
        world.camera.cam.stage().resize({1600, 720});
        world.signals.npc_talk.connect([this](Actor&) { said.emplace_back("talk"); });
        world.signals.pc_tapped.connect([this](Actor&) { said.emplace_back("menu"); });
        world.signals.shop_tapped.connect([this](Actor&) { said.emplace_back("shop"); });
        pass(0.1);
    }

    Actor& crow(int64_t gid, Id cid, double x, double z) {
        hear({{"t", "crow"}, {"gid", gid}, {"cid", cid.pair()}, {"pos", {x, 0, z}}});
        return *world.actors.crows.find(gid);
    }
    Vec2 pixel(Vec3 place) const { return *world.camera.project(place); }
    // The id of the one that became the target, 0 for none.
    int64_t tap(Vec2 pixel) {
        world.targeting.set_target(nullptr);
        said.clear();
        world.picking.tap(pixel);
        return world.targeting.target ? world.targeting.target->id : 0;
    }
};

TEST_F(PickingTest, AThickFingerFindsTheNearest) {
    Actor& near = crow(1, {0, 1}, 20, 0);
    Vec2 centre = pixel(near.position() + Vec3{0, near.height / 2, 0});
    float width = distance(pixel(near.position()), pixel(near.position() + world.camera.cam.right() * near.body_r));
    EXPECT_EQ(tap(centre + Vec2{width + 39, 0}), 1);
    EXPECT_TRUE(world.targeting.auto_attack);
    EXPECT_EQ(tap(centre + Vec2{width + 41, 0}), 0);
    crow(2, {0, 1}, 28, 0);
    EXPECT_EQ(tap(centre + Vec2{width + 10, 0}), 2);
    world.actors.crows.find(2)->kill();
    EXPECT_EQ(tap(centre + Vec2{width + 10, 0}), 1);
    near.unseen = true;
    pass(0.1);
    EXPECT_FALSE(world.targeting.target) << "who hides is no target any more";
    EXPECT_EQ(tap(centre), 0);
    near.unseen = false;
    player().kill();
    EXPECT_EQ(tap(centre), 0);
}

TEST_F(PickingTest, VillagersGoFirst) {
    crow(1, {8, 2}, 0, 20);
    crow(2, {8, 2}, 0, 40);
    Actor& monster = crow(3, {0, 1}, 0, 30);
    EXPECT_EQ(tap(pixel(monster.position() + Vec3{0, 9, 0})), 1) << "the box before the other is met first";
    pass(0.1);
    EXPECT_THAT(said, testing::ElementsAre("talk"));
    crow(4, {8, 3}, 60, 0);
    EXPECT_EQ(tap(pixel({60, 9, 0})), 4) << "without a box it is found like all others";
}

TEST_F(PickingTest, PlayersByWhatTheyAreToEachOther) {
    hear({{"t", "pc"}, {"gaea", 9}, {"pos", {20, 0, 0}}});
    Vec2 there = pixel({20, 9, 0});
    EXPECT_EQ(tap(there), 9);
    EXPECT_THAT(said, testing::ElementsAre("menu"));
    const Value stops{{"t", "goto"}, {"gaea", 9}, {"pos", {20, 0, 0}}, {"tar", {20, 0, 0}}};
    hear({{"t", "pmOpenBrd"}, {"gaea", 9}, {"title", "ถูกมาก"}});
    hear(stops);
    tap(there);
    EXPECT_THAT(said, testing::ElementsAre("shop"));
    hear({{"t", "out"}, {"ids", {{int(Actor::PC), 9}}}});
    hear({{"t", "pc"}, {"gaea", 9}, {"pos", {20, 0, 0}}});
    hear(stops);
    tap(there);
    EXPECT_THAT(said, testing::ElementsAre("menu")) << "he has closed it out of sight";
    world.targeting.duel_tar = 9;
    tap(there);
    EXPECT_THAT(said, testing::IsEmpty());
    EXPECT_TRUE(world.targeting.auto_attack);
}

TEST_F(PickingTest, WhoFightsTapsPastThoseWhoStandBy) {
    Actor& monster = crow(1, {0, 1}, 20, 0);
    hear({{"t", "pc"}, {"gaea", 9}, {"pos", {20, 0, 0}}});
    Vec2 there = pixel({20, monster.height / 2, 0});
    monster.unseen = true;
    EXPECT_EQ(tap(there), 9);
    monster.unseen = false;
    world.targeting.auto_attack = true;
    world.picking.tap(there);
    EXPECT_EQ(world.targeting.target->id, 1);
    monster.kill();
    EXPECT_EQ(tap(pixel({20, 5, 0})), 9);
}

TEST_F(PickingTest, WhoSellsReachesHisStallAndStays) {
    Vec2 body = pixel({0, 9, 0}), sign = pixel({0, player().height + 12, 0});
    tap(body);
    EXPECT_THAT(said, testing::IsEmpty());
    world.movement.halt();
    world.movement.still = true;
    for (Vec2 place : {body, sign}) {
        tap(place);
        EXPECT_THAT(said, testing::ElementsAre("shop"));
    }
    sent.clear();
    tap(pixel({-60, 0, 40}));
    EXPECT_THAT(said, testing::ElementsAre(testing::HasSubstr("กำลังเปิดร้านอยู่")));
    EXPECT_TRUE(sent.empty());
}

TEST_F(PickingTest, ASignMeansItsStallAndNotWhoStandsBehindIt) {
    hear({{"t", "pc"}, {"gaea", 9}, {"pos", {20, 0, 0}}});
    hear({{"t", "pc"}, {"gaea", 10}, {"pos", {34, 0, 50}}});
    crow(1, {8, 2}, 20, 15);
    hear({{"t", "pmOpenBrd"}, {"gaea", 9}, {"title", "ถูกมาก"}});
    Vec2 sign = pixel({20, world.actors.pcs.find(9)->height + 9, 0});
    for (Vec2 place : {sign, sign + Vec2{50, 0}}) {
        EXPECT_EQ(tap(place), 9);
        EXPECT_THAT(said, testing::ElementsAre("shop"));
    }
}

TEST_F(PickingTest, WhatLiesThereAndTheGround) {
    Actor& monster = crow(1, {0, 1}, 80, 80);
    world.targeting.set_target(&monster);
    world.combat.start_attack();
    sent.clear();
    world.picking.tap(pixel({-30, 0, 10}));
    EXPECT_FALSE(world.targeting.auto_attack);
    EXPECT_EQ(world.targeting.target, &monster);
    EXPECT_THAT(commands("move", {"to"}), testing::ElementsAre("[-30,0,-10]"));
    EXPECT_EQ(tap({800, -4000}), 0) << "the sky";
    EXPECT_TRUE(sent.empty());

    hear({{"t", "drop"}, {"gid", 5}, {"kind", "money"}, {"amount", 3}, {"pos", {5, 0, -5}}});
    tap(pixel({5, 0, 5}) + Vec2{20, 0});
    pass(1);
    EXPECT_EQ(commands("pickup", {"id"}).size(), 1u);

    hear({{"t", "drop"}, {"gid", 6}, {"kind", "money"}, {"amount", 3}, {"pos", {90, 0, 0}}});
    world.drops.pickup(6);
    tap(pixel({-30, 0, 10}));
    player().set_position({90, 0, 0});
    pass(0.1);
    EXPECT_TRUE(commands("pickup", {"id"}).empty()) << "the player went elsewhere instead";
}

}  // namespace
}  // namespace velkor
