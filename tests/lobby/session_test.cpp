#include "lobby/session.h"

#include "../app/on_the_green.h"
#include "../engine/files/temporary_folder.h"
#include "../service/fake_service.h"
#include "app/app.h"
#include "core/current_world.h"
#include "engine/app/app.h"
#include "engine/base/text.h"
#include "engine/tree/tree.h"
#include "engine/ui/hand.h"
#include "engine/ui/text_field.h"
#include "lobby/lobby_ui.h"
#include "lobby/queue_card.h"
#include "lobby/screens.h"
#include "service/net.h"
#include "updates/app_cfg.h"
#include "windows/win_layer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor {
namespace {

using testing::HasSubstr;
using testing::StartsWith;

struct SessionTest : testing::Test {
    FakeService service;
    engine::App program{
        {.packaged = {PACKAGED, BUILT_ASSETS}, .user_folder = fresh_folder("session").path("home"), .headless = true}};
    App& app = Tree::main().root().add<App>(program);
    Session& session = app.session;

    SessionTest() {
        Ui::main().resize({1600, 720});
        app.start();
    }
    ~SessionTest() {
        net().token.clear();
        net().close(false);
    }

    const std::string& status() const { return app.screens.status(); }
    Screen page() const { return app.screens.shown(); }

    // The connection stands, and the server has been told nothing yet.
    void connect() {
        int before = service.connections;
        session.login_req("somchai", "secret");
        ASSERT_TRUE(run_until([&] { return service.connections > before && service.is_open() && net().is_open(); }));
    }
    void say(const Value& message) {
        std::string type(text(message, "t"));
        bool heard = false;
        Life life;
        app.dispatcher.on(life, type, [&](const Value&) { heard = true; });
        service.say(message);
        ASSERT_TRUE(run_until([&] { return heard; })) << type;
    }
    void let_in() {
        connect();
        tell_characters();
    }
    void tell_characters() {
        say({{"t", "login"}, {"ok", true}, {"pass2", "none"}, {"remain", 3}});
        say({{"t", "chars"}, {"list", {{{"id", 7}, {"name", "ลม"}, {"level", 3}}, {{"id", 8}, {"name", "ฝน"}}}}});
        ASSERT_EQ(page(), Screen::CHARS);
    }
    void play() {
        let_in();
        session.lob_start(1);
        say({{"t", "me"}, {"cha", 8}, {"map", {1, 0}}});
        ASSERT_EQ(page(), Screen::LOADING);
        app.now.in_world = true;
    }
    bool comes(std::string_view command, long times = 1) {
        return run_until([&] { return service.heard(command) >= times; });
    }
};

TEST_F(SessionTest, from_sign_in_to_the_loading_screen) {
    connect();
    session.login_req("somchai", "secret");
    say({{"t", "chans"}, {"pick", true}, {"list", {{{"n", 1}, {"max", 10}}, {{"n", 2}, {"max", 10}}}}});
    EXPECT_EQ(page(), Screen::SRV);
    session.lob_pick(2);
    ASSERT_TRUE(comes("pick"));
    EXPECT_EQ(integer(service.commands.back(), "ch"), 2);

    say({{"t", "login"}, {"ok", true}, {"pass2", "none"}});
    EXPECT_TRUE(comes("chars")) << "the list didn't come by itself";
    say({{"t", "chars"}, {"list", {{{"id", 7}}, {{"id", 8}}}}});
    EXPECT_EQ(page(), Screen::CHARS);
    session.lob_start(5);
    session.lob_start(1);
    session.lob_start(1);
    ASSERT_TRUE(comes("join"));
    EXPECT_EQ(write_json(service.commands.back()), R"({"c":"join","id":8,"pass2":""})");
    say({{"t", "joinFail"}, {"code", 12}});
    EXPECT_EQ(status(), "เข้าเกมไม่สำเร็จ: 12");
    EXPECT_EQ(service.heard("join"), 1) << "the second press was one too many";
    say({{"t", "joinFail"}});
    EXPECT_EQ(status(), "เข้าเกมไม่สำเร็จ");
    say({{"t", "me"}, {"cha", 8}, {"map", {1, 0}}});
    EXPECT_EQ(page(), Screen::LOADING);
    EXPECT_EQ(service.sign_ins.size(), 1u) << "the second press would have met the first one";
    EXPECT_EQ(app_cfg().integer("login", "vkch"), 2);
    EXPECT_EQ(app_cfg().integer("login", "last_char"), 8);
}

TEST_F(SessionTest, refusals_say_why) {
    struct Case {
        int code;
        std::string_view says;
    };
    for (Case c :
         {Case{1, "ไอดีหรือรหัสผ่านไม่ถูกต้อง"}, {4, "บัญชีนี้กำลังออนไลน์อยู่"}, {15, "เซิร์ฟเวอร์เต็ม"}, {99, "เข้าสู่เกมไม่สำเร็จ (99)"}}) {
        app.dispatcher.take({{"t", "login"}, {"ok", false}, {"code", c.code}});
        EXPECT_EQ(status(), c.says);
        EXPECT_EQ(page(), Screen::LOGIN);
    }
    service.sign_in_answer = R"({"ok":false,"msg":"ระงับชั่วคราว"})";
    session.login_req("somchai", "x");
    EXPECT_TRUE(run_until([&] { return status() == "ระงับชั่วคราว"; }));
}

TEST_F(SessionTest, what_the_lobby_says_late_takes_nobody_out_of_the_game) {
    play();
    for (const Value& late :
         std::initializer_list<Value>{{{"t", "chans"}, {"pick", true}, {"list", {{{"n", 1}, {"max", 10}}}}},
                                      {{"t", "login"}, {"ok", false}, {"code", 1}},
                                      {{"t", "login"}, {"ok", true}, {"pass2", "none"}},
                                      {{"t", "chars"}, {"list", {{{"id", 7}}}}},
                                      {{"t", "joinFail"}, {"code", 12}},
                                      {{"t", "charNew"}, {"ok", true}}}) {
        say(late);
        step_clock(AwaitedAnswer::PATIENCE + 1);
        Timers::main().run();
        EXPECT_EQ(page(), Screen::LOADING) << write_json(late);
        EXPECT_TRUE(net().is_open()) << write_json(late);
    }
}

TEST_F(SessionTest, a_silent_server_is_given_up) {
    connect();
    say({{"t", "chans"}, {"list", {{{"n", 1}, {"max", 10}}}}});
    EXPECT_TRUE(run_until([&] { return status().starts_with("เซิร์ฟเวอร์ไม่ตอบ"); }));
    EXPECT_FALSE(net().is_open());

    connect();
    say({{"t", "chans"}, {"pick", true}, {"list", {{{"n", 1}, {"max", 10}}}}});
    session.lob_pick(1);
    session.lob_pick(1);
    EXPECT_EQ(page(), Screen::SRV) << "there are no characters to choose from";
    EXPECT_TRUE(run_until([&] { return page() == Screen::LOGIN; }));

    connect();
    say({{"t", "chans"}, {"pick", true}, {"list", {{{"n", 1}, {"max", 10}}}}});
    session.lob_pick(1);
    session.lob_srv_quit();
    EXPECT_EQ(page(), Screen::LOGIN) << "nobody who waits for his characters is shown an empty list";

    let_in();
    session.lob_start(0);
    EXPECT_TRUE(run_until([&] { return status().starts_with("เซิร์ฟเวอร์ไม่ตอบ"); }));
    EXPECT_EQ(page(), Screen::CHARS) << "another try is one press away";

    session.lob_start(0);
    session.do_leave();
    for (double end = now() + 30; now() < end;) {
        run_frame();
    }
    EXPECT_EQ(status(), "ออกจากเกมแล้ว") << "nobody waits any more";
}

TEST_F(SessionTest, whoever_presses_again_and_again_hears_of_a_silent_server_too) {
    let_in();
    app.screens.show(Screen::CREATE);
    auto press_until = [&](const std::function<bool()>& told) {
        double pressed = 0;
        return run_until([&] {
            if (now() > pressed + 3) {
                pressed = now();
                session.create_req({{"name", "ดาว"}});
            }
            return told();
        });
    };
    ASSERT_TRUE(press_until([&] { return status().starts_with("เซิร์ฟเวอร์ไม่ตอบ"); }));
    EXPECT_EQ(page(), Screen::CREATE);
    EXPECT_EQ(service.heard("create"), 1) << "the second one would be refused for its own name";
    EXPECT_TRUE(press_until([&] { return page() == Screen::LOGIN; })) << "this connection is no use";
}

TEST_F(SessionTest, what_is_asked_on_the_way_in_waits_for_the_player) {
    let_in();
    session.lob_start(1);
    say({{"t", "friendLure"}, {"name", "ฝน"}});
    say({{"t", "me"}, {"cha", 8}, {"map", {1, 0}}});
    EXPECT_TRUE(app.winl.asks());
    session.do_leave();
    EXPECT_FALSE(app.winl.asks()) << "nobody would hear the answer";
}

// ---- after a close

TEST_F(SessionTest, comes_back_after_accidents_only) {
    session.login_req("somchai", "secret");
    struct Case {
        int code;
        bool comes_back;
    };
    for (Case c : {Case{1006, true},
                   {4001, true},
                   {4009, true},
                   {1000, false},
                   {4003, false},
                   {4004, false},
                   {4008, false},
                   {4010, false}}) {
        net().token = "t";
        app.now.in_world = true;
        app.screens.say("");
        session.on_closed(c.code, "why");
        EXPECT_FALSE(app.now.in_world);
        EXPECT_EQ(page(), Screen::LOGIN);
        EXPECT_THAT(status(), StartsWith("หลุดการเชื่อมต่อ (" + std::to_string(c.code) + ")"));
        EXPECT_EQ(status().find("อัตโนมัติ") != std::string::npos, c.comes_back) << c.code;
        session.arrived();
    }
    app.screens.say("กำลังเข้าเกม…");
    session.on_closed(4004, "elsewhere");
    EXPECT_EQ(status(), "หลุดการเชื่อมต่อ (4004) บัญชีนี้ถูกเปิดจากที่อื่น elsewhere");
    app.dispatcher.take({{"t", "error"}, {"msg", "ปิดถึงเที่ยง"}});
    session.on_closed(1006, "");
    EXPECT_EQ(status(), "ปิดถึงเที่ยง") << "what the server said is worth more than a code";
    app.screens.say("สร้างตัวละครแล้ว");
    session.on_closed(1006, "stream truncated");
    EXPECT_EQ(status(), "หลุดการเชื่อมต่อ (1006) สัญญาณอินเทอร์เน็ตขาดหาย") << "no old success, and no English";
}

TEST_F(SessionTest, comes_back_to_the_same_character) {
    play();
    service.player->close(1011);
    ASSERT_TRUE(run_until([&] { return service.sign_ins.size() == 2 && service.is_open(); }));
    EXPECT_THAT(service.gateway_target, Not(HasSubstr("pick")));
    for (int still_there : {3, 4}) {
        int connections = service.connections;
        say({{"t", "login"}, {"ok", false}, {"code", still_there}});
        ASSERT_TRUE(run_until([&] { return service.connections > connections && service.is_open(); }))
            << "the server hasn't noticed yet that the old line is gone";
    }
    say({{"t", "login"}, {"ok", true}});
    say({{"t", "chars"}, {"list", {{{"id", 7}}, {{"id", 8}}}}});
    ASSERT_TRUE(comes("join", 2));
    EXPECT_EQ(integer(service.commands.back(), "id"), 8);
    int lost = 0;
    Life life;
    session.lost.connect(life, [&] { ++lost; });
    say({{"t", "login"}, {"ok", true}});
    say({{"t", "chars"}, {"list", {{{"id", 7}}, {{"id", 8}}}}});
    EXPECT_EQ(lost, 0) << "he is on his way";
    say({{"t", "me"}, {"cha", 8}, {"map", {1, 0}}});
    say({{"t", "chars"}, {"list", {{{"id", 7}}, {{"id", 8}}}}});
    EXPECT_EQ(page(), Screen::LOADING);
}

TEST_F(SessionTest, comes_back_also_from_the_first_loading) {
    let_in();
    session.lob_start(1);
    say({{"t", "me"}, {"cha", 8}, {"map", {1, 0}}});
    ASSERT_EQ(page(), Screen::LOADING);
    service.player->close(1011);
    EXPECT_TRUE(run_until([&] { return service.sign_ins.size() == 2 && service.is_open(); }));
}

// A broken map, or a server that is overrun.
TEST_F(SessionTest, gives_up_when_each_return_breaks_at_once) {
    bool is_lost = false;
    Life life;
    session.lost.connect(life, [&] { is_lost = true; });
    auto returns_after = [&](double in_world) {
        for (double end = now() + in_world; now() < end;) {
            run_frame();
        }
        int before = service.connections;
        service.player->close(1011);
        run_until([&] { return is_lost || (service.connections > before && service.is_open() && net().is_open()); });
        if (is_lost) {
            return false;
        }
        tell_characters();
        say({{"t", "me"}, {"cha", 8}, {"map", {1, 0}}});
        enter_green(app);
        app.now.in_world = true;
        app.now.entered(0);
        return true;
    };
    play();
    for (int i = 0; i < 8; ++i) {
        ASSERT_TRUE(returns_after(25)) << "each time he had played";
    }
    int in_vain = 0;
    while (in_vain < 8 && returns_after(0)) {
        ++in_vain;
    }
    EXPECT_THAT(in_vain, testing::AllOf(testing::Gt(2), testing::Lt(8)));
    connect();
    EXPECT_THAT(service.gateway_target, HasSubstr("pick")) << "another channel or character may be all right";
}

TEST_F(SessionTest, whose_channel_is_full_by_now_chooses_another_one) {
    play();
    service.player->close(1011);
    ASSERT_TRUE(run_until([&] { return service.sign_ins.size() == 2 && service.is_open(); }));
    say({{"t", "login"}, {"ok", false}, {"code", 15}});
    connect();
    EXPECT_THAT(service.gateway_target, HasSubstr("pick"));
}

TEST_F(SessionTest, who_cant_wait_to_come_back_doesnt_end_it) {
    play();
    std::string good = std::exchange(service.sign_in_answer, "<html>");
    service.player->close(1011);
    ASSERT_TRUE(run_until([&] { return page() == Screen::LOGIN; }));
    session.login_req("somchai", "secret");
    ASSERT_TRUE(run_until([&] { return service.sign_ins.size() == 2; }));
    service.sign_in_answer = good;
    ASSERT_TRUE(run_until([&] { return service.is_open(); }));
    EXPECT_THAT(service.gateway_target, Not(HasSubstr("pick")));
}

TEST_F(SessionTest, says_when_it_gives_up_coming_back) {
    int lost = 0;
    Life life;
    session.lost.connect(life, [&] { ++lost; });
    const Value by_hand;
    for (const Value& refusal : {Value{{"t", "login"}, {"ok", false}, {"code", 7}}, Value{{"t", "error"}}, by_hand}) {
        play();
        size_t before = service.sign_ins.size();
        service.player->close(1011);
        ASSERT_TRUE(run_until([&] { return service.sign_ins.size() > before && service.is_open(); }));
        EXPECT_EQ(std::exchange(lost, 0), 0);
        refusal.is_null() ? session.do_leave() : say(refusal);
        EXPECT_EQ(page(), Screen::LOGIN);
        EXPECT_EQ(std::exchange(lost, 0), 1) << refusal;
    }
}

// Another network, a lift, a lock screen: the first tries may get no answer.
TEST_F(SessionTest, tries_to_come_back_for_a_minute_unless_it_is_refused) {
    const std::string good = service.sign_in_answer;
    const struct {
        const char* name;
        size_t without_answer;  // sign-ins
        std::string then;
        bool comes_back;
    } cases[] = {{"a gap", 3, good, true},
                 {"refused", 1, R"({"ok":false,"msg":"ระงับชั่วคราว"})", false},
                 {"no network", 1000, good, false}};
    int lost = 0;
    Life life;
    session.lost.connect(life, [&] { ++lost; });
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        play();
        size_t before = service.sign_ins.size();
        service.sign_in_answer = "<html>";
        service.player->close(1011);
        double began = now();
        EXPECT_TRUE(run_until([&] {
            service.sign_in_answer = service.sign_ins.size() < before + c.without_answer ? "<html>" : c.then;
            return lost > 0 || (service.sign_ins.size() > before && service.is_open());
        }));
        EXPECT_EQ(std::exchange(lost, 0) == 0, c.comes_back);
        EXPECT_EQ(service.is_open(), c.comes_back);
        EXPECT_LT(now() - began, 70);
        EXPECT_GT(service.sign_ins.size(), before + std::min<size_t>(c.without_answer, 12));
        service.sign_in_answer = good;
        session.do_leave();
        run_until([&] { return !service.is_open(); });
        lost = 0;
    }
}

