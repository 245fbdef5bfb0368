#include "world/skills.h"
#include "engine/base/text.h"
#include "green.h"
#include "world/actors.h"
#include "world/combat.h"
#include "world/movement.h"
#include "world/targeting.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class SkillsTest : public GreenTest {
protected:
    SkillsTest() {
        world.movement.run = true;
        world.host.learned = [this]() -> const Record& { return learned; };
        world.signals.floated.connect([this](Vec3, const Floating& what) { floated += in_short(what); });
    }

    Actor& puff(int64_t gid, double x, double z = 0) {
        hear({{"t", "crow"}, {"gid", gid}, {"cid", {0, 1}}, {"pos", {x, 0, z}}});
        return *world.actors.crows.find(gid);
    }
    void answer(int64_t code, Value skill = {1, 0}) {
        hear({{"t", "skillfb"}, {"skill", skill}, {"fb", code}, {"lv", 1}});
    }
    // Since the last question: skill, target and whom it reaches.
    std::vector<std::string> casts() { return commands("skill", {"sid", "tcrow", "tid", "tars"}); }
    std::string last_said() { return said.empty() ? "" : std::exchange(said, {}).back(); }
    float far(const Actor& actor) { return flat(player().position(), actor.position()); }

    Record learned{{"1,0", 0}, {"1,1", 0}, {"1,2", 0}, {"1,3", 0}, {"1,4", 0}, {"1,5", 0}, {"1,6", 9}, {"1,7", 0}};
    std::string floated;
    Skills& skills = world.skills;
};

TEST_F(SkillsTest, SaysWhyItCannotBeUsed) {
    table("skillammo", R"({"a": {"1,6": [1]}})");
    struct {
        const char* key;
        Value sp, mp;
        std::string why;
    } const table[] = {
        {"9,9", {}, {}, "ยังไม่ได้เรียนสกิลนี้"},
        {"1,7", {}, {}, "แขนเหล็ก — สกิลติดตัว (Passive)"},
        {"1,0", {9, 90}, {4, 90}, "SP ไม่พอ"},
        {"1,0", {10, 90}, {4, 90}, "MP ไม่พอ"},
        {"1,0", {10, 90}, {5, 90}, "ต้องเลือกเป้าหมายก่อนใช้สกิล"},
        {"1,1", {}, {}, "ไม่มีเป้าหมายในระยะ"},
        {"1,6", {}, {}, "ต้องมีลูกธนู ถึงจะใช้ Skill ได้"},
    };
    for (const auto& row : table) {
        me["sp"] = row.sp;
        me["mp"] = row.mp;
        skills.use_skill(row.key);
        EXPECT_EQ(last_said(), row.why) << row.key;
    }
    world.host.bot_on = [] { return true; };
    skills.use_skill("1,6");
    player().kill();
    skills.use_skill("9,9");
    EXPECT_EQ(last_said(), "");
    EXPECT_THAT(casts(), IsEmpty());
}

TEST_F(SkillsTest, ReachesThoseWhomItIsMadeFor) {
    puff(1, 20);
    puff(2, 26, 3);
    puff(3, 5, -12);
    puff(4, -18);
    struct {
        const char *key, *cast;
    } const table[] = {
        {"1,0", "0 2 1 [[2,1]]"},       {"1,1", "1 0 1 [[2,3],[2,4]]"},
        {"1,2", "2 2 1 [[2,1],[2,2]]"}, {"1,3", "3 2 1 [[2,1],[2,3],[2,4],[2,2]]"},
        {"1,4", "4 2 1 [[2,1],[2,2]]"}, {"1,5", "5 0 1 [[0,1]]"},
        {"1,6", "6 0 1 [[0,1]]"},
    };
    world.targeting.set_target(world.actors.crows.find(1));
    for (const auto& row : table) {
        skills.use_skill(row.key);
        pass(2);
        EXPECT_THAT(casts(), ElementsAre(row.cast)) << row.key;
        player().set_position({});
    }
}

