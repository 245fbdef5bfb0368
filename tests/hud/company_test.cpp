// Talking, parties, friends and duels, as the player sees them.
#include "../app/on_the_green.h"
#include "core/party.h"
#include "core/players.h"
#include "engine/base/text.h"
#include "engine/scene/mesh_node.h"
#include "engine/ui/button.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/hand.h"
#include "engine/ui/label.h"
#include "engine/ui/rich_label.h"
#include "engine/ui/text_field.h"
#include "hud/chat.h"
#include "hud/phone.h"
#include "play/bag/bag_window.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/targeting.h"
#include "world/world.h"
#include "world/world_map.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

constexpr int64_t SELF = 7, FRIEND = 8, STRANGER = 9;

struct CompanyTest : Played {
    CompanyTest() {
        app.own_character.write({{"gaea", SELF}, {"name", "ลม"}, {"cls", 1}});
        wait(0.1);
    }

    // What was sent since the last question.
    std::string take_sent() {
        std::vector<std::string> all;
        for (const Value& command : std::exchange(sent, {})) {
            all.push_back(write_json(command));
        }
        return join(all, " ");
    }
    // The last line of the chat.
    std::string last_line() const {
        std::string shown;
        for (const Label* label : app.phone->mini_chat.all<Label>()) {
            shown = label->text().empty() ? shown : label->text();
        }
        return split(shown, "\n").back();
    }
    // Of the open chat.
    static std::vector<std::string> rows() {
        std::vector<std::string> all;
        for (const RichLabel* row : Ui::main().root().find("chat_log")->all<RichLabel>()) {
            all.emplace_back(row->shown_text());
        }
        return all;
    }
    void join_party(int64_t master) {
        take(format(R"({"t":"party","pid":5,"master":%d,"opt":[2,1,1],"members":[)"
                    R"({"gaea":7,"name":"ลม","lv":3,"hp":[9,10]},{"gaea":8,"name":"ฝน","lv":4,"hp":[5,10]}]})",
                    master));
        wait(0.1);
    }
    static Actor& meet(World& world, int64_t gaea, const char* name) {
        world.on_event(
            {{"t", "pc"}, {"gaea", gaea}, {"id", gaea + 100}, {"name", name}, {"cls", 1}, {"pos", {5, 0, 5}}});
        return *world.actors.pcs.find(gaea);
    }
    // The choices of the question on the screen.
    static std::string choices() {
        wait(0.05);
        std::vector<std::string> all;
        if (Node* question = Ui::main().root().find("question")) {
            for (const Button* button : question->all<Button>()) {
                all.emplace_back(button->shown_text());
            }
        }
        return join(all, "|");
    }
    static void choose(const char* text) {
        wait(0.05);
        auto* button = dynamic_cast<Button*>(Hand::find(text));
        ASSERT_TRUE(button) << text << " is not among\n" << Hand::screen_text();
        button->press();
        wait(0.05);
    }
};

TEST_F(CompanyTest, a_typed_line_goes_where_it_is_meant_to_go) {
    join_party(FRIEND);
    take(R"({"t":"club","id":5,"name":"ว่าวลม"})");
    struct Case {
        const char* typed;
        const char* sent;  // type, listener and text; nothing when it stays here
        const char* shown;
    };
    for (Case c : {Case{"ไปไหนกัน", "2||ไปไหนกัน", "ลม: ไปไหนกัน"},
                   {"@ฝน อยู่ไหน", "3|ฝน|อยู่ไหน", "[ถึง ฝน] อยู่ไหน"},
                   {"/W a  b\nc", "3|a|b\nc", "[ถึง a] b c"},
                   {"@ฝน", "2||@ฝน", "ลม: @ฝน"},
                   {"@ฝน ", "", ""},
                   {"@ ฝน อยู่", "2||@ ฝน อยู่", "ลม: @ ฝน อยู่"},
                   {"/party รอด้วย", "4||รอด้วย", "[ปาร์ตี้] ลม: รอด้วย"},
                   {"/pรอ", "4||รอ", "[ปาร์ตี้] ลม: รอ"},
                   {"#รอ", "4||รอ", "[ปาร์ตี้] ลม: รอ"},
                   {"%ดี", "6||ดี", "[คลับ] ลม: ดี"},
                   {"!ดี", "7||ดี", "[พันธมิตร] ลม: ดี"},
                   {"/1 ขายยา", "8||ขายยา", "[พื้นที่] ลม: ขายยา"},
                   {"/2 หา 1", "9||หา 1", "[หาปาร์ตี้] ลม: หา 1"},
                   {"/YELL อู้", "10||อู้", "[ตะโกน] ลม: อู้"},
                   {"/say", "2||/say", "ลม: /say"},
                   {"/south", "2||/south", "ลม: /south"},
                   {"/1   ", "", ""},
                   {"#", "", ""}}) {
        sent.clear();
        app.phone->add_chat("-", "sys");
        app.chat.chat_send(c.typed);
        std::string line;
        for (const Value& m : sent) {
            line = format("%d|%s|%s", at(m, "type"), at(m, "to"), at(m, "text"));
        }
        EXPECT_EQ(line, c.sent) << c.typed;
        EXPECT_EQ(last_line(), *c.shown ? c.shown : "-") << c.typed;
    }
}

