#include "engine/scene/bone_follower.h"
#include "engine/scene/skeleton_modifier.h"
#include "stand.h"

#include <functional>

namespace engine {
namespace {

class SkeletonTest : public StandTest {
protected:
    SkeletonTest() {
        body = skeleton.add_bone("body", -1, Placement::moved({0, 10, 0}));
        hand = skeleton.add_bone("hand", body, Placement::moved({5, 0, 0}));
    }

    Shown& dress(const MeshPtr& mesh) {
        Shown& node = skeleton.add<Shown>(mesh);
        node.set_skeleton(&skeleton);
        return node;
    }

    Skeleton& skeleton = world.add<Skeleton>();
    int body, hand;
};

class Holds : public SkeletonModifier {
public:
    explicit Holds(std::function<void(Skeleton&)> work) : _work(std::move(work)) {}
    int runs = 0;

protected:
    void modify(Skeleton& skeleton) override {
        ++runs;
        _work(skeleton);
    }

private:
    std::function<void(Skeleton&)> _work;
};

TEST_F(SkeletonTest, PosesAreThoseOfThisMoment) {
    world.set_position({100, 0, 0});
    EXPECT_EQ(skeleton.global_pose(hand).origin, Vec3(105, 10, 0));
    skeleton.set_local_pose(body, {0, 20, 0}, Quat::around({0, 0, 1}, PI / 2), {1, 2, 1});
    EXPECT_THAT(skeleton.pose(hand).origin, Near(Vec3{0, 25, 0}));
    EXPECT_EQ(skeleton.find_bone("Hand"), -1);
    EXPECT_EQ(skeleton.pose(-1), Placement());
}

// A part may come first and the bones that it needs later, under whatever name.
TEST_F(SkeletonTest, BonesAddedAndRenamedUnderAMesh) {
    Shown& wings = dress(skinned({"hand", "a1_wing"}));
    frame();
    EXPECT_EQ(wings.seen({}, 0), Vec3(5, 10, 0));
    EXPECT_EQ(wings.seen({1, 1, 1}, 1), Vec3(1, 1, 1)) << "without its bone it stays as it was modelled";

    int wing = skeleton.add_bone("wing", body, Placement::moved({0, 3, -1}));
    frame();
    EXPECT_EQ(wings.seen({}, 1), Vec3(0, 0, 0));
    skeleton.rename_bone(wing, "a1_wing");
    frame();
    EXPECT_EQ(wings.seen({}, 1), Vec3(0, 13, -1));
    EXPECT_EQ(skeleton.find_bone("wing"), -1);

    auto renamed = std::make_shared<Skin>(*wings.skin());
    renamed->binds[1].bone = "body";
    wings.set_skin(renamed);
    frame();
    EXPECT_EQ(wings.seen({}, 1), Vec3(0, 10, 0));
}

TEST_F(SkeletonTest, OnePaletteForEqualBinds) {
    Shown& coat = dress(skinned({"body", "hand"}));
    Shown& shirt = dress(skinned({"body", "hand"}));
    Shown& glove = dress(skinned({"hand"}));
    EXPECT_EQ(coat.instance().palette(), shirt.instance().palette());
    EXPECT_NE(coat.instance().palette(), glove.instance().palette());
}

// A mesh that hangs elsewhere still goes where its bones go, and changes hands.
TEST_F(SkeletonTest, MeshesStandWithTheirSkeleton) {
    Shown& cape = world.add<Shown>(skinned({"body"}));
    cape.set_position({0, 0, 50});
    cape.set_skeleton(&skeleton);
    skeleton.set_position({1, 0, 0});
    frame();
    EXPECT_EQ(cape.seen({}, 0), Vec3(1, 10, 0));
    Skeleton& other = world.add<Skeleton>();
    other.add_bone("body", -1, Placement::moved({0, 0, 7}));
    cape.set_skeleton(&other);
    frame();
    EXPECT_EQ(cape.seen({}, 0), Vec3(0, 0, 7));
    other.free();
    frame();
    cape.set_skeleton(nullptr);
    frame();
    EXPECT_EQ(cape.instance().placement().origin, Vec3(0, 0, 50));
    EXPECT_EQ(cape.instance().palette(), nullptr);
}

TEST_F(SkeletonTest, ModifiersHaveTheLastWord) {
    int blade = skeleton.add_bone("blade", hand, {});
    bool at_ease = true;
    auto& holster = skeleton.add<Holds>([&](Skeleton& s) {
        if (at_ease) {
            s.set_local_pose(blade, s.pose(hand).inverse() * s.pose(body));
        }
    });
    Shown& sword = dress(skinned({"blade"}));
    frame();
    EXPECT_EQ(sword.seen({}, 0), Vec3(0, 10, 0)) << "also when nothing was animated";

    skeleton.set_local_pose(blade, Placement());
    skeleton.set_local_pose(hand, Placement::moved({8, 0, 0}));
    EXPECT_EQ(skeleton.global_pose(blade).origin, Vec3(0, 10, 0)) << "for everyone who looks in the same frame";

    at_ease = false;
    frame();
    skeleton.reset_pose(blade);
    frame();
    EXPECT_EQ(sword.seen({}, 0), Vec3(8, 10, 0));
    int runs = holster.runs;
    frame();
    EXPECT_GT(holster.runs, runs);
    holster.free();
    frame();
}

TEST_F(SkeletonTest, SeatsFollowTheirBone) {
    BoneFollower& seat = skeleton.add<BoneFollower>("hand");
    Shown& rider = seat.add<Shown>(cube());
    frame();
    EXPECT_EQ(rider.instance().placement().origin, Vec3(5, 10, 0));
    skeleton.set_local_pose(body, Placement::moved({0, 2, 0}));
    EXPECT_EQ(rider.global_position(), Vec3(5, 2, 0));
    frame();
    EXPECT_EQ(rider.instance().placement().origin, Vec3(5, 2, 0));
    skeleton.rename_bone(hand, "paw");
    EXPECT_EQ(seat.global_position(), Vec3(0, 0, 0));
}

}  // namespace
}  // namespace engine
