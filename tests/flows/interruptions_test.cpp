// The system takes the screen away in the middle of everything, and gives it back: for a moment, for a long sleep, with
// and without a network. The player finds the game where he left it.
#include "core/players.h"
#include "engine/base/text.h"
#include "engine/files/json_files.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "lobby/session.h"
#include "lobby/updates.h"
#include "play/bot/bot.h"
#include "play/market/own_stall.h"
#include "play/trade/trade.h"
#include "player.h"
#include "release.h"
#include "windows/win_layer.h"
#include "world/combat.h"
#include "world/targeting.h"

namespace velkor {
namespace {

struct Interruptions : Player {
    Interruptions() {
        program.set_pace(100);
        hand.patience = 100;  // at this pace a busy machine takes many seconds for an answer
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

    // ---- what the system does
    Task<> go_away() {
        signal(Signal::BACKGROUND);
        signal(Signal::LOW_MEMORY);
        co_await seconds(40);
        program.window().lose_context();
        signal(Signal::FOREGROUND);
    }
    Task<> run_out_of_memory() {
        signal(Signal::LOW_MEMORY);
        co_return;
    }
    // Also without any other sign of it.
    Task<> lose_context() {
        program.window().lose_context();
        co_return;
    }
    // Nothing of the program runs for a moment, and it never hears why.
    Task<> freeze() {
        step_clock(2);
        co_return;
    }

    // ---- places to be interrupted at
    // More of it comes only when the trouble is over.
    Task<> download() {
        static int version = 0;
        Folder release(gateway.folder.path("release"));
        std::string name = "new" + std::to_string(++version);
        Value pack = publish(release, name, {{"flows/" + name, std::string(1 << 20, 'x')}});
        write_json_file(release, "manifest.json", {{"content", version}, {"packs", {pack}}});
        gateway.trouble.cut = "/files/app/" + name + ".pck";
        app->updates.run();
        while (!app->updates.updater.downloads) {
            co_await next_frame();
        }
    }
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
    // In the village, and with something to sell.
    Task<> enter_to_trade() {
        stand_in_village({50, 0, -30});
        character()["bag"].as_array().push_back({{"x", 5}, {"y", 5}, {"id", {200, 21}}, {"n", 1}});
        co_await enter();
    }
    Task<> trade() {
        co_await enter_to_trade();
        for (Actor* other : world().actors.pcs.all()) {
            if (text(other->info, "name") == "ต้นกล้า") {
                app->players.pc_menu(*other);
            }
        }
        co_await hand.press("ขอเทรด");
        co_await hand.see("เทรดกับ ต้นกล้า");
    }
    Task<> sell() {
        co_await enter_to_trade();
        app->hud_actions.open("PMARKET");
        co_await hand.press("เพิ่มไอเทม");
        co_await hand.press("0");
        co_await hand.press("1,000");
        co_await hand.press("ตกลง");
        co_await hand.press("ตกลง");
        co_await hand.press("เปิดร้าน");
        co_await hand.see("เปิดขายอยู่");
    }
    Task<> be_asked() {
        co_await enter();
        app->dispatcher.take({{"t", "friendLure"}, {"name", "ฝน"}});
        asked = now();
        co_await hand.see("ฝน ขอเพิ่มคุณเป็นเพื่อน");
    }
    bool asks_as_long_as_it_may() const {
        constexpr double LEAST = 18, MOST = 22;
        return app->winl.asks() ? now() < asked + MOST : now() > asked + LEAST;
    }
    double asked = 0;
    Task<> come_back() {
        co_await enter();
        gateway.trouble.cut = "/play-api/login";
        cut_line();
        co_await wait_for(Screen::LOGIN);
        co_await seconds(4);
    }
    Task<> start_bot() {
        co_await enter();
        app->part<Bot>().toggle_run(true);
    }
};

// Until a character is let in a lost line leads to the sign-in page, and from then on back into the game.
constexpr Screen OUT = Screen::LOGIN, BACK = Screen::GAME;

enum Lasts {
    UNTIL_A_LOSS,
    FOR_GOOD,
    A_MOMENT,  // so it begins anew for each interruption
};

struct Situation {
    const char* name;
    Task<> (Interruptions::*begin)();
    Screen page, after_loss;
    // Besides the page.
    std::function<bool(Interruptions&)> is_kept;
    Lasts lasts = UNTIL_A_LOSS;
};

bool shows(std::string_view text) { return contains(Hand::screen_text(), text); }
bool anything(Interruptions&) { return true; }

const Situation SITUATIONS[] = {
    {"download", &Interruptions::download, OUT, OUT, [](auto&) { return shows("ข้อมูลเกมล่าสุดแล้ว"); }, A_MOMENT},
    {"sign_in", &Interruptions::write_name, OUT, OUT, [](auto&) { return shows("lom"); }, FOR_GOOD},
    {"queue", &Interruptions::wait_in_queue, OUT, OUT, [](auto&) { return shows("ออกจากคิว"); }},
    {"characters", &Interruptions::choose, Screen::CHARS, OUT, anything},
    {"creation", &Interruptions::create, Screen::CREATE, OUT, [](auto&) { return shows("มะลิ"); }},
    {"loading", &Interruptions::begin_loading, BACK, BACK, anything, A_MOMENT},
    {"gate", &Interruptions::go_through_gate, BACK, BACK, anything, A_MOMENT},
    {"return", &Interruptions::come_back, BACK, BACK, anything, A_MOMENT},
    {"fight", &Interruptions::fight, BACK, BACK, anything},
    {"window", &Interruptions::open_window, BACK, BACK, [](Interruptions& t) { return t.app->winl.is_open(); }},
    {"chat", &Interruptions::write_line, BACK, BACK,
     [](Interruptions& t) { return t.app->phone->sheet.written() == "ขายดาบ"; }, FOR_GOOD},
    {"trade", &Interruptions::trade, BACK, BACK, [](Interruptions& t) { return t.app->part<Trade>().is_open(); }},
    {"stall", &Interruptions::sell, BACK, BACK, [](Interruptions& t) { return t.app->part<OwnStall>().is_open(); }},
    {"question", &Interruptions::be_asked, BACK, BACK, [](Interruptions& t) { return t.asks_as_long_as_it_may(); }},
    {"bot", &Interruptions::start_bot, BACK, BACK, [](Interruptions& t) { return t.app->part<Bot>().on(); }, FOR_GOOD},
};

const struct {
    const char* name;
    Task<> (Interruptions::*happens)();
} INTERRUPTIONS[] = {{"low memory", &Interruptions::run_out_of_memory},
                     {"no context", &Interruptions::lose_context},
                     {"frozen", &Interruptions::freeze},
                     {"away", &Interruptions::go_away}};

struct Interrupted : Interruptions, testing::WithParamInterface<Situation> {
    Task<> begin() {
        if (app->screens.shown() != Screen::LOGIN) {
            app->session.do_leave();
        }
        co_await (this->*GetParam().begin)();
    }
};

TEST_P(Interrupted, and_back_where_he_was) {
    play([](Interrupted& t, const Situation& s) -> Task<> {
        co_await t.begin();
        for (const auto& interruption : INTERRUPTIONS) {
            SCOPED_TRACE(interruption.name);
            co_await (t.*interruption.happens)();
            co_await frames(2);
            t.gateway.trouble = {};
            co_await t.wait_for(s.page);
            EXPECT_TRUE(s.is_kept(t)) << Hand::screen_text();
            if (s.lasts == A_MOMENT) {
                co_await t.begin();
            }
        }

        // Now the line breaks meanwhile, the system freezes the program, and after the return there is no network yet.
        // The server tells everything again, or nothing.
        for (double untold : {0, 1}) {
            SCOPED_TRACE(untold);
            t.signal(Signal::BACKGROUND);
            co_await next_frame();
            t.cut_line();
            t.gateway.trouble.cut = "/play-api/login";
            co_await seconds(200);
            step_clock(1200);
            t.signal(Signal::FOREGROUND);
            co_await seconds(20);
            t.gateway.trouble = {.untold = untold};
            co_await t.wait_for(s.after_loss);
            co_await seconds(21);  // until the line counts as one that holds
            EXPECT_TRUE(s.lasts == UNTIL_A_LOSS || s.is_kept(t)) << Hand::screen_text();
        }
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
