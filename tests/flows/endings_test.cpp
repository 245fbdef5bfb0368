#include "engine/os/fake_device.h"
#include "player.h"

namespace velkor {
namespace {

using Endings = Player;

TEST_F(Endings, a_full_channel_is_told_from_a_free_one) {
    play([](Player& p) -> Task<> {
        co_await p.sign_in("lom");
        co_await p.wait_for(Screen::SRV);
        co_await p.hand.press("แชนแนล 3");
        co_await p.hand.press("SELECT_CHANNEL_CONNECT");
        co_await p.hand.see("เซิร์ฟเวอร์เต็ม");
        co_await p.hand.press("แชนแนล 2");
        co_await p.hand.press("SELECT_CHANNEL_CONNECT");
        co_await p.wait_for(Screen::CHARS);
        // And from there to another one.
        co_await p.hand.press("SELECT_CHARACTER_CHANGE_SERVER");
        co_await p.hand.press("แชนแนล 4");
        co_await p.hand.press("SELECT_CHANNEL_CONNECT");
        co_await p.wait_for(Screen::CHARS);
        EXPECT_EQ(p.gateway.player("lom")->channel, 4);
    }(*this));
}

// The player reads why he is out, stays out, and can come back by himself.
TEST_F(Endings, sent_away_by_the_server) {
    play([](Player& p) -> Task<> {
        co_await p.sign_in_and_pick("lom");
        p.gateway.kick(*p.gateway.player("lom"));
        co_await p.hand.see("ถูกตัดการเชื่อมต่อจากเซิร์ฟเวอร์");
        co_await p.wait_for(Screen::LOGIN);

        co_await p.sign_in_and_pick("lom");
        gateway::Caller elsewhere(p.gateway);
        elsewhere.enter("lom");
        co_await p.hand.see("บัญชีนี้ถูกเปิดจากที่อื่น");
        co_await p.wait_for(Screen::LOGIN);
        co_await p.sign_in_and_pick("lom");
        EXPECT_TRUE(elsewhere.hears("replaced"));
    }(*this));
}

TEST_F(Endings, an_account_that_is_still_in_the_game) {
    play([](Player& p) -> Task<> {
        co_await p.sign_in_and_pick("lom+cut=skills");
        co_await p.hand.press("SELECT_CHARACTER_GAME_START");
        co_await p.hand.see("หลุดการเชื่อมต่อ (1011)");
        co_await p.sign_in("lom+linger=20");
        co_await p.go_on_until("บัญชียังค้างอยู่ในเกม รอสักครู่แล้วลองใหม่");
        co_await seconds(20);
        co_await p.sign_in_and_pick("lom+linger=20");
    }(*this));
}

// He still walks about, so somebody has to tell him why nothing happens.
TEST_F(Endings, a_server_that_falls_silent_in_the_middle_of_the_game) {
    play([](Player& p) -> Task<> {
        co_await p.enter();
        co_await seconds(20);
        EXPECT_EQ(Hand::screen_text().find("สัญญาณขาดหาย"), std::string::npos);
        p.gateway.player("lom")->line.trouble.silent = "ping";
        co_await seconds(15);
        co_await p.hand.see("สัญญาณขาดหาย");
    }(*this));
}

TEST_F(Endings, the_browser_signs_in) {
    play([](Player& p) -> Task<> {
        FakeDevice device;
        co_await p.hand.press("Google");
        co_await p.hand.see("ดำเนินการต่อในเบราว์เซอร์");
        HttpRequest browser;
        co_await browser.get(device.opened.back() + "&as=dao");
        co_await p.wait_for(Screen::SRV);
        EXPECT_TRUE(p.gateway.player("dao"));
    }(*this));
}

}  // namespace
}  // namespace velkor
