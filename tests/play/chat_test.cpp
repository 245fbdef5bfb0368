#include "hud/chat.h"
#include "../app/on_the_green.h"
#include "core/bag.h"
#include "engine/base/text.h"
#include "engine/files/json_files.h"
#include "engine/text/rich.h"
#include "engine/ui/rich_label.h"
#include "engine/ui/text_field.h"
#include "hud/phone.h"
#include "play/chat/chat_macros.h"
#include "play/chat/item_links.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct ChatExtensionsTest : OnTheGreen {
    std::vector<std::string> said() { return take_sent({"chat", "statsUp"}); }
    std::vector<std::string> say(std::string_view line) {
        app.chat.chat_send(line);
        return said();
    }
};

struct ItemLinksTest : ChatExtensionsTest {
    ItemLinksTest() {
        take(R"({"t":"inven","list":[{"x":0,"y":0,"id":[0,1],"dmg":7},{"x":1,"y":2,"id":[0,1],"dmg":7},)"
             R"({"x":2,"y":0,"id":[1,18],"n":5}]})");
        app.own_character.write({{"puton", {{"5", List{0, 14}}}}, {"grade", {{"5", 3}}}});
        wait(0.05);
    }
    void link(BagCell cell) { links.link(BagSpot(app.bag, cell)); }
    std::string written() const { return app.phone->sheet.written(); }
    // What the player wrote, as it goes out.
    std::vector<std::string> send() {
        app.phone->sheet.send();
        std::vector<std::string> found;
        for (const Value& command : std::exchange(sent, {})) {
            if (text(command, "c") == "chat") {
                found.push_back(write_json(at(command, "links")));
            }
        }
        return found;
    }

    ItemLinks& links = app.part<ItemLinks>();
};

TEST_F(ChatExtensionsTest, closing_it_keeps_a_quick_second_tap_off_what_lies_below) {
    app.phone->sheet.open();
    wait(0.8);
    Vec2 finger = Hand::find("✕")->screen_rect().centre();
    for (Touch::Phase phase : {Touch::PRESS, Touch::RELEASE}) {
        Ui::main().take_input({Touch{.phase = phase, .position = finger}, now()});
    }
    EXPECT_FALSE(app.phone->sheet.is_open());
    wait(0.1);
    EXPECT_FALSE(Ui::main().is_meant(finger, now()));
    wait(0.4);
    EXPECT_TRUE(Ui::main().is_meant(finger, now()));
}

TEST_F(ChatExtensionsTest, villagers_talk_to_who_has_said_something) {
    auto tap = [](Vec2 place) {
        for (Touch::Phase phase : {Touch::PRESS, Touch::RELEASE}) {
            Ui::main().take_input({Touch{.phase = phase, .position = place}, now()});
            wait(0.05);
        }
    };
    app.phone->sheet.open();
    wait(1);
    tap(Hand::find("chat_line")->screen_rect().centre());
    ASSERT_TRUE(Ui::main().typing());
    Ui::main().take_input({TypedText{"ดีจ้า"}, now()});
    press("ส่ง");
    tap({1100, 300});
    app.now.npc_near = &world.actors.make_actor(Actor::NPC, 77);
    app.now.npc_near->cid = "8,4";
    take(R"({"t":"npcfb","fb":1,"npc":[8,4]})");
    EXPECT_TRUE(app.winl.is_open());
    app.winl.close();
    app.phone->sheet.insert("เดี๋ยวมา");
    take(R"({"t":"storageCardFb","fb":1})");
    EXPECT_TRUE(app.winl.is_open());
    app.winl.close();
    EXPECT_EQ(app.phone->sheet.written(), "เดี๋ยวมา") << "the line waits";
}

TEST_F(ItemLinksTest, go_out_by_where_the_pieces_lie_and_can_be_tapped_in_the_own_line) {
    app.winl.confirm("ออกจากปาร์ตี้?", {});
    link({0, 0});
    EXPECT_FALSE(app.winl.is_open());
    std::string sword = written();
    EXPECT_THAT(sword, testing::MatchesRegex("<.+ \\+7>"));
    link({2, 1});
    links.link(Slot::RIGHT_HAND);
    links.link(Slot::HAT);
    link({0, 2});
    EXPECT_EQ(toast(), "ลิงก์ไอเทมได้สูงสุด 3 ชิ้นต่อข้อความ");
    auto length = int64_t(text_length(sword)), whole = int64_t(text_length(written()));
    std::string all = written();
    EXPECT_THAT(send(), ElementsAre(format("[[1,0,%d,0,0],[1,%d,%d,131073,0],[2,%d,%d,5,0]]", length, length,
                                           2 * length, 2 * length, whole)));
    wait(0.05);
    auto* line = dynamic_cast<RichLabel*>(Hand::find("น้ำผึ้ง: " + all));
    ASSERT_TRUE(line) << Hand::screen_text();
    line->link_pressed("cl:1");
    wait(0.05);
    EXPECT_TRUE(Hand::find("💬 ลิงก์จาก น้ำผึ้ง")) << Hand::screen_text();
}

