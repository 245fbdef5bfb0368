#include "world/skill_targets.h"
#include "green.h"
#include "world/actors.h"
#include "world/combat.h"
#include "world/targeting.h"

namespace velkor {
namespace {

class SkillTargetsTest : public GreenTest {
protected:
    SkillTargetsTest() {
        table("skillang", R"({"s": {"3,0": [90]}, "body": 4})");
        world.host.party = [this]() -> const Record& { return party; };
    }

    // x and z of the scene.
    Actor& puff(int64_t gid, double x, double z) {
        hear({{"t", "crow"}, {"gid", gid}, {"cid", {0, 1}}, {"pos", {x, 0, -z}}});
        return *world.actors.crows.find(gid);
    }
    Actor& other(int64_t gaea, double x) {
        hear({{"t", "pc"}, {"gaea", gaea}, {"pos", {x, 0, 0}}});
        return *world.actors.pcs.find(gaea);
    }
    // "31 7 9" for the ids, which are different for players and monsters here.
    static std::string ids(const List& entries) {
        std::string all;
        for (const Value& entry : entries) {
            all += (all.empty() ? "" : " ") + value_text(at(entry, 1));
        }
        return all;
    }

    Record party;
    SkillTargets reached{world, world.targeting, world.actors};
};

TEST_F(SkillTargetsTest, AroundAPlaceTheNearestComeFirst) {
    Actor& first = puff(1, 30, 0);
    puff(2, 20, 0);
    puff(3, 5, 0);
    puff(4, 10, 0).lod = 3;
    puff(5, 10, 0).kill();
    puff(6, 41, 0).body_r = 30;
    puff(7, 39.9, 0).body_r = 30;
    other(20, 1);
    world.targeting.pk_on = true;
    EXPECT_EQ(ids(reached.foes_near({}, 20, 9)), "3 2 1 7") << "friends are spared, however the player feels";
    EXPECT_EQ(ids(reached.foes_near({}, 20, 3, &first)), "1 3 2");
    EXPECT_EQ(ids(reached.foes_near({}, 20, 1, &first)), "1");
    world.targeting.duel_tar = 20;
    EXPECT_EQ(reached.foes_near({}, 1, 1), (List{{0, 20}}));
}

TEST_F(SkillTargetsTest, InAFanAndAlongALine) {
    Actor& target = puff(1, 30, 0);
    puff(2, 50, 8);
    puff(3, 20, 19);
    puff(4, 20, -21);
    puff(5, -10, 0);
    puff(6, 10, 0);
    EXPECT_EQ(ids(reached.fan_tars("3,0", 0, target, 40, 9)), "1 6 3 2");
    EXPECT_EQ(ids(reached.fan_tars("9,9", 0, target, 40, 9)), "1 5 6 3 4 2") << "no angle: all around";
    EXPECT_EQ(ids(reached.fan_tars("3,0", 0, target, 5, 9)), "1 6");
    EXPECT_EQ(ids(reached.line_tars(target, 20, 9)), "1 2 3 6");
    EXPECT_EQ(ids(reached.line_tars(target, 20, 2)), "1 2") << "who came first, not who is nearest";
    EXPECT_EQ(ids(reached.line_tars(target, 9, 9)), "1 6");

    player().snap(target.position());
    EXPECT_EQ(ids(reached.fan_tars("3,0", 0, target, 40, 1)), "1");
    EXPECT_EQ(ids(reached.line_tars(target, 40, 9)), "1");
}

TEST_F(SkillTargetsTest, ThePartyAroundOrItsDead) {
    EXPECT_EQ(ids(reached.party_zone(20, 9, "1,1")), "1");
    other(20, 20);
    other(21, 10);
    other(22, 27);
    other(23, 5).kill();
    party = {
        {"members", {{{"gaea", 1}}, {{"gaea", 20}}, {{"id", 21}}, {{"gaea", 21}}, {{"gaea", 22}}, {{"gaea", 23}}, 7}}};
    EXPECT_EQ(ids(reached.party_zone(20, 9, "1,1")), "1 21 20");
    EXPECT_EQ(ids(reached.party_zone(20, 2, "1,1")), "1 21");
    EXPECT_EQ(ids(reached.party_zone(20, 9, "14,9")), "1 23");
}

TEST_F(SkillTargetsTest, AThousandActorsInOnePlace) {
    for (int i = 0; i < 1000; ++i) {
        puff(100 + i, 0, 0);
    }
    EXPECT_EQ(reached.foes_near({}, 10, 12).size(), 12u);
    EXPECT_EQ(reached.fan_tars("3,0", 0, *world.actors.crows.find(500), 10, 5000).size(), 1000u);
    world.combat.target_nearest();
    pass(0.2);
    EXPECT_EQ(world.targeting.target->id, 100);
}

}  // namespace
}  // namespace velkor
