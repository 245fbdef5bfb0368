#include "lobby/pages/create_page.h"
#include "lobby/session.h"
#include "player.h"

namespace velkor {
namespace {

using Lobby = Player;

TEST_F(Lobby, a_newcomer_finds_the_way_into_the_game) {
    play([](Player& p) -> Task<> {
        co_await p.sign_in("lom", "wrong");
        co_await p.hand.see("ไอดีหรือรหัสผ่านไม่ถูกต้อง");
        // Only the packaged list of Thai words knows the names of the game.
        TextLayout words(default_font(), "เจอกบร่มบัว",
                         {.size = 16, .width = measure(*default_font(), "กบร่มบัว", 16).x, .wrap = true});
        EXPECT_EQ(words.lines().front().end, 3u);
        Ui::main().take_input({TypedText{"lom"}, now()});  // in place of the wrong one
        co_await p.hand.press("LOGIN_PAGE_OK");
        co_await p.wait_for(Screen::SRV);
        co_await p.hand.press("SELECT_CHANNEL_CONNECT");
        co_await p.wait_for(Screen::CHARS);
        co_await p.hand.press("SELECT_CHARACTER_GAME_START");
        co_await p.wait_for(Screen::LOADING);
        co_await p.hand.see("หมู่บ้านลมทอง");
        co_await p.hand.press_key(Key::ESCAPE);  // a press too many costs nobody the way in
        co_await p.wait_for(Screen::GAME);
    }(*this));
}

TEST_F(Lobby, the_second_password_is_chosen_once_and_asked_for_then) {
    play([](Player& p) -> Task<> {
        co_await p.sign_in_and_pick("fon");
        co_await p.hand.press("SELECT_CHARACTER_GAME_START");
        co_await p.hand.type("รหัสผ่านชั้นที่ 2", "4321");
        co_await p.hand.type("ยืนยันอีกครั้ง", "4321");
        co_await p.hand.press("เข้าเกม");
        co_await p.wait_for(Screen::LOADING);
        p.app->session.do_leave();

        co_await p.sign_in_and_pick("fon");
        co_await p.hand.press("SELECT_CHARACTER_GAME_START");
        Ui::main().take_input({TypedText{"1111"}, now()});  // its field has the focus
        co_await p.hand.press("เข้าเกม");
        co_await p.hand.see("ไม่ถูกต้อง");
        co_await p.hand.press("SELECT_CHARACTER_GAME_START");
        Ui::main().take_input({TypedText{"4321"}, now()});
        co_await p.hand.press("เข้าเกม");
        co_await p.wait_for(Screen::LOADING);
    }(*this));
}

TEST_F(Lobby, an_account_without_characters_has_time_to_create_one) {
    play([](Player& p) -> Task<> {
        co_await p.sign_in_and_pick("mai");
        co_await seconds(1);
        EXPECT_NE(p.app->screens.lobby->pv_debug().find(" n 0 "), std::string::npos) << "nobody is there to be seen";
        co_await p.hand.press("SELECT_CHARACTER_NEW");
        co_await p.wait_for(Screen::CREATE);
        co_await seconds(4);
        EXPECT_EQ(p.app->screens.shown(), Screen::CREATE);
        co_await p.hand.press_key(Key::ESCAPE);
        co_await p.wait_for(Screen::CHARS);
        EXPECT_TRUE(net().is_open());
    }(*this));
}

TEST_F(Lobby, whoever_taps_twice_to_create_a_character_is_not_asked_to_delete_another) {
    play([](Player& p) -> Task<> {
        co_await p.sign_in_and_pick("lom");
        co_await p.hand.press("SELECT_CHARACTER_NEW");
        CreatePage& page = p.app->screens.lobby->create_page();
        page.pick_school(1);
        page.pick_sex(1);
        page.pick_class(2);
        co_await p.hand.type("CREATE_CHAR_NAME_EDIT_TEXT", "ลมเย็น");
        Vec2 finger = Hand::find("CREATE_CHARACTER_GAME_START")->screen_rect().centre();
        co_await p.hand.press("CREATE_CHARACTER_GAME_START");
        co_await p.wait_for(Screen::CHARS);
        co_await frames(2);
        Control* remover = Hand::find("SELECT_CHARACTER_DELETE");
        EXPECT_TRUE(remover->screen_rect().contains(finger));
        co_await p.tap(finger);
        co_await frames(2);
        EXPECT_FALSE(p.app->screens.lobby->dlg);
        co_await seconds(0.5);
        co_await p.tap(finger);
        co_await frames(2);
        EXPECT_TRUE(p.app->screens.lobby->dlg) << "for whoever means it";
    }(*this));
}

TEST_F(Lobby, characters_come_and_go) {
    play([](Player& p) -> Task<> {
        co_await p.sign_in_and_pick("lom");
        co_await p.hand.press("SELECT_CHARACTER_NEW");
        co_await p.hand.press("CREATE_CHARACTER_GAME_START");
        co_await p.hand.see("เลือกสถาบันก่อน");
        CreatePage& page = p.app->screens.lobby->create_page();
        page.pick_school(1);
        page.pick_sex(1);
        page.pick_class(2);
        co_await p.hand.type("CREATE_CHAR_NAME_EDIT_TEXT", "ลมหนาว");
        co_await p.hand.press("CREATE_CHARACTER_GAME_START");
        co_await p.hand.see("ชื่อนี้มีผู้ใช้แล้ว");
        co_await p.write("CREATE_CHAR_NAME_EDIT_TEXT", "ลมเย็น");
        co_await p.hand.press("CREATE_CHARACTER_GAME_START");
        co_await p.wait_for(Screen::CHARS);
        co_await p.hand.see("ลมเย็น");
        co_await p.hand.press("SELECT_CHARACTER_NEW");
        EXPECT_EQ(Hand::find("CREATE_CHAR_NAME_EDIT_TEXT")->shown_text(), "ชื่อตัวละคร") << "the last name is gone";
        co_await p.hand.press("CREATE_CHARACTER_CANCEL");
        co_await p.hand.press("SELECT_CHARACTER_DELETE");  // the new one, who is chosen already
        co_await p.hand.press("ลบถาวร");
        co_await p.hand.see("การลบตัวละครสำเร็จแล้ว");
        EXPECT_EQ(Hand::screen_text().find("ลมเย็น"), std::string::npos);
    }(*this));
}

TEST_F(Lobby, those_who_wait_may_leave) {
    play([](Player& p) -> Task<> {
        co_await p.sign_in("lom+queue=30");
        co_await p.hand.see("ที่นั่งผู้เล่นบนแอป/เว็บเต็มชั่วคราว");
        co_await p.hand.press("ออกจากคิว");
        co_await p.hand.see("ออกจากคิวแล้ว");
        co_await p.sign_in("lom+queue=30");
        co_await p.hand.see("ที่นั่งผู้เล่นบนแอป/เว็บเต็มชั่วคราว");
        co_await p.hand.press_key(Key::ESCAPE);
        co_await p.hand.see("ออกจากคิวแล้ว");
        co_await p.sign_in("lom+queue=2");
        co_await p.wait_for(Screen::SRV);
    }(*this));
}

TEST_F(Lobby, another_channel_is_one_press_away) {
    play([](Player& p) -> Task<> {
        co_await p.sign_in_and_pick("lom");
        co_await p.hand.see("แชนแนล 1");
        co_await p.hand.press("SELECT_CHARACTER_CHANGE_SERVER");
        co_await p.wait_for(Screen::SRV);
        co_await p.hand.press("SELECT_SERVER_QUIT");
        co_await p.wait_for(Screen::CHARS);
        co_await p.hand.press("SELECT_CHARACTER_CHANGE_SERVER");
        co_await p.hand.press("แชนแนล 3");
        co_await p.hand.press("SELECT_CHANNEL_CONNECT");
        co_await p.hand.see("เซิร์ฟเวอร์เต็ม");
        co_await p.hand.press("แชนแนล 1");
        EXPECT_EQ(Hand::screen_text().find("เซิร์ฟเวอร์เต็ม"), std::string::npos) << "this one isn't";
        co_await p.hand.press("SELECT_CHANNEL_CONNECT");
        co_await p.wait_for(Screen::CHARS);
        EXPECT_EQ(p.gateway.player("lom")->channel, 1);
    }(*this));
}

// Wherever the server fails, the player reads why, and is a step away from another try.
TEST_F(Lobby, nobody_is_left_waiting) {
    play([](Player& p) -> Task<> {
        struct Case {
            const char* trouble;
            const char* says;
        };
        constexpr Case CASES[] = {
            {"cut=chans", "หลุดการเชื่อมต่อ (1011)"},
            {"cut=login code=4007", "หลุดการเชื่อมต่อ (4007) ปิดปรับปรุง"},
            {"silent=chans", "เซิร์ฟเวอร์ไม่ตอบ"},
            {"silent=login", "เซิร์ฟเวอร์ไม่ตอบ"},
            {"silent=chars", "เซิร์ฟเวอร์ไม่ตอบ"},
            {"cut=me", "หลุดการเชื่อมต่อ (1011)"},
            {"silent=me", "เซิร์ฟเวอร์ไม่ตอบ"},
            {"refuse=7", "บัญชีถูกระงับ"},
            {"lost=/play-api/login", "เซิร์ฟเวอร์ไม่ตอบสนอง (0/404)"},
        };
        for (const Case& c : CASES) {
            p.gateway.trouble = gateway::Trouble().with(c.trouble);
            co_await p.sign_in("lom");
            co_await p.go_on_until(c.says);
            while (p.app->screens.shown() != Screen::LOGIN) {
                co_await p.hand.press_key(Key::ESCAPE);
            }
        }
    }(*this));
}

}  // namespace
}  // namespace velkor