TEST_F(ItemLinksTest, only_whole_names_of_pieces_that_are_still_there_are_links) {
    link({0, 0});
    std::string sword = written();
    app.phone->sheet.write_to(text_cut(sword, text_length(sword) - 1));
    EXPECT_THAT(send(), ElementsAre("null")) << "a letter is gone";

    link({0, 0});
    app.chat.chat_send("สวัสดี");
    sent.clear();
    EXPECT_THAT(send(), ElementsAre(HasSubstr("[[1,0,"))) << "another line went out meanwhile";

    link({0, 0});
    app.bag.rearrange({{{0, 0}, {0, 2}, 5}, {{2, 1}, {0, 0}, 1}, {{0, 2}, {1, 0}, 1}});
    std::vector<std::string> moved = send();
    EXPECT_THAT(moved, ElementsAre(testing::Not(HasSubstr(",0,0]"))));

    app.phone->sheet.write_to(std::string(95, 'a'));
    link({0, 0});
    EXPECT_EQ(toast(), "ข้อความยาวเกินไป ลบข้อความบางส่วนก่อน");
}

TEST_F(ItemLinksTest, of_others_show_as_text_where_they_make_no_sense) {
    List found = as_list(*parse_json(R"([{"s":7,"e":10,"it":{"id":[0,1]}},{"s":3,"e":6,"it":{"id":[0,14]}},)"
                                     R"({"s":4,"e":9,"it":{"id":[0,1]}},{"s":1,"e":99,"it":{"id":[0,1]}}])"));
    ChatLine line{"[b]<A> <B>", "chat", app.chat.links.wrap(found, "ปลา")};
    RichText shown = parse_markup(markup_of(line));
    EXPECT_EQ(shown.text, line.text);
    EXPECT_THAT(shown.links, ElementsAre("cl:2", "cl:1"));
    for (int i = 0; i < 700; ++i) {
        app.chat.links.wrap({found.front()}, "ปลา");
    }
    app.chat.links.open("cl:2");
    EXPECT_EQ(toast(), "ลิงก์นี้หมดอายุแล้ว");
}

TEST_F(ChatExtensionsTest, points_are_spent_by_a_line) {
    app.own_character.write({{"statPoint", 4}});
    EXPECT_THAT(say(" /STR 10 "), ElementsAre(R"({"c":"statsUp","add":[0,4,0,0,0,0]})"));
    EXPECT_THAT(take_lines(), ElementsAre("อัพ STR +4 (แต้มคงเหลือก่อนอัพ 4)"));
    EXPECT_THAT(say("/int 3"), ElementsAre(R"({"c":"statsUp","add":[0,0,3,0,0,0]})"));
    EXPECT_THAT(say("/sta 2"), ElementsAre(R"({"c":"statsUp","add":[0,0,0,0,0,2]})"));
    take_lines();
    for (const char* line : {"/str", "/str -5", "/pow 0"}) {
        EXPECT_THAT(say(line), IsEmpty()) << line;
        EXPECT_THAT(take_lines(), ElementsAre(HasSubstr("วิธีใช้"))) << line;
    }
    for (const char* line : {"/str10", "/strength 5", "/str 5 5", "str 5", "/str -"}) {
        EXPECT_THAT(say(line), ElementsAre(HasSubstr(R"("c":"chat")"))) << line;
    }
    app.own_character.write({{"statPoint", 0}});
    EXPECT_THAT(say("/dex 2"), IsEmpty());
    EXPECT_EQ(toast(), "ไม่มีแต้มสถานะเหลือ");
}

TEST_F(ChatExtensionsTest, macros_are_kept_and_sent_as_if_they_were_typed) {
    write_json_file(user_files(), "macro.json", List{"/pow 1", nullptr, "  ", "สวัสดี"});
    app.own_character.write({{"statPoint", 1}});
    Ui::main().resize({1600, 2400});  // all of it is in view
    ChatMacros macros(app);
    macros.open();
    wait(0.05);
    press("send macro 0");
    wait(0.4);
    touch("send macro 3");
    touch("send macro 3");
    EXPECT_THAT(said(), ElementsAre(HasSubstr("statsUp"), HasSubstr("สวัสดี"))) << "two quick taps say it once";
    press("send macro 2");
    EXPECT_EQ(toast(), "มาโคร 3 ยังว่าง — ตั้งได้ที่เมนูแชทมาโคร");
    press("send macro 9");
    EXPECT_EQ(toast(), "มาโคร 0 ยังว่าง — ตั้งได้ที่เมนูแชทมาโคร");

    auto* field = dynamic_cast<TextField*>(Hand::find("macro 9"));
    ASSERT_TRUE(field);
    field->changed("ไปกัน");
    app.winl.close();
    EXPECT_EQ(as_text(at(read_json_file(user_files(), "macro.json"), 9)), "ไปกัน");
    EXPECT_THAT(said(), IsEmpty());
}

}  // namespace
}  // namespace velkor
