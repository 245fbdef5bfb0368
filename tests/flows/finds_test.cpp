/*
 * Has a character fight near the meadow until a monster leaves something, then checks who picks it
 * up. Messages that tell of a find raise a counter, which both tests read. With a pet out the
 * counter must rise by itself; without one it must stay at zero until everything is picked up by
 * hand. Counting begins before the fight, so that no early find is missed.
 */
#include "player.h"
#include "world/drops.h"
#include "world/pets.h"
#include "world/targeting.h"

namespace velkor {
namespace {

struct FindsTest : Player {
    FindsTest() { stand_on_meadow(); }

    Task<> fight_until_something_drops() {
        co_await fight_until([this] { return !world().drops.drops.empty(); });
        world().targeting.set_target(nullptr);
    }
    // What the server says that somebody got.
    Task<> wait_for_a_find() {
        // Gives up after 15 seconds, so a missing find fails the check below instead of hanging
        // the test.
        for (double end = now() + 15; finds == 0 && now() < end; co_await next_frame()) {
        }
        EXPECT_GT(finds, 0);
    }
    void count_finds() {
        finds = 0;
        net().ev.connect(listening, [this](const Value& m) {
            std::string_view type = text(m, "t");
            finds += type == "pickItem" || type == "pickMoney" || type == "qfact";
        });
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
        // A find by now would also let the wait below end at once, and picking up by hand would go
        // untested.
        EXPECT_EQ(t.finds, 0);
        t.world().drops.pick_all();
        co_await t.wait_for_a_find();
    }(*this));
}

}  // namespace
}  // namespace velkor
