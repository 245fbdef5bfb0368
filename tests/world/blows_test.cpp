/*
 * Tests what blows do to whoever suffers them: stuns, slowness, tints, words on the plate, slides,
 * healing wounds and changed waits of skills. Server messages go in through hear(), pass() lets
 * time run, and then the state of the world and the commands it sent are compared. A fresh fixture
 * with monster 7 at x = 100 serves each test. The waits lie just before and just after the end of
 * an effect, so a changed duration in a message needs changed waits after it.
 */
#include "green.h"
#include "models/plate_marks.h"
#include "world/actors.h"
#include "world/combat.h"
#include "world/looks.h"
#include "world/movement.h"
#include "world/skills.h"
#include "world/targeting.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class BlowsTest : public GreenTest {
protected:
    Actor& crow(int64_t gid, double x, int64_t hp = 100) {
        hear({{"t", "crow"}, {"gid", gid}, {"cid", {0, 1}}, {"pos", {x, 0, 0}}, {"hp", hp}});
        return *world.actors.crows.find(gid);
    }
    // Kind and number go into the message together, because the number alone doesn't say whether a
    // player or a monster is meant. The age is how long the blow holds in seconds. For a slowing
    // blow v1 is what is added to the rate, so -0.5 takes half of the usual speed away.
    void strike(const Actor& actor, int64_t blow, double seconds, double v1 = 0) {
        hear({{"t", "blow"},
              {"blow", blow},
              {"crow", int64_t(actor.kind)},
              {"id", actor.id},
              {"age", seconds},
              {"v1", v1}});
    }
    // An actor without marks gives the same empty text as one whose marks say nothing, so an
    // expected "" covers both.
    static std::string state(const Actor& actor) {
        const PlateMarks* marks = actor.find_attached<PlateMarks>();
        return marks ? marks->state : "";
    }

    // Of a body that is shown in white otherwise.
    MeshNode& dress(Actor& actor) {
        auto model = make<Node3D>();
        auto& body = model->add<MeshNode>(make_mesh(plane_shape({1, 1}), std::make_shared<Material>()));
        actor.set_model(std::move(model));
        // Looks has to hear of the new body: one that is put on in the middle of a stun is
        // expected to show the tint before any time has passed.
        world.looks.remodelled(actor);
        return body;
    }
    static Color color(const MeshNode& body) { return body.shown_material(0)->base_color; }

    Actor& mob = crow(7, 100);
};

TEST_F(BlowsTest, WhoIsStunnedObeysAfterwards) {
    world.movement.run = true;
    world.movement.walk_to({0, 0, -300});
    world.targeting.set_target(&mob);
    world.combat.start_attack();
    pass(0.2);
    // Forgets the orders of the walk and the attack that came before, so that whatever is in sent
    // further down was sent during the stun.
    sent.clear();
    strike(player(), 2, 2);
    strike(player(), 2, 0.5);  // the longer one holds
    const Vec3 here = player().position();
    EXPECT_FALSE(world.targeting.auto_attack);
    world.movement.joy = {0, -1};
    pass(0.5);
    world.movement.joy = {};
    // A refused skill doesn't set it free.
    hear({{"t", "skillfb"}, {"skill", {1, 0}}, {"fb", 2}});
    world.movement.send_to({50, 0, 0});
    // Now 0.5 + 1.3 = 1.8 s of the 2 s are over. The 0.4 s that follow the checks lead past the
    // end.
    pass(1.3);
    EXPECT_EQ(player().position(), here);
    EXPECT_EQ(player().cur_anim.find("run"), std::string::npos);
    EXPECT_TRUE(world.skills.holds_strikes());
    EXPECT_EQ(state(player()), "สตั้น");
    EXPECT_THAT(sent, IsEmpty());

    pass(0.4);
    EXPECT_EQ(state(player()), "");
    EXPECT_EQ(commands("move", {"to"}), std::vector<std::string>{"[50,0,0]"}) << "the last wish counts";
    EXPECT_NE(player().position(), here);

    // Sixty seconds can't run out within this test, so it is the cure that sets the player free.
    strike(player(), 2, 60);
    EXPECT_TRUE(world.movement.held());
    hear({{"t", "blowCure"}, {"crow", 0}, {"id", 1}});
    EXPECT_FALSE(world.movement.held() || world.skills.holds_strikes());
    EXPECT_EQ(state(player()), "");
}

