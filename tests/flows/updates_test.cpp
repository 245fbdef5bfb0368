#include "lobby/updates.h"

#include "engine/files/json_files.h"
#include "launcher/boot.h"
#include "player.h"
#include "release.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::AllOf;
using testing::HasSubstr;

struct UpdatesTest : Player {
    Folder release{gateway.folder.path("release")};

    // More than is downloaded without a question.
    void publish(const Value& code = nullptr) {
        Value entry = velkor::publish(release, "new", {{"flows/new.txt", std::string(21 << 20, 'x')}});
        write_json_file(release, "manifest.json", {{"content", 31}, {"packs", {entry}}, {"code", code}});
    }
};

TEST_F(UpdatesTest, a_player_downloads_what_is_new_and_signs_in) {
    publish();
    gateway.trouble.cut = "/files/app/manifest.json";
    app->updates.run();
    play([](UpdatesTest& t) -> Task<> {
        co_await t.hand.see("เชื่อมต่อเซิร์ฟเวอร์อัปเดตไม่ได้");
        t.gateway.trouble = {};
        co_await t.hand.press("ลองใหม่");
        co_await t.hand.see("ต้องดาวน์โหลดข้อมูลเกม 21 MB");
        co_await t.hand.press("ดาวน์โหลด");
        co_await t.wait_for(Screen::LOGIN);
        EXPECT_THAT(Hand::screen_text(), AllOf(HasSubstr("ยินดีต้อนรับกลับบ้าน"), HasSubstr("ข้อมูลเกมล่าสุดแล้ว (เวอร์ชัน 31)\n"),
                                               HasSubstr("ข้อมูล v31 · เอฟเฟกต์ พร้อม\nตรวจระบบ: กองเงิน ✓ · บอร์ด ✓")));
        EXPECT_TRUE(resources().exists("flows/new.txt"));
        co_await t.sign_in("lom");
        co_await t.wait_for(Screen::SRV);
    }(*this));
}

// Whoever gives up here didn't meet a fault of the downloaded code that is running.
TEST_F(UpdatesTest, a_start_without_a_network_is_not_held_against_the_code) {
    Value running{{"cv", BUILTIN_CV + 1}, {"file", "code.pck"}, {"sha256", "x"}};
    publish(running);
    gateway.trouble.cut = "/files/app/manifest.json";
    play([](UpdatesTest& t, Value code) -> Task<> {
        auto tries = [] { return integer(boot().state(), "tries"); };
        co_await frames(5);
        boot() = Boot({});
        boot().mounted = "code.pck";
        boot().save_state({{"active", code}, {"tries", 1}});
        t.app->updates.run();
        EXPECT_EQ(tries(), 1);
        co_await t.hand.see("เชื่อมต่อเซิร์ฟเวอร์อัปเดตไม่ได้");
        EXPECT_EQ(tries(), 0);
        t.gateway.trouble = {};
        co_await t.hand.press("ลองใหม่");
        co_await t.hand.see("ต้องดาวน์โหลดข้อมูลเกม 21 MB");
        EXPECT_EQ(tries(), 0);
        std::vector<int64_t> meanwhile;
        t.app->updates.updater.progress.connect([&](double, auto&) { meanwhile.push_back(tries()); });
        co_await t.hand.press("ดาวน์โหลด");
        co_await t.wait_for(Screen::LOGIN);
        EXPECT_EQ(meanwhile.front(), 0) << "phones close what downloads in the background";
        EXPECT_EQ(meanwhile.back(), 1) << "from here on it is the code's business again";
        boot() = Boot({});
    }(*this, running));
}

TEST_F(UpdatesTest, nor_is_one_with_a_slow_network) {
    gateway.trouble.delay = 20;
    play([](UpdatesTest& t) -> Task<> {
        co_await frames(5);
        boot() = Boot({});
        boot().mounted = "code.pck";
        boot().save_state({{"active", {{"cv", BUILTIN_CV + 1}, {"file", "code.pck"}}}, {"tries", 1}});
        t.app->updates.run();
        co_await seconds(5);
        EXPECT_EQ(integer(boot().state(), "tries"), 0);
        co_await t.wait_for(Screen::LOGIN);
        boot() = Boot({});
    }(*this));
}

}  // namespace
}  // namespace velkor
