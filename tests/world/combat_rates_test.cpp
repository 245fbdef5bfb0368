/*
 * Tests how clothes, buffs, learned skills, conditions and bonuses are put together into the speed
 * of feet and strikes, the waits of skills and the need for ammunition. The constructor fills
 * small tables and lets the world's host read the fixture's own lists, so a test changes those
 * lists and asks again. Some rates are asked of CombatRates directly, while the speed of the
 * player goes through Movement. Several rows are broken or too short on purpose and must not
 * disturb the rest.
 */
#include "world/combat_rates.h"
#include "green.h"
#include "world/actors.h"
#include "world/movement.h"
#include "world/skills.h"

namespace velkor {
namespace {

class CombatRatesTest : public GreenTest {
protected:
    CombatRatesTest() {
        // The last number of an item is the speed that it gives: so many units, and a part of the usual.
        table("items", R"({"1,1": ["shoes", "", 0, 0, 0, 4, 0, 0, 1, 0, 0, 0, 0, 0, 0, "", [3.6, 0.1]],
                           "1,2": ["board", "", 0, 0, 45, 8, 0, 0, 1, 0, 0, 0, 0, 0, 0, "", [0, 1]],
                           "1,3": ["arrows", "", 0, 0, 1, 5, 0, 0, 99, 0, 0, 0, 0, 0, 0]})");
        table("itemopt", R"({"1,1": {"ad": [[23, 1036831949], [32, 20], [23]]}, "1,2": {"ad": [[23, 2]]}})");
        table("skillspd", R"({"3,0": [-0.1, -0.3]})");
        table("skillmove", R"({"3,0": [[14, [0.5], [0]], [101, [], [0.1]], "broken"],
                               "3,1": [[101, [0.5, 0.4], [0.8, 0.7]]]})");
        table("skillang", R"({"s": {"3,0": [80, 90]}})");
        table("skillammo", R"({"a": {"3,0": [0, 1], "3,2": [1]}, "b": {"3,2": [1]}})");
        table("skilldl", R"({"3,0": {"r": 0, "s": [[[-0.2, 100, 2]], [[5, 100, 1]], [[5, 0, 2]]]},
                             "3,1": {"r": 1, "s": [[[0.5, 100, 2], [0.7, 100, 2]]]}})");
        // Comes after the tables, so that the items given above are the ones that are loaded.
        item_db().load_all();
        // The return types are needed: without them both lambdas would return copies, and not the
        // lists that the tests change.
        world.host.buffs = [this]() -> const List& { return buffs; };
        world.host.learned = [this]() -> const Record& { return learned; };
    }

    // Negative seconds make a buff that has already run out but is still in the list.
    void hold(std::string_view skill, int level, double seconds = 10) {
        buffs.push_back({{"key", skill}, {"lv", level}, {"until", now() + seconds}});
    }
    // Lists that are changed directly tell nobody, so the speed has to be worked out anew before
    // it is read.
    float run_speed() {
        world.movement.update_speed();
        return player().run_v;
    }

    List buffs;
    Record learned;
    CombatRates rates{world, world.actors};
};

TEST_F(CombatRatesTest, ClothesAndSkillsHastenStrikes) {
    EXPECT_EQ(rates.atk_spd(), 1);
    me["puton"] = {{"4", {1, 1}}, {"11", {1, 1}}, {"13", {1, 2}}};
    EXPECT_NEAR(rates.atk_spd(), 1.3, 1e-6);
    hold("3,0", 7);
    // This one is over and must not count. The other adds 0.3, the last level of its row with the
    // sign turned: 1.3 + 0.3 = 1.6.
    hold("3,0", 7, -1);
    EXPECT_NEAR(rates.atk_spd(), 1.6, 1e-6);
    // The table is now so extreme that only the limits are seen: level 7 ends at 4, and level 0 at
    // 0.2.
    table("skillspd", R"({"3,0": [9, -50]})");
    EXPECT_EQ(rates.atk_spd(), 4);
    buffs.clear();
    hold("3,0", 0);
    EXPECT_NEAR(rates.atk_spd(), 0.2, 1e-6);
}