TEST_F(SessionTest, never_mixes_one_accounts_password_with_another_account) {
    play();
    session.do_leave();
    EXPECT_TRUE(comes("logout"));

    service.browser_answer = R"({"ok":true,"token":"browser","user":"other"})";
    session.social_login("google");
    ASSERT_TRUE(run_until([&] { return net().token == "browser" && net().is_open() && service.is_open(); }));
    app.now.in_world = true;
    service.player->close(1011);
    ASSERT_TRUE(run_until([&] { return service.connections == 3 && service.is_open(); }));
    EXPECT_EQ(service.sign_ins.size(), 1u);
    EXPECT_THAT(service.gateway_target, HasSubstr("t=browser"));
}

TEST_F(SessionTest, who_signed_in_by_browser_reads_when_he_has_to_do_it_again) {
    service.browser_answer = R"({"ok":true,"token":"browser","user":"other"})";
    session.social_login("google");
    ASSERT_TRUE(run_until([&] { return net().is_open() && service.is_open(); }));
    tell_characters();
    session.lob_start(1);
    app.now.in_world = true;
    service.player->close(1011);
    ASSERT_TRUE(run_until([&] { return service.connections == 2 && service.is_open() && net().is_open(); }));
    service.player->close(4001);
    ASSERT_TRUE(run_until([&] { return !net().is_open(); }));
    EXPECT_EQ(status(), "หลุดการเชื่อมต่อ (4001) กรุณาเข้าสู่ระบบใหม่");
}

