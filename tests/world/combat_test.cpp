/*
 * Tests the automatic attack: whom it chooses, how near it goes, how fast it strikes and what ends
 * it. A test sets a target, starts the attack and lets time pass; Combat then walks through
 * Movement and sends its strikes, and the commands sent are compared. Reading commands also takes
 * them out of sent, so a test that needs two kinds of them keeps a copy and puts it back. The same
 * habit is used to throw away what came before.
 */
#include "world/combat.h"
#include "engine/render/crowd.h"
#include "green.h"
#include "world/actors.h"
#include "world/drops.h"
#include "world/movement.h"
#include "world/targeting.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class CombatTest : public GreenTest {
protected:
    CombatTest() { world.movement.run = true; }

    Actor& puff(int64_t gid, double x, double z = 0) {
        hear({{"t", "crow"}, {"gid", gid}, {"cid", {0, 1}}, {"pos", {x, 0, z}}});
        return *world.actors.crows.find(gid);
    }
    Actor& other(int64_t gaea, double x) {
        hear({{"t", "pc"}, {"gaea", gaea}, {"pos", {x, 0, 0}}});
        return *world.actors.pcs.find(gaea);
    }
    void attack(Actor& foe) {
        world.targeting.set_target(&foe);
        world.combat.start_attack();
    }
    // Targeting holds this flag, and not Combat, so other parts of the world can end an attack
    // too.
    bool attacking() const { return world.targeting.auto_attack; }
    std::vector<std::string> strikes() { return commands("attack", {"crow", "id", "sel"}); }

    // The length matters more than the names: the wait between two strikes follows from it. The
    // clips are empty otherwise.
    void give_clips(std::initializer_list<const char*> names, double length) {
        pass(0.3);
        auto clips = std::make_shared<ClipLibrary>();
        for (const char* name : names) {
            clips->add(name, std::make_shared<Clip>(Clip{.name = name, .length = length}));
        }
        auto model = make<Node3D>();
        model->add<AnimationPlayer>().set_library(clips);
        player().set_model(std::move(model));
    }
};

TEST_F(CombatTest, StrikesInThreesAsFastAsItsClips) {
    give_clips({"att01", "att02", "att03"}, 0.5);
    attack(puff(7, 12));
    // A clip of 0.5 s makes a strike every 0.54 s, so the fourth falls at 1.62 s, within these
    // 1.72 s. The last number names the clip and begins again after three.
    pass(0.54 * 3 + 0.1);
    EXPECT_THAT(strikes(), ElementsAre("2 7 0", "2 7 1", "2 7 2", "2 7 0"));
    // Half a second of new orders, one in each frame. Only the strike that was due anyway may come
    // of them.
    for (int i = 0; i < 30; ++i) {
        attack(*world.targeting.target);
        pass(1.0 / 60);
    }
    EXPECT_EQ(strikes().size(), 1u) << "an impatient finger makes it no faster";

    give_clips({"att01"}, 0.01);
    // Throws away the strikes that were sent while the clips were changed.
    strikes();
    pass(0.95);
    EXPECT_THAT(strikes(), ElementsAre("2 7 0", "2 7 0", "2 7 0")) << "never faster than every 0.29 s";
}

TEST_F(CombatTest, FewPicturesCostNoBlows) {
    give_clips({"att01", "att02", "att03"}, 0.6);
    attack(puff(7, 12));
    // Eight frames a second, stepped by hand. A strike is due every 0.64 s, which makes 25 in 16
    // s. If each wait were rounded up to whole frames, it would be 0.75 s and only about 21
    // strikes.
    for (int i = 0; i < 8 * 16; ++i) {
        step_clock(1.0 / 8);
        Tree::main().update(1.0 / 8);
    }
    EXPECT_GE(strikes().size(), 24u) << "of 25 in sixteen seconds";
}

