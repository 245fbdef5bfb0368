#include "../app/on_the_green.h"
#include "core/bag.h"
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "hud/hud_actions.h"
#include "models/actor.h"
#include "play/market/own_stall.h"
#include "play/market/visit_window.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/world.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

struct CounterTest : Played {
    CounterTest() {
        take(R"({"t":"me","gaea":7,"name":"น้ำผึ้ง","level":40,"money":120000})");
        // A sword +7, twelve potions, a bow, and the card that makes a stall.
        take(R"({"t":"inven","list":[{"x":0,"y":0,"id":[0,1],"dmg":7},{"x":1,"y":0,"id":[1,18],"n":12},
                 {"x":2,"y":0,"id":[0,2]},{"x":3,"y":0,"id":[200,21]}]})");
        wait(0.05);
    }
    // The number that a question asks for.
    static void answer(std::string_view number) {
        Ui::main().lay_out();
        std::vector<TextField*> fields = Ui::main().root().all<TextField>();
        ASSERT_FALSE(fields.empty());
        fields.back()->set_text(number);
        press("ตกลง");
    }
};

// ---- the own stall

struct StallTest : CounterTest {
    StallTest() {
        app.hud_actions.open("PMARKET");
        wait(0.05);
    }
    OwnStall& stall = app.part<OwnStall>();

    void accept(int cell, int64_t price, int64_t n = 1, int slot = 0) {
        take(format(R"({"t":"pmReg","fb":1,"x":%d,"y":0,"sale":[%d,0],"price":%d,"num":%d})", cell, slot, price, n));
        wait(0.05);
    }
};

TEST_F(StallTest, sells_what_was_chosen_for_the_price_that_was_typed) {
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"pmTitle","text":"น้ำผึ้ง shop"})"));
    press("เพิ่มไอเทม");
    EXPECT_THAT(screen(), Not(HasSubstr("ร้านค้าส่วนตัว x"))) << "the card isn't for sale";
    press("1");  // the second row
    EXPECT_THAT(screen(), Not(HasSubstr("ทั้งหมด"))) << "a price has no 'all'";
    answer("90");
    answer("50");
    EXPECT_THAT(screen(), HasSubstr("มีแค่ 12"));
    answer("12");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"pmReg","x":1,"y":0,"price":90,"num":12})"));
    accept(1, 90, 12);
    EXPECT_THAT(screen(), HasSubstr("ราคา 90 / ชิ้น"));

    wait(0.4);
    press("เพิ่มไอเทม");
    press("0");
    answer("9223372036854775807");
    EXPECT_EQ(toast(), "ราคาเกินกำหนด");
    EXPECT_THAT(take_sent(), IsEmpty());
}

TEST_F(StallTest, never_sells_another_thing_at_the_price_of_one_that_has_gone) {
    accept(0, 5000, 1, 0);
    accept(1, 90, 12, 1);
    accept(2, 300, 1, 2);
    sent.clear();
    // The sword goes into a trade, and a better one takes its place.
    take(R"({"t":"invdel","x":0,"y":0})");
    take(R"({"t":"invadd","item":{"x":0,"y":0,"id":[0,1],"dmg":12}})");
    press("เปิดร้าน");
    wait(0.4);
    EXPECT_THAT(take_sent(),
                ElementsAre(R"({"c":"pmTitle","text":"น้ำผึ้ง shop"})", R"({"c":"pmReg","x":1,"y":0,"price":90,"num":12})",
                            R"({"c":"pmReg","x":2,"y":0,"price":300,"num":1})"));
    // The bow leaves the bag in the very moment in which the server accepts it.
    accept(2, 300, 1, 1);
    take(R"({"t":"invdel","x":2,"y":0})");
    accept(1, 90, 12, 0);
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"pmDis","sx":1,"sy":0})", R"({"c":"pmOpen","x":3,"y":0})"));
    take(R"({"t":"pmOpenFb","fb":1})");
    EXPECT_TRUE(stall.is_open());
    EXPECT_THAT(stall.goods(), SizeIs(1));
}

TEST_F(StallTest, is_found_again_behind_the_character) {
    World& world = enter_green(app);
    app.winl.close();
    world.signals.shop_tapped(*world.actors.player);
    wait(0.05);
    EXPECT_TRUE(is_open("pm"));
    EXPECT_THAT(take_sent(), Not(testing::Contains(HasSubstr("pmInfo")))) << "nobody buys from himself";
}

