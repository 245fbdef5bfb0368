#include "lobby/session.h"
#include "player.h"

namespace velkor {
namespace {

struct PerformanceReport : Player {
    std::vector<Value> reports;

    PerformanceReport() {
        net().test_sink = [this](const Value& command) {
            if (text(command, "c") == "perf") {
                reports.push_back(command);
            }
        };
    }
    ~PerformanceReport() { net().test_sink = nullptr; }
};

TEST_F(PerformanceReport, whoever_leaves_tells_how_the_game_ran) {
    play([](PerformanceReport& t) -> Task<> {
        co_await t.sign_in_and_pick("lom");
        co_await t.hand.press("SELECT_CHARACTER_GAME_START");
        co_await t.wait_for(Screen::GAME);
        co_await seconds(3.5);
        EXPECT_TRUE(t.reports.empty());
        t.app->session.do_leave();
        co_await next_frame();
    }(*this));
    ASSERT_EQ(reports.size(), 1);
    const Value& report = reports[0];
    EXPECT_EQ(integer(report, "fps"), 60);
    EXPECT_EQ(integer(report, "secs"), 3);
    EXPECT_EQ(text(report, "map"), "1,0");
    EXPECT_GT(integer(report, "crows"), 0);
    EXPECT_GT(integer(at(report, "heap"), "mb"), 0);
}

}  // namespace
}  // namespace velkor
