// The system takes the screen away in the middle of everything, and gives it back: for a moment, for a long sleep, with
// and without a network. The player finds the game where he left it.
#include "app_core/session.h"
#include "engine/base/text.h"
#include "extensions/bot/bot.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "player.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

struct Interruptions : Player {
    Interruptions() {
        program.set_pace(1000);
        stand_on_meadow();
    }
    // All that a phone's main loop does.
    void frame() override {
        program.step();
        finish_background_work();
    }

    void signal(Signal what) { program.window().push(what); }
    void cut_line() {
        if (gateway::Player* player = gateway.player("lom")) {
            player->line.close(1011);
        }
    }

    // ---- places to be interrupted at
    Task<> write_name() { co_await write("LOGIN_EDIT_ID", "lom"); }
    Task<> wait_in_queue() {
        co_await sign_in("lom+queue=400");
        co_await hand.see("ออกจากคิว");
    }
    Task<> choose() { co_await sign_in_and_pick("lom"); }
    Task<> create() {
        co_await sign_in_and_pick("lom");
        co_await hand.press("SELECT_CHARACTER_NEW");
        co_await wait_for(Screen::CREATE);
        co_await write("CREATE_CHAR_NAME_EDIT_TEXT", "มะลิ");
    }
    Task<> begin_loading() {
        co_await sign_in_and_pick("lom");
        co_await hand.press("SELECT_CHARACTER_GAME_START");
        co_await wait_for(Screen::LOADING);
    }
    Task<> go_through_gate() {
        co_await enter();
        app->dispatcher.take({{"t", "gateout"}, {"map", {2, 0}}, {"pos", {0, 0, -800}}});
        co_await wait_for(Screen::LOADING);
    }
    Task<> fight() {
        co_await enter();
        world().combat.target_nearest();
        world().targeting.auto_attack = true;
    }
    Task<> open_window() {
        co_await enter();
        app->hud_actions.open("MENU_INVENTORY_BUTTON");
        co_await hand.see("แตะไอเทมเพื่อดูรายละเอียด");
    }
    Task<> write_line() {
        co_await enter();
        app->phone->sheet.write_to("ขายดาบ");
    }
    Task<> start_bot() {
        co_await enter();
        app->part<Bot>().toggle_run(true);
    }
};

// On the way into the game a lost line leads to the sign-in page, and in the game back into it.
constexpr Screen OUT = Screen::LOGIN, BACK = Screen::GAME;

struct Situation {
    const char* name;
    Task<> (Interruptions::*begin)();
    Screen page, after_loss;
    // Besides the page.
    std::function<bool(Interruptions&)> is_kept;
    bool outlives_loss = false;
};

bool shows(std::string_view text) { return contains(Hand::screen_text(), text); }
bool anything(Interruptions&) { return true; }

const Situation SITUATIONS[] = {
    {"sign_in", &Interruptions::write_name, OUT, OUT, [](auto&) { return shows("lom"); }, true},
    {"queue", &Interruptions::wait_in_queue, OUT, OUT, [](auto&) { return shows("ออกจากคิว"); }},
    {"characters", &Interruptions::choose, Screen::CHARS, OUT, anything},
    {"creation", &Interruptions::create, Screen::CREATE, OUT, [](auto&) { return shows("มะลิ"); }},
    {"loading", &Interruptions::begin_loading, BACK, BACK, anything},
    {"gate", &Interruptions::go_through_gate, BACK, BACK, anything},
    {"fight", &Interruptions::fight, BACK, BACK, anything},
    {"window", &Interruptions::open_window, BACK, BACK, [](Interruptions& t) { return t.app->winl.is_open(); }},
    {"chat", &Interruptions::write_line, BACK, BACK,
     [](Interruptions& t) { return t.app->phone->sheet.written() == "ขายดาบ"; }, true},
    {"bot", &Interruptions::start_bot, BACK, BACK, [](Interruptions& t) { return t.app->part<Bot>().on(); }, true},
};

struct Interrupted : Interruptions, testing::WithParamInterface<Situation> {};

TEST_P(Interrupted, and_back_where_he_was) {
    play([](Interrupted& t, const Situation& s) -> Task<> {
        co_await (t.*s.begin)();
        t.signal(Signal::BACKGROUND);
        t.signal(Signal::LOW_MEMORY);
        co_await seconds(40);
        t.program.window().lose_context();
        t.signal(Signal::FOREGROUND);
        co_await t.wait_for(s.page);
        EXPECT_TRUE(s.is_kept(t)) << Hand::screen_text();

        // Now the line breaks meanwhile, and after the return there is no network yet.
        t.signal(Signal::BACKGROUND);
        co_await next_frame();
        t.cut_line();
        t.gateway.trouble.cut = "/play-api/login";
        co_await seconds(200);
        t.signal(Signal::FOREGROUND);
        co_await seconds(20);
        t.gateway.trouble.cut.clear();
        co_await t.wait_for(s.after_loss);
        co_await seconds(2);
        EXPECT_TRUE(!s.outlives_loss || s.is_kept(t)) << Hand::screen_text();
    }(*this, GetParam()));
}

INSTANTIATE_TEST_SUITE_P(Player, Interrupted, testing::ValuesIn(SITUATIONS),
                         [](const auto& info) { return std::string(info.param.name); });

// Nothing of the program runs for twenty minutes, and the server has long hung up.
TEST_F(Interruptions, by_a_long_sleep) {
    play([](Interruptions& t) -> Task<> {
        co_await t.start_bot();
        t.signal(Signal::BACKGROUND);
        t.cut_line();
        co_await next_frame();
        step_clock(1200);
        t.signal(Signal::FOREGROUND);
        co_await t.wait_for(Screen::GAME);
        EXPECT_TRUE(t.app->part<Bot>().on());
    }(*this));
}

}  // namespace
}  // namespace velkor