TEST_F(SessionTest, kicked_players_stay_out_and_read_why) {
    for (auto [message, why] : {std::pair{"kicked", "ถูกตัดการเชื่อมต่อจากเซิร์ฟเวอร์"}, {"replaced", "บัญชีนี้ถูกเปิดจากที่อื่น"}}) {
        play();
        say({{"t", message}});
        session.on_closed(1006, "");
        EXPECT_EQ(status(), why) << "and not that his network is broken";
    }

    // But only for this time, also when they leave before the line is closed.
    play();
    say({{"t", "kicked"}});
    session.do_leave();
    play();
    session.on_closed(1006, "");
    EXPECT_THAT(status(), HasSubstr("อัตโนมัติ"));
}

TEST_F(SessionTest, another_account_doesnt_take_up_the_game_that_was_lost) {
    play();
    std::string good = std::exchange(service.sign_in_answer, R"({"ok":false,"msg":"ปิดปรับปรุง"})");
    service.player->close(1011);
    ASSERT_TRUE(run_until([&] { return status() == "ปิดปรับปรุง"; }));
    service.sign_in_answer = replaced(good, "Somchai", "Somying");
    let_in();
    EXPECT_THAT(service.gateway_target, HasSubstr("pick"));
    EXPECT_EQ(service.heard("join"), 1) << "it has a character of the same number";
}