TEST_F(CompanyTest, a_line_without_a_listener_stays_here) {
    app.chat.chat_send("/r อยู่ไหน");
    EXPECT_EQ(toast(), "ยังไม่มีใครกระซิบมา");
    app.chat.chat_send("#อยู่ไหน");
    EXPECT_EQ(toast(), "ยังไม่ได้อยู่ในปาร์ตี้");
    for (const char* line : {"%อยู่ไหน", "!อยู่ไหน"}) {
        app.chat.chat_send(line);
        EXPECT_EQ(toast(), "ยังไม่ได้อยู่ในคลับ");
    }
    EXPECT_THAT(sent, IsEmpty());

    take(R"({"t":"chat","type":3,"name":"ฝน","text":"มานี่"})");
    app.chat.chat_send("/r ไปแล้ว");
    EXPECT_EQ(take_sent(), R"({"c":"chat","text":"ไปแล้ว","type":3,"to":"ฝน"})");
}

TEST_F(CompanyTest, who_changes_his_name_is_still_a_friend_and_a_member) {
    take(R"({"t":"me","gaea":7,"id":70,"name":"ลม"})");
    take(R"({"t":"pc","gaea":8,"id":80,"name":"ไหมทอง"})");
    take(R"({"t":"party","pid":5,"master":7,"members":[{"gaea":7,"name":"ลม"},{"gaea":8,"name":"ไหมทอง"}]})");
    take(R"({"t":"friends","list":[{"name":"ไหมทอง","db":80,"online":true,"map":[1,2]}]})");
    take(R"({"t":"pc","gaea":8,"id":80,"name":"ไหมเงิน"})");
    EXPECT_EQ(text(at(list(app.party.party, "members"), 1), "name"), "ไหมเงิน");
    EXPECT_FALSE(app.players.friends.contains("ไหมทอง"));
    EXPECT_TRUE(truth(record(app.players.friends, "ไหมเงิน"), "online"));

    // Somebody else takes the old name, and is nobody's friend.
    take(R"({"t":"pc","gaea":9,"id":90,"name":"ไหมทอง"})");
    EXPECT_FALSE(app.players.friends.contains("ไหมทอง"));
    take(R"({"t":"lookFb","fb":1,"what":"rename","name":"พายุ"})");
    EXPECT_EQ(text(at(list(app.party.party, "members"), size_t(0)), "name"), "พายุ");
}

TEST_F(CompanyTest, what_was_not_said_stays_in_its_line_and_whispers_show) {
    enter_green(app);
    ChatSheet& sheet = app.phone->sheet;
    sheet.open();
    sheet.show_tab("party");
    wait(0.1);
    sheet.write_to("รอด้วย");
    sheet.send();
    EXPECT_EQ(toast(), "ยังไม่ได้อยู่ในปาร์ตี้");
    EXPECT_EQ(sheet.written(), "รอด้วย");

    app.chat.whisper_to("ฝน");
    wait(0.1);
    sent.clear();
    sheet.send();
    EXPECT_EQ(toast(), "พิมพ์ข้อความก่อน");
    EXPECT_THAT(sent, IsEmpty()) << "nobody else hears her name";
    sheet.insert("อยู่ไหน");
    sheet.send();
    wait(0.1);
    EXPECT_EQ(sheet.written(), "");
    take(R"({"t":"chat","type":3,"name":"ฝน","text":"ที่สะพาน"})");
    EXPECT_THAT(rows(), ElementsAre("[ถึง ฝน] อยู่ไหน", "ฝน: ที่สะพาน"));
    take_sent();
    sheet.insert("รออยู่นะ");
    sheet.send();
    EXPECT_EQ(take_sent(), R"({"c":"chat","text":"รออยู่นะ","type":3,"to":"ฝน"})") << "nobody else hears what follows";
}

