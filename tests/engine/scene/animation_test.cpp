/*
 * Plays clips on a skeleton of two bones, or on plain nodes, and compares the poses that result. A
 * clip goes into a library, a player finds it there by name, and moving time on writes the pose;
 * play by itself changes none, so an advance has to follow, if only by zero. The clips mostly rise
 * evenly within a second, which makes the wanted heights simple shares of the full one. The
 * fixture's player is moved by hand, while a second player in one test runs with the frames.
 */
#include "engine/scene/animation_player.h"
#include "engine/scene/copies.h"
#include "stand.h"

namespace engine {
namespace {

class AnimationTest : public StandTest {
protected:
    AnimationTest() {
        body = skeleton.add_bone("body", -1, Placement::moved({0, 10, 0}));
        wing = skeleton.add_bone("a1_wing", body, {});
        player.set_library(library);
        // Otherwise a frame would move this player as well, on top of what a test advances by
        // hand.
        player.set_self_running(false);
    }

    // A bone rises from 0 to `height` within a second.
    static ClipPtr rise(const std::string& path, float height, bool loops = false) {
        auto clip = std::make_shared<Clip>();
        clip->length = 1;
        clip->loops = loops;
        clip->tracks.push_back({.path = path, .positions = keys<Vec3>({0, 1}, {{0, 0, 0}, {0, height, 0}})});
        return clip;
    }
    // Relative to the parent bone, so the wing is at 0 while the body below it rests at 10.
    float height(int bone) { return skeleton.local_pose(bone).origin.y; }