TEST_F(BlowsTest, OneSeesWhatHoldsUntilItIsOver) {
    const MeshNode& body = dress(mob);
    auto strike_both = [this](int64_t blow, double seconds) {
        strike(player(), blow, seconds);
        strike(mob, blow, seconds);
    };
    strike_both(7, 10);
    strike_both(8, 3);
    EXPECT_EQ(state(player()), "คำสาป");
    // All three began at the same moment. After 4 s the one of 3 s is over and this one of 5 s
    // shows; after 6 s only the first, of 10 s, is left.
    strike_both(9, 5);
    pass(4);
    EXPECT_EQ(state(player()), "เหนื่อยล้า") << "its own time counts, not that of the one before";
    EXPECT_EQ(color(body), (Color{0.55f, 1, 0.55f}));
    pass(2);
    EXPECT_EQ(state(player()), "พิษ");

    // The tint outlasts so short a blow: it is still expected after 0.4 s and gone after 0.6 s.
    // The first blow would have had more than three seconds to go, but doesn't come back.
    strike_both(2, 0.1);
    EXPECT_EQ(color(body), (Color{0.5f, 0.5f, 1}));
    pass(0.4);
    const MeshNode& next = dress(mob);
    EXPECT_EQ(color(next), (Color{0.5f, 0.5f, 1}));
    pass(0.2);
    EXPECT_EQ(color(next), Color{}) << "a stun ends everything else";
    EXPECT_EQ(state(player()), "");
    // Neither 0 nor 10 puts a word on the plate, although both have nine seconds to run.
    strike_both(0, 9);
    strike_both(10, 9);
    EXPECT_EQ(state(player()), "");
}

TEST_F(BlowsTest, OthersAreSlowedByBlowsAndSkills) {
    table("skillmove", R"({"3,0": [[14, [0.5, 1], [0, 0]]]})");
    table("skillfx", R"({"3,0": {"life": [2, 4]}})");
    auto hold = [this](int64_t crow, int64_t id, Value skill, int64_t slot) {
        hear({{"t", "skillhold"}, {"crow", crow}, {"id", id}, {"skill", skill}, {"lv", 9}, {"slot", slot}});
    };
    // Level 9 is beyond the two levels of the table, so the last one counts: 1 + 1 = 2, for 4 s.
    // The skill in slot 2 has no row and changes nothing.
    hold(2, 7, {3, 0}, 1);
    hold(2, 7, {3, 1}, 2);
    EXPECT_EQ(mob.mv_rate, 2);
    // The flags count slots from 0, so this one clears slot 0 and leaves the skill in slot 1
    // alone.
    hear({{"t", "skillholdRs"}, {"crow", 2}, {"id", 7}, {"reset", {true, false}}});
    EXPECT_EQ(mob.mv_rate, 2);
    // Blow and skill add up: 2 - 0.5 = 1.5. After 1.6 s the blow is over, and after 4.6 s the
    // skill is too.
    strike(mob, 5, 1, -0.5);
    EXPECT_EQ(mob.mv_rate, 1.5f);
    pass(1.6);
    EXPECT_EQ(mob.mv_rate, 2);
    pass(3);
    EXPECT_EQ(mob.mv_rate, 1) << "as long as its last level holds";
    hold(2, 7, {3, 0}, 0);
    hear({{"t", "skillholdRs"}, {"crow", 2}, {"id", 7}, {"reset", {true}}});
    EXPECT_EQ(mob.mv_rate, 1);

    hear({{"t", "cmove"}, {"gid", 7}, {"pos", {100, 0, 0}}, {"tar", {900, 0, 0}}});
    // The stun only interrupts the walk to x = 900; it goes on afterwards without another message.
    strike(mob, 2, 1);
    Vec3 here = mob.position();
    pass(0.9);
    EXPECT_EQ(mob.position(), here);
    pass(0.6);
    EXPECT_NE(mob.position(), here);
}

