#include "app/app.h"
#include "core/own_character.h"
#include "core/revive.h"
#include "engine/base/value.h"
#include "engine/net/dispatcher.h"
#include "harness/shot_test.h"
#include "harness/snap.h"
#include "hud/hud_actions.h"
#include "lobby/screens.h"
#include "windows/win_layer.h"

namespace velkor {

Task<> revive_scene(App& app, std::string) {
    app.screens.show(Screen::GAME);
    app.own_character.write({{"hp", {1240, 1500}}});
    app.hud_actions.open("MENU_INVENTORY_BUTTON");
    co_await settle(60);
    app.own_character.suffer(430);
    co_await snap(app.program, "revive_struck", 3);
    co_await snap(app.program, "revive_wounded", 60);
    app.revive.die();
    co_await snap(app.program, "revive_above_window", 60);
    app.revive.hide();
    app.winl.close();
    app.revive.die();
    co_await snap(app.program, "revive");

    constexpr int AT_THE_START = 1, BY_A_FRIEND = 8, BY_ITSELF = 16;
    app.dispatcher.take({{"t", "resState"}, {"state", BY_ITSELF}, {"time", 30}});
    co_await snap(app.program, "revive_wait", 180);
    app.dispatcher.take({{"t", "resState"}, {"state", AT_THE_START + BY_A_FRIEND + BY_ITSELF}, {"time", 60}});
    app.dispatcher.take({{"t", "resFb"}, {"type", 4}, {"result", 3}});
    co_await snap(app.program, "revive_refused", 60);
}

}  // namespace velkor
