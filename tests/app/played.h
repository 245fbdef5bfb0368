// The game as it is when somebody plays, without a server: a test says what one would, and reads what the player is
// told.
#pragma once

#include "../engine/files/temporary_folder.h"
#include "app/app.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/app/app.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/tree/tree.h"
#include "engine/ui/button.h"
#include "engine/ui/hand.h"
#include "engine/ui/ui.h"
#include "lobby/screens.h"
#include "service/net.h"
#include "windows/win_layer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <utility>
#include <vector>

namespace velkor {

struct Played : testing::Test {
    engine::App program{
        {.packaged = {PACKAGED, BUILT_ASSETS}, .user_folder = fresh_folder("played").path("home"), .headless = true}};
    App& app = Tree::main().root().add<App>(program);
    std::vector<std::string> lines;  // in the chat
    std::vector<Value> sent;

    Played() {
        Ui::main().resize({1600, 720});
        app.start();
        app.own_character.arrived.disconnect_all();  // no world is entered
        app.screens.show(Screen::GAME);
        app.now.in_world = true;
        app.notices.sys_line.connect(_life, [this](const std::string& line) { lines.push_back(line); });
        net().test_sink = [this](const Value& command) { sent.push_back(command); };
        Ui::main().lay_out();
        Tree::main().end_frame();
    }
    ~Played() { net().test_sink = nullptr; }

    void take(std::string_view message) {
        std::optional<Value> m = parse_json(message);
        ASSERT_TRUE(m) << message;
        app.dispatcher.take(*m);
    }
    // The same, and what shows has followed.
    void tell(std::string_view message) {
        take(message);
        wait(TO_FOLLOW);
    }
    static constexpr double TO_FOLLOW = 0.6;
    // What was sent since the last time, without what the game asks for by itself now and then: the scores of the war,
    // and who looks for a party.
    std::vector<std::string> take_sent() {
        std::vector<std::string> all;
        for (const Value& command : std::exchange(sent, {})) {
            if (text(command, "kind") != "war" && text(command, "kind") != "party") {
                all.push_back(write_json(command));
            }
        }
        return all;
    }
    // As it does by itself.
    void lose_line() const {
        net().ended();
        app.now.left();
    }
    static std::string screen() { return Hand::screen_text(); }
    bool is_open(std::string_view window) const { return app.winl.cur() && app.winl.cur()->name() == window; }
    static void wait(double seconds) {
        for (double end = now() + seconds; now() < end;) {
            step_clock(1.0 / 60);
            Timers::main().run();
            Ui::main().lay_out();
            Tree::main().end_frame();
        }
    }
    // The same, and everybody in the world moves.
    static void pass(double seconds) {
        for (double end = now() + seconds; now() < end;) {
            Tree::main().update(1.0 / 60);
            wait(1.0 / 60);
        }
    }
    // What has this text or name.
    static void press(std::string_view what) {
        Ui::main().lay_out();
        auto* button = dynamic_cast<Button*>(Hand::find(what));
        ASSERT_TRUE(button) << what << " isn't there:\n" << Hand::screen_text();
        button->press();
        wait(0.05);
    }
    // The same with a finger, and before he can have seen it.
    void touch(std::string_view what) const {
        Ui::main().lay_out();
        Control* there = Hand::find(what);
        ASSERT_TRUE(there) << what << " isn't there:\n" << Hand::screen_text();
        Vec2 place = there->screen_rect().centre();
        for (Touch::Phase phase : {Touch::PRESS, Touch::RELEASE}) {
            Ui::main().take_input({Touch{.phase = phase, .position = place}, now()});
        }
        app.winl.tick();
        wait(0.05);
    }
    std::string toast() const {
        return std::string(static_cast<Control*>(Ui::main().root().find("toast"))->shown_text());
    }
    std::vector<std::string> take_lines() { return std::exchange(lines, {}); }

private:
    Life _life;
};

}  // namespace velkor
