#include "world/movement.h"

#include "engine/base/time.h"
#include "engine/tree/tree.h"
#include "service/net.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor {
namespace {

// A flat square of 200 units around the middle; beyond x = 50 it lies higher by `step`.
std::shared_ptr<WalkMesh> ground(float step) {
    std::vector<Vec3> corners;
    auto add = [&](float from, float to, float y) {
        Vec3 a{from, y, -100}, b{to, y, -100}, c{to, y, 100}, d{from, y, 100};
        corners.insert(corners.end(), {a, b, c, a, c, d});
    };
    add(-100, 50, 0);
    add(50, 100, step);
    return std::make_shared<WalkMesh>(corners);
}

class MovementTest : public testing::Test {
protected:
    MovementTest() {
        actors.player = &base.add<Actor>(Actor::PC, 1);
        map.set_ground(ground(0));
        net().test_sink = [this](const Value& command) { sent.push_back(keep(command)); };
    }
    ~MovementTest() override {
        net().test_sink = nullptr;
        Tree::main().clear();
    }

    void pass(double seconds) {
        for (int i = 0; i < std::lround(seconds * 60); ++i) {
            step_clock(1.0 / 60);
            if (!movement.steer(1.0 / 60)) {
                movement.follow_path(1.0 / 60);
            }
        }
    }
    Vec3 place() const { return actors.player->position(); }
    static Vec3 place_in(const Value& command, std::string_view key) { return WorldMap::g2v(at(command, key)); }