TEST_F(StallTest, tells_what_was_sold_and_ends_with_the_connection) {
    accept(1, 90, 12);
    press("เปิดร้าน");
    wait(0.4);
    press("เปิดร้าน");
    accept(1, 90, 12);
    EXPECT_EQ(std::ranges::count(take_sent(), R"({"c":"pmOpen","x":3,"y":0})"), 1);
    take(R"({"t":"pmOpenFb","fb":1})");
    take(R"({"t":"pmCloseBrd","gaea":9})");
    take(R"({"t":"pmUpd","gaea":7,"sale":[0,0],"num":5,"sold":false})");
    EXPECT_EQ(stall.goods().begin()->second.number, 5);
    lines.clear();
    take(R"({"t":"pmUpd","gaea":7,"sale":[0,0],"num":0,"sold":true})");
    take(R"({"t":"pmBuyFb","gaea":7,"fb":1})");
    EXPECT_THAT(take_lines(), ElementsAre(HasSubstr("ขายได้: ")));
    EXPECT_EQ(toast(), "ขายสินค้าในร้านได้แล้ว");
    EXPECT_TRUE(stall.is_open());
    wait(0.05);
    EXPECT_THAT(screen(), HasSubstr("ขายหมดแล้ว — กด ปิดร้าน")) << "nothing can be added to an open one";
    take(R"({"t":"invdel","x":3,"y":0})");
    app.winl.close();
    app.hud_actions.open("PMARKET");
    EXPECT_TRUE(is_open("pm")) << "without a card one could never close it";
    app.now.left();
    EXPECT_THAT(take_lines(), ElementsAre("ปิดร้านค้าแล้ว")) << "to be read when he is back";
    EXPECT_TRUE(stall.may_change()) << "or nothing could ever be sold again";
}

TEST_F(StallTest, what_was_not_sold_waits_for_the_next_time_with_its_price) {
    accept(0, 5000, 1, 0);
    accept(1, 90, 12, 1);
    press("เปิดร้าน");
    wait(0.4);
    accept(0, 5000, 1, 0);  // the line breaks before the server has answered for the potions
    lose_line();
    take(
        R"({"t":"inven","list":[{"x":1,"y":0,"id":[1,18],"n":12},{"x":2,"y":0,"id":[0,2]},{"x":3,"y":0,"id":[200,21]}]})");
    app.hud_actions.open("PMARKET");
    accept(2, 300);
    EXPECT_THAT(screen(), AllOf(HasSubstr("ราคา 90 / ชิ้น"), HasSubstr("ราคา 300"), Not(HasSubstr("5,000"))));
    sent.clear();
    press("เปิดร้าน");
    wait(0.4);
    EXPECT_THAT(take_sent(), ElementsAre(HasSubstr("pmTitle"), R"({"c":"pmReg","x":1,"y":0,"price":90,"num":12})",
                                         R"({"c":"pmReg","x":2,"y":0,"price":300,"num":1})"));
    take(R"({"t":"pmCloseFb"})");
    wait(0.05);
    press("เอาออก");
    EXPECT_THAT(stall.goods(), SizeIs(1)) << "though the server knows of none";
    app.own_character.replace();
    EXPECT_THAT(stall.goods(), IsEmpty());
}

TEST_F(StallTest, opens_with_what_was_laid_out_a_moment_ago) {
    press("เพิ่มไอเทม");
    press("0");
    answer("500");
    press("เปิดร้าน");
    sent.clear();
    wait(0.5);
    accept(0, 500);
    wait(0.4);
    EXPECT_THAT(take_sent(), testing::Contains(R"({"c":"pmReg","x":0,"y":0,"price":500,"num":1})"));
    EXPECT_NE(toast(), "ยังไม่มีสินค้าในร้าน");
}

TEST_F(StallTest, does_not_open_without_goods_and_says_when_nobody_answers) {
    press("เปิดร้าน");
    EXPECT_EQ(toast(), "ยังไม่มีสินค้าในร้าน");
    sent.clear();
    press("ปิดร้าน");
    EXPECT_THAT(take_sent(), IsEmpty()) << "nothing is open";
    accept(1, 90);
    press("เปิดร้าน");
    sent.clear();
    wait(8.5);
    EXPECT_THAT(toast(), HasSubstr("ยังไม่ตอบ")) << "nobody has refused them";
    EXPECT_THAT(take_sent(), Not(testing::Contains(HasSubstr("pmOpen"))));
    EXPECT_TRUE(stall.may_change());
}

