#include "play/bot/bot.h"
#include "core/own_character.h"
#include "player.h"
#include "world/actors.h"

namespace velkor {
namespace {

struct BotFlowTest : Player {
    Bot& bot() const { return app->part<Bot>(); }

    Task<> leave_it_alone_until(std::function<bool()> done) {
        for (double end = now() + 240; !done() && now() < end; co_await seconds(0.2)) {
        }
        EXPECT_TRUE(done()) << bot().run_text() << ", " << bot().status();
    }
};

TEST_F(BotFlowTest, hunts_and_picks_up_what_falls) {
    character()["petOut"] = false;
    stand_on_meadow();
    play([](BotFlowTest& t) -> Task<> {
        co_await t.enter();
        int finds = 0;
        Life life;
        net().ev.connect(life,
                         [&](const Value& m) { finds += text(m, "t") == "pickItem" || text(m, "t") == "pickMoney"; });
        t.bot().toggle_run(true);
        co_await t.leave_it_alone_until([&] { return t.bot().kills() > 2 && finds > 0; });
    }(*this));
}

TEST_F(BotFlowTest, dies_gets_up_and_goes_back_to_work) {
    character()["hp"] = {1, 100};
    stand_in_village({800, 7.3, -120});  // the roosters there are hot-headed
    play([](BotFlowTest& t) -> Task<> {
        co_await t.enter();
        t.bot().s.pot[0].on = false;
        t.bot().toggle_run(true);
        co_await t.leave_it_alone_until([&] { return t.world().actors.dead(); });
        co_await t.leave_it_alone_until([&] { return !t.world().actors.dead(); });
        EXPECT_GT(flat(t.world().actors.player->position(), t.bot().anchor()), 400);
        co_await t.leave_it_alone_until(
            [&] { return flat(t.world().actors.player->position(), t.bot().anchor()) < 150; });
        EXPECT_TRUE(t.bot().on());
    }(*this));
}

// Whoever gets up on another map has a longer way.
TEST_F(BotFlowTest, goes_back_to_the_map_where_it_hunted) {
    character()["map"] = {2, 0};
    character()["pos"] = {0, 0, -780};
    play([](BotFlowTest& t) -> Task<> {
        co_await t.enter();
        t.bot().s.hunt = false;
        t.bot().toggle_run(true);
        t.world().actors.player->kill();
        co_await seconds(1);
        net().send({{"c", "invUse"}, {"kind", "recall"}, {"x", 5}, {"y", 0}});  // a kite that flies home
        co_await t.leave_it_alone_until([&] { return t.app->now.shown() && t.bot().map_key() == "1,0"; });
        EXPECT_TRUE(t.bot().on());
        co_await t.leave_it_alone_until([&] { return t.app->now.shown() && t.bot().map_key() == "2,0"; });
        co_await t.leave_it_alone_until(
            [&] { return t.app->now.shown() && flat(t.world().actors.player->position(), t.bot().anchor()) < 41; });
        co_await seconds(2);
        EXPECT_TRUE(t.bot().on());
    }(*this));
}

}  // namespace
}  // namespace velkor