TEST_F(SessionTest, says_that_nobody_returns_also_when_the_line_breaks_again_on_the_way) {
    play();
    service.player->close(1011);
    ASSERT_TRUE(run_until([&] { return service.sign_ins.size() == 2 && service.is_open(); }));
    EXPECT_FALSE(Hand::find("LOGIN_PAGE_REG")) << "a thumb that still fights would open the browser";
    say({{"t", "login"}, {"ok", true}});
    say({{"t", "chars"}, {"list", {{{"id", 8}}}}});
    say({{"t", "me"}, {"cha", 8}, {"map", {1, 0}}});
    ASSERT_EQ(page(), Screen::LOADING);
    int lost = 0;
    Life life;
    session.lost.connect(life, [&] { ++lost; });
    service.sign_in_answer = R"({"ok":false,"msg":"ปิดปรับปรุง"})";
    service.player->close(1011);
    ASSERT_TRUE(run_until([&] { return status() == "ปิดปรับปรุง"; }));
    EXPECT_EQ(lost, 1) << "a bot would wait for ever";
    EXPECT_TRUE(Hand::find("LOGIN_PAGE_REG"));
}

// ---- another way in, while one is still under way

TEST_F(SessionTest, the_last_sign_in_counts) {
    session.login_req("somchai", "secret");
    session.login_req("somying", "secret");
    ASSERT_TRUE(run_until([&] { return net().is_open() && service.is_open(); }));
    EXPECT_EQ(text(service.sign_ins.back(), "user"), "somying");

    say({{"t", "queue"}, {"pos", 3}, {"len", 9}});
    service.sign_in_answer = R"({"ok":false,"msg":"ระงับชั่วคราว"})";
    session.login_req("somchai", "wrong");
    ASSERT_TRUE(run_until([&] { return status() == "ระงับชั่วคราว"; }));
    EXPECT_FALSE(net().is_open()) << "the other account would still come in";
}

