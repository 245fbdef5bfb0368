// The whole game with a window open, on a screen that is drawn like a player's.
//
//     WindowScreen& screen = WindowScreen::fresh();
//     screen.say({{"t", "rankRow"}, {"fb", 0}});            // as the server would
//     screen.app.hud_actions.open("RANK");
//     screen.show();                                        // one frame
#pragma once

#include "app/app.h"
#include "core/own_character.h"
#include "engine/app/app.h"
#include "engine/tree/tree.h"
#include "engine/ui/ui.h"
#include "hud/hud_actions.h"
#include "lobby/screens.h"
#include "service/net.h"
#include "windows/win_layer.h"

#include <benchmark/benchmark.h>

namespace velkor {

class WindowScreen {
public:
    // In the game, with all windows closed. What the server has said stays.
    static WindowScreen& fresh() {
        static WindowScreen screen;
        screen.app.winl.close();
        screen.show();
        return screen;
    }

    void say(const Value& message) { app.dispatcher.take(message); }
    void show() { _program.step(); }
    void draw(bool wanted) { _program.draw_unseen(wanted); }

private:
    WindowScreen() {
        _program.open();
        _program.draw_unseen(true);
        app.start();
        app.own_character.arrived.disconnect_all();  // no world is entered
        app.screens.show(Screen::GAME);
        net().test_sink = [](const Value&) {};
    }

    engine::App _program{{.packaged = {PACKAGED, BUILT_ASSETS}, .user_folder = "/tmp/window_bench", .headless = true}};

public:
    App& app = Tree::main().root().add<App>(_program);
};

// From the press that opens a window to its finished frame. `frame_without_window` has to be taken off.
inline void measure_opening(benchmark::State& state, WindowScreen& screen, std::string_view key) {
    for (auto _ : state) {
        state.PauseTiming();
        screen.app.winl.close();
        screen.show();
        state.ResumeTiming();
        screen.app.hud_actions.open(key);
        screen.show();
    }
}

// The open window is made anew, as it is after messages of the server, up to twice a second.
inline void measure_following(benchmark::State& state, WindowScreen& screen) {
    for (auto _ : state) {
        screen.app.winl.redraw();
        screen.show();
    }
}

}  // namespace velkor