// ---- the stall of somebody else

struct VisitTest : CounterTest {
    VisitTest() {
        auto& seller = Tree::main().root().add<Actor>(Actor::PC, 9);
        seller.info = {{"name", "ใบเตย"}};
        app.part<VisitWindow>().pm_view(seller);
        offer(45);
        sent.clear();
    }
    void offer(int64_t price, int grade = 0) {
        take(format(R"({"t":"pmItem","gaea":9,"sale":[0,0],"id":[1,18],"price":%d,"num":20,"dmg":%d})", price, grade));
        wait(0.05);
    }
};

TEST_F(VisitTest, the_button_that_pays_names_the_sum_and_buys_once) {
    press("ซื้อ");
    Ui::main().take_input({TypedText{"3"}, now()});  // in place of what the question proposes
    press("ตกลง");
    press("ยืนยันซื้อ (135)");
    press("ซื้อ");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"pmBuy","id":9,"sx":0,"sy":0,"num":3})"));
    take(R"({"t":"pmBuyFb","gaea":7,"fb":3})");
    EXPECT_EQ(toast(), "เงินไม่พอ");
    wait(0.4);
    press("ซื้อ");
    EXPECT_TRUE(Hand::find("ตกลง")) << "that was the answer, whether it names the seller or the buyer";
    press("ยกเลิก");
    take(R"({"t":"pmUpd","gaea":9,"sale":[0,0],"num":0,"sold":true})");
    wait(0.05);
    EXPECT_THAT(screen(), HasSubstr("(ขายแล้ว)"));
    EXPECT_FALSE(Hand::find("ซื้อ"));
}

TEST_F(VisitTest, nothing_is_paid_that_was_not_agreed_to) {
    struct Case {
        std::string_view happens, agreed;
    };
    // While the player reads the question.
    for (const Case& c : {Case{R"({"t":"pmItem","gaea":9,"sale":[0,0],"id":[1,18],"price":4500,"num":20})", "45"},
                          Case{R"({"t":"pmItem","gaea":9,"sale":[0,0],"id":[1,19],"price":4500,"num":20})", "4,500"},
                          Case{R"({"t":"pmUpd","gaea":9,"sale":[0,0],"num":0,"sold":true})", "4,500"}}) {
        press("ซื้อ");
        answer("1");
        take(c.happens);
        press(format("ยืนยันซื้อ (%s)", c.agreed));
        EXPECT_THAT(toast(), HasSubstr("เปลี่ยนไปแล้ว")) << c.happens;
    }
    offer(45);
    press("ซื้อ");
    take(R"({"t":"pmCloseBrd","gaea":9})");
    wait(0.05);
    EXPECT_EQ(toast(), "ร้านค้าปิดแล้ว");
    EXPECT_FALSE(app.winl.is_open());
    EXPECT_THAT(take_sent(), IsEmpty());
}

// ---- the item bank

struct BankTest : CounterTest {
    BankTest() { open(); }
    void open() {
        app.hud_actions.open("MENU_ITEMBANK_BUTTON");
        wait(0.05);
    }
    void fill(int entries) {
        for (int i = 0; i < entries; ++i) {
            take(format(R"({"t":"bankItem","fb":1,"id":[1,18],"key":"k%d"})", i));
        }
        take(R"({"t":"bankItem","fb":0,"id":[1,18],"key":"no"})");
        wait(0.3);
    }
};