TEST_F(SessionTest, who_signs_in_by_browser_is_not_overtaken_by_his_return) {
    play();
    service.player->close(1011);
    ASSERT_TRUE(run_until([&] { return page() == Screen::LOGIN; }));
    session.social_login("google");
    for (double end = now() + 5; now() < end;) {
        run_frame();
    }
    service.browser_answer = R"({"ok":true,"token":"browser","user":"other"})";
    EXPECT_TRUE(run_until([&] { return net().token == "browser" && net().is_open(); }));
    EXPECT_EQ(service.sign_ins.size(), 1u);
}

TEST_F(SessionTest, who_leaves_the_queue_on_his_way_back_stays_out_of_it) {
    play();
    service.player->close(1011);
    ASSERT_TRUE(run_until([&] { return service.sign_ins.size() == 2 && service.is_open(); }));
    say({{"t", "queue"}, {"pos", 3}, {"len", 9}});
    ASSERT_TRUE(session.go_back());
    session.on_closed(1006, "");
    EXPECT_EQ(status(), "ออกจากคิวแล้ว กดเข้าสู่ระบบอีกครั้งเมื่อพร้อม");
    connect();
    EXPECT_THAT(service.gateway_target, HasSubstr("pick")) << "other channels may have no queue";
}

// ---- channels