TEST_F(CompanyTest, words_stand_beside_a_chat_that_shows_and_not_beside_one_below_a_window) {
    auto place_of_words = [this] {
        app.notices.toast("มาแล้ว");
        Tree::main().update(0.02);
        wait(0.05);
        return static_cast<Control*>(Ui::main().root().find("toast"))->screen_rect().x;
    };
    app.phone->sheet.open();
    float beside = place_of_words();
    app.winl.open(app.part<BagWindow>());
    float over_bag = place_of_words();
    app.phone->sheet.close();
    EXPECT_EQ(place_of_words(), over_bag);
    EXPECT_NE(beside, over_bag);
}

TEST_F(CompanyTest, an_answer_goes_to_the_one_for_whom_it_was_begun) {
    enter_green(app);
    ChatSheet& sheet = app.phone->sheet;
    sheet.open();
    sheet.show_tab("whisper");
    take(R"({"t":"chat","type":3,"name":"ฝน","text":"มาไหม"})");
    wait(0.1);
    EXPECT_TRUE(Hand::find("ถึง ฝน"));
    sheet.insert("ไปสิ");
    take(R"({"t":"chat","type":3,"name":"ดาว","text":"ขายดาบไหม"})");
    wait(0.1);
    EXPECT_TRUE(Hand::find("ถึง ฝน"));
    sheet.send();
    EXPECT_EQ(take_sent(), R"({"c":"chat","text":"ไปสิ","type":3,"to":"ฝน"})");
    wait(0.1);
    EXPECT_TRUE(Hand::find("ถึง ฝน")) << "he goes on talking with her";
    sheet.insert("/r ไม่ขาย");
    sheet.send();
    EXPECT_EQ(take_sent(), R"({"c":"chat","text":"ไม่ขาย","type":3,"to":"ดาว"})");
}

TEST_F(CompanyTest, who_was_named_in_a_whisper_hears_the_next_line) {
    enter_green(app);
    ChatSheet& sheet = app.phone->sheet;
    sheet.open();
    sheet.show_tab("whisper");
    auto whisper_from = [this](const char* name) {
        app.dispatcher.take({{"t", "chat"}, {"type", 3}, {"name", name}, {"text", "หวัดดี"}});
    };
    auto listener_of = [&](std::string_view line) {
        sheet.insert(line);
        sent.clear();
        sheet.send();
        wait(0.1);
        return sent.empty() ? "nobody" : std::string(text(sent[0], "to"));
    };
    whisper_from("น้ำค้าง");
    EXPECT_EQ(listener_of("@ใบเตย คุยส่วนตัวหน่อย"), "ใบเตย");
    EXPECT_TRUE(Hand::find("ถึง ใบเตย"));
    EXPECT_EQ(listener_of("อย่าบอกใคร"), "ใบเตย");
    EXPECT_EQ(listener_of("/r หวัดดี"), "น้ำค้าง") << "who whispered last";
    EXPECT_EQ(listener_of("สบายดีไหม"), "น้ำค้าง");
    // Somebody whispers while the player writes to another one.
    sheet.insert("@ใบเตย ");
    whisper_from("ดาว");
    EXPECT_EQ(listener_of("มาหรือยัง"), "ใบเตย");
    EXPECT_EQ(listener_of("รออยู่"), "ใบเตย");
    whisper_from("ดาว");
    EXPECT_EQ(listener_of("ว่าไง"), "ดาว");
    // A phone's keyboard stays open.
    sheet.first<TextField>()->grab_focus();
    whisper_from("น้ำค้าง");
    EXPECT_EQ(listener_of("ตอบช้าหน่อยนะ"), "น้ำค้าง");
    // Whom he has chosen himself he goes on talking to, and the other one is offered in the list.
    sheet.answer("ดาว");
    whisper_from("ฝน");
    EXPECT_EQ(listener_of("ดาบเล่มนั้นขายแล้ว"), "ดาว");
    auto* to = sheet.first<DropDown>();
    ASSERT_EQ(to->entries().back(), "ถึง ฝน");
    to->chosen(int(to->entries().size()) - 1);
    EXPECT_EQ(listener_of("ไปสิ"), "ฝน");
    EXPECT_EQ(to->entries().size(), 7U);
}

