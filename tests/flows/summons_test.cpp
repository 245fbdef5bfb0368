#include "gateway/characters.h"
#include "player.h"
#include "world/actors.h"

namespace velkor {
namespace {

struct SummonsFlow : Player {
    // The creature that was called by the own character.
    Actor* own() const {
        for (Actor* summon : world().actors.summons.all()) {
            if (integer(summon->info, "owner") == world().actors.player->id) {
                return summon;
            }
        }
        return nullptr;
    }
};

TEST_F(SummonsFlow, a_hired_creature_comes_along_and_fights) {
    gateway::record_in(character(), "kept")["hired"] = {9, 2};
    stand_on_meadow();
    play([](SummonsFlow& t) -> Task<> {
        co_await t.enter();
        for (double end = now() + 10; !t.own() && now() < end;) {
            co_await next_frame();
        }
        EXPECT_TRUE(t.own());
        EXPECT_GT(t.world().actors.summons.all().size(), 0u);
        co_await t.fight_until([&t] { return t.own() && t.own()->cur_anim.starts_with("#att"); });
    }(*this));
}

}  // namespace
}  // namespace velkor
