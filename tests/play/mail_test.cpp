#include "../app/played.h"
#include "core/bag.h"
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "hud/hud_actions.h"
#include "play/mail/mail_window.h"
#include "windows/item_actions.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct MailTest : Played {
    MailTest() {
        take(R"({"t":"me","gaea":7,"name":"น้ำผึ้ง","level":40,"money":999})");
        take(R"({"t":"inven","list":[{"x":0,"y":0,"id":[0,1],"dmg":7},{"x":1,"y":0,"id":[1,18],"n":12}]})");
        window.mail_open(3 * 65536 + 2);
        wait(0.05);
    }
    MailWindow& window = app.part<MailWindow>();
    PostBox& box = app.part<PostBox>();

    void open_box() {
        take(R"({"t":"postBoxFb","fb":1})");
        wait(0.05);
        sent.clear();
    }
    void come(std::string_view post) {
        take(format(R"({"t":"postData","rows":1,"post":%s})", post));
        wait(0.05);
    }
    void write(std::string to, std::string money) {
        box.draft.to = std::move(to);
        box.draft.title = " ถึงเพื่อน ";
        box.draft.text = "คิดถึง";
        box.draft.money = std::move(money);
        press("เขียนจดหมาย");
    }
};

TEST_F(MailTest, lists_letters_and_marks_those_that_were_read) {
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"postBoxOpen","mid":2,"sid":3})", R"({"c":"postGet"})"));
    EXPECT_THAT(screen(), HasSubstr("กำลังโหลด…"));
    take(R"({"t":"postData","rows":0,"post":{"id":"0"}})");
    wait(0.05);
    EXPECT_THAT(screen(), HasSubstr("ไม่มีจดหมาย"));
    come(R"({"id":5,"title":"เก่า","sent":1700000000,"state":4,"text":"กลับมา","item":{"id":[1,18],"n":3}})");
    come(R"({"id":"6","title":"","sent":1700000100,"state":0,"money":5})");
    come(R"({"id":"7","title":"ซ่อน","sent":1700000200,"state":2})");
    EXPECT_THAT(screen(), HasSubstr("● (ไม่มีหัวเรื่อง)\nระบบ · 15/11 05:15 · 💰"));
    EXPECT_THAT(screen(), testing::Not(HasSubstr("ซ่อน")));
    sent.clear();
    press("letter 5");
    EXPECT_THAT(screen(), HasSubstr("15/11 05:13 · ตีกลับ"));
    EXPECT_FALSE(Hand::find("return 5")) << "it has come back already";
    press("รับของ");
    EXPECT_THAT(toast(), HasSubstr("ก่อนรับของ"));
    press("กลับ");
    press("letter 5");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"postOpen","id":5})"));
    take(R"({"t":"postNew"})");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"postGet"})"));
    EXPECT_TRUE(Hand::find("take for 0 5")) << "what is being read stays";
    tell(R"({"t":"postInfo","all":2})");
    tell(R"({"t":"postData","rows":2,"post":{"id":8,"title":"ใหม่","sent":1700000300}})");
    EXPECT_TRUE(Hand::find("take for 0 5")) << "until the whole new list is there";
    tell(R"({"t":"postData","rows":2,"post":{"id":5,"title":"เก่า","sent":1700000000,"money":5}})");
    EXPECT_TRUE(Hand::find("take for 0 5"));
    EXPECT_FALSE(box.letter("7"));
}

TEST_F(MailTest, what_has_to_be_paid_for_says_how_much_and_is_taken_once) {
    open_box();
    come(R"({"id":"6","title":"งอบ","sent":9,"item":{"id":[30,1],"n":1},"money":50,"charge":1200})");
    press("letter 6");
    sent.clear();
    press("รับของ (จ่าย 1,200)");
    press("รับของ (จ่าย 1,200)");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"postTake","id":"6","item":true,"money":false})"));
    take(R"({"t":"postTakeFb","id":"6","res":0,"item":true,"money":false})");
    wait(0.05);
    press("รับของ");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"postTake","id":"6","item":false,"money":true})"));
    take(R"({"t":"postTakeFb","id":6,"res":3})");
    EXPECT_EQ(toast(), "เงินไม่พอ (ค่าส่ง/เงินแนบ)");
    wait(0.05);
    press("รับของ");
    EXPECT_THAT(take_sent(), testing::SizeIs(1)) << "the answer was for this letter, though it wrote 6 and not \"6\"";
    press("delete 6");
    EXPECT_THAT(take_sent(), IsEmpty()) << "there is still money in it";
    press("ยกเลิก");
    take(R"({"t":"postTakeFb","id":"6","res":13})");
    wait(0.05);
    EXPECT_FALSE(Hand::find("รับของ")) << "it was taken, only nobody said so";
    press("delete 6");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"postDelete","id":"6"})"));
}