TEST_F(CompanyTest, a_tap_on_a_whisper_answers_it_and_one_beside_it_keeps_the_channel) {
    enter_green(app);
    ChatSheet& sheet = app.phone->sheet;
    auto hear = [this](int type, const char* name) {
        app.dispatcher.take({{"t", "chat"}, {"type", type}, {"name", name}, {"text", "หวัดดี"}});
    };
    auto tap = [&](std::string_view what) {
        sheet.close();
        std::optional<HudHit> hit = app.phone->hit_at(Hand::find(what)->screen_rect().centre());
        ASSERT_TRUE(hit);
        app.phone->press(*hit);
        wait(0.1);
    };
    auto shown = [&] { return std::string(sheet.first<DropDown>()->text()); };
    auto say = [&](std::string_view line) {
        sheet.insert(line);
        sheet.send();
        wait(0.1);
        return take_sent();
    };
    hear(3, "ฝน");
    hear(2, "ดาว");
    wait(0.5);
    tap("ดาว: หวัดดี");
    EXPECT_EQ(shown(), "ทั่วไป");
    tap("ฝน: หวัดดี");
    EXPECT_EQ(shown(), "ถึง ฝน");
    hear(3, "ใบเตย");
    EXPECT_EQ(say("ว่าไง"), R"({"c":"chat","text":"ว่าไง","type":3,"to":"ฝน"})") << "whom he has tapped";
    sheet.close();
    sheet.open();
    EXPECT_EQ(shown(), "ทั่วไป") << "the next line is for all again";
    sheet.answer("ฝน");
    sheet.insert("เดี๋ยว");
    sheet.close();
    sheet.open();
    EXPECT_EQ(shown(), "ถึง ฝน") << "what was begun is still for her";
    sheet.write_to("");

    // What is written may say by itself who hears it.
    sheet.first<DropDown>()->chosen(0);
    for (auto [line, listener] :
         {std::pair("@ดาว ไป", "ถึง ดาว"), {"/r ไป", "ถึง ใบเตย"}, {"#ไป", "[ปาร์ตี้]"}, {"ไป", "ทั่วไป"}}) {
        sheet.write_to(line);
        EXPECT_EQ(shown(), listener) << line;
    }
    sheet.write_to("");

    hear(2, "ดาว");
    wait(0.5);
    hear(3, "ปลา");
    tap("ปลา: หวัดดี");
    EXPECT_EQ(shown(), "ทั่วไป") << "he can't have seen it yet";
    wait(0.5);
    tap("ปลา: หวัดดี");
    EXPECT_EQ(shown(), "ถึง ปลา");
}

TEST_F(CompanyTest, a_line_begun_before_any_whisper_is_for_the_first_who_whispers) {
    enter_green(app);
    ChatSheet& sheet = app.phone->sheet;
    sheet.open();
    sheet.insert("ไปสิ");
    take(R"({"t":"chat","type":3,"name":"ฝน","text":"มาไหม"})");
    sheet.show_tab("whisper");
    wait(0.1);
    take(R"({"t":"chat","type":3,"name":"ดาว","text":"ขายดาบไหม"})");
    wait(0.1);
    EXPECT_TRUE(Hand::find("ถึง ฝน"));
    sheet.send();
    EXPECT_EQ(take_sent(), R"({"c":"chat","text":"ไปสิ","type":3,"to":"ฝน"})");
}

TEST_F(CompanyTest, others_take_commands_and_know_the_items_in_a_line) {
    app.chat.takers.push_back([](std::string_view line) { return line.starts_with("str+"); });
    app.chat.links.take = [](const std::string& text) {
        Value item{{"s", 0}, {"e", int64_t(text_length(text))}, {"it", {{"id", {1, 1}}}}};
        return ChatLinks::Taken{{{1, 0, 3, 5, 0}}, {item}};
    };
    std::string wrapped;
    app.chat.links.wrap = [&](const List& links, const std::string& sender) {
        wrapped = sender + write_json(links);
        return links;
    };
    app.chat.chat_send("str+5");
    EXPECT_THAT(sent, IsEmpty());
    app.chat.chat_send("@ฝน <a>");
    EXPECT_EQ(take_sent(), R"({"c":"chat","text":"<a>","type":3,"to":"ฝน","links":[[1,0,3,5,0]]})");
    EXPECT_EQ(wrapped, R"(ลม[{"s":9,"e":12,"it":{"id":[1,1]}}])") << "they move with what stands before the text";
    take(R"({"t":"chat","type":2,"name":"ฝน","text":"ดู <a>","links":[{"s":3,"e":6,"item":{"id":[1,2]}},)"
         R"({"s":3,"e":99,"item":{}},{"s":9223372036854775807,"e":2,"item":{}},{"s":0,"e":1,"item":7},null]})");
    EXPECT_EQ(wrapped, R"(ฝน[{"s":7,"e":10,"it":{"id":[1,2]}}])");
    EXPECT_EQ(last_line(), "ฝน: ดู <a>");
}