TEST_F(BlowsTest, WhoIsPushedSlidesThere) {
    world.targeting.set_target(&mob);
    world.movement.walk_to({0, 0, -300});
    auto push = [this](const Actor& actor, double x, double speed) {
        hear(
            {{"t", "pushpull"}, {"crow", int64_t(actor.kind)}, {"id", actor.id}, {"pos", {x, 0, 0}}, {"speed", speed}});
    };
    // The slide to x = 10 ends within 0.6 s. The stick that is held meanwhile doesn't bend it, so
    // z stays 0, and both the target and the path from before are lost.
    push(player(), 10, 0);
    world.movement.joy = {0, -1};
    pass(0.4);
    EXPECT_GT(player().position().x, 5);
    EXPECT_EQ(player().position().z, 0);
    EXPECT_FALSE(world.targeting.target);
    world.movement.joy = {};
    pass(0.2);
    EXPECT_EQ(player().position(), Vec3(10, 0, 0));
    EXPECT_THAT(world.movement.path(), IsEmpty());

    push(mob, 600, 20);
    pass(0.5);
    // Arrives while the monster may still be sliding towards x = 600, and has to replace that
    // slide by a walk the other way.
    hear({{"t", "cmove"}, {"gid", 7}, {"pos", {100, 0, 0}}, {"tar", {0, 0, 0}}});
    float x = mob.position().x;
    pass(1);
    EXPECT_LT(mob.position().x, x) << "the server's next word counts";

    hear({{"t", "mygoto"}, {"tar", {40, 0, 0}}});
    pass(5);
    EXPECT_NEAR(player().position().x, 40, 1e-3);
}

TEST_F(BlowsTest, WoundsOfMonstersHeal) {
    table("crowhp", R"({"0,1": 1000})");
    table("crowregen", R"({"x": {"0,2": 0}})");
    // This monster should gain about 3 health a second, 17.8 after 2.6 s. The one at 0 gets
    // nothing for that time and heals only later.
    Actor& wounded = crow(8, 50, 10);
    wounded.hp[1] = 1000;
    Actor& fallen = crow(9, 50);
    fallen.hp = {0, 1000};
    pass(2.6);
    EXPECT_NEAR(double(wounded.hp[0]), 10 + 3 * 2.6, 2);
    EXPECT_EQ(fallen.hp[0], 0) << "maybe it is dead";
    pass(2);
    EXPECT_GT(fallen.hp[0], 0);
    // Three seconds would bring more than the single point that is missing, so the maximum has to
    // hold it.
    wounded.hp[0] = 999;
    pass(3);
    EXPECT_EQ(wounded.hp[0], 1000);
}

TEST_F(BlowsTest, WaitsOfSkillsChange) {
    world.skills.cooldown = {{"1,0", now() + 4}, {"1,1", now() + 4}, {"1,2", now() - 1}};
    // What is left of a wait grows by the given part, 4 s to 6 s, except for the skill that is
    // named. No time passes in this test, so now() may be compared exactly.
    hear({{"t", "skillDelay"}, {"inc", 0.5}, {"skill", {1, 1}}});
    EXPECT_DOUBLE_EQ(world.skills.cooldown["1,0"], now() + 6);
    EXPECT_DOUBLE_EQ(world.skills.cooldown["1,1"], now() + 4);
    // A factor of 1 - 3 would put the end into the past; it stops at now(). A wait that was
    // already over isn't touched.
    hear({{"t", "skillDelay"}, {"inc", -3}});
    EXPECT_DOUBLE_EQ(world.skills.cooldown["1,1"], now());
    EXPECT_DOUBLE_EQ(world.skills.cooldown["1,2"], now() - 1);
}

}  // namespace
}  // namespace velkor
