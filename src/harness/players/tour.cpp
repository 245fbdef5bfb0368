#include "harness/players/tour.h"

#include "app/app.h"
#include "core/current_world.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/ui/hand.h"
#include "harness/snap.h"
#include "lobby/screens.h"
#include "world/movement.h"
#include "world/world.h"
#include "world/world_map.h"

namespace velkor {
namespace {

struct Guide {
    App& app;
    Hand hand{[this](InputEvent::What what) { app.program.window().push(std::move(what)); }};

    // The page, as soon as it is another one than `before`.
    Task<Screen> next_page(Screen before) {
        // Of the machine's own time: the program's runs ahead of the workers, which check what was downloaded.
        constexpr double PATIENCE = 30;
        for (double end = real_now() + PATIENCE; app.screens.shown() == before && real_now() < end;) {
            co_await next_frame();
        }
        co_return app.screens.shown();
    }

    Task<> picture(std::string name, int after_frames = 60) {
        co_await snap(app.program, "tour_" + name, after_frames);
    }

    // To a place of the scene; from far away it may take a while.
    Task<> walk_to(float x, float z) {
        constexpr double LONGEST = 60;
        World* world = app.now.shown();
        if (!world) {
            co_return;
        }
        Vec3 place{x, world->map.ground_y(x, z, 0).value_or(0), z};
        world->movement.walk_to(place);
        for (double end = now() + LONGEST; now() < end && app.now.shown() && !app.now.world->movement.path().empty();) {
            co_await next_frame();
        }
    }
};

// In place of what the field holds.
Task<> write(Hand& hand, std::string field, std::string text) {
    co_await hand.press(field);
    engine::App::main().window().push(KeyPress{.key = Key::A, .control = true});
    engine::App::main().window().push(TypedText{text});
}

}  // namespace

Task<> sign_in(Hand& hand, std::string account) {
    std::vector<std::string> parts = split(account, ":");
    parts.resize(2);
    co_await write(hand, "LOGIN_EDIT_ID", parts[0]);
    co_await write(hand, "LOGIN_EDIT_PW", parts[1]);
    co_await hand.press("LOGIN_PAGE_OK");
}

Task<> tour(App& app, std::string account) {
    Guide guide{app};
    if (co_await guide.next_page(Screen::UPDATE) == Screen::UPDATE) {
        log_info("The tour got stuck before the sign-in page:\n" + Hand::screen_text());
        app.program.quit(1);
        co_return;
    }
    co_await guide.picture("1_sign_in");
    // New code for the next start, or a newer app.
    if (std::string later = "ภายหลัง"; contains(Hand::screen_text(), later)) {
        co_await guide.hand.press(later);
    }
    if (account.empty()) {
        app.program.quit();
        co_return;
    }
    co_await sign_in(guide.hand, account);
    Screen page = co_await guide.next_page(Screen::LOGIN);
    if (page == Screen::SRV) {
        co_await guide.picture("2_channels");
        co_await guide.hand.press("SELECT_CHANNEL_CONNECT");
        page = co_await guide.next_page(Screen::SRV);
    }
    if (page == Screen::CHARS) {
        co_await guide.picture("3_characters");
        co_await guide.hand.press("SELECT_CHARACTER_GAME_START");
        page = co_await guide.next_page(Screen::CHARS);
    }
    co_await guide.picture("4_on_the_way", 10);
    page = co_await guide.next_page(Screen::LOADING);
    bool arrived = page == Screen::GAME;
    if (arrived) {
        co_await guide.picture("5_arrived", 150);
        co_await guide.walk_to(20, 40);
        co_await guide.picture("6_on_the_square");
        co_await guide.walk_to(-415, -30);
        co_await guide.picture("7_on_the_bridge");
    }
    log_info(arrived ? "The tour went all the way." : "The tour got stuck: " + app.screens.status());
    app.program.quit(arrived ? 0 : 1);
}

}  // namespace velkor
