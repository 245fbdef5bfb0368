/*
 * Tests what lies on the ground: how it gets there, what it looks like and how it is fetched.
 * Messages of the server lay things down and take them away; a wish to pick something up makes the
 * player walk there and then sends the command. Small tables stand in for the items and the piles
 * of money. Coordinates of the server have their z turned round on the way into the world.
 */
#include "world/drops.h"
#include "engine/scene/label_node.h"
#include "green.h"
#include "world/camera_rig.h"
#include "world/movement.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class DropsTest : public GreenTest {
protected:
    DropsTest() {
        table("items", R"({"1,1": ["ผ้า", "", 0, 0, 6, 0, 0, 0, 9, 0, 0, 0, 0, 0, 0],
                           "1,2": ["กล่อง ?", "", 0, 0, 26, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0],
                           "1,3": ["ดาบจันทร์", "", 0, 0, 5, 0, 0, 0, 1, 7, 0, 0, 0, 0, 0]})");
        table("dropx", R"({"1,2": "box"})");
        // One small pile, whose second triangle names a corner that isn't there.
        table("moneygeo", "[[[0,0,0, 1,0,0, 0,0,1], [0,0, 1,0, 0,1], [0,1,2, 0,1,99]]]");
        item_db().load_all();
    }

    // Laid down at a height of 2, so that the ground at 0 has to pull it down.
    void item(int64_t gid, Id id, double x, double z = 0) {
        hear({{"t", "drop"}, {"gid", gid}, {"kind", "item"}, {"id", id.pair()}, {"pos", {x, 2, z}}});
    }
    void money(int64_t gid, int64_t amount) {
        hear({{"t", "drop"}, {"gid", gid}, {"kind", "money"}, {"amount", amount}, {"pos", {5, 2, 5}}});
    }
    std::vector<std::string> pickups() { return commands("pickup", {"crow", "id", "pet"}); }
    // Asks without checking, so the drop must exist. One without a label gives an empty text.
    std::string name_of(int64_t gid) const {
        auto* label = world.drops.find(gid)->node->first<LabelNode>();
        return label ? label->text() : "";
    }

    static constexpr Id CLOTH{1, 1}, BOX{1, 2}, SWORD{1, 3};
};

TEST_F(DropsTest, LieOnTheGroundUntilTheyAreGone) {
    item(1, SWORD, 10, 20);
    EXPECT_EQ(world.drops.find(1)->node->position(), (Vec3{10, 0, -20}));
    // The number 1 is taken: the news is ignored, and the sword stays where it is.
    item(1, CLOTH, 50);
    EXPECT_EQ(world.drops.drops.size(), 1u);
    EXPECT_EQ(name_of(1), "ดาบจันทร์");
    hear({{"t", "drop"}, {"gid", 2}, {"pos", "?"}, {"id", "?"}});
    hear({{"t", "drop"}, {"gid", 3}, {"pos", {0, 400, 0}}, {"id", {9, 9}}});
    EXPECT_EQ(world.drops.find(3)->place.y, 400) << "that ground is too far below";

    // A Ref doesn't keep the node alive but turns empty with it, which shows that the node itself
    // is gone.
    Ref<Node3D> sword = world.drops.find(1)->node;
    // None of these may remove the sword: the first has its number but another kind, the second
    // names nobody, and the rest can't be read.
    hear({{"t", "out"}, {"ids", {{2, 1}, {3, 77}, {}, "?"}}});
    EXPECT_TRUE(sword);
    hear({{"t", "out"}, {"ids", {{3, 1}, {4, 2}, {3, 1}}}});
    EXPECT_FALSE(sword);
    EXPECT_EQ(world.drops.drops.size(), 1u);
}

TEST_F(DropsTest, MoneyShowsHowMuchItIs) {
    money(1, 60);
    money(2, 1250);
    EXPECT_EQ(name_of(2), "1,250 Gold");
    // A small sum uses the pile from the table, whose broken triangle must do no harm. The larger
    // one falls back to a picture.
    EXPECT_EQ(world.drops.find(1)->node->first<SpriteNode>(), nullptr);
    EXPECT_NE(world.drops.find(2)->node->first<SpriteNode>(), nullptr) << "there is no larger pile";
}

TEST_F(DropsTest, ArePickedUpOneAfterTheOther) {
    item(1, CLOTH, 90);
    item(2, CLOTH, 11);
    item(3, CLOTH, 5);
    item(4, CLOTH, 121);
    // Nearest first: 3 at once, then 2. Drop 1 vanishes while the player is on the way, and drop 4
    // at 121 isn't fetched until it is asked for by itself.
    world.drops.pick_all();
    pass(0.1);
    EXPECT_THAT(pickups(), ElementsAre("3 3 false"));
    pass(0.35);
    EXPECT_THAT(pickups(), ElementsAre("3 2 false"));
    hear({{"t", "out"}, {"ids", {{3, 1}}}});
    pass(10);
    EXPECT_THAT(pickups(), IsEmpty());

    world.drops.pickup(4);
    pass(10);
    EXPECT_THAT(pickups(), ElementsAre("3 4 false"));
    EXPECT_FALSE(player().moving());
    world.drops.pickup(99);
}

TEST_F(DropsTest, WhoSteersWantsNothingAnyMore) {
    item(1, CLOTH, 60);
    world.drops.pickup(1);
    pass(0.5);
    world.movement.joy = {1, 0};
    // Long enough to walk past the drop at 60, which must not be taken in passing.
    pass(6);
    EXPECT_GT(player().position().x, 60);
    EXPECT_THAT(pickups(), IsEmpty());
}

TEST_F(DropsTest, LockedBoxesStay) {
    world.host.qlock = [] { return true; };
    item(1, BOX, 5);
    item(2, CLOTH, 6);
    // Asked for by itself, a locked box is refused with a word to the player. Below, pick_all()
    // must pass over it, though it is the nearest.
    world.drops.pickup(1);
    EXPECT_EQ(said.size(), 1u);
    world.drops.pick_all();
    pass(1);
    EXPECT_THAT(pickups(), ElementsAre("3 2 false"));
}

TEST_F(DropsTest, AFingerFindsThoseNearIt) {
    item(1, CLOTH, 30);
    pass(0.1);
    Vec2 shown = *world.camera.project(world.drops.find(1)->place);
    // A finger reaches about 60 pixels around the drop: 59 finds it and 61 doesn't.
    EXPECT_EQ(world.drops.at_pixel(shown + Vec2{0, 59})->id, 1);
    EXPECT_EQ(world.drops.at_pixel(shown + Vec2{0, 61}), nullptr);
}

}  // namespace
}  // namespace velkor