TEST_F(SkillsTest, TakesTheNearestWithoutATarget) {
    puff(1, 79);
    Actor& nearest = puff(2, 15);
    skills.use_skill("1,0");
    EXPECT_EQ(world.targeting.target, &nearest);
    EXPECT_THAT(casts(), ElementsAre("0 2 2 [[2,2]]"));
}

TEST_F(SkillsTest, WalksNearFirst) {
    Actor& foe = puff(1, 100);
    world.targeting.set_target(&foe);
    skills.use_skill("1,0");
    EXPECT_EQ(skills.sk_walk(), "1,0");
    pass(1);
    skills.use_skill("1,0");
    foe.set_position({100, 0, 40});
    pass(1.5);
    EXPECT_EQ(commands("move", {"to"}).size(), 2u) << "again after it had moved";
    pass(1.5);
    EXPECT_EQ(skills.sk_walk(), "");
    EXPECT_THAT(casts(), ElementsAre("0 2 1 [[2,1]]"));
    EXPECT_LE(far(foe), 19.9f);
    EXPECT_GE(far(foe), 14);
    EXPECT_FALSE(player().moving());
}

TEST_F(SkillsTest, FollowsWhoStrollsAway) {
    learned["1,8"] = 0;
    Actor& foe = puff(1, 100);
    world.targeting.set_target(&foe);
    skills.use_skill("1,8");
    while (far(foe) > 14) {
        pass(0.02);
    }
    foe.set_position({107, 0, 0});
    pass(3);
    EXPECT_THAT(casts(), ElementsAre("8 2 1 [[2,1]]")) << last_said();
}

TEST_F(SkillsTest, OnTheWayToAFoeItIsCastFirstAndThenSheStrikes) {
    world.targeting.set_target(&puff(1, 100));
    world.combat.start_attack();
    pass(0.3);
    skills.use_skill("1,0");
    pass(3);
    EXPECT_THAT(casts(), ElementsAre("0 2 1 [[2,1]]"));
    answer(0);
    pass(2);
    EXPECT_THAT(commands("attack", {"id"}), testing::Contains("1"));
}

TEST_F(SkillsTest, WhoCastsFromAfarStaysThere) {
    Actor& foe = puff(1, 100);
    world.targeting.set_target(&foe);
    for (float away : {100.f, 40.f}) {  // out of its reach, and within
        SCOPED_TRACE(away);
        foe.snap(player().position() + Vec3{away, 0, 0});
        skills.cooldown.clear();
        sent.clear();
        world.combat.start_attack();
        pass(0.2);
        skills.use_skill("1,2");
        pass(3);
        EXPECT_THAT(casts(), ElementsAre("2 2 1 [[2,1]]"));
        answer(0, {1, 2});
        pass(3);
        EXPECT_GT(far(foe), 25);
        foe.snap(player().position() + Vec3{6, 0, 0});
        sent.clear();
        pass(11);
        EXPECT_THAT(commands("attack", {"id"}), testing::Contains("1")) << "but strikes what comes near";
        foe.snap(player().position() + Vec3{away, 0, 0});
        pass(9);
        EXPECT_TRUE(world.targeting.auto_attack) << "it may come back";
        pass(2);
        EXPECT_FALSE(world.targeting.auto_attack) << "and doesn't wait for ever";
    }
}