TEST_F(SessionTest, a_second_tap_doesnt_begin_the_way_to_a_channel_anew) {
    let_in();
    say({{"t", "chans"}, {"cur", 1}, {"list", {{{"n", 1}, {"max", 10}}, {{"n", 2}, {"max", 10}}}}});
    session.lob_srv_back();
    session.lob_pick(2);
    for (int tries = 1; tries <= 3; ++tries) {
        session.lob_pick(2);
        EXPECT_EQ(page(), Screen::SRV) << "the characters are known only there";
        ASSERT_TRUE(run_until([&] { return service.connections == 1 + tries && service.is_open(); }));
        say({{"t", "login"}, {"ok", false}, {"code", 3}});
    }
    EXPECT_THAT(status(), HasSubstr("(7 วินาที)"));
}

TEST_F(SessionTest, waits_until_the_account_is_free_on_the_old_channel) {
    let_in();
    say({{"t", "chans"}, {"cur", 1}, {"list", {{{"n", 1}, {"max", 10}}, {{"n", 2}, {"max", 10}}}}});
    session.lob_pick(2);
    for (int tries = 1; tries <= 24; ++tries) {
        ASSERT_TRUE(run_until([&] { return service.connections == 1 + tries && service.is_open(); }));
        EXPECT_THAT(service.gateway_target, HasSubstr("&ch=2"));
        say({{"t", "login"}, {"ok", false}, {"code", 3}});
        EXPECT_THAT(status(), HasSubstr("(" + std::to_string(tries * 5 / 2) + " วินาที)"));
    }
    ASSERT_TRUE(run_until([&] { return service.connections == 26 && service.is_open(); }));
    say({{"t", "login"}, {"ok", false}, {"code", 3}});
    EXPECT_EQ(status(), "บัญชียังค้างอยู่ในเกม รอสักครู่แล้วลองใหม่");
    EXPECT_EQ(page(), Screen::LOGIN);
    EXPECT_EQ(service.heard("logout"), 0);
}