TEST_F(CombatRatesTest, SpeedIsThatOfClothesVehicleAndEffects) {
    EXPECT_EQ(run_speed(), 36);
    me["puton"] = {{"4", {1, 1}}, {"13", {1, 2}}};
    // The shoes give 3.6 units, a tenth of 36, and another tenth as a part: 1 + 0.1 + 0.1 = 1.2.
    // The board would add 1 more, but nobody rides it yet.
    EXPECT_NEAR(run_speed(), 36 * 1.2, 1e-3);
    EXPECT_NEAR(player().walk_v, 12 * 1.2, 1e-3);
    hear({{"t", "vehicleFb"}, {"fb", 1}, {"on", true}});
    EXPECT_NEAR(player().run_v, 36 * 2.2, 1e-3) << "the vehicle counts when it is ridden";

    hold("3,0", 0, 1);
    EXPECT_NEAR(run_speed(), 36 * 2.7, 1e-3);
    // The speed is read below without run_speed(), so the end of the buff must have been noticed
    // while time passed.
    pass(1.6);
    EXPECT_NEAR(player().run_v, 36 * 2.2, 1e-3) << "what runs out needs no message";
    // Its row of kind 101 holds the whole sum between 0.5 and 0.8, and so 2.2 becomes 0.8. With -9
    // from the next table the lower end counts instead. Without such a row a tenth of the usual
    // speed is left.
    hold("3,1", 0);
    EXPECT_NEAR(run_speed(), 36 * 0.8, 1e-3) << "the limit holds for all of it";
    table("skillmove", R"({"3,1": [[14, [-9], [0]], [101, [0.5], [0.8]]], "3,2": [[14, [-9], [0]]]})");
    EXPECT_NEAR(run_speed(), 36 * 0.5, 1e-3);
    buffs.clear();
    hold("3,2", 0);
    EXPECT_NEAR(run_speed(), 3.6, 1e-3) << "never quite still";
}

TEST_F(CombatRatesTest, BlowsAndBonusChangeFeetStrikesAndWaits) {
    Conditions& conditions = world.host.conditions();
    Bonus& bonus = world.movement.bonus;
    conditions.suffer(Conditions::FROZEN, -0.5, 0, 2);
    EXPECT_FLOAT_EQ(run_speed(), 18);
    EXPECT_DOUBLE_EQ(rates.atk_spd(), 0.5);
    conditions.suffer(Conditions::POISONED, -0.5, 0, 9);
    // This one replaces the two before it: 1 - 0.25 = 0.75 of 36 is 27, and the second value makes
    // the waits 1 + 0.5 = 1.5 times as long.
    conditions.suffer(Conditions::DAZED, -0.25, 0.5, 9);
    EXPECT_FLOAT_EQ(run_speed(), 27) << "one of the first five ends the others";
    EXPECT_DOUBLE_EQ(rates.state_delay(), 1.5);

    conditions.suffer(Conditions::STUNNED, 0, 0, 1);
    EXPECT_FLOAT_EQ(run_speed(), 3.6f);
    EXPECT_TRUE(world.skills.holds_strikes());
    conditions.cure();
    EXPECT_FALSE(world.skills.holds_strikes());
    conditions.suffer(Conditions::STUNNED, 0, 0, 1);
    pass(1.1);
    EXPECT_FLOAT_EQ(run_speed(), 36);

    bonus = {.qkind = 2, .qspeed = 0.5, .qspeed_until = now() + 9, .qatk = 1, .qatk_until = now() + 9};
    EXPECT_FLOAT_EQ(run_speed(), 54);
    EXPECT_DOUBLE_EQ(rates.atk_spd(), 2);
    // While riding, the two bonuses of the legs stop counting, though their time isn't over. The
    // boost set below does count, and gives 1.5 times 36.
    player().riding = true;
    EXPECT_FLOAT_EQ(run_speed(), 36) << "legs don't hasten a vehicle";
    EXPECT_DOUBLE_EQ(rates.atk_spd(), 1);
    bonus.boost_until = now() + 1;
    EXPECT_FLOAT_EQ(run_speed(), 54);
}

