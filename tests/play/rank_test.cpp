#include "../app/played.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/ui/scroll.h"
#include "hud/hud_actions.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

struct RankTest : Played {
    void row(int cha, std::string_view rest) {
        take(format(R"({"t":"rankRow","r":{"cha":%d,"name":"ผู้เล่น%d",%s}})", cha, cha, rest));
    }
    void rows_end() {
        take(R"({"t":"rankRow","fb":0})");
        wait(0.05);
    }
    // The names from the top down.
    static std::vector<std::string> names() {
        std::vector<std::pair<float, std::string>> found;
        for (Control* control : Ui::main().root().all<Control>()) {
            if (control->visible_in_tree() && contains(control->shown_text(), "ผู้เล่น") &&
                !contains(control->shown_text(), "อันดับ")) {
                found.emplace_back(control->screen_rect().y, control->shown_text());
            }
        }
        std::ranges::sort(found);
        std::vector<std::string> names;
        for (auto& [y, name] : found) {
            names.push_back(name);
        }
        return names;
    }
};

using testing::ElementsAre;
using testing::SizeIs;

TEST_F(RankTest, each_list_has_its_own_order_and_nobody_stands_in_it_twice) {
    app.hud_actions.open("RANK");
    wait(0.05);
    EXPECT_TRUE(Hand::find("กำลังโหลด…"));
    take(R"({"t":"rankRow","fb":2})");
    row(5, R"("lv":30,"cls":0,"school":1,"level":true,"online":true)");
    row(3, R"("lv":30,"cls":1,"school":5,"level":true)");
    row(9, R"("lv":44,"cls":6,"level":true)");
    row(9, R"("lv":44,"cls":6,"pk":true,"kills":7,"deaths":4)");
    row(4, R"("lv":12,"cls":1,"pk":true,"kills":7,"deaths":2)");
    row(8, R"("lv":10,"cls":1,"rich":true,"money":9e12)");
    rows_end();
    EXPECT_THAT(names(), ElementsAre("ผู้เล่น9", "ผู้เล่น3", "● ผู้เล่น5"));
    EXPECT_TRUE(Hand::find("ตะวัน · หมัด"));
    EXPECT_TRUE(Hand::find("- · ดาบ")) << "of a school that nobody knows";
    press("PK");
    EXPECT_THAT(names(), ElementsAre("ผู้เล่น4", "ผู้เล่น9"));
    EXPECT_TRUE(Hand::find("7 / 2"));
    press("รวยที่สุด");
    EXPECT_TRUE(Hand::find("9,000,000,000,000"));
    press("หมัด");
    EXPECT_THAT(names(), ElementsAre("ผู้เล่น9", "● ผู้เล่น5"));
    press("นินจา");
    EXPECT_TRUE(Hand::find("ไม่มีข้อมูล"));
}

TEST_F(RankTest, asks_again_after_a_minute_or_when_told_to) {
    app.hud_actions.open("RANK");
    row(1, R"("level":true)");
    rows_end();
    app.winl.close();
    wait(30);
    app.hud_actions.open("RANK");
    EXPECT_THAT(sent, SizeIs(1));
    app.winl.close();
    wait(31);
    app.hud_actions.open("RANK");
    EXPECT_THAT(sent, SizeIs(2));
    wait(0.05);
    press("⟳");
    EXPECT_THAT(sent, SizeIs(3));
}

TEST_F(RankTest, tabs_that_do_not_fit_stay_where_the_finger_moved_them) {
    Ui::main().resize({1280, 720});
    auto strip = [] {
        wait(0.05);
        return static_cast<ScrollArea*>(Hand::find("rank tabs"));
    };
    app.hud_actions.open("RANK");
    float most = strip()->most_offset().x;
    EXPECT_GT(most, 20);
    strip()->set_offset({most, 0});
    rows_end();
    EXPECT_EQ(strip()->offset().x, most) << "the list came while the player looked for a tab";
    press("นักมายากล");
    EXPECT_EQ(strip()->offset().x, most);
    app.winl.close();
    wait(0.1);
    app.hud_actions.open("RANK");
    EXPECT_GT(strip()->offset().x, 0) << "the chosen tab is in view";
}

}  // namespace
}  // namespace velkor