TEST_F(MailTest, a_letter_that_went_back_is_gone) {
    open_box();
    come(R"({"id":"6","title":"งอบ","from":"หมอก","sent":9,"item":{"id":[30,1],"n":1},"charge":1200})");
    press("letter 6");
    sent.clear();
    for (int refusal : {3, 0}) {
        EXPECT_TRUE(box.letter("6"));
        press("return 6");
        press("ตีกลับ");
        EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"postReturn","id":"6"})"));
        tell(format(R"({"t":"postReturnFb","id":"6","res":%d})", refusal));
    }
    EXPECT_FALSE(box.letter("6"));
}

TEST_F(MailTest, a_letter_is_sent_once_and_only_when_it_can_be) {
    write("", "1,000");
    for (auto [to, money, refusal] :
         {std::tuple("", "0", "ต้องเปิดตู้ไปรษณีย์ก่อนส่ง"), {" ", "0", "ใส่ชื่อผู้รับ"}, {" ต้นกล้า ", "1,000", "เงินไม่พอ"}}) {
        write(to, money);
        sent.clear();
        press("send letter");
        EXPECT_THAT(toast(), HasSubstr(refusal));
        EXPECT_THAT(take_sent(), IsEmpty());
        open_box();
    }
    write("ต้นกล้า", "-5");
    press("send letter");
    press("send letter");
    EXPECT_THAT(take_sent(),
                ElementsAre(R"({"c":"postSend","to":"ต้นกล้า","title":"ถึงเพื่อน","text":"คิดถึง","money":0,"item":null})"));
    take(R"({"t":"postSendFb","res":10})");
    wait(0.05);
    EXPECT_EQ(box.draft.to, "ต้นกล้า");
    wait(0.4);
    touch("send letter");
    take(R"({"t":"postSendFb","res":0})");
    wait(0.05);
    for (const TextField* field : Ui::main().root().all<TextField>()) {
        EXPECT_EQ(field->text(), "") << field->name;
    }
    touch("send letter");
    EXPECT_EQ(toast(), "ส่งจดหมายแล้ว") << "a second tap was meant for the same letter";
}

TEST_F(MailTest, return_leads_from_field_to_field_and_makes_lines_in_the_text) {
    press("เขียนจดหมาย");
    touch(format("to of letter %d", box.draft.number));
    for (std::string_view words : {"ต้นกล้า", "ถึงเพื่อน", "คิดถึง", "มาก"}) {
        Ui::main().take_input({TypedText{std::string(words)}, now()});
        Ui::main().take_input({KeyPress{.key = Key::ENTER}, now()});
        wait(0.05);
    }
    EXPECT_EQ(box.draft.to + "|" + box.draft.title + "|" + box.draft.text, "ต้นกล้า|ถึงเพื่อน|คิดถึง\nมาก\n");
}

TEST_F(MailTest, a_letter_that_may_have_arrived_goes_again_only_after_a_question) {
    open_box();
    write("ต้นกล้า", "100");
    press("send letter");
    wait(8.5);
    EXPECT_THAT(take_lines(), testing::Contains(HasSubstr("ยังไม่ตอบ")));
    take_sent();
    press("send letter");
    EXPECT_THAT(take_sent(), IsEmpty());
    press("ส่งอีกครั้ง");
    EXPECT_THAT(take_sent(), testing::SizeIs(1));
    wait(8.5);
    write("ใบข้าว", "");
    take(R"({"t":"postSendFb","res":0})");
    EXPECT_EQ(box.draft.to, "ใบข้าว") << "that answer was for the letter before";
}

TEST_F(MailTest, the_box_stays_open_on_the_way_to_the_bag_and_what_goes_along_is_the_chosen_piece) {
    open_box();
    press("เขียนจดหมาย");
    press("เปิดกระเป๋า");
    wait(0.1);
    EXPECT_TRUE(box.is_open());
    const ItemAction* attach = ItemAction::of(app, app.bag.item({}))[1];
    ASSERT_EQ(attach->label, "แนบจดหมาย");
    attach->deed(app, BagSpot(app.bag, {}));
    wait(0.1);
    EXPECT_THAT(screen(), HasSubstr("+7"));
    write("ต้นกล้า", "");
    take(R"({"t":"invdel","x":0,"y":0})");
    take(R"({"t":"invadd","item":{"x":0,"y":0,"id":[0,1],"dmg":12}})");
    sent.clear();
    press("send letter");
    EXPECT_THAT(take_sent(), IsEmpty());
    EXPECT_THAT(toast(), HasSubstr("ไม่อยู่ในกระเป๋าแล้ว"));

    press("เปิดกระเป๋า");
    app.winl.close();
    wait(0.1);
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"postBoxClose"})"));
    EXPECT_FALSE(box.is_open());
}

}  // namespace
}  // namespace velkor