TEST_F(CombatRatesTest, OthersAreHeldToo) {
    // The rate of others comes from the MoveHolds attached to them, so no message and no player is
    // needed here.
    Actor& wolf = world.actors.make_actor(Actor::MOB, 5);
    EXPECT_EQ(CombatRates::actor_rate(wolf), 1);
    MoveHolds& holds = wolf.attached<MoveHolds>();
    holds = {.sr = 0, .sr_until = now() + 1};
    EXPECT_EQ(CombatRates::actor_rate(wolf), 0);
    // The bounds of "3,1" also hold for others: a rate of 0 is raised to 0.5, and once the first
    // hold is over, 1 is lowered to 0.8.
    holds.skh = {{{"slot", 0}, {"key", "3,1"}, {"lv", 0}, {"until", now() + 3}}};
    EXPECT_EQ(CombatRates::actor_rate(wolf), 0.5);
    pass(1.1);
    EXPECT_EQ(CombatRates::actor_rate(wolf), 0.8);
    pass(2);
    EXPECT_EQ(CombatRates::actor_rate(wolf), 1);
}

TEST_F(CombatRatesTest, WaitsOfSkills) {
    EXPECT_EQ(rates.state_delay(), 1);
    hold("3,0", 0);
    hold("3,1", 0);
    EXPECT_NEAR(rates.state_delay(), 0.8, 1e-9);
    // "3,0" works as a buff and "3,1" only when it is learned, by the r of their rows: 1 - 0.2 +
    // 0.7 = 1.5. The rows with 5 in them must not count.
    learned = {{"3,0", 0}, {"3,1", 1}};
    EXPECT_NEAR(rates.state_delay(), 1.5, 1e-9);

    me["puton"] = {{"4", {1, 1}}, {"13", {1, 2}}};
    // Only the 20 in place 4 counts, as 0.2. The number in place 1 belongs to nothing that is
    // worn, and the one in place 13 is left out as well. Further down 350 would be 3.5 and is held
    // to 3.
    me["ro"] = {{"4", {{84, 20}, {85, 5}, "broken"}}, {"13", {{84, 50}}}, {"1", {{84, 50}}}};
    EXPECT_DOUBLE_EQ(rates.delay_dec(1), 0.2);
    EXPECT_EQ(rates.delay_dec(0), 0);
    EXPECT_EQ(rates.delay_dec(26), 0);
    me["ro"] = {{"4", {{84, 350}}}};
    EXPECT_EQ(rates.delay_dec(1), 3);
}

TEST_F(CombatRatesTest, NoShotWithoutAmmunition) {
    EXPECT_EQ(rates.ammo_msg("3,0", 0), "");
    EXPECT_THAT(std::string(rates.ammo_msg("3,0", 1)), testing::HasSubstr("ลูกธนู"));
    // Arrows in place 6 satisfy "3,0" from level 1 on, but not "3,2", which still asks for its own
    // ammunition.
    me["puton"] = {{"6", {1, 3}}};
    EXPECT_EQ(rates.ammo_msg("3,0", 1), "");
    EXPECT_THAT(std::string(rates.ammo_msg("3,2", 0)), testing::HasSubstr("กระสุน"));
    EXPECT_EQ(rates.fan_angle("3,0", 5), 90);
    EXPECT_EQ(rates.fan_angle("9,9", 0), 0);
    EXPECT_EQ(rates.body(), 4);
}

}  // namespace
}  // namespace velkor
