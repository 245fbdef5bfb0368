/*
 * Tests what the news of a fight does to the world: numbers above heads, health, deaths and
 * returns, and the clips of strikes and skills. Each message goes in through hear() and is judged
 * by what the signals reported, by the health and by the clip that plays. News about the own
 * character is treated differently from news about others, and the tests keep the two apart. The
 * last one sends nonsense of many kinds and expects that nothing comes of it.
 */
#include "world/fight_events.h"
#include "green.h"
#include "world/actors.h"
#include "world/combat.h"
#include "world/movement.h"
#include "world/skills.h"
#include "world/targeting.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class FightEventsTest : public GreenTest {
protected:
    FightEventsTest() {
        world.signals.floated.connect([this](Vec3 place, const Floating& what) {
            floated.push_back(in_short(what));
            floated_at = place;
        });
        world.signals.killed.connect([this](Actor&) { ++killed; });
        world.signals.me_dead.connect([this] { ++own_deaths; });
        mob.hp = {30, 100};
        friendly.hp = {30, 100};
    }

    Actor& crow(int64_t gid, Value cid, double x) {
        hear({{"t", "crow"}, {"gid", gid}, {"cid", cid}, {"pos", {x, 0, 0}}});
        return *world.actors.crows.find(gid);
    }
    Actor& pc(int64_t gaea, double x) {
        hear({{"t", "pc"}, {"gaea", gaea}, {"cls", 1}, {"pos", {x, 0, 0}}});
        return *world.actors.pcs.find(gaea);
    }
    // The model has only the clips named here, so a test decides which of them can be found.
    static void give_clips(Actor& actor, std::initializer_list<const char*> names) {
        auto clips = std::make_shared<ClipLibrary>();
        for (const char* name : names) {
            clips->add(name, std::make_shared<Clip>(Clip{.name = name, .length = 1}));
        }
        auto model = make<Node3D>();
        model->add<AnimationPlayer>().set_library(clips);
        actor.set_model(std::move(model));
    }

    // This monster and the friendly player below share the number 7, so news that looks only at
    // the number hits the wrong one.
    Actor& mob = crow(7, {0, 1}, 20);
    Actor& villager = crow(8, {8, 2}, -20);
    Actor& friendly = pc(7, 40);
    std::vector<std::string> floated;
    Vec3 floated_at;
    int killed = 0, own_deaths = 0;
};

TEST_F(FightEventsTest, NumbersRiseAndHealthFalls) {
    struct {
        Value message;
        std::vector<std::string> floated;
        int64_t mob_hp;
    } const table[] = {
        {{{"t", "mydmg"}, {"tcrow", 2}, {"tid", 7}, {"dmg", 5}}, {"O 5"}, 25},
        {{{"t", "mydmg"}, {"tcrow", 2}, {"tid", 7}, {"dmg", 5}, {"flag", 2}}, {"O CRITICAL 5"}, 25},
        {{{"t", "mydmg"}, {"tcrow", 2}, {"tid", 7}, {"dmg", 50}, {"flag", 6}}, {"O CRITICAL 50"}, 0},
        {{{"t", "mydmg"}, {"tcrow", 2}, {"tid", 7}, {"dmg", 0}}, {"M MISS"}, 30},
        {{{"t", "myavoid"}, {"tcrow", 2}, {"tid", 7}}, {"M MISS"}, 30},
        {{{"t", "avoid"}, {"gaea", 7}, {"tcrow", 2}, {"tid", 7}}, {"M MISS"}, 30},
        {{{"t", "avoid"}, {"gaea", 1}, {"tcrow", 2}, {"tid", 7}}, {}, 30},
        {{{"t", "cavoid"}, {"gaea", 1}, {"tcrow", 0}, {"tid", 1}, {"block", true}}, {"M BLOCK"}, 30},
        {{{"t", "dmg"}, {"gaea", 7}, {"tcrow", 0}, {"tid", 1}, {"dmg", 4}}, {"I 4"}, 30},
        {{{"t", "dmg"}, {"gaea", 1}, {"tcrow", 2}, {"tid", 7}, {"dmg", 4}}, {}, 30},
        {{{"t", "cdmg"}, {"gid", 7}, {"tcrow", 0}, {"tid", 1}, {"dmg", 0}}, {"M MISS"}, 30},
        {{{"t", "cdmg"}, {"gid", 8}, {"tcrow", 2}, {"tid", 7}, {"dmg", 9}, {"hp", 21}}, {}, 21},
        {{{"t", "cdmg"}, {"gid", 8}, {"tcrow", 2}, {"tid", 7}, {"dmg", 9}}, {}, 30},
        {{{"t", "skillfact"}, {"hp", -12}, {"crow", 2}, {"id", 7}, {"acrow", 0}, {"aid", 1}, {"flag", 2}},
         {"O CRITICAL 12"},
         18},
        {{{"t", "skillfact"}, {"hp", -12}, {"crow", 2}, {"id", 7}, {"acrow", 0}, {"aid", 7}}, {"T 12"}, 18},
        {{{"t", "skillfact"}, {"hp", 90}, {"crow", 2}, {"id", 7}}, {"H 90"}, 100},
        {{{"t", "skillfact"}, {"hp", -3}, {"crow", 0}, {"id", 1}, {"acrow", 2}, {"aid", 7}}, {"I 3"}, 30},
    };
    for (const auto& row : table) {
        // Each row begins with 30 of 100: 5 less is 25, 50 less stops at 0, and healing by 90
        // stops at 100. The flags 2 and 6 both mean a critical hit. Strikes of the player that
        // come as news about others, with gaea 1, show nothing, since the "my" messages already
        // tell of them.
        mob.hp = {30, 100};
        floated.clear();
        hear(row.message);
        EXPECT_EQ(floated, row.floated) << value_text(row.message);
        EXPECT_EQ(mob.hp[0], row.mob_hp) << value_text(row.message);
    }
    // Holds for the last row, the only one checked for its place; it must remain one that hits the
    // player.
    EXPECT_EQ(floated_at, player().position() + Vec3(0, player().height, 0));
    // No time passes in the loop, so the moment of the hit is still now().
    EXPECT_THAT(world.fights.hit_me_by, ElementsAre(testing::Pair(7, now())));
    world.options.dmg_num = false;
    floated.clear();
    // The health still falls without numbers. The mob isn't dead even though one row above took
    // all it had.
    hear({{"t", "skillfact"}, {"hp", -12}, {"crow", 2}, {"id", 7}, {"acrow", 0}, {"aid", 7}});
    EXPECT_THAT(floated, IsEmpty());
    EXPECT_FALSE(mob.dead) << "only the server says who dies";
}

