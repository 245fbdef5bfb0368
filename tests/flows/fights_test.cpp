#include "app_core/own_character.h"
#include "player.h"
#include "world/world.h"

namespace velkor {
namespace {

// Among the sleepy balls of fluff on the meadow.
struct FightsTest : Player {
    FightsTest() {
        character()["map"] = {1, 0};
        character()["pos"] = {590, 0, -60};
    }
    Record& character() { return gateway.accounts.find("lom")->characters.front(); }
    World& world() const { return *app->now.world; }

    Task<> enter() {
        co_await sign_in_and_pick("lom");
        co_await hand.press("SELECT_CHARACTER_GAME_START");
        co_await wait_for(Screen::GAME);
        co_await seconds(1);
    }
    // The first that hurts one foe.
    std::string blow() const {
        for (const auto& [key, level] : app->own_character.learned) {
            SkillInfo skill(world().tables.skill_tab, key, as_integer(level));
            if (skill.hostile() && !skill.passive && skill.aim == SkillInfo::ONE) {
                return key;
            }
        }
        return {};
    }
};

TEST_F(FightsTest, blows_and_skills_end_a_monster) {
    play([](FightsTest& t) -> Task<> {
        co_await t.enter();
        Life life;
        int killed = 0, hits = 0;
        t.world().signals.killed.connect(life, [&](Actor&) { ++killed; });
        t.world().signals.floated.connect(
            life, [&](Vec3, const std::string&, FloatKind kind) { hits += kind == FloatKind::OUT; });
        std::string skill = t.blow();
        const Skills& skills = t.world().skills;
        // Others fight here too, so one death may not be ours.
        auto done = [&] { return killed > 0 && hits > 1 && skills.sk_stat().ok > 0; };
        for (double end = now() + 60; !done() && now() < end; co_await seconds(0.5)) {
            if (!t.world().targeting.auto_attack) {
                t.world().combat.target_nearest();
            }
            if (t.world().skills.cooldown[skill] < now()) {
                t.world().skills.use_skill(skill);
            }
        }
        EXPECT_GT(killed, 0);
        EXPECT_GT(hits, 1);
        EXPECT_GT(skills.sk_stat().ok, 0);
        EXPECT_EQ(skills.sk_stat().noans, 0);
    }(*this));
}

TEST_F(FightsTest, the_own_character_dies_and_gets_up) {
    character()["hp"] = {1, 100};
    character()["pos"] = {800, 7.3, -120};  // the roosters there are hot-headed
    play([](FightsTest& t) -> Task<> {
        co_await t.enter();
        for (double end = now() + 60; !t.world().actors.dead() && now() < end; co_await seconds(0.5)) {
            if (!t.world().targeting.auto_attack) {
                t.world().combat.target_nearest();
            }
        }
        EXPECT_TRUE(t.world().actors.dead());
        co_await seconds(2);
        EXPECT_TRUE(t.world().actors.dead());
        co_await t.hand.press("ฟื้นที่จุดเกิด");
        co_await seconds(2);
        EXPECT_FALSE(t.world().actors.dead());
        EXPECT_LT(length(t.world().actors.player->position()), 200) << "where the map begins";
    }(*this));
}

}  // namespace
}  // namespace velkor