// ---- characters

TEST_F(SessionTest, counts_and_lists_what_was_created_and_deleted) {
    let_in();
    app.screens.show(Screen::CREATE);
    session.create_req({{"name", "ดาว"}, {"cls", 3}});
    ASSERT_TRUE(comes("create"));
    EXPECT_EQ(write_json(service.commands.back()), R"({"name":"ดาว","cls":3,"c":"create"})");
    say({{"t", "charNew"}, {"ok", true}});
    EXPECT_EQ(status(), "สร้างตัวละครแล้ว");
    EXPECT_TRUE(comes("chars"));
    EXPECT_EQ(page(), Screen::CREATE) << "a newcomer's list would still be empty";
    say({{"t", "chars"}, {"list", {{{"id", 7}, {"name", "ลม"}}, {{"id", 8}}, {{"id", 9}}}}});
    EXPECT_EQ(page(), Screen::CHARS);

    say({{"t", "chaDel"}, {"ok", false}, {"code", "club"}});
    EXPECT_EQ(status(), "กรุณายกเลิกคลับก่อน แล้วค่อยลองใหม่");
    say({{"t", "chaDel"}, {"ok", true}, {"id", 7}});
    EXPECT_EQ(status(), "การลบตัวละครสำเร็จแล้ว");
    session.lob_start(0);
    ASSERT_TRUE(comes("join"));
    EXPECT_EQ(integer(service.commands.back(), "id"), 8);

    session.lob_delete(0);
    EXPECT_FALSE(app.screens.lobby->dlg) << "he is on his way into the game";
    say({{"t", "joinFail"}});
    session.lob_delete(0);
    ASSERT_TRUE(app.screens.lobby->dlg);
    session.on_closed(1006, "");
    EXPECT_FALSE(app.screens.lobby->dlg) << "nobody can be deleted from the sign-in page";
}

TEST_F(SessionTest, a_late_answer_is_none_to_the_next_wish) {
    let_in();
    session.create_req({{"name", "ดาว"}});
    ASSERT_TRUE(run_until([&] { return status().starts_with("เซิร์ฟเวอร์ไม่ตอบ"); }));
    session.lob_start(0);
    say({{"t", "charNew"}, {"ok", true}});
    session.lob_start(0);
    say({{"t", "chars"}, {"list", {{{"id", 7}}, {{"id", 8}}, {{"id", 9}}}}});
    EXPECT_TRUE(run_until([&] { return status().starts_with("เซิร์ฟเวอร์ไม่ตอบ"); })) << "nobody lets him in";
    EXPECT_EQ(service.heard("join"), 1);
    session.create_req({{"name", "เดือน"}});
    EXPECT_TRUE(comes("create", 2)) << "the list has the first one";
}