TEST_F(BankTest, quick_taps_take_each_thing_once) {
    fill(3);
    sent.clear();
    for (std::string_view key : {"0,0 1,18 k0", "0,0 1,18 k0", "2,0 1,18 k2"}) {
        press("take " + std::string(key));
    }
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"itemBankGet","x":0,"y":0,"key":"k0"})",
                                         R"({"c":"itemBankGet","x":2,"y":0,"key":"k2"})"));
    take(R"({"t":"bankGetFb","fb":3,"id":[1,18]})");
    EXPECT_EQ(toast(), "ช่องเก็บของไม่พอ");
    wait(0.05);
    press("take 2,0 1,18 k2");
    press("take 0,0 1,18 k0");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"itemBankGet","x":0,"y":0,"key":"k0"})")) << "the answer was for it";
    take(R"({"t":"bankGetFb","fb":1,"id":[1,18]})");
    press("take 2,0 1,18 k2");
    EXPECT_THAT(take_sent(), IsEmpty()) << "it's on its way";
    take(R"({"t":"bankDel","pos":[2,0]})");
    wait(0.2);
    EXPECT_FALSE(Hand::find("take 2,0 1,18 k2"));
}

TEST_F(BankTest, counts_cells_as_the_server_does) {
    EXPECT_THAT(take_sent(), testing::Contains(R"({"c":"itemBank","first":false})"));
    EXPECT_THAT(screen(), AllOf(HasSubstr("กำลังโหลด…"), Not(HasSubstr("ไม่มีไอเท็มในธนาคาร"))));
    fill(2);
    open();
    press("รีเฟรช");
    EXPECT_THAT(take_sent(), IsEmpty()) << "entries may still arrive, and would be there twice";
    take(R"({"t":"bankDel","pos":[0,0]})");
    take(R"({"t":"bankItem","fb":1,"id":[1,19],"key":"new"})");
    wait(0.2);
    EXPECT_TRUE(Hand::find("take 0,0 1,19 new"));
    wait(4);
    press("รีเฟรช");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"itemBank","first":false})"));
    fill(31);
    EXPECT_THAT(screen(), HasSubstr("หน้า 1 / 2 · ทั้งหมด 31 ชิ้น"));
    press("ถัดไป ▶");
    take(R"({"t":"bankDel","pos":[0,5]})");
    wait(0.2);
    EXPECT_TRUE(Hand::find("take 0,0 1,18 k0")) << "the second page is gone";
}

// ---- the shop for points

struct PointShopTest : CounterTest {
    PointShopTest() {
        app.hud_actions.open("MENU_ITEMSHOP_BUTTON");
        wait(0.05);
        sent.clear();
    }
    void offer(std::string_view items) {
        take(format(R"({"t":"psList","items":%s})", items));
        take(R"({"t":"psPoint","p":[1000,500,30]})");
        wait(0.05);
    }
};

TEST_F(PointShopTest, sorts_the_offer_and_says_what_is_paid_with) {
    offer("[[200,31,90,1],[1,18,5,2],[0,1,70,0],[0,2,0,1],[999,9,1,1]]");
    EXPECT_THAT(screen(), HasSubstr("Cash 1,500 · โหวตพอยต์ 30"));
    EXPECT_FALSE(Hand::find("buy 0,2")) << "it has no price";
    press("ยา / ฟื้นฟู");
    EXPECT_TRUE(Hand::find("buy 200,31") && Hand::find("buy 1,18"));
    EXPECT_FALSE(Hand::find("buy 0,1"));
    press("อื่น ๆ");
    EXPECT_TRUE(Hand::find("buy 999,9")) << "nobody knows what it is";
    take(R"({"t":"psBuyFb","r":7,"id":[1,18]})");
    EXPECT_THAT(toast(), HasSubstr("ไม่สำเร็จ"));
}

TEST_F(PointShopTest, asks_again_when_the_price_has_changed) {
    offer("[[200,31,90,1]]");
    app.winl.close();
    app.hud_actions.open("MENU_ITEMSHOP_BUTTON");
    wait(0.05);
    sent.clear();
    press("ซื้อ");
    press("ยืนยันซื้อ (90 Cash)");
    EXPECT_THAT(take_sent(), IsEmpty()) << "the window shows what it knew the last time";
    offer("[[200,31,900,1]]");
    press("ยืนยันซื้อ (900 Cash)");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"psBuy","mid":200,"sid":31})"));
    press("ซื้อ");
    EXPECT_FALSE(Hand::find("ยืนยันซื้อ (900 Cash)")) << "the first one hasn't been answered";
    take(R"({"t":"psBuyFb","r":0,"id":[200,31]})");
    wait(0.4);
    press("ซื้อ");
    offer("[]");
    press("ยืนยันซื้อ (900 Cash)");
    EXPECT_THAT(take_sent(), IsEmpty());
}

}  // namespace
}  // namespace velkor