TEST_F(CompanyTest, a_whisper_does_not_look_like_what_everybody_hears) {
    auto color_of = [this](int type) {
        app.dispatcher.take({{"t", "chat"}, {"type", type}, {"name", "ฝน"}, {"text", "หวัดดี"}});
        std::vector<Label*> lines = app.phone->mini_chat.all<Label>();
        auto newest = std::ranges::find(lines.rbegin(), lines.rend(), "ฝน: หวัดดี", &Label::text);
        return (*newest)->style().paint.color;
    };
    EXPECT_NE(color_of(3), color_of(2));
    EXPECT_EQ(color_of(8), color_of(2));
}

TEST_F(CompanyTest, lines_lie_under_their_tab_and_over_the_speakers_head) {
    std::vector<std::string> heads;
    Life life;
    app.chat.spoken.connect(life, [&](const std::string& name, const std::string& text, bool gm) {
        heads.push_back(name + " " + text + (gm ? " GM" : ""));
    });
    for (int type : {2, 3, 4, 5, 6, 7, 8, 258}) {
        app.dispatcher.take({{"t", "chat"}, {"type", type}, {"name", "ฝน"}, {"text", "n" + std::to_string(type)}});
    }
    EXPECT_THAT(heads, ElementsAre("ฝน n2", "ฝน n4", "ฝน n6", "ฝน n7", "ฝน n258 GM"));
    app.phone->sheet.open();
    for (auto [tab, shown] : {std::pair("party", "ฝน: n4"),
                              {"whisper", "ฝน: n3"},
                              {"club", "ฝน: n5|ฝน: n6"},
                              {"all", "ฝน: n2|ฝน: n3|ฝน: n4|ฝน: n5|ฝน: n6|ฝน: n7|ฝน: n8|ฝน: n258"}}) {
        app.phone->sheet.show_tab(tab);
        wait(0.05);
        EXPECT_EQ(join(rows(), "|"), shown) << tab;
    }
}

TEST_F(CompanyTest, the_party_is_kept_as_the_server_tells_it) {
    auto state = [this] {
        std::string all = format("%d led by %d:", app.party.id(), integer(app.party.party, "master"));
        for (const Value& member : list(app.party.party, "members")) {
            all += " " + value_text(at(member, "gaea")) + value_text(at(member, "hp"));
        }
        return all;
    };
    struct Case {
        const char* message;
        const char* state;
        const char* told;
    };
    join_party(FRIEND);
    EXPECT_THAT(Hand::screen_text(), HasSubstr("★ ฝน"));
    for (Case c : {
             Case{R"({"t":"partyHp","gaea":8,"hp":[1,10],"lv":0})", "5 led by 8: 7[9,10] 8[1,10]", ""},
             {R"({"t":"partyAdd","m":{"gaea":9,"name":"ดาว"}})", "5 led by 8: 7[9,10] 8[1,10] 9null", "ดาว เข้าร่วมปาร์ตี้"},
             {R"({"t":"partyAdd","m":5})", "5 led by 8: 7[9,10] 8[1,10] 9null", ""},
             {R"({"t":"partyMaster","pid":6,"master":7,"old":8})", "5 led by 8: 7[9,10] 8[1,10] 9null", ""},
             {R"({"t":"partyMaster","pid":5,"master":9,"old":8})", "5 led by 9: 9null 8[1,10] 7[9,10]", ""},
             {R"({"t":"party","pid":5,"master":9,"members":[{"gaea":8,"hp":[3,3]},{"gaea":7},"x"]})",
              "5 led by 9: 8[1,10] 7[9,10]", ""},
             {R"({"t":"partyDel","gaea":8})", "5 led by 9: 7[9,10]", " ออกจากปาร์ตี้"},
             {R"({"t":"partyDel","gaea":7})", "0 led by 9:", "ออกจากปาร์ตี้แล้ว"},
             {R"({"t":"partyMaster","pid":6,"master":7,"old":8})", "0 led by 7:", ""},
         }) {
        lines.clear();
        take(c.message);
        EXPECT_EQ(state(), c.state) << c.message;
        EXPECT_EQ(join(lines, "|"), c.told) << c.message;
    }
    for (auto [message, told] : {std::pair(R"({"t":"partyLureFb","ans":2,"name":"ฝน"})", "ฝน: ปาร์ตี้เต็ม"),
                                 {R"({"t":"partyLureFb","ans":40})", "เชิญไม่สำเร็จ (40)"},
                                 {R"({"t":"partyError","code":"x"})", "ปาร์ตี้: ทำรายการไม่สำเร็จ (x)"}}) {
        take(message);
        EXPECT_EQ(toast(), told);
    }
}

