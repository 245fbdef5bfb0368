#include "core/own_character.h"
#include "gateway/characters.h"
#include "gateway/world/ills.h"
#include "gateway/world/monster.h"
#include "gateway/world/world.h"
#include "hud/damage_meter.h"
#include "hud/hud_actions.h"
#include "player.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/combat.h"
#include "world/holsters.h"
#include "world/movement.h"
#include "world/skills.h"
#include "world/targeting.h"
#include "world/world_map.h"

namespace velkor {
namespace {

struct FightsTest : Player {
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
    stand_on_meadow();
    play([](FightsTest& t) -> Task<> {
        co_await t.enter();
        Life life;
        int killed = 0, hits = 0;
        t.world().signals.killed.connect(life, [&](Actor&) { ++killed; });
        t.world().signals.floated.connect(life,
                                          [&](Vec3, const Floating& what) { hits += what.kind == FloatKind::OUT; });
        std::string skill = t.blow();
        const Skills& skills = t.world().skills;
        // Others fight here too, so one death may not be ours.
        co_await t.fight_until([&] {
            if (t.world().skills.cooldown[skill] < now()) {
                t.world().skills.use_skill(skill);
            }
            return killed > 0 && hits > 1 && skills.sk_stat().ok > 0;
        });
        EXPECT_LE(skills.sk_stat().noans, killed) << "only for a target that died meanwhile there is no answer";
        std::string counted = t.app->part<DamageMeter>().text();
        EXPECT_EQ(counted.find("ดาเมจรวม  0\n"), std::string::npos) << counted;
    }(*this));
}

TEST_F(FightsTest, a_stunned_character_obeys_as_soon_as_it_can) {
    stand_on_meadow();
    play([](FightsTest& t) -> Task<> {
        co_await t.enter();
        Movement& movement = t.world().movement;
        gateway::Hero& hero = *t.gateway.world().hero(t.app->own_character.name());
        const gateway::Creature& foe = *hero.area->near<gateway::Monster>(hero.place, 900).front();
        const Value stump{0, 8};
        for (gateway::leave_ill(hero, foe, stump); now() >= hero.stunned_until;) {
            co_await seconds(0.6);  // it pushed him instead
            gateway::leave_ill(hero, foe, stump);
        }
        for (double end = now() + 5; !movement.held() && now() < end;) {
            co_await next_frame();
        }
        const Vec3 here = t.world().actors.player->position();
        movement.joy = {0, -1};
        co_await seconds(0.3);
        EXPECT_EQ(t.world().actors.player->position(), here);
        co_await seconds(2);
        movement.joy = {};
        co_await seconds(1);
        Vec3 there = t.world().actors.player->position();
        EXPECT_GT(distance(there, here), 20);
        EXPECT_LT(distance(gateway::place_in(t.world().map.v2g(there)), hero.place), 5) << "the server agrees";
    }(*this));
}

TEST_F(FightsTest, one_press_from_the_saddle_is_enough) {
    gateway::record_in(character(), "puton")["13"] = {703, 658};
    stand_on_meadow();
    play([](FightsTest& t) -> Task<> {
        co_await t.enter();
        World& world = t.world();
        auto until = [](auto done) -> Task<> {
            for (double end = now() + 20; !done() && now() < end;) {
                co_await next_frame();
            }
            EXPECT_TRUE(done());
        };
        co_await t.hand.press("รถ");
        co_await until([&] { return world.actors.riding(); });
        world.targeting.set_target(world.targeting.nearest_mob(300));
        world.skills.use_skill(t.blow());
        co_await until([&] { return world.skills.sk_stat().ok > 0; });
        EXPECT_EQ(world.skills.sk_stat().noans, 0);
        EXPECT_FALSE(world.actors.riding());
        EXPECT_FALSE(world.holsters.at_peace(*world.actors.player));
    }(*this));
}

TEST_F(FightsTest, the_own_character_dies_behind_a_window_and_gets_up) {
    character()["hp"] = {1, 100};
    stand_in_village({800, 7.3, -120});  // the roosters there are hot-headed
    play([](FightsTest& t) -> Task<> {
        co_await t.enter();
        t.world().combat.target_nearest();
        t.app->hud_actions.open("MENU_INVENTORY_BUTTON");
        co_await t.fight_until([&] { return t.world().actors.dead(); });
        co_await t.hand.press("ฟื้นที่จุดเกิด");
        EXPECT_TRUE(t.app->winl.cur()) << "what the player was doing stays";
        co_await seconds(2);
        EXPECT_FALSE(t.world().actors.dead());
        EXPECT_LT(length(t.world().actors.player->position()), 200) << "where the map begins";
    }(*this));
}

}  // namespace
}  // namespace velkor