TEST_F(SkillsTest, AnApproachEndsWithItsReason) {
    struct {
        const char* reason;
        std::function<void(Actor&)> happens;
        const char* said;
    } const table[] = {
        {"the player steers", [this](Actor&) { world.movement.steered(); }, ""},
        {"its target dies", [](Actor& foe) { foe.kill(); }, ""},
        {"its target leaves", [this](Actor& foe) { hear({{"t", "out"}, {"ids", {{2, foe.id}}}}); }, ""},
        {"the own death", [this](Actor&) { player().kill(); }, ""},
        {"the player wants something else", [this](Actor&) { world.movement.walk_to({0, 0, 50}); }, ""},
        {"he flees, and presses another one that doesn't reach so far",
         [this](Actor&) {
             world.movement.joy = {-1, 0};
             skills.use_skill("1,2");
             pass(0.5);
             world.movement.joy = {};
         },
         ""},
        {"no way leads there",
         [this](Actor& foe) {
             player().set_position({0, 0, -890});
             foe.set_position({0, 0, -1000});
         },
         "หมัด: เข้าใกล้เป้าหมายไม่ได้"},
    };
    for (const auto& row : table) {
        player().revive();
        player().set_position({});
        world.targeting.set_target(&puff(1, 100));
        skills.use_skill("1,0");
        pass(0.5);
        row.happens(*world.actors.crows.find(1));
        pass(9);
        EXPECT_EQ(skills.sk_walk(), "") << row.reason;
        EXPECT_EQ(last_said(), row.said) << row.reason;
        EXPECT_THAT(casts(), IsEmpty()) << row.reason;
    }
}

TEST_F(SkillsTest, OnOneselfItIsCastWhereOneStands) {
    float away = -1;
    net().test_sink = [&](const Value& command) {
        if (text(command, "c") == "skill") {
            away = flat(player().position(), WorldMap::g2v(at(command, "sel")));
        }
    };
    world.movement.joy = {1, 0};
    pass(1);
    skills.use_skill("1,5");
    pass(0.5);
    EXPECT_GE(away, 0);
    EXPECT_LT(away, 1) << "the stick is held all the while";
}

TEST_F(SkillsTest, TheLastOnePressedFollowsTheCast) {
    skills.use_skill("1,5");
    pass(0.3);
    EXPECT_TRUE(skills.holds_strikes());
    skills.use_skill("1,0");
    skills.use_skill("1,6");
    EXPECT_EQ(skills.sk_q(), "1,6");
    EXPECT_THAT(casts(), ElementsAre("5 0 1 [[0,1]]"));
    pass(0.7);
    EXPECT_THAT(casts(), ElementsAre("6 0 1 [[0,1]]"));
    EXPECT_EQ(skills.sk_q(), "");
}

TEST_F(SkillsTest, WhoFleesMeansNoSkillThatStillWaited) {
    auto casts_after = [this](auto wish) {
        pass(9);
        skills.use_skill("1,5");
        pass(0.3);
        wish();
        casts();
        pass(2.5);
        world.movement.joy = {};
        return casts().size();
    };
    EXPECT_EQ(casts_after([this] {
                  skills.use_skill("1,6");
                  pass(0.1);
                  world.movement.joy = {1, 0};
              }),
              1u)
        << "a step to the side; it needs nobody";
    EXPECT_EQ(casts_after([this] {
                  world.movement.joy = {1, 0};
                  pass(0.1);
                  skills.use_skill("1,6");
              }),
              1u)
        << "he pressed it while he ran";

    Actor& foe = puff(1, 18);
    world.targeting.set_target(&foe);
    auto casts_from = [&](float away, bool runs_first) {
        return casts_after([&] {
            world.movement.joy = {runs_first ? -1.f : 0.f, 0};
            pass(0.1);
            player().set_position({});
            skills.use_skill("1,0");
            runs_first ? pass(0.1) : world.movement.steered();
            world.movement.joy = {};
            foe.set_position({away, 0, 0});
        });
    };
    EXPECT_EQ(casts_from(26, false), 1u) << "it reaches him from there";
    EXPECT_EQ(casts_from(40, false), 0u) << "he isn't led back";
    EXPECT_EQ(casts_from(40, true), 1u) << "he pressed it while he ran";
}