TEST_F(CompanyTest, who_asks_gets_an_answer) {
    struct Case {
        const char* question;
        const char* title;
        const char* yes;
        const char* no;
        const char* says_yes;
        const char* says_no;
        const char* over;  // both asked, and the other one agreed
    };
    for (Case c : {Case{R"({"t":"partyInvite","name":"ฝน","x":[1]})", "ฝน ชวนคุณเข้าปาร์ตี้", "ตกลง", "ปฏิเสธ",
                        R"({"c":"partyAnswer","ans":0,"inv":{"t":"partyInvite","name":"ฝน","x":[1]}})",
                        R"({"c":"partyAnswer","ans":1,"inv":{"t":"partyInvite","name":"ฝน","x":[1]}})",
                        R"({"t":"party","pid":3,"master":9,"members":[]})"},
                   {R"({"t":"conftAsk"})", "⚔ ผู้เล่น ขอประลองกับคุณ", "รับคำท้า", "ปฏิเสธ", R"({"c":"confrontAns","ok":true})",
                    R"({"c":"confrontAns","ok":false})", R"({"t":"conftStart","tar":9})"},
                   {R"({"t":"friendLure","name":"ฝน"})", "ฝน ขอเพิ่มคุณเป็นเพื่อน", "ตกลง", "ปฏิเสธ",
                    R"({"c":"friendAnswer","ok":true,"name":"ฝน"})", R"({"c":"friendAnswer","ok":false,"name":"ฝน"})",
                    R"({"t":"friendAddFb","fb":1,"name":"ฝน"})"}}) {
        take(c.question);
        EXPECT_THAT(Hand::screen_text(), HasSubstr(c.title));
        choose(c.yes);
        EXPECT_EQ(take_sent(), c.says_yes);
        take(c.question);
        choose("ยกเลิก");
        EXPECT_EQ(take_sent(), "") << "who closes it says nothing";
        take(c.question);
        wait(21);
        EXPECT_EQ(take_sent(), c.says_no);
        take(c.question);
        take(c.question);
        EXPECT_THAT(Hand::screen_text(), HasSubstr(c.title));
        take(c.over);
        EXPECT_THAT(Hand::screen_text(), Not(HasSubstr(c.title))) << "and he asked twice";
        take_sent();
        take(c.question);
        choose(c.no);
        EXPECT_EQ(take_sent(), c.says_no);
    }
}

TEST_F(CompanyTest, what_needs_both_in_one_place_ends_with_the_map) {
    World& world = enter_green(app);
    take(R"({"t":"tradeAsk","name":"ดาว"})");
    take(R"({"t":"conftAsk","name":"ดาว"})");
    take(R"({"t":"partyInvite","name":"ฝน"})");
    world.signals.pc_tapped(meet(world, FRIEND, "ฝน"));
    EXPECT_THAT(choices(), HasSubstr("ขอประลอง"));
    take_sent();
    app.now.left();
    EXPECT_EQ(choices(), "") << "he is no longer there";
    EXPECT_EQ(take_sent(), R"({"c":"tradeAns","ok":false} {"c":"confrontAns","ok":false})");
    EXPECT_THAT(Hand::screen_text(), HasSubstr("ฝน ชวนคุณเข้าปาร์ตี้"));
}

