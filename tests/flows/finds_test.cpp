#include "app_core/own_character.h"
#include "player.h"
#include "world/world.h"

namespace velkor {
namespace {

// On the meadow, where sleepy balls of fluff leave coins and fluff behind.
struct FindsTest : Player {
    FindsTest() {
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
    Task<> fight_until_something_drops() {
        for (double end = now() + 90; world().drops.drops.empty() && now() < end; co_await seconds(0.2)) {
            if (!world().targeting.auto_attack) {
                world().combat.target_nearest();
            }
        }
        world().targeting.set_target(nullptr);
        EXPECT_FALSE(world().drops.drops.empty());
    }
    // What the server says that somebody got.
    Task<> wait_for_a_find() {
        for (double end = now() + 15; finds == 0 && now() < end; co_await next_frame()) {
        }
        EXPECT_GT(finds, 0);
    }
    void count_finds() {
        finds = 0;
        net().ev.connect(
            listening, [this](const Value& m) { finds += text(m, "t") == "pickItem" || text(m, "t") == "pickMoney"; });
    }

    int finds = 0;
    Life listening;
};

TEST_F(FindsTest, the_pet_brings_what_a_monster_leaves) {
    play([](FindsTest& t) -> Task<> {
        co_await t.enter();
        EXPECT_FALSE(t.world().pets.my_pet.empty());
        t.count_finds();
        co_await t.fight_until_something_drops();
        co_await t.wait_for_a_find();
    }(*this));
}

TEST_F(FindsTest, without_a_pet_one_bends_down) {
    character()["petOut"] = false;
    play([](FindsTest& t) -> Task<> {
        co_await t.enter();
        EXPECT_TRUE(t.world().pets.my_pet.empty());
        t.count_finds();
        co_await t.fight_until_something_drops();
        co_await seconds(2);
        EXPECT_EQ(t.finds, 0);
        t.world().drops.pick_all();
        co_await t.wait_for_a_find();
    }(*this));
}

}  // namespace
}  // namespace velkor