TEST_F(FightEventsTest, OthersDieOnceAndReturn) {
    world.targeting.set_target(&mob);
    hear({{"t", "chp"}, {"gid", 8}, {"hp", 0}});
    EXPECT_FALSE(villager.dead) << "villagers only die when they are said to";
    hear({{"t", "chp"}, {"gid", 7}, {"hp", 0}});
    // The same death told a second time, in another message. It must not be counted again.
    hear({{"t", "action"}, {"crow", 2}, {"id", 7}, {"action", 11}});
    EXPECT_TRUE(mob.dead);
    EXPECT_EQ(killed, 1);
    EXPECT_FALSE(world.targeting.target);

    // The number 7 again, but of kind 0: this is the player and not the monster that died before.
    hear({{"t", "action"}, {"crow", 0}, {"id", 7}, {"action", 12}});
    EXPECT_TRUE(friendly.dead);
    hear({{"t", "action"}, {"crow", 0}, {"id", 7}, {"action", 0}});
    hear({{"t", "hp"}, {"gaea", 7}, {"hp", {80, 90}}});
    EXPECT_FALSE(friendly.dead);
    EXPECT_THAT(friendly.hp, ElementsAre(80, 90));
}

TEST_F(FightEventsTest, TheOwnCharacterDiesAndLivesAgain) {
    world.targeting.set_target(&mob);
    world.combat.start_attack();
    world.movement.walk_to({100, 0, 0});
    // 0 does nothing to someone alive, 11 kills, and 12 would kill as well but comes too late to
    // count as a second death.
    for (int64_t action : {0, 11, 12}) {
        hear({{"t", "action"}, {"crow", 0}, {"id", 1}, {"action", action}});
    }
    EXPECT_EQ(own_deaths, 1);
    EXPECT_FALSE(world.targeting.auto_attack);
    Vec3 died_at = player().position();
    // The walk to x = 100 had begun, so standing still shows that death has ended it.
    pass(0.5);
    EXPECT_EQ(player().position(), died_at);
    hear({{"t", "action"}, {"crow", 0}, {"id", 1}, {"action", 0}});
    EXPECT_TRUE(player().dead) << "that isn't how one returns";

    // The player returns at the place named, with z turned round, and the old walk isn't taken up
    // again.
    hear({{"t", "resurrect"}, {"pos", {50, 0, 10}}});
    pass(0.5);
    EXPECT_FALSE(player().dead);
    EXPECT_EQ(player().position(), (Vec3{50, 0, -10}));
    EXPECT_FALSE(player().moving());
}