TEST_F(CompanyTest, menus_offer_what_can_be_done) {
    World& world = enter_green(app);
    Actor& known = meet(world, FRIEND, "ฝน");
    Actor& stranger = meet(world, STRANGER, "[b]ดาว");
    auto member_menu = [&](size_t index) {
        app.winl.end_question();
        app.phone->act("party_member", at(list(app.party.party, "members"), index));
        return choices();
    };

    app.players.deeds.clear();  // of others, who test them by themselves
    app.players.deeds.push_back([](const OtherPlayer&, std::vector<PlayerDeed>& menu) {
        menu.push_back({PlayerDeed::TRADE, "ขอเทรด", [] {}});
    });
    world.signals.pc_tapped(stranger);
    EXPECT_EQ(choices(), "ชวนปาร์ตี้|กระซิบ|เพิ่มเพื่อน|ขอเทรด|ยกเลิก");
    EXPECT_THAT(Hand::screen_text(), HasSubstr("[b]ดาว\n")) << "names are plain text";
    choose("ชวนปาร์ตี้");
    EXPECT_EQ(take_sent(), R"({"c":"partyInvite","cha":109,"opt":[1,1,1]})");
    EXPECT_EQ(toast(), "ส่งคำเชิญไปที่ [b]ดาว");

    join_party(SELF);
    take(R"({"t":"friends","list":[{"name":"ฝน"}]})");
    world.signals.pc_tapped(known);
    EXPECT_EQ(choices(), "กระซิบ|มอบหัวหน้าปาร์ตี้|ขอเทรด|ยกเลิก");
    choose("มอบหัวหน้าปาร์ตี้");
    EXPECT_EQ(take_sent(), R"({"c":"x45","op":"partyAuth","pid":5,"gaea":8})");
    EXPECT_EQ(member_menu(0), "ออกจากปาร์ตี้|ยกเลิก");
    EXPECT_EQ(member_menu(1), "เลือกเป้าหมาย|กระซิบ|มอบหัวหน้าปาร์ตี้|เตะออกจากปาร์ตี้|ยกเลิก");
    choose("เลือกเป้าหมาย");
    EXPECT_EQ(world.targeting.target, &known);
    member_menu(1);
    choose("เตะออกจากปาร์ตี้");
    EXPECT_EQ(take_sent(), R"({"c":"partyLeave","pid":5,"gaea":8})");

    join_party(FRIEND);
    world.on_event({{"t", "out"}, {"ids", {{0, FRIEND}}}});
    EXPECT_EQ(member_menu(1), "กระซิบ|ยกเลิก");
    choose("กระซิบ");
    EXPECT_TRUE(app.phone->sheet.is_open());
    EXPECT_THAT(Hand::screen_text(), HasSubstr("@ฝน "));
}

TEST_F(CompanyTest, friends_come_and_go) {
    take(R"({"t":"friends","list":[{"name":"ฝน","online":false},{"name":"ดาว","flag":-1},{"name":3}]})");
    auto state = [this](std::string_view name) { return write_json(at(app.players.friends, name)); };
    take(R"({"t":"friendState","name":"ใคร","online":true})");
    take(R"({"t":"friendState","name":"ฝน","flag":2,"online":true,"ch":3})");
    take(R"({"t":"friendState","name":"ฝน","flag":-1,"online":true,"ch":4})");
    take(R"({"t":"friendState","name":"ดาว","flag":1,"ch":5})");
    EXPECT_THAT(take_lines(), ElementsAre("เพื่อน ฝน ออนไลน์แล้ว"));
    EXPECT_EQ(state("ฝน"), R"({"name":"ฝน","online":true,"flag":2,"ch":4})");
    EXPECT_EQ(state("ดาว"), R"({"name":"ดาว","flag":-1,"online":false,"ch":5})");

    take(R"({"t":"friendDelFb","fb":0,"name":"ฝน"})");
    take(R"({"t":"friendBlockFb","fb":0,"name":"ฝน"})");
    EXPECT_EQ(app.players.friends.size(), 2);
    EXPECT_THAT(sent, IsEmpty());
    take(R"({"t":"friendDelFb","fb":1,"name":"ฝน"})");
    take(R"({"t":"friendAddFb","fb":1,"name":"ฝน"})");
    take(R"({"t":"friendAddFb","fb":9,"name":"ฝน"})");
    EXPECT_EQ(app.players.friends.size(), 1);
    EXPECT_EQ(take_sent(), R"({"c":"friendList"})");
    take(R"({"t":"friends","list":[{"name":"เมฆ","db":5}]})");
    take(R"({"t":"friends","list":[{"name":"หมอก","db":5}]})");
    EXPECT_FALSE(app.players.friends.contains("เมฆ")) << "he has another name now";
    EXPECT_THAT(take_lines(), ElementsAre("ลบ ฝน ออกจากรายชื่อแล้ว", "เพิ่ม ฝน เป็นเพื่อนแล้ว", "เพิ่มเพื่อน: ผิดพลาด"));
}