TEST_F(SkillsTest, WhatWaitsForTheEndOfAStunIsCastWhenThatIsCured) {
    hear({{"t", "blow"}, {"blow", 2}, {"crow", 0}, {"id", 1}, {"age", 9}});
    skills.use_skill("1,5");
    pass(0.5);
    EXPECT_THAT(casts(), IsEmpty());
    hear({{"t", "blowCure"}, {"crow", 0}, {"id", 1}});
    pass(0.1);
    EXPECT_THAT(casts(), ElementsAre("5 0 1 [[0,1]]"));
}

TEST_F(SkillsTest, AnAnswerBeginsTheWait) {
    puff(1, 10);
    me["level"] = 3;
    skills.use_skill("1,0");
    pass(0.2);
    answer(0);
    EXPECT_EQ(skills.sk_pend(), "");
    EXPECT_NEAR(skills.cool_tot["1,0"], 2 + 6 * 1 / 3.0, 1e-9);
    EXPECT_NEAR(skills.cooldown["1,0"] - now(), 4.06, 1e-9);
    pass(2);
    skills.use_skill("1,0");
    EXPECT_EQ(last_said(), "หมัด: ยังไม่พร้อมใช้ (2.1 วินาที)");
    EXPECT_EQ(casts().size(), 1u);
}

TEST_F(SkillsTest, ARefusalFreesTheCharacter) {
    struct {
        int64_t code;
        Value skill;
        std::string said;
    } const table[] = {
        {7, {1, 0}, "หมัด: MP ไม่พอ"},
        {2, {0, 0}, "หมัด: สกิลยังไม่พร้อม (คูลดาวน์)"},
        {99, {1, 6}, "ยา: ใช้สกิลไม่ได้ (99)"},
        {-1, "?", "หมัด: ใช้สกิลไม่ได้ (-1)"},
    };
    puff(1, 10);
    for (const auto& row : table) {
        skills.use_skill("1,0");
        pass(0.1);
        answer(row.code, row.skill);
        EXPECT_EQ(last_said(), row.said);
        EXPECT_EQ(skills.sk_pend(), "");
        EXPECT_LE(skills.sk_lock_until, now() + (row.code == 2 ? 0.3 : 0));
        EXPECT_EQ(skills.cooldown["1,0"] > now(), row.code == 2);
        pass(5);
    }
    EXPECT_EQ(skills.sk_stat().fail, 4);
    EXPECT_EQ(skills.sk_stat().noans, 0);
}

TEST_F(SkillsTest, WithoutAnAnswerItGoesCloserNextTime) {
    Actor& foe = puff(1, 19);
    skills.use_skill("1,0");
    skills.use_skill("1,0");
    pass(1.7);
    EXPECT_TRUE(skills.holds_strikes());
    EXPECT_EQ(floated, "");
    pass(0.2);
    EXPECT_FALSE(skills.holds_strikes());
    EXPECT_EQ(floated, "M MISS");
    EXPECT_THAT(last_said(), HasSubstr("ไม่โดน"));
    EXPECT_EQ(casts().size(), 1u);

    answer(0);
    EXPECT_GT(skills.cooldown["1,0"], now()) << "the answer may still come";

    skills.cooldown.clear();
    pass(1);
    skills.use_skill("1,0");
    pass(2);
    EXPECT_EQ(casts().size(), 1u);
    EXPECT_LT(far(foe), 12.5f);
    pass(1);
    EXPECT_EQ(skills.sk_stat().noans, 2);
    EXPECT_EQ(last_said(), "") << "not again so soon";
    foe.kill();

    for (const char* key : {"1,0", "1,1"}) {  // at it, and around oneself
        pass(5);
        skills.cooldown.clear();
        Actor& last = puff(2, 10);
        skills.use_skill(key);
        pass(1);
        last.kill();
        pass(1);
        EXPECT_EQ(last_said(), "") << "a friend was quicker than " << key;
    }
    pass(5);
    skills.cooldown.clear();
    puff(3, 10);
    skills.use_skill("1,0");
    pass(1);
    world.actors.player->dead = true;
    pass(1);
    EXPECT_EQ(last_said(), "") << "the foe was quicker";
}

}  // namespace
}  // namespace velkor