    Skeleton& skeleton = world.add<Skeleton>();
    AnimationPlayer& player = world.add<AnimationPlayer>();
    ClipLibraryPtr library = std::make_shared<ClipLibrary>();
    int body, wing;
};

TEST_F(AnimationTest, PlaysByHand) {
    library->add("jump", rise("Skeleton:body", 8));
    EXPECT_FALSE(player.play("run"));
    EXPECT_TRUE(player.play("jump"));
    EXPECT_EQ(height(body), 10);
    // Zero time still writes the first key. The track replaces the height of 10 at rest and is not
    // added to it.
    player.advance(0);
    EXPECT_EQ(height(body), 0);
    player.advance(0.25);
    EXPECT_FLOAT_EQ(height(body), 2);
    player.advance(5);
    EXPECT_FALSE(player.playing());
    skeleton.set_local_pose(body, Placement::moved({0, 3, 0}));
    player.advance(1);
    EXPECT_EQ(height(body), 3) << "what has ended is left alone";

    library->find("jump")->loops = true;
    player.play("jump");
    // 2.75 wraps to 0.75 of the one-second clip, and 0.75 * 8 = 6.
    player.advance(2.75);
    EXPECT_TRUE(player.playing());
    EXPECT_FLOAT_EQ(height(body), 6);
}

TEST_F(AnimationTest, GoesOverFromOneClipToTheNext) {
    library->add("up", rise("Skeleton:body", 8, true));
    library->add("low", rise("Skeleton:body", 0, true));
    player.play("up");
    player.advance(0.5);
    player.play("low", 0.2);
    player.advance(0);
    // At the moment of change the old pose still counts in full: 0.5 * 8 = 4.
    EXPECT_FLOAT_EQ(height(body), 4);
    player.advance(0.05);
    // A quarter of the 0.2 seconds is over, so 4 * 0.75 = 3. The old clip stands still meanwhile;
    // had it run on to 4.4, this would be 3.3.
    EXPECT_FLOAT_EQ(height(body), 3);
    player.play("up", 0.2);  // before it got there
    player.advance(0);
    // The unfinished mixture of 3 is the new starting point, not the pose of either clip, so that
    // nothing jumps.
    EXPECT_FLOAT_EQ(height(body), 3);
    player.advance(0.5);
    EXPECT_FLOAT_EQ(height(body), 4);
}

// What a clip says nothing about stays as at rest, or as somebody else left it.
TEST_F(AnimationTest, TwoPlayersOnOneSkeleton) {
    library->add("walk", rise("Skeleton:body", 8, true));
    AnimationPlayer& attachment = world.add<AnimationPlayer>();
    auto flapping = std::make_shared<ClipLibrary>();
    flapping->add("att", rise("Skeleton:a1_wing", 4, true));
    attachment.set_library(flapping);
    attachment.play("att");
    player.play("walk");
    player.advance(0.5);
    // The frame moves the attachment alone: its wing gets to 0.25 * 4 = 1, and the body stays
    // where the other player put it.
    frame(0.25);
    EXPECT_FLOAT_EQ(height(body), 4);
    EXPECT_FLOAT_EQ(height(wing), 1);
    frame(0.25);
    EXPECT_FLOAT_EQ(height(body), 4);
    EXPECT_FLOAT_EQ(height(wing), 2);
}

TEST_F(AnimationTest, TurnsTakeTheShorterWayAndKeepTheRestOfTheBone) {
    auto clip = std::make_shared<Clip>();
    clip->length = 1;
    // A quaternion and its negative are the same turn. Mixing from the identity straight to the
    // negated one would lead the long way round, so the player has to pick the nearer sign;
    // halfway is then 45 degrees. The track has no positions, so the height of 10 must remain.
    Quat turn = Quat::around({0, 0, 1}, PI / 2);
    clip->tracks.push_back(
        {.path = "Skeleton:body", .turns = keys<Quat>({0, 1}, {{}, {-turn.x, -turn.y, -turn.z, -turn.w}})});
    library->add("lean", clip);
    player.play("lean");
    player.advance(0.5);
    Placement wanted = Placement::turned(Quat::around({0, 0, 1}, PI / 4)).at({0, 10, 0});
    EXPECT_THAT(skeleton.local_pose(body), Near(wanted));
}

TEST_F(AnimationTest, FarTurnsAreEven) {
    auto clip = std::make_shared<Clip>();
    clip->length = 1;
    constexpr float FAR = 3;  // close to half a turn
    clip->tracks.push_back({.path = "Skeleton:body", .turns = keys<Quat>({0, 1}, {{}, Quat::around({0, 0, 1}, FAR)})});
    library->add("over", clip);
    player.play("over");
    // An even turn is at 3 / 4 = 0.75 after a quarter of the time. Mixing the four components and
    // normalising them would be only at about 0.63, which is why this test needs a far turn.
    player.advance(0.25);
    EXPECT_THAT(skeleton.local_pose(body), Near(Placement::turned(Quat::around({0, 0, 1}, FAR / 4)).at({0, 10, 0})));
}

TEST_F(AnimationTest, LibrariesAreSharedAndGrow) {
    AnimationPlayer& other = world.add<AnimationPlayer>();
    other.set_library(library);
    library->add("stay", rise("Skeleton:body", 1));
    auto riding = std::make_shared<ClipLibrary>();
    riding->add("run", rise("Skeleton:body", 2));
    // Clips of a library that was set under a name are found only with that name in front, so the
    // plain "run" stays unknown.
    player.set_library(riding, "vehicle");
    library->add("sk_9_2", rise("Skeleton:body", 3));
    EXPECT_TRUE(other.has("sk_9_2"));
    EXPECT_THAT(player.clips(), testing::ElementsAre("stay", "sk_9_2", "vehicle/run"));
    EXPECT_TRUE(player.play("vehicle/run"));
    EXPECT_FALSE(player.has("run"));
}

// A copied clip is re-pointed while the original plays on; bones that come later join in.
TEST_F(AnimationTest, TracksAndBonesChange) {
    ClipPtr original = rise("Skeleton:tail", 8);
    auto copy = std::make_shared<Clip>(*original);
    copy->tracks[0].path = "Skeleton:a1_wing";
    library->add("tail", original);
    library->add("wing", copy);
    player.play("tail");
    player.advance(0.25);
    // Time went on while the bone was missing: it joins at 0.5 and stands at 4 rather than
    // starting from 0.
    int tail = skeleton.add_bone("tail", body, {});
    player.advance(0.25);
    EXPECT_FLOAT_EQ(height(tail), 4);
    EXPECT_EQ(height(wing), 0);
    // Emptying the clip doesn't reach what is being played: the tail goes on to 0.75 * 8 = 6.
    original->tracks.clear();
    player.advance(0.25);
    EXPECT_FLOAT_EQ(height(tail), 6);
    player.play("wing");
    player.advance(0.5);
    EXPECT_FLOAT_EQ(height(wing), 4);
}

TEST_F(AnimationTest, MovesNodesToo) {
    Node3D& house = world.add<Node3D>();
    Node3D& door = house.add<Node3D>();
    house.name = "house";
    door.name = "door";
    library->add("open", rise("house/door", 6));
    player.play("open");
    player.advance(0.5);
    EXPECT_EQ(door.position(), Vec3(0, 3, 0));
    // The clip isn't over when its target goes; the next advance has to cope with a track that
    // leads nowhere.
    house.free();
    player.advance(0.1);
}

// A figure, with all that belongs to it, goes into another place and lives on there by itself.
TEST_F(AnimationTest, CopiesOfALiveBranch) {
    class Aura : public Node3D {};

    library->add("stay", rise("Skeleton:body", 8, true));
    Shown& coat = skeleton.add<Shown>(skinned({"body"}));
    coat.set_skeleton(&skeleton);
    coat.set_tag("part", "coat");
    world.add<Aura>().add<Node3D>();
    // Paths start from the world here, so the player in the copy must start from the copied world,
    // or it would move the original's bones.
    player.set_root(&world);
    player.play("stay");
    player.advance(0.5);

    Own<Node3D> copy = copy_of(world);
    auto* its_skeleton = copy->first<Skeleton>();
    auto* its_player = copy->first<AnimationPlayer>();
    ASSERT_TRUE(its_skeleton && its_player);
    EXPECT_EQ(copy->children().size(), 2) << "without the aura, whose class can't be copied";
    EXPECT_FLOAT_EQ(its_skeleton->local_pose(body).origin.y, 4);
    // The copy starts at the beginning and reaches 0.25 * 8 = 2, while the original keeps its 4.
    // The index of the body holds for both, as the bones keep their order.
    its_player->play("stay");
    its_player->advance(0.25);
    EXPECT_FLOAT_EQ(its_skeleton->local_pose(body).origin.y, 2);
    EXPECT_FLOAT_EQ(height(body), 4);
    its_skeleton->add_bone("horn", -1, {});
    EXPECT_EQ(skeleton.find_bone("horn"), -1);
}

}  // namespace
}  // namespace engine
