#include "../app/on_the_green.h"
#include "../engine/net/frames.h"
#include "engine/base/calendar.h"
#include "engine/files/json_files.h"
#include "play/help/fitting_room.h"
#include "play/help/notice_board.h"
#include "windows/win_layer.h"

#include <cstdlib>

namespace velkor {
namespace {

using testing::HasSubstr;

struct NoticeTest : OnTheGreen {
    TestServer service;
    Value answer{{"ok", true}, {"now", 1.7e12}};
    std::vector<std::string> reports;
    int asked = 0;
    NoticeBoard& board = app.part<NoticeBoard>();

    NoticeTest() {
        setenv("VK_HOST", ("localhost:" + std::to_string(service.port())).c_str(), 1);
        service.called.connect(_listening, [this](const std::shared_ptr<HttpCall>& call) {
            if (call->method == "POST") {
                reports.push_back(call->body);
            } else {
                ++asked;
            }
            call->answer(200, write_json(answer));
        });
    }
    ~NoticeTest() { unsetenv("VK_HOST"); }

    void notices(const List& all) { set(answer.as_object(), "list", all); }
    // What the next run shows by itself, or the menu.
    std::string opened(bool from_menu = false) {
        app.winl.close();
        wait(0.05);
        board.asked = false;
        int before = asked;
        board.open(from_menu);
        run_until([&] { return asked > before; });  // on a busy machine that takes its time
        for (double end = now() + 3; now() < end && !app.winl.is_open();) {
            run_frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(4));
        }
        wait(0.05);
        return app.winl.is_open() ? Hand::screen_text() : "";
    }
    void close(size_t report) {
        press("ปิด");
        ASSERT_TRUE(run_until([&] { return reports.size() > report; }));
    }

private:
    Life _listening;
};

TEST_F(NoticeTest, show_once_once_a_day_or_always) {
    notices({{{"id", 1}, {"title", "ครั้งเดียว"}, {"freq", "once"}},
             {{"id", 2}, {"title", "วันละครั้ง"}, {"freq", "daily"}},
             {{"id", 3}, {"title", "ทุกครั้ง"}}});
    EXPECT_THAT(opened(), HasSubstr("ครั้งเดียว"));
    press("›");
    EXPECT_THAT(Hand::screen_text(), HasSubstr("วันละครั้ง"));
    close(0);
    EXPECT_EQ(reports.at(0), R"({"kind":"view","ids":[1,2]})");
    EXPECT_THAT(opened(), HasSubstr("ทุกครั้ง"));
    EXPECT_FALSE(Hand::find("›")) << "the only one left";
    press("ไม่ต้องแสดงอีกวันนี้");
    close(1);
    EXPECT_EQ(opened(), "");
    EXPECT_THAT(opened(true), HasSubstr("1 / 3"));

    // Yesterday's daily one, and a new revision.
    write_json_file(user_files(), "notices.json", {{"seen:2:0", "2020-01-01"}, {"seen:1:0", "2020-01-01"}});
    notices({{{"id", 1}, {"rev", 1}, {"title", "ครั้งเดียว"}, {"freq", "once"}},
             {{"id", 2}, {"title", "วันละครั้ง"}, {"freq", "daily"}}});
    EXPECT_THAT(opened(), HasSubstr("1 / 2"));
}

TEST_F(NoticeTest, who_is_on_his_way_to_another_map_reads_them_there) {
    notices({{{"id", 3}, {"title", "ทุกครั้ง"}}});
    app.now.in_world = false;
    EXPECT_EQ(opened(), "");
    app.now.in_world = true;
    app.now.entered(0.0);
    run_until([this] { return app.winl.is_open(); });
    wait(0.05);
    EXPECT_THAT(Hand::screen_text(), HasSubstr("ทุกครั้ง"));
}

TEST_F(NoticeTest, a_page_says_how_long_and_trusts_no_markup) {
    for (double end : {1.7e9 + 90'000, 1.7e12 + 90'000'000}) {
        app.winl.close();
        board.show({{{"id", 1}, {"cd", true}, {"end", end}, {"body", "ดู [url=x]**นี่**"}}}, 1.7e9);
        wait(0.05);
        EXPECT_THAT(Hand::screen_text(), HasSubstr("⏳ เหลือเวลา 1 วัน 0"));
        EXPECT_THAT(Hand::screen_text(), HasSubstr("ดู ［url=x]นี่"));
    }
    constexpr std::array<std::array<const char*, 2>, 4> BOLD{{{"a **b** c", "a [b][color=#ffe08a]b[/color][/b] c"},
                                                              {"***b**", "*[b][color=#ffe08a]b[/color][/b]"},
                                                              {"**a\nb**", "**a\nb**"},
                                                              {"**a*b", "**a*b"}}};
    for (const auto& [written, shown] : BOLD) {
        EXPECT_EQ(NoticeBoard::markup_of(written), shown);
    }
}

using FittingRoomTest = Played;

TEST_F(FittingRoomTest, shows_what_can_be_worn) {
    take(R"({"t":"me","gaea":7,"cls":2,"puton":{}})");
    app.part<FittingRoom>().open({0, 14});
    wait(0.05);
    press("ชุดปัจจุบัน");
    press("ใส่ไอเทมนี้");
    app.part<FittingRoom>().open({1, 18});
    wait(0.05);
    EXPECT_TRUE(Hand::find("ไอเทมนี้สวมใส่ไม่ได้ — แสดงชุดปัจจุบัน"));
    EXPECT_FALSE(Hand::find("ใส่ไอเทมนี้"));
}

}  // namespace
}  // namespace velkor