TEST_F(CompanyTest, a_duel_has_a_ring_a_countdown_and_an_end) {
    World& world = enter_green(app);
    auto banner = [] {
        Node* label = Ui::main().root().find("banner");
        return label ? std::string(static_cast<Control*>(label)->shown_text()) : "";
    };
    size_t before = world.children().size();
    take(R"({"t":"conftStart","name":"ฝน","tar":8,"pos":[100,0,50],"type":2})");
    ASSERT_EQ(world.children().size(), before + 1);
    Box ring = static_cast<MeshNode*>(world.children().back())->box();
    EXPECT_NEAR(ring.centre().x, 100, 1);
    EXPECT_NEAR(ring.centre().z, -50, 1);
    EXPECT_NEAR(ring.size().x, 500, 20);
    std::string shown;
    for (int i = 0; i < 3; ++i) {
        wait(0.3);
        shown += banner();
        wait(0.7);
    }
    EXPECT_EQ(shown, "543");
    EXPECT_EQ(world.targeting.duel_tar, -1);
    world.on_event({{"t", "crow"}, {"gid", 3}, {"cid", {0, 1}}, {"pos", {5, 0, 9}}});
    world.targeting.set_target(world.actors.crows.find(3));
    take(R"({"t":"conftFight"})");
    EXPECT_FALSE(world.targeting.target) << "it was about another one";
    world.on_event({{"t", "out"}, {"ids", {{2, 3}}}});
    EXPECT_EQ(world.targeting.duel_tar, 8);
    EXPECT_EQ(banner(), "FIGHT!");
    wait(1.5);
    EXPECT_EQ(banner(), "") << "the countdown is over";

    world.on_event({{"t", "pc"}, {"gaea", 8}, {"name", "ฝน"}, {"cls", 1}, {"pos", {5, 0, 5}}});
    world.targeting.set_target(world.actors.pcs.find(8));
    world.targeting.auto_attack = true;
    lines.clear();
    take(R"({"t":"conftEnd","why":1})");
    wait(0.1);
    EXPECT_EQ(world.targeting.duel_tar, -1);
    EXPECT_FALSE(world.targeting.auto_attack);
    EXPECT_THAT(lines, ElementsAre("คุณชนะการประลอง!"));
    EXPECT_EQ(world.children().size(), before + 1) << "the opponent stays, the ring goes";
    take(R"({"t":"conftEnd","fb":99})");
    EXPECT_EQ(lines.back(), "การประลองจบลง");
}

// ---- what players write is text and nothing else

TEST_F(CompanyTest, odd_lines_are_shown_as_harmless_text) {
    app.phone->sheet.open();
    wait(0.1);
    auto row_after = [this](const std::string& name, const std::string& said) {
        app.dispatcher.take({{"t", "chat"}, {"type", 2}, {"name", name}, {"text", said}});
        wait(0.05);
        Node* log = Ui::main().root().find("chat_log");
        return log->all<RichLabel>().back();
    };
    std::string markup = "[color=#ff0000]แดง[/color] [url=x]กด[/url] [b]หนา[/b] [lb]";
    RichLabel* row = row_after("[b]ฝน[/b]", markup);
    EXPECT_EQ(row->shown_text(), "[b]ฝน[/b]: " + markup);
    EXPECT_EQ(last_line(), "[b]ฝน[/b]: " + markup);
    float line = row_after("ฝน", "ดี")->size().y;

    std::string marks = "ก";
    for (int i = 0; i < 10'000; ++i) {
        marks += "\u0E49";
    }
    std::string lies = "ดี";
    for (int i = 0; i < 50; ++i) {
        lies += "\nระบบ: ส่งรหัสผ่านมา";
    }
    for (const std::string& odd : {marks, lies, std::string("\x01\x1b[31m\x7f\r\b\t"), std::string("\xff\xfe\xc0"),
                                   std::string("שלום مرحبا \u202Eกลับด้าน\u202C"), std::string(100'000, 'W')}) {
        row = row_after("ฝน", odd);
        EXPECT_LT(row->size().y, 12 * line) << odd.substr(0, 20);
        EXPECT_FALSE(contains(row->shown_text(), "\n"));
        EXPECT_LT(row->shown_text().size(), 2000);
        EXPECT_TRUE(last_line().starts_with("ฝน: ")) << last_line().substr(0, 20);
    }
}

}  // namespace
}  // namespace velkor
