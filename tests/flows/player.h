// A player with a finger: the whole client without a display, and the practice gateway at the other end of its sockets.
//
//     TEST_F(Lobby, ...) {
//         play([](Player& p) -> Task<> {
//             co_await p.sign_in("lom");
//             co_await p.hand.see("เลือกแชนแนล");
//         }(*this));
//     }
#pragma once

#include "../tools/gateway/caller.h"
#include "app/app.h"
#include "core/current_world.h"
#include "engine/app/app.h"
#include "engine/base/workers.h"
#include "engine/render/graphics.h"
#include "engine/tree/tree.h"
#include "engine/ui/hand.h"
#include "engine/ui/ui.h"
#include "lobby/lobby_ui.h"
#include "lobby/screens.h"
#include "play/help/notice_board.h"
#include "service/net.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/combat.h"
#include "world/targeting.h"
#include "world/world.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace velkor {

struct Player : testing::Test {
    gateway::TestGateway gateway;
    engine::App program{{.packaged = {PACKAGED, BUILT_ASSETS},
                         .user_folder = gateway::fresh_folder("player").path("home"),
                         .headless = true}};
    Hand hand{[](InputEvent::What what) { Ui::main().take_input({std::move(what), now()}); }};
    App* app = nullptr;

    Player() {
        setenv("VK_HOST", gateway.address().c_str(), 1);
        setenv("VK_WEB", gateway.address().c_str(), 1);
        hand.failed.connect([](const std::string& why) { ADD_FAILURE() << why; });
        EXPECT_TRUE(program.open());
        app = &Tree::main().root().add<App>(program);
        app->start();
        app->part<NoticeBoard>().asked = true;  // this player knows them
    }

    // Runs until the flow is over.
    void play(Task<> story) {
        bool over = false;
        Life life;
        life.start([](Task<> told, bool& done) -> Task<> {
            co_await told;
            done = true;
        }(std::move(story), over));
        // Half an hour of the game's time: a busy machine may take many times as long.
        for (int left = 108'000; !over && !HasFailure(); frame()) {
            ASSERT_GT(--left, 0) << "it never ends; on the screen:\n" << Hand::screen_text();
        }
    }

    // ---- what players do again and again
    // In place of what stands there.
    Task<> write(std::string field, std::string text) {
        co_await hand.press(field);
        Ui::main().take_input({KeyPress{.key = Key::A, .control = true}, now()});
        Ui::main().take_input({KeyPress{.key = Key::A, .pressed = false}, now()});
        Ui::main().take_input({TypedText{text}, now()});
    }
    Task<> sign_in(std::string account, std::string password = "") {
        co_await write("LOGIN_EDIT_ID", account);
        co_await write("LOGIN_EDIT_PW", password.empty() ? account.substr(0, 3) : password);
        co_await hand.press("LOGIN_PAGE_OK");
    }
    Task<> sign_in_and_pick(std::string account) {
        co_await sign_in(account);
        co_await wait_for(Screen::SRV);
        co_await hand.press("SELECT_CHANNEL_CONNECT");
        co_await wait_for(Screen::CHARS);
    }
    Task<> wait_for(Screen screen) {
        for (double end = now() + 600; app->screens.shown() != screen; co_await next_frame()) {
            if (now() > end || hand.has_failed()) {
                ADD_FAILURE() << "page " << int(screen) << " never came: " << app->screens.status();
                co_return;
            }
        }
    }
    // Presses whatever leads into the game, until the player is told this.
    Task<> go_on_until(std::string told) {
        Screen pressed = Screen::LOGIN;
        for (double end = now() + 60; app->screens.status().find(told) == std::string::npos; co_await next_frame()) {
            if (now() > end || hand.has_failed()) {
                ADD_FAILURE() << "nobody said " << told << ", but " << app->screens.status();
                co_return;
            }
            Screen page = app->screens.shown();
            if (page != std::exchange(pressed, page)) {
                co_await hand.press(page == Screen::SRV ? "SELECT_CHANNEL_CONNECT" : "SELECT_CHARACTER_GAME_START");
            }
        }
    }

    // ---- in the world, with the first character of "lom"
    Record& character() { return gateway.accounts.find("lom")->characters.front(); }
    // Where it will be when it enters, in the server's coordinates.
    void stand_in_village(const Value& place) {
        character()["map"] = {1, 0};
        character()["pos"] = place;
    }
    // Among balls of fluff, which are too sleepy to begin a fight.
    void stand_on_meadow() { stand_in_village({590, 0, -60}); }

    World& world() const { return *app->now.world; }
    Task<> enter() {
        co_await sign_in_and_pick("lom");
        co_await hand.press("SELECT_CHARACTER_GAME_START");
        co_await wait_for(Screen::GAME);
        co_await seconds(1);
    }
    Task<> tap(Vec2 pixel) {
        for (Touch::Phase phase : {Touch::PRESS, Touch::RELEASE}) {
            Ui::main().take_input({Touch{.phase = phase, .position = pixel}, now()});
            co_await next_frame();
        }
    }
    // Turns to somebody and touches him. Nobody does so at once where a window has just closed.
    Task<> tap_on(Ref<Actor> actor) {
        co_await seconds(0.8);  // what a test closes by a call takes taps away, as if another player had
        Vec3 way = actor->position() - world().actors.player->position();
        world().camera.cam_yaw = std::atan2(-way.x, -way.z);
        co_await frames(2);
        Vec3 chest = actor->position() + Vec3{0, actor->height * 0.6f, 0};
        co_await tap(world().camera.project(chest).value_or(Vec2{}));
    }
    // Whoever is nearest, and then the next.
    Task<> fight_until(std::function<bool()> done) {
        for (double end = now() + 90; !done() && now() < end; co_await seconds(0.2)) {
            if (!world().targeting.auto_attack) {
                world().combat.target_nearest();
            }
        }
        EXPECT_TRUE(done()) << Hand::screen_text();
    }

protected:
    virtual void frame() {
        constexpr double LENGTH = 1.0 / 60;
        step_clock(LENGTH);
        poll_net();
        // Frames are faster than the workers, and players would see what they ask for.
        finish_background_work();
        Timers::main().run();
        Tree::main().update(LENGTH);
        Ui::main().lay_out();
        prepare_graphics();
        Tree::main().end_frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
};

// For what has to outlive a gap in the line, be the server one that tells who comes back all of it again, or nothing.
//
//     struct Wars : PlayerWithGaps { ... };
//     INSTANTIATE_TEST_SUITE_P(Server, Wars, SERVERS, server_name);
struct PlayerWithGaps : Player, testing::WithParamInterface<bool> {
    PlayerWithGaps() { gateway.trouble.untold = GetParam(); }
    Task<> lose_line() {
        gateway.player("lom")->line.close(1011, "");
        co_await wait_for(Screen::LOGIN);
        co_await wait_for(Screen::GAME);
        co_await seconds(3);
    }
};
inline const auto SERVERS = testing::Bool();
inline std::string server_name(const testing::TestParamInfo<bool>& info) { return info.param ? "untold" : "told"; }

}  // namespace velkor