TEST_F(CombatTest, GoesToItsTargetAndFollowsIt) {
    Actor& foe = puff(7, 100);
    attack(foe);
    pass(1);
    // It stops 12 before the foe at 100, which is within its reach of 15.
    EXPECT_THAT(commands("move", {"to"}), ElementsAre("[88,0,0]")) << "one way is enough while nobody moves";
    world.movement.walk_to({-100, 0, 0});
    // Ends the attack without touching the target, so that the next one begins with the same foe
    // at the same place. It must send its way again all the same.
    world.targeting.auto_attack = false;
    commands("move", {});
    attack(foe);
    pass(0.1);
    EXPECT_THAT(commands("move", {"to"}), ElementsAre("[88,0,0]")) << "it was on its way elsewhere";
    // One new order is enough for a foe that has moved once.
    foe.snap({100, 0, 30});
    pass(0.3);
    EXPECT_EQ(commands("move", {"to"}).size(), 1u);
    pass(3);
    EXPECT_LT(flat(player().position(), foe.position()), 15);
    EXPECT_FALSE(player().moving());
    EXPECT_FALSE(strikes().empty());
}

TEST_F(CombatTest, WhatIsTappedInAFightIsFetchedFirstUnlessAttackIsPressedAgain) {
    // Both rounds are alike but for the second press: without it the money is fetched before the
    // fight goes on, with it the money stays where it is.
    for (bool again : {false, true}) {
        player().snap({});
        Actor& foe = puff(7, 12);
        attack(foe);
        pass(1);
        hear({{"t", "drop"}, {"gid", 3}, {"kind", "money"}, {"amount", 3}, {"pos", {-60, 0, 0}}});
        world.drops.pickup(3);
        pass(0.4);
        sent.clear();
        if (again) {
            world.combat.start_attack();
        }
        pass(4);
        // Asking for the pickups empties sent, and the strikes are needed as well.
        std::vector<Value> all = sent;
        EXPECT_EQ(commands("pickup", {"id"}).size(), again ? 0u : 1u);
        sent = std::move(all);
        EXPECT_FALSE(strikes().empty());
        // Monster and money have to leave, or the second round would begin with those of the
        // first.
        hear({{"t", "out"}, {"ids", {{2, 7}, {4, 3}}}});
    }
}

TEST_F(CombatTest, FollowsWhoStrollsAwayWithoutStoppingAtEachStep) {
    give_clips({"att01", "att02", "att03"}, 1);
    Actor& foe = puff(7, 12);
    attack(foe);
    // The foe walks 40 units in 5 s, in 300 small steps. An order for each step would be far more
    // than the 14 allowed, and waiting too long would cost strikes.
    for (int i = 0; i < 5 * 60; ++i) {
        foe.snap(foe.position() + Vec3{8 / 60.f, 0, 0});
        pass(1 / 60.f);
    }
    std::vector<Value> all = sent;
    EXPECT_GE(strikes().size(), 4u);
    sent = std::move(all);
    EXPECT_LE(commands("move", {"to"}).size(), 14u);
}

TEST_F(CombatTest, EndsWithItsReason) {
    struct {
        const char* reason;
        std::function<void(Actor&)> happens;
        bool keeps_target;
    } const table[] = {
        {"it died", [](Actor& foe) { foe.kill(); }, true},
        {"it left", [this](Actor& foe) { hear({{"t", "out"}, {"ids", {{2, foe.id}}}}); }, false},
        {"the player steers", [this](Actor&) { world.movement.joy = {1, 0}; }, true},
        {"another is chosen: nobody", [this](Actor&) { world.targeting.set_target(nullptr); }, false},
    };
    for (const auto& row : table) {
        attack(puff(7, 10));
        pass(0.1);
        EXPECT_TRUE(attacking()) << row.reason;
        row.happens(*world.targeting.target);
        pass(0.1);
        strikes();
        EXPECT_FALSE(attacking()) << row.reason;
        EXPECT_EQ(bool(world.targeting.target), row.keeps_target) << row.reason;
        world.movement.joy = {};
        // Longer than the wait between two strikes, so an attack that secretly went on would show
        // itself.
        pass(1.5);
        EXPECT_THAT(strikes(), IsEmpty()) << row.reason;
        hear({{"t", "out"}, {"ids", {{2, 7}}}});
        player().snap({});
    }
}