    Record me;
    WorldBase& base = Tree::main().root().add<WorldBase>(me);
    WorldMap map{base};
    CameraRig camera{base};
    Looks looks{base};
    Actors actors{base, map, looks};
    Movement movement{base, map, camera, actors};
    std::vector<Value> sent;
};

TEST_F(MovementTest, SteeringTellsTheServerAheadAndWhereItEnded) {
    int steered = 0;
    movement.steered.connect([&] { ++steered; });
    movement.joy = {0, -0.1f};
    pass(0.5);
    EXPECT_TRUE(sent.empty());
    EXPECT_EQ(steered, 0);

    movement.joy = {0, -1};
    pass(0.99);
    EXPECT_NEAR(place().z, -36, 1.5);
    ASSERT_THAT(sent.size(), testing::AllOf(testing::Ge(4), testing::Le(5)));
    EXPECT_NEAR(place_in(sent[0], "to").z, -33, 0.1);
    EXPECT_TRUE(truth(sent[0], "run"));

    sent.clear();
    movement.joy = {};
    pass(0.5);
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(at(sent[0], "from"), at(sent[0], "to"));
    EXPECT_FALSE(movement.stop_here()) << "it has been standing for a while";
}

TEST_F(MovementTest, TheStickFollowsTheCamera) {
    camera.cam_yaw = PI / 2;
    base.host.steering_keys = [] { return Vec2{0, -1}; };
    pass(0.5);
    EXPECT_LT(place().x, -15);
    EXPECT_NEAR(place().z, 0, 0.01);
}

TEST_F(MovementTest, LegsReachOnlySoHighAndTheGroundEnds) {
    struct {
        float step, from, joy, least, most;
    } const table[] = {{10, 40, 1, 60, 100}, {11, 40, 1, 48, 50}, {-30, 40, 1, 60, 100}, {0, -90, -1, -100, -98}};
    for (const auto& row : table) {
        map.set_ground(ground(row.step));
        actors.player->set_position({row.from, 0, 0});
        movement.joy = {row.joy, 0};
        pass(1);
        EXPECT_GE(place().x, row.least) << row.step;
        EXPECT_LE(place().x, row.most) << row.step;
    }
}

TEST_F(MovementTest, ALatePictureIsNoLeapAndLeadsThroughNoFence) {
    std::vector<Vec3> corners;
    for (auto [from, to] : {std::pair{-100.f, 20.f}, {24.f, 100.f}}) {
        Vec3 a{from, 0, -100}, b{to, 0, -100}, c{to, 0, 100}, d{from, 0, 100};
        corners.insert(corners.end(), {a, b, c, a, c, d});
    }
    map.set_ground(std::make_shared<WalkMesh>(corners));
    actors.player->set_position({19.5f, 0, 0});
    movement.joy = {1, 0};
    for (int i = 0; i < 8; ++i) {
        movement.steer(1.0 / 8);
    }
    EXPECT_LE(place().x, 20);
    movement.joy = {1, -1};
    pass(1);
    EXPECT_LE(place().x, 20);
    EXPECT_LT(place().z, -10) << "along the fence";
    movement.joy = {1, 0};
    actors.player->set_position({-90, 0, 0});
    movement.steer(3);
    EXPECT_THAT(place().x, testing::AllOf(testing::Gt(-85), testing::Lt(-75)));
}

TEST_F(MovementTest, AlongTheEndOfTheGroundTheServerKeepsUp) {
    map.set_ground(std::make_shared<WalkMesh>(std::vector<Vec3>{{-100, 0, -100}, {100, 0, -100}, {97, 0, 100}}));
    for (float forward : {-0.7f, -1.f, -1.5f}) {
        actors.player->set_position({95, 0, 90});
        movement.joy = {1, forward};
        sent.clear();
        pass(3);
        EXPECT_LT(place().z, 50) << forward;
        for (size_t i = 1; i < sent.size(); ++i) {
            EXPECT_LT(distance(place_in(sent[i - 1], "from"), place_in(sent[i], "from")), 15) << forward;
        }
    }
}

TEST_F(MovementTest, WhoStandsBesideTheGroundIsSteeredBackOntoIt) {
    actors.player->set_position({-130, 0, 0});
    movement.joy = {0, -1};
    pass(1.0 / 60);
    EXPECT_LT(place().x, -125) << "he walks, and doesn't leap";
    pass(2);
    EXPECT_GT(place().x, -101);
    EXPECT_LT(place().z, -5);
}

TEST_F(MovementTest, NobodyBobsUpAndDownAlongASteepBank) {
    std::vector<Vec3> corners;
    for (auto [from, to, height] : {std::tuple(-100.f, 20.f, 0.f), {20.f, 21.f, 30.f}}) {
        Vec3 a{from, 0, -100}, b{to, height, -100}, c{to, height, 100}, d{from, 0, 100};
        corners.insert(corners.end(), {a, b, c, a, c, d});
    }
    map.set_ground(std::make_shared<WalkMesh>(corners));
    for (float forward : {-0.7f, -1.f, -1.5f}) {
        actors.player->set_position({10, 0, 90});
        movement.joy = {1, forward};
        int falls = 0;
        for (int i = 0; i < 150; ++i) {
            float before = place().y;
            pass(1.0 / 60);
            falls += place().y < before - 1;
        }
        EXPECT_EQ(falls, 0) << forward;
    }
}

TEST_F(MovementTest, WalksToAPlaceWithOneMessage) {
    movement.walk_to({40, 0, 30});
    pass(0.5);
    EXPECT_EQ(actors.player->running, true);
    EXPECT_TRUE(actors.player->moving());
    pass(1.5);
    EXPECT_NEAR(distance(place(), {40, 0, 30}), 0, 0.01);
    EXPECT_FALSE(actors.player->moving());
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(place_in(sent[0], "to"), (Vec3{40, 0, 30}));

    movement.walk_near({}, 51);
    pass(0.1);
    EXPECT_FALSE(actors.player->moving()) << "it is that near";
    movement.walk_near({}, 10);
    pass(0.1);
    EXPECT_EQ(place_in(sent.back(), "to"), (Vec3{8, 0, 6}));
    EXPECT_TRUE(movement.stop_here());
    Vec3 stopped = place();
    pass(0.5);
    EXPECT_EQ(place(), stopped);
    EXPECT_EQ(sent.size(), 3u);
}

TEST_F(MovementTest, WhereTheServerPutsItItStays) {
    me["gaea"] = 1;
    for (int64_t whom : {2, 1}) {
        movement.walk_to({40, 0, 0});
        pass(0.2);
        base.events.take({{"t", "jump"}, {"gaea", whom}, {"pos", {-50, 0, 0}}});
        pass(0.2);
        EXPECT_EQ(place() == Vec3(-50, 0, 0), whom == 1);
    }
}

// However long the server takes for it.
TEST_F(MovementTest, WalksOnFromCorrectionsAsLongAsTheyLetItGetNearer) {
    me["gaea"] = 1;
    int told = 0, blocked = 0;
    base.signals.sys_msg.connect([&](std::string_view) { ++told; });
    movement.blocked.connect([&] { ++blocked; });
    struct {
        double pause;
        std::vector<float> puts_at;
        bool arrives;
    } const table[] = {
        {0.2, {-90}, true},
        {0.2, {-90, -90}, true},
        {0.2, {-90, -90, -90}, false},
        {1.1, {-90, -91, -90.5f}, false},
        {0.2, {-90, -86, -82, -78, -74, -70}, true},
        {1.1, {-90, -60, -30, 0}, true},
        {0.2, {-90, -80, -90, -80}, false},
    };
    for (const auto& row : table) {
        SCOPED_TRACE(testing::PrintToString(row.puts_at));
        told = blocked = 0;
        movement.put_at({-90, 0, 0});
        int way = movement.walk_to({90, 0, 0});
        sent.clear();
        for (float x : row.puts_at) {
            pass(row.pause);
            base.events.take({{"t", "jump"}, {"gaea", 1}, {"pos", {x, 0, 0}}});
        }
        EXPECT_EQ(sent.size(), row.puts_at.size() - size_t(!row.arrives)) << "the server hears of each new start";
        pass(6);
        EXPECT_EQ(movement.fate_of(way), row.arrives ? Movement::ARRIVED : Movement::LOST);
        EXPECT_EQ(place().x, row.arrives ? 90 : row.puts_at.back());
        EXPECT_EQ(blocked, int(!row.arrives));
        EXPECT_EQ(told, int(!row.arrives));
        pass(30);
    }
}

TEST_F(MovementTest, WhoeverSendsItAnewFromWhereItWasTakenHearsThatItIsBlocked) {
    int blocked = 0;
    movement.blocked.connect([&] { ++blocked; });
    movement.put_at({-90, 0, 0});
    for (int i = 1; i <= 3; ++i) {
        int way = movement.walk_to({90, 0, 0});
        pass(2.5);
        movement.put_at({-90, 0, 0});
        EXPECT_EQ(movement.fate_of(way), Movement::LOST);
        EXPECT_EQ(blocked, int(i == 3));
    }
}

TEST_F(MovementTest, AnOpenShopHoldsItAndAnotherMapIsSilent) {
    int told = 0;
    base.signals.sys_msg.connect([&](std::string_view) { ++told; });
    movement.still = true;
    movement.joy = {1, 0};
    pass(3);
    EXPECT_EQ(told, 2);
    movement.walk_to({40, 0, 0});
    EXPECT_EQ(place(), Vec3());

    movement.still = false;
    base.tables.move_ok = false;
    pass(0.5);
    EXPECT_GT(place().x, 10);
    EXPECT_TRUE(sent.empty());
}

}  // namespace
}  // namespace velkor