TEST_F(FightEventsTest, StrikesFaceTheirTargetAndPlayTheRightClip) {
    give_clips(friendly, {"att01", "att02", "die"});
    // There are two clips, and a number beyond them means the last. The mob stands at 20 and the
    // friend at 40, so the friend has to turn towards negative x.
    hear({{"t", "attack"}, {"gaea", 7}, {"tcrow", 2}, {"tid", 7}, {"ani", 4}});
    EXPECT_EQ(friendly.ap->current(), "att02");
    EXPECT_LT(friendly.placement().z.x, -0.99f);
    friendly.kill();
    // Comes after the death, and must not replace the clip of dying.
    hear({{"t", "attack"}, {"gaea", 7}, {"tcrow", 2}, {"tid", 7}});
    EXPECT_EQ(friendly.ap->current(), "die") << "late news wakes nobody";

    // A colon in the table is an underscore in the name of the clip. Names that the model lacks
    // are passed over, until at last some clip that looks like an attack is taken, whatever number
    // the strike has.
    table("crowatk", R"({"0,1": ["bite:a", 3]})");
    table("crowatk2", R"({"puff": ["none", "hop:b"]})");
    struct {
        std::initializer_list<const char*> clips;
        int64_t strike;
        const char* plays;
    } const table[] = {
        {{"bite_a", "att01"}, 0, "bite_a"}, {{"bite_a", "att01"}, 1, "att01"}, {{"att01", "att02"}, 5, "att02"},
        {{"hop_b", "f_1"}, 0, "hop_b"},     {{"stay", "f_1"}, 9, "f_1"},       {{"stay", "attic"}, -1, "attic"},
    };
    for (const auto& row : table) {
        // The model is exchanged for each row, so that no clip of an earlier one is left to play.
        give_clips(mob, row.clips);
        hear({{"t", "cattack"}, {"gid", 7}, {"tcrow", 0}, {"tid", 1}, {"ani", row.strike}});
        EXPECT_EQ(mob.ap->current(), row.plays);
    }
}

TEST_F(FightEventsTest, ASkillIsSeenWhenItIsUsedForTheFirstTime) {
    table("pc/classanim", R"({"0": {"a": {"10,0": ["Cast"]}}, "1": {"a": {"10,0": ["Cast2"]}}})");
    clip("cast", "Bip01");
    clip("cast2", "Bip01");
    pass(0.3);
    // The model has no clip for the skill, so it must be brought in by way of the class table when
    // the skill is used.
    give_clips(friendly, {"stay"});
    hear({{"t", "skillbrd"}, {"crow", 0}, {"id", 7}, {"skill", {1, 0}}, {"tars", {{2, 7}}}});
    pass(0.1);
    EXPECT_EQ(friendly.ap->current(), "sk_10_0");

    Record learned{{"1,0", 0}};
    // The lambda needs its return type here too, or it would hand out a copy of the record.
    world.host.learned = [&]() -> const Record& { return learned; };
    hear({{"t", "skills"}});
    pass(0.1);
    give_clips(player(), {"stay", "att01"});
    world.targeting.set_target(&mob);
    // Places the player 5 from the target, near enough to use the skill without walking first. The
    // clip is expected at once, with no time in between.
    player().set_position(mob.position() - Vec3{5, 0, 0});
    world.skills.use_skill("1,0");
    EXPECT_EQ(player().ap->current(), "sk_10_0");
}

// Whatever arrives, and whenever: nothing dies of it, and nobody is hurt who wasn't named.
TEST_F(FightEventsTest, BrokenNewsAreHarmless) {
    // 9.3e18 lies beyond the largest int64_t, and INT64_MIN can't be negated. None of these values
    // is 1, the number of the own character, so it is never named and must not die.
    const Value odd[] = {nullptr, -1, 9.3e18, INT64_MIN, INT64_MAX, "x", Value(List()), {{{}}}, {2, 99}, {{2, 7}}};
    auto hear_all = [&] {
        for (const char* type : {"attack", "cattack", "skillbrd", "cskill", "mydmg", "myavoid", "dmg", "cdmg",
                                 "skillfact", "hp", "chp", "action", "resurrect", "skillfb"}) {
            // Each type comes bare at first, then with the same odd value in all fields, and then
            // once more about somebody who exists.
            hear({{"t", type}});
            for (const Value& value : odd) {
                Record message{{"t", type}};
                for (const char* field : {"gid", "gaea", "crow", "id", "tcrow", "tid", "dmg", "hp", "ani", "flag",
                                          "action", "skill", "tars", "pos", "tpos", "fb", "lv"}) {
                    message[field] = value;
                }
                hear(message);
                // The same about somebody who is here.
                for (auto [key, known] : {std::pair("gid", 7), {"gaea", 7}, {"tcrow", 2}, {"tid", 7}}) {
                    message[key] = known;
                }
                // What can't be read as a number becomes 5, and larger ones are cut to 5; negative
                // ones stay as they are.
                message["hp"] = std::min<int64_t>(as_integer(value, 5), 5);
                hear(message);
            }
        }
        // Gives what was put off by the messages the time to happen.
        pass(3);
    };
    hear_all();
    EXPECT_EQ(own_deaths, 0);
    EXPECT_FALSE(friendly.dead);
    EXPECT_TRUE(std::isfinite(player().position().x));

    // The same once more without an own character. Even the news of its death, which otherwise
    // reports one, and the use of a skill must pass without effect.
    player().free();
    Tree::main().end_frame();
    floated.clear();
    hear_all();
    hear({{"t", "action"}, {"crow", 0}, {"id", 1}, {"action", 11}});
    world.skills.use_skill("1,0");
    EXPECT_EQ(own_deaths, 0);
}

}  // namespace
}  // namespace velkor