TEST_F(CombatTest, PlayersAreFoesOnlyByTheRules) {
    Actor& friendly = other(9, 8);
    attack(friendly);
    EXPECT_FALSE(attacking());
    // A duel makes this one player a foe, and -1 means that there is none.
    world.targeting.duel_tar = 9;
    attack(friendly);
    pass(0.1);
    EXPECT_THAT(strikes(), ElementsAre("0 9 0"));
    world.targeting.duel_tar = -1;
    pass(0.1);
    EXPECT_FALSE(attacking()) << "the duel is over";

    world.targeting.pk_on = true;
    attack(friendly);
    world.targeting.pk_on = false;
    pass(0.1);
    EXPECT_TRUE(attacking()) << "it was forced when it began";
    // The host has the last word, even over an attack that was forced.
    world.host.pc_foe = [](const Actor&, bool) { return false; };
    pass(0.1);
    EXPECT_FALSE(attacking());
}

TEST_F(CombatTest, FindsTheNearestWhoMayBeAttacked) {
    auto nearest = [this] {
        // Without this an earlier choice could influence the search.
        world.targeting.set_target(nullptr);
        world.combat.target_nearest();
        return world.targeting.target ? world.targeting.target->id : 0;
    };
    EXPECT_EQ(nearest(), 0);
    // Just too far: one at 301 isn't found, while others at up to 250 are.
    puff(1, 301);
    EXPECT_EQ(nearest(), 0);
    puff(2, 200);
    // The next three stand nearer than monster 2 but are no choice: one is dead, one a villager,
    // and one a player who is no foe yet.
    puff(3, 50).kill();
    hear({{"t", "crow"}, {"gid", 4}, {"cid", {8, 2}}, {"pos", {5, 0, 0}}});
    other(9, 40);
    EXPECT_EQ(nearest(), 2);
    EXPECT_TRUE(attacking());
    puff(5, 230);
    world.host.covered = [](const Actor& actor) { return actor.id == 2; };
    EXPECT_EQ(nearest(), 5) << "he stands in free view";
    world.actors.crows.find(5)->kill();
    EXPECT_EQ(nearest(), 2) << "but better than nobody";
    world.targeting.pk_on = true;
    EXPECT_EQ(nearest(), 9);
    // The partner of a duel goes before everybody else, even at 250 with another foe at 40.
    world.targeting.duel_tar = 8;
    other(8, 250);
    EXPECT_EQ(nearest(), 8);
}

TEST_F(CombatTest, WeaponsReachFarther) {
    table("combat", R"({"wr": {"1,1": 70, "1,2": 9}})");
    // A second world that is made after its table, beside the one of the fixture.
    World& armed = Tree::main().root().add<World>(me);
    Actor& monster = puff(7, 0);
    EXPECT_EQ(armed.combat.atk_range(monster), 15);
    EXPECT_EQ(armed.combat.atk_range(other(9, 0)), 14);
    me["puton"] = {{"6", {1, 2}}};
    // A weapon with a row gives 13 plus its number: 13 + 9 = 22 and 13 + 70 = 83. If both places
    // are filled, the one in place 5 counts.
    EXPECT_EQ(armed.combat.atk_range(monster), 22);
    me["puton"] = {{"5", {1, 1}}, {"6", {1, 2}}};
    EXPECT_EQ(armed.combat.atk_range(monster), 83);
}

TEST_F(CombatTest, TheRingLiesUnderWhoeverIsMeant) {
    // The ring is found only by being the first mesh below the world, so another mesh before it
    // would break this test.
    auto& ring = *world.first<MeshNode>();
    Actor& foe = puff(7, 10);
    foe.body_r = 10;
    world.targeting.set_target(&foe);
    pass(0.1);
    EXPECT_TRUE(ring.visible());
    EXPECT_EQ(ring.position(), (Vec3{10, 0.6f, 0}));
    EXPECT_EQ(ring.placement().x.x, 2);
    EXPECT_THAT(crowd_rules().wanted, ElementsAre(player().position(), foe.position())) << "never just one of a crowd";
    foe.kill();
    pass(0.1);
    EXPECT_FALSE(ring.visible());
}

}  // namespace
}  // namespace velkor
