#include "world/npc_talk.h"
#include "green.h"
#include "world/actors.h"
#include "world/errands.h"
#include "world/movement.h"
#include "world/targeting.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class NpcTalkTest : public GreenTest {
protected:
    NpcTalkTest() {
        world.signals.npc_talk.connect([this](Actor& npc) { reached.push_back(npc.id); });
        world.signals.postbox.connect([this](Actor& npc) { reached.push_back(-npc.id); });
    }

    Actor& villager(int64_t gid, Id kind, double x) {
        hear({{"t", "crow"}, {"gid", gid}, {"cid", kind.pair()}, {"pos", {x, 0, 0}}});
        return *world.actors.crows.find(gid);
    }
    std::vector<std::string> talks() { return commands("npc", {"crow", "mid", "sid", "id"}); }

    std::vector<int64_t> reached;
};

TEST_F(NpcTalkTest, TheCharacterWalksUpAndAsks) {
    Actor& smith = villager(3, {8, 2}, 25);
    world.targeting.auto_attack = true;
    world.talk.talk_npc(smith);
    EXPECT_FALSE(world.targeting.auto_attack);
    EXPECT_THAT(talks(), ElementsAre("1 8 2 3"));

    Actor& tailor = villager(4, {8, 3}, -100);
    world.talk.talk_npc(tailor);
    world.talk.talk_npc(tailor);
    pass(1);
    EXPECT_THAT(talks(), IsEmpty());
    pass(9);
    EXPECT_THAT(talks(), ElementsAre("1 8 3 4"));
    EXPECT_FALSE(player().moving());
    EXPECT_NEAR(player().placement().z.x, -1, 0.01) << "it looks at whom it talks to";
    EXPECT_THAT(reached, ElementsAre(3, 4));
}

TEST_F(NpcTalkTest, HoweverLongTheWayIsAndWhateverHoldsItFirst) {
    hear({{"t", "blow"}, {"blow", 2}, {"crow", 0}, {"id", 1}, {"age", 1}});
    world.talk.talk_npc(villager(3, {8, 2}, 300));
    pass(15);
    EXPECT_THAT(talks(), IsEmpty());
    pass(15);
    EXPECT_THAT(talks(), ElementsAre("1 8 2 3"));
}

TEST_F(NpcTalkTest, SomeHaveWindowsOfTheirOwn) {
    int64_t machine = 0;
    world.host.cd_open = [&](Actor& npc) { machine = npc.id; };
    world.talk.talk_npc(villager(5, {86, 1}, 10));
    world.talk.talk_npc(villager(6, {9, 54}, 10));
    EXPECT_THAT(talks(), IsEmpty());
    EXPECT_THAT(reached, ElementsAre(-5));
    EXPECT_EQ(machine, 6);
}

TEST_F(NpcTalkTest, NobodyTalksToThoseWhoLeftOrWhenDead) {
    world.talk.talk_npc(villager(3, {8, 2}, 100));
    pass(0.5);
    hear({{"t", "out"}, {"ids", {{1, 3}}}});
    pass(10);
    world.talk.talk_npc(villager(4, {8, 2}, -100));
    pass(0.5);
    player().kill();
    world.movement.halt();
    pass(1);
    EXPECT_THAT(talks(), IsEmpty());
}

TEST_F(NpcTalkTest, WhoeverGoesElsewhereDoesNotAsk) {
    Actor& smith = villager(3, {8, 2}, 100);
    world.talk.talk_npc(smith);
    pass(0.5);
    world.movement.walk_to({0, 0, 60});
    pass(5);
    world.talk.talk_npc(smith);
    pass(0.5);
    world.movement.joy = {0, 1};
    pass(0.3);
    world.movement.joy = {};
    pass(5);
    EXPECT_THAT(talks(), IsEmpty());
}

TEST_F(NpcTalkTest, ErrandsFollowWhoeverWalksOn) {
    hear({{"t", "pc"}, {"gaea", 7}, {"name", "ฝน"}, {"pos", {60, 0, 0}}});
    Actor& friend_of_ours = *world.actors.pcs.find(7);
    std::vector<std::string> done;
    world.errands.go(friend_of_ours, 10, [&](Actor& met) { done.push_back(text(met.info, "name").data()); });
    pass(1);
    friend_of_ours.snap({120, 0, 0});
    pass(20);
    EXPECT_THAT(done, ElementsAre("ฝน"));
    EXPECT_LE(flat(player().position(), friend_of_ours.position()), 10);

    world.errands.go(Vec3{0, 0, 0}, 5, [&] { done.emplace_back("first"); });
    pass(0.5);
    world.errands.go(Vec3{100, 0, 50}, 5, [&] { done.emplace_back("second"); });
    pass(20);
    EXPECT_THAT(done, ElementsAre("ฝน", "second"));
    player().kill();
    world.errands.go(player().position(), 5, [&] { done.emplace_back("dead"); });
    EXPECT_EQ(done.size(), 2);
}

}  // namespace
}  // namespace velkor
