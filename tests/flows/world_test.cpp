#include "core/current_world.h"
#include "engine/net/dispatcher.h"
#include "engine/ui/text_field.h"
#include "hud/phone.h"
#include "player.h"
#include "world/actors.h"
#include "world/gates.h"
#include "world/world_map.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::HasSubstr;
using testing::Not;

struct WorldTest : Player {
    World* world() const { return app->now.shown(); }
    Vec3 place() const { return world() ? world()->actors.player->position() : Vec3{}; }

    Task<> start() {
        co_await hand.press("SELECT_CHARACTER_GAME_START");
        co_await wait_for(Screen::GAME);
    }
    Task<> enter(std::string account = "lom") {
        co_await sign_in_and_pick(account);
        co_await start();
    }
    static void push(Key key, bool pressed) {
        Ui::main().take_input({KeyPress{.key = key, .pressed = pressed}, now()});
    }
    static Task<> hold(Key key, double length) {
        push(key, true);
        co_await seconds(length);
        push(key, false);
    }
    // Where the account's first character will stand when it enters.
    void put(std::string_view account, const Value& map, const Value& place) {
        Record& character = gateway.accounts.find(account)->characters.front();
        character["map"] = map;
        character["pos"] = place;
    }
};

TEST_F(WorldTest, a_player_enters_and_walks) {
    play([](WorldTest& t) -> Task<> {
        co_await t.enter();
        co_await seconds(1);
        EXPECT_GE(t.world()->actors.pcs.all().size(), 2u);
        EXPECT_GE(t.world()->actors.crows.all().size(), 5u);
        EXPECT_TRUE(t.app->phone->minimap.view().picture) << "the land is on the map";
        Vec3 before = t.place();
        co_await hold(Key::W, 1);
        EXPECT_GT(distance(before, t.place()), 20);

        // But neither shortcuts nor the letters of a text steer anybody.
        before = t.place();
        Ui::main().take_input({KeyPress{.key = Key::S, .control = true}, now()});
        co_await seconds(1);
        EXPECT_LT(distance(before, t.place()), 1);
        push(Key::S, false);
        auto& field = t.app->screens.hud->add<TextField>();
        Ui::main().set_focus(&field);
        before = t.place();
        co_await hold(Key::W, 1);
        EXPECT_LT(distance(before, t.place()), 1);
    }(*this));
}

TEST_F(WorldTest, a_connection_that_breaks_while_the_map_is_loaded) {
    play([](WorldTest& t) -> Task<> {
        co_await t.sign_in_and_pick("lom");
        co_await t.hand.press("SELECT_CHARACTER_GAME_START");
        while (!t.app->now.world) {
            co_await next_frame();
        }
        t.gateway.player("lom")->line.close(1011, "");
        co_await t.wait_for(Screen::LOGIN);
        EXPECT_FALSE(t.app->now.world);
        co_await t.wait_for(Screen::GAME);
        EXPECT_TRUE(t.app->now.world) << "he is brought back, as from the game";
    }(*this));
}

TEST_F(WorldTest, after_a_tunnel_the_player_is_back_where_he_was) {
    play([](WorldTest& t) -> Task<> {
        co_await t.enter();
        co_await hold(Key::S, 2);
        co_await seconds(1);
        Vec3 before = t.place();
        Ref<World> old = t.world();
        t.gateway.player("lom")->line.close(1011, "");
        co_await t.wait_for(Screen::LOGIN);
        EXPECT_FALSE(old);
        co_await t.wait_for(Screen::GAME);
        EXPECT_LT(distance(before, t.place()), 5);
    }(*this));
}

TEST_F(WorldTest, what_happens_while_the_map_is_loaded_is_seen_later) {
    play([](WorldTest& t) -> Task<> {
        co_await t.sign_in_and_pick("lom");
        co_await t.hand.press("SELECT_CHARACTER_GAME_START");
        while (!t.app->now.world) {
            co_await next_frame();
        }
        Value fluff{{"t", "crow"}, {"gid", 99}, {"cid", {0, 1}}, {"hp", 9}, {"pos", {0, 0, -60}}};
        t.app->dispatcher.take(fluff);
        t.app->dispatcher.take({{"t", "gateout"}, {"map", {2, 0}}, {"pos", {0, 0, -800}}});
        EXPECT_FALSE(t.app->now.world->actors.crows.find(99));
        co_await t.wait_for(Screen::GAME);
        EXPECT_EQ(text(t.world()->tables.map_info, "id"), "village");
        EXPECT_TRUE(t.world()->actors.crows.find(99));

        // Back to life on another map, and within it.
        t.app->dispatcher.take({{"t", "resurrect"}, {"hp", 50}, {"map", {2, 0}}, {"pos", {0, 0, -800}}});
        EXPECT_FALSE(t.world());
        co_await t.wait_for(Screen::GAME);
        EXPECT_EQ(text(t.world()->tables.map_info, "id"), "forest");
        EXPECT_FALSE(t.world()->actors.crows.find(99));
        t.app->dispatcher.take({{"t", "gateout"}, {"map", {2, 0}}, {"pos", {40, 0, -700}}});
        EXPECT_LT(distance(t.place(), {40, t.place().y, 700}), 1);
    }(*this));
}

TEST_F(WorldTest, through_a_gate_and_back) {
    put("lom", {1, 0}, {900, 20, 925});
    play([](WorldTest& t) -> Task<> {
        co_await t.enter();
        for (std::string map : {"forest", "village"}) {
            Key ahead = map == "forest" ? Key::W : Key::S;
            co_await seconds(1);
            push(ahead, true);
            std::optional<Value> gate = co_await within(t.world()->signals.gate_enter, 10);
            push(ahead, false);
            if (!gate) {
                ADD_FAILURE() << "no gate at " << value_text(t.world()->map.v2g(t.place()))
                              << (t.world()->actors.dead() ? ", dead" : "");
                co_return;
            }
            t.world()->gates.gate_go(integer(*gate, "id"), 0);
            co_await t.wait_for(Screen::LOADING);
            co_await t.wait_for(Screen::GAME);
            EXPECT_EQ(text(t.world()->tables.map_info, "id"), map);
        }
    }(*this));
}

// It is shown in place of one that this app doesn't have, and the server hears of no step.
TEST_F(WorldTest, another_map_stands_in_for_an_unknown_one) {
    play([](WorldTest& t) -> Task<> {
        co_await t.enter();
        std::string sent;
        net().test_sink = [&](const Value& command) { sent += write_json(command); };
        t.gateway.player("lom")->say({{"t", "gateout"}, {"map", {99, 1}}, {"pos", {5000, 0, 0}}});
        co_await t.wait_for(Screen::LOADING);
        co_await t.wait_for(Screen::GAME);
        EXPECT_FALSE(t.world()->tables.move_ok);
        EXPECT_LT(length(t.place()), 500);
        sent.clear();
        co_await hold(Key::W, 1);
        EXPECT_THAT(sent, Not(HasSubstr("move")));
        net().test_sink = nullptr;
    }(*this));
}

}  // namespace
}  // namespace velkor