TEST_F(SessionTest, the_second_password_is_for_the_one_who_was_chosen) {
    let_in();
    say({{"t", "login"}, {"ok", true}, {"pass2", "old"}});
    session.lob_start(1);
    ASSERT_TRUE(app.screens.lobby->dlg);
    say({{"t", "chaDel"}, {"ok", true}, {"id", 7}});
    TextField& field = *app.screens.lobby->dlg->all<TextField>().front();
    field.set_text("1234");
    field.submitted();
    ASSERT_TRUE(comes("join"));
    EXPECT_EQ(write_json(service.commands.back()), R"({"c":"join","id":8,"pass2":"1234"})");
}

// ---- the queue

TEST_F(SessionTest, the_queue_card_tells_how_long) {
    struct Case {
        Value pos, eta;
        std::string_view says;
        double bar;
    };
    const Case cases[] = {
        {12, nullptr, "", 6},
        {4, 3700, "มากกว่า 1 ชั่วโมง", 74.36},
        {4, 90, "ประมาณ 2 นาที", 74.36},
        {4, 49.5, "ไม่ถึง 1 นาที", 74.36},
        {1, 10, "อีกสักครู่…", 100},
        {1, -1, "รอผู้เล่นออกจากเกม…", 100},
        {-5, 1e300, "มากกว่า 277 ชั่วโมง", 100},
        {"?", "soon", "", 100},
    };
    for (const Case& c : cases) {
        app.dispatcher.take({{"t", "queue"}, {"pos", c.pos}, {"len", 14}, {"eta", c.eta}});
        QueueCard::Shown card = session.queue_card()->texts();
        EXPECT_THAT(card.eta, testing::EndsWith(std::string(c.says)));
        EXPECT_EQ(card.eta.empty(), c.says.empty());
        EXPECT_NEAR(card.bar, c.bar, 0.01);
    }
    EXPECT_EQ(status(), "รอคิวเข้าเกม: ลำดับ ? / 14");
    session.login_req("somchai", "secret");
    EXPECT_FALSE(session.queue_card()) << "it belonged to the sign-in before";
    app.dispatcher.take({{"t", "queue"}});
    app.dispatcher.take({{"t", "queueDone"}});
    EXPECT_FALSE(session.queue_card());
}

TEST_F(SessionTest, whoever_signs_in_again_while_he_waits_keeps_his_place) {
    connect();
    say({{"t", "queue"}, {"pos", 3}, {"len", 9}});
    session.login_req("somchai", "secret");
    EXPECT_TRUE(session.queue_card());
    EXPECT_TRUE(net().is_open());
    EXPECT_TRUE(run_until([&] {
        Tree::main().update(1.0 / 60);
        return session.queue_card()->texts().position.ends_with("0:02");
    })) << "time goes on";
    EXPECT_EQ(service.sign_ins.size(), 1u);
    session.login_req("somying", "secret");
    EXPECT_TRUE(run_until([&] { return service.sign_ins.size() == 2; })) << "somebody else may";
}

TEST_F(SessionTest, whoever_leaves_the_queue_of_another_channel_stays_out_of_it) {
    let_in();
    say({{"t", "chans"}, {"cur", 1}, {"list", {{{"n", 1}, {"max", 10}}, {{"n", 2}, {"max", 10}}}}});
    int before = service.connections;
    session.lob_pick(2);
    ASSERT_TRUE(run_until([&] { return service.connections > before && service.is_open() && net().is_open(); }));
    say({{"t", "queue"}, {"pos", 3}, {"len", 9}});
    ASSERT_TRUE(session.go_back());
    session.on_closed(1000, "");
    EXPECT_EQ(page(), Screen::LOGIN);
    EXPECT_EQ(status(), "ออกจากคิวแล้ว กดเข้าสู่ระบบอีกครั้งเมื่อพร้อม");
}

}  // namespace
}  // namespace velkor
