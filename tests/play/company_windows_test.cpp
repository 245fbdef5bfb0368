#include "../app/played.h"
#include "core/party.h"
#include "core/players.h"
#include "engine/base/text.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text_field.h"
#include "hud/hud_actions.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct CompanyWindowsTest : Played {
    CompanyWindowsTest() { take(R"({"t":"me","gaea":7,"name":"น้ำผึ้ง"})"); }

    void open(std::string_view key) {
        app.hud_actions.open(key);
        wait(0.05);
        sent.clear();
    }
    // There are other controls with the same text.
    static void press_tab(std::string_view label) {
        for (Button* button : Ui::main().root().all<Button>()) {
            if (button->text() == label && button->name.empty()) {
                button->press();
                return wait(0.05);
            }
        }
        FAIL() << label;
    }
    // What of these is on the screen, from the top down.
    static std::vector<std::string> in_order(std::vector<std::string> texts) {
        std::erase_if(texts, [](const std::string& text) { return !Hand::find(text); });
        std::ranges::sort(texts, {}, [](const std::string& text) { return Hand::find(text)->screen_rect().y; });
        return texts;
    }
};

TEST_F(CompanyWindowsTest, only_who_leads_the_party_changes_its_rules) {
    open("MENU_PARTY_BUTTON");
    EXPECT_TRUE(Hand::find("ยังไม่ได้อยู่ในปาร์ตี้ — แตะตัวละครผู้เล่นอื่นแล้วเลือก \"ชวนปาร์ตี้\""));
    tell(R"({"t":"party","pid":5,"master":7,"opt":[1,2],"members":[)"
         R"({"gaea":7,"name":"น้ำผึ้ง","lv":9,"hp":[1200,3000]},{"gaea":9,"name":"ต้นกล้า","lv":7,"hp":[1]},3]})");
    EXPECT_TRUE(Hand::find("★ น้ำผึ้ง"));
    EXPECT_TRUE(Hand::find("Lv.9   HP 1,200/3,000"));
    EXPECT_TRUE(Hand::find("แบ่งไอเทม: เก็บได้อิสระ · แบ่งเงิน: หัวหน้าเก็บทั้งหมด"));
    press("เปลี่ยนกติกาแบ่งไอเทม");
    press("วนตามลำดับ");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"partyOption","pid":5,"opt":[3,2,1]})"));
    press("member 9");
    press("เตะออกจากปาร์ตี้");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"partyLeave","pid":5,"gaea":9})"));

    tell(R"({"t":"partyMaster","pid":5,"master":9,"old":7})");
    tell(R"({"t":"partyOpt","opt":[77,-1,"x"]})");
    EXPECT_FALSE(Hand::find("เปลี่ยนกติกาแบ่งไอเทม"));
    EXPECT_TRUE(Hand::find("แบ่งไอเทม: - · แบ่งเงิน: -"));
    press("ออกจากปาร์ตี้");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"partyLeave","pid":5,"gaea":7})"));
    tell(R"({"t":"partyDel","gaea":7})");
    EXPECT_EQ(toast(), "ออกจากปาร์ตี้แล้ว") << "nobody has sent him away";
}

TEST_F(CompanyWindowsTest, friends_are_listed_and_can_be_reached) {
    open("MENU_FRIEND_BUTTON");
    tell(R"({"t":"friends","list":[{"name":"Beta","db":4,"online":true,"lv":3,"map":[1,0]},{"name":"Aaron","lv":12},)"
         R"({"name":"Alpha","online":true},{"name":"Foe","flag":-1,"online":true},{"db":3},7]})");
    EXPECT_TRUE(Hand::find("2/3 ออนไลน์"));
    EXPECT_THAT(in_order({"○ Aaron", "● Beta", "● Foe", "● Alpha"}), ElementsAre("● Alpha", "● Beta", "○ Aaron"));
    EXPECT_FALSE(Hand::find("friend Aaron ปาร์ตี้"));
    press("friend Beta ปาร์ตี้");
    press("friend Alpha ปาร์ตี้");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"partyInvite","cha":4,"opt":[1,1,1]})"));
    EXPECT_EQ(toast(), "ยังโหลดข้อมูลตัวละครไม่ครบ") << "of whom no character is known";
    press("friend Aaron ลบ");
    press("ลบ");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"friendDel","name":"Aaron"})"));
    press_tab("บล็อก");
    press("friend Foe ปลดบล็อก");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"friendDel","name":"Foe"})"));
    press_tab("เพื่อน");
    press("friend Beta กระซิบ");
    EXPECT_FALSE(app.winl.is_open());
}

