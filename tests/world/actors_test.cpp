#include "world/actors.h"

#include "engine/tree/tree.h"
#include "world/detail_levels.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor {
namespace {

class ActorsTest : public testing::Test {
protected:
    ActorsTest() {
        actors.make_player();
        map.yoff = 5;
    }
    ~ActorsTest() override { Tree::main().clear(); }

    void hear(const Value& message) { EXPECT_TRUE(base.events.take(message)); }
    void wolf(int64_t gid, List place) {
        hear({{"t", "crow"}, {"gid", gid}, {"cid", {0, 1}}, {"hp", 30}, {"pos", std::move(place)}});
    }

    Record me{{"gaea", 1}, {"cls", 2}};
    WorldBase& base = Tree::main().root().add<WorldBase>(me);
    WorldMap map{base};
    Looks looks{base};
    Actors actors{base, map, looks};
    CameraRig camera{base};
    Scenery scenery{base, camera};
    DetailLevels detail{base, scenery, actors};
};

TEST_F(ActorsTest, PlayersComeRunDieAndLeave) {
    hear({{"t", "pc"}, {"gaea", 1}, {"pos", {0, 0, 0}}});
    EXPECT_TRUE(actors.pcs.all().empty()) << "nobody meets himself";

    hear({{"t", "pc"}, {"gaea", 2}, {"cls", 4}, {"pos", {10, 5, 20}}, {"tar", {50, 5, 20}}, {"act", 1}});
    Ref<Actor> other = actors.pcs.find(2);
    ASSERT_TRUE(other);
    EXPECT_EQ(other->position(), (Vec3{10, 0, -20}));
    EXPECT_EQ(other->tar, (Vec3{50, 0, -20}));
    EXPECT_EQ(other->speed, 42);

    hear({{"t", "pc"}, {"gaea", 2}, {"pos", {11, 5, 20}}, {"hp", {0, 90}}});
    EXPECT_EQ(actors.pcs.all().size(), 1u);
    EXPECT_TRUE(other->dead);
    hear({{"t", "pc"}, {"gaea", 2}, {"pos", {11, 5, 20}}, {"hp", {9, 90}}});
    EXPECT_FALSE(other->dead);

    Actor* left = nullptr;
    actors.leaves.connect([&](Actor& actor) { left = &actor; });
    Actor* there = other.get();
    hear({{"t", "out"}, {"ids", {{7, 2}, {0, 99}, 3, {0, 2}, {0, 2}}}});
    EXPECT_EQ(left, there);
    EXPECT_FALSE(other);
    EXPECT_EQ(actors.pcs.find(2), nullptr);
    hear({{"t", "goto"}, {"gaea", 2}, {"pos", {0, 0, 0}}});
}

TEST_F(ActorsTest, ClothesOfOthersChangePieceByPiece) {
    hear({{"t", "pc"}, {"gaea", 2}, {"id", 70}, {"pos", {0, 0, 0}}});
    hear({{"t", "pcputon"}, {"id", 70}, {"puton", {{"6", {0, 4}}, {"1", {51, 4}}}}, {"grade", {{"6", 12}, {"1", 7}}}});
    const Actor& other = *actors.pcs.find(2);
    EXPECT_EQ(looks.look_of(other).puton[Slot::TOP], (Id{51, 4}));
    hear({{"t", "pcPutUpd"}, {"gaea", 2}, {"slot", 5}, {"id", {0, 4}}, {"rel", 6}});
    EXPECT_EQ(looks.look_of(other).puton[Slot::RIGHT_HAND], (Id{0, 4}));
    EXPECT_FALSE(looks.look_of(other).puton[Slot::LEFT_HAND]);
    EXPECT_EQ(looks.look_of(other).grade[size_t(Slot::RIGHT_HAND)], 12) << "the same piece, in another hand";
    EXPECT_EQ(looks.look_of(other).grade[size_t(Slot::LEFT_HAND)], 0);
    hear({{"t", "pcPutUpd"}, {"gaea", 2}, {"slot", 1}, {"id", {51, 5}}});
    EXPECT_EQ(looks.look_of(other).grade[size_t(Slot::TOP)], 0) << "nobody said that the new one was upgraded";
    hear({{"t", "pcPutUpd"}, {"gaea", 2}, {"slot", 5}});
    EXPECT_FALSE(looks.look_of(other).puton[Slot::RIGHT_HAND]);
    EXPECT_EQ(looks.look_of(other).grade[size_t(Slot::RIGHT_HAND)], 0);
}

TEST_F(ActorsTest, TheAnswerToAWishToRideIsTold) {
    std::vector<std::string> told;
    base.signals.sys_msg.connect([&](std::string_view text) { told.emplace_back(text); });
    hear({{"t", "vehicleFb"}, {"fb", 3}, {"on", true}});
    hear({{"t", "vehicleFb"}, {"fb", 5}, {"on", true}});
    hear({{"t", "vehicleFb"}, {"fb", 9}, {"on", true}});
    EXPECT_FALSE(actors.riding());
    hear({{"t", "vehicleFb"}, {"fb", 1}, {"on", true}});
    EXPECT_TRUE(actors.riding());
    EXPECT_THAT(told, testing::ElementsAre("ใช้ยานพาหนะในแผนที่นี้ไม่ได้", "ยานพาหนะ: ผิดพลาด (9)", "ขึ้นยานพาหนะแล้ว"));
}

TEST_F(ActorsTest, OnlyThoseNearbyMoveInFull) {
    for (int i = 0; i < 100; ++i) {
        wolf(i, {0, 5, 1 + i * 0.4});
    }
    wolf(200, {200, 5, 0});
    hear({{"t", "crow"}, {"gid", 200}, {"cid", {0, 1}}, {"pos", {210, 5, 0}}});
    EXPECT_EQ(actors.crows.find(200)->hp[0], 30) << "it was only seen once more";
    detail.tick(0.01);
    EXPECT_EQ(detail.stats.vis, 90);
    EXPECT_EQ(detail.stats.full, 16);
    EXPECT_EQ(detail.stats.slow, 40);
    auto level = [this](int64_t gid) { return actors.crows.find(gid)->lod; };
    EXPECT_THAT((std::vector{level(0), level(16), level(56), level(90)}), testing::ElementsAre(0, 1, 2, 3));
    EXPECT_FALSE(actors.crows.find(99)->visible());

    hear({{"t", "cmove"}, {"gid", 99}, {"pos", {0, 5, 40}}, {"tar", {0, 5, 50}}});
    hear({{"t", "cmove"}, {"gid", 56}, {"pos", {0, 5, 23}}, {"tar", {0, 5, 50}}});
    Vec3 hidden = actors.crows.find(99)->position(), seen = actors.crows.find(56)->position();
    detail.tick(0.1);
    EXPECT_NE(actors.crows.find(99)->position(), hidden) << "he may come near, and be seen by then";
    EXPECT_NE(actors.crows.find(56)->position(), seen);

    for (int i = 0; i < 100; ++i) {
        hear({{"t", "out"}, {"ids", {{2, i}}}});
    }
    detail.tick(0.2);
    EXPECT_EQ(detail.stats.vis, 1);
    EXPECT_EQ(level(200), 2);
}

}  // namespace
}  // namespace velkor