TEST_F(CompanyWindowsTest, whoever_goes_on_tapping_unblocks_nobody_else) {
    open("MENU_FRIEND_BUTTON");
    tell(R"({"t":"friends","list":[{"name":"Aaron","flag":-1},{"name":"Beta","flag":-1}]})");
    press_tab("บล็อก");
    wait(1);
    Vec2 place = Hand::find("friend Aaron ปลดบล็อก")->screen_rect().centre();
    auto tap = [place] {
        for (Touch::Phase phase : {Touch::PRESS, Touch::RELEASE}) {
            Ui::main().take_input({Touch{.phase = phase, .position = place}, now()});
        }
        wait(0.1);
    };
    tap();
    take(R"({"t":"friendDelFb","fb":1,"name":"Aaron"})");
    while (Hand::find("friend Aaron ปลดบล็อก")) {
        wait(0.05);
    }
    EXPECT_TRUE(Hand::find("friend Beta ปลดบล็อก"));
    tap();
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"friendDel","name":"Aaron"})"));
    wait(0.4);
    tap();
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"friendDel","name":"Beta"})"));
}

TEST_F(CompanyWindowsTest, each_tab_stays_where_it_was_scrolled_to) {
    List all;
    for (int i = 0; i < 60; ++i) {
        all.push_back({{"name", format("friend%d", i)}, {"flag", i % 2 ? -1 : 1}});
    }
    open("MENU_FRIEND_BUTTON");
    app.dispatcher.take({{"t", "friends"}, {"list", std::move(all)}});
    wait(0.05);
    auto list = [](std::string_view tab) -> ScrollArea& {
        return *dynamic_cast<ScrollArea*>(Ui::main().root().find(format("friend %s body", tab)));
    };
    list("friend").set_offset({0, 300});
    press_tab("บล็อก");
    EXPECT_EQ(list("block").offset().y, 0);
    press_tab("เพื่อน");
    EXPECT_EQ(list("friend").offset().y, 300);
    app.winl.close();
    wait(0.05);
    open("MENU_FRIEND_BUTTON");
    EXPECT_EQ(list("friend").offset().y, 0) << "opened anew";
}

TEST_F(CompanyWindowsTest, a_name_is_sent_once_and_never_an_empty_one) {
    open("MENU_FRIEND_BUTTON");
    auto write = [](std::string name) {
        auto* field = dynamic_cast<TextField*>(Hand::find("friend name"));
        ASSERT_TRUE(field);
        field->set_text(name);
        field->changed(name);
    };
    write("   ");
    press("เพิ่มเพื่อน name");
    EXPECT_THAT(take_sent(), IsEmpty());
    write(" ฟ้า ");
    press("บล็อก name");
    press("บล็อก name");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"friendBlock","name":"ฟ้า"})"));
    write("ฝน");
    static_cast<Control*>(Hand::find("friend name"))->grab_focus();
    Ui::main().take_input({KeyPress{.key = Key::ENTER}, now()});
    EXPECT_THAT(take_sent(), ElementsAre(testing::HasSubstr("friendAdd")));
    EXPECT_EQ(toast(), "ส่งคำขอเป็นเพื่อนไปที่ ฝน");
}

}  // namespace
}  // namespace velkor
