#include "play/trade/trade.h"
#include "../app/on_the_green.h"
#include "core/bag.h"
#include "core/players.h"
#include "core/service_answers.h"
#include "engine/base/text.h"
#include "hud/phone.h"
#include "items/item_grid.h"
#include "play/bag/locker.h"
#include "windows/item_actions.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

struct ExchangeTest : Played {
    ExchangeTest() { join(); }

    void join() { take(R"({"t":"me","gaea":7,"name":"น้ำผึ้ง","level":40,"hp":[50,50],"money":120000})"); }
    void fill(int pieces) {
        List all;
        for (int i = 0; i < pieces; ++i) {
            all.push_back({{"x", i % 6}, {"y", i / 6}, {"id", {0, 1}}, {"n", 1}, {"dmg", i}});
        }
        app.dispatcher.take({{"t", "inven"}, {"list", std::move(all)}});
        wait(0.05);
    }
    void tap(std::string_view grid, int cell) {
        Ui::main().lay_out();
        auto* found = dynamic_cast<ItemGrid*>(Ui::main().root().find(grid));
        ASSERT_TRUE(found) << grid;
        found->tapped(cell);
        wait(0.05);
    }
};

// ---- trades

struct TradeTest : ExchangeTest {
    Trade& trade = app.part<Trade>();
    void begin() {
        take(R"({"t":"tradeFb","ans":0,"tar":9,"name":"ต้นกล้า"})");
        wait(0.05);
    }
    void lock_both() {
        take(R"({"t":"tradeLock","gaea":7})");
        take(R"({"t":"tradeLock","gaea":9})");
        wait(0.05);
    }
};

TEST_F(TradeTest, a_question_is_answered_and_the_window_comes_with_the_trade) {
    app.winl.dialog({.title = "แชทกลุ่ม"});
    take(R"({"t":"tradeAsk","name":"ต้นกล้า"})");
    wait(1);
    EXPECT_TRUE(Hand::find("ต้นกล้า ขอเทรดกับคุณ"));
    press("ตกลง");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"tradeAns","ok":true})"));
    take(R"({"t":"tradeFb","name":"ฟ้า"})");
    EXPECT_EQ(toast(), "ฟ้า: ปฏิเสธการเทรด");
    EXPECT_FALSE(trade.is_open());
    take(R"({"t":"tradeFb","ans":0})");
    wait(0.05);
    EXPECT_TRUE(Hand::find("เทรดกับ ต้นกล้า")) << "nobody else said the name";
    EXPECT_FALSE(Hand::find("แชทกลุ่ม")) << "it would lie over the table";

    take(R"({"t":"tradeCancel","why":0})");
    take(R"({"t":"tradeAsk","name":"ฟ้า"})");
    take(R"({"t":"tradeFb","ans":0,"name":"ฟ้า"})");
    wait(0.05);
    EXPECT_TRUE(Hand::find("เทรดกับ ฟ้า"));
    EXPECT_FALSE(Hand::find("ฟ้า ขอเทรดกับคุณ")) << "both had asked, and the other one was quicker to agree";
}

TEST_F(TradeTest, quick_taps_go_to_cells_of_their_own_and_no_piece_is_offered_twice) {
    fill(14);
    begin();
    for (int i : {0, 1, 1, 2}) {
        tap("trade bag", i);
    }
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"tradePut","x":0,"y":0,"ix":0,"iy":0})",
                                         R"({"c":"tradePut","x":1,"y":0,"ix":1,"iy":0})",
                                         R"({"c":"tradePut","x":2,"y":0,"ix":2,"iy":0})"));
    take(R"({"t":"tradeItem","gaea":7,"x":1,"y":0,"id":[0,1],"dmg":1})");
    wait(5);
    tap("trade bag", 1);
    EXPECT_EQ(toast(), "ไอเทมนี้อยู่ในช่องเทรดแล้ว");
    EXPECT_THAT(take_sent(), IsEmpty());
    tap("trade bag", 0);
    EXPECT_THAT(take_sent(), SizeIs(1)) << "the first try was never answered";
    for (int i = 0; i < 12; ++i) {
        take(format(R"({"t":"tradeItem","gaea":7,"x":%d,"y":%d,"id":[0,1]})", i % 6, i / 6));
    }
    wait(0.05);
    tap("trade bag", 13);
    EXPECT_EQ(toast(), "ช่องเทรดเต็ม");
    tap("trade mine", 7);
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"tradeTake","x":1,"y":1})"));
}

TEST_F(TradeTest, whatever_changes_takes_both_agreements_back) {
    begin();
    lock_both();
    for (std::string_view change :
         {R"({"t":"tradeMoney","gaea":9,"money":5})", R"({"t":"tradeItem","gaea":9,"x":0,"y":0,"id":[1,18],"n":3})",
          R"({"t":"tradeItemDel","gaea":7,"x":0,"y":0})"}) {
        take(R"({"t":"tradeAgree","gaea":7,"fb":0})");
        take(R"({"t":"tradeAgree","gaea":9,"fb":0})");
        EXPECT_TRUE(trade.mine().agrees && trade.theirs().agrees);
        take(change);
        EXPECT_FALSE(trade.mine().agrees || trade.theirs().agrees) << change;
        wait(0.05);
        sent.clear();
        press("ตกลงเทรด");
        EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"tradeAgree"})"));
    }
    take(R"({"t":"tradeAgree","gaea":7,"fb":2})");
    EXPECT_THAT(toast(), HasSubstr("รอสักครู่"));
    take(R"({"t":"tradeAgree","gaea":7,"fb":1})");
    EXPECT_FALSE(trade.mine().agrees);
}

TEST_F(TradeTest, offers_no_more_money_than_there_is_and_nothing_once_it_is_locked) {
    fill(1);
    begin();
    trade.offer_money(500000);
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"tradeMoney","v":120000})"));
    press("ใส่เงิน");
    lock_both();
    press("ทั้งหมด (120,000)");
    press("ตกลง");
    tap("trade bag", 0);
    EXPECT_THAT(take_sent(), IsEmpty());
    EXPECT_FALSE(ItemAction::of(app, app.bag.item({})).front()->place == ItemAction::TRADE);
}

TEST_F(TradeTest, what_the_other_one_takes_back_is_told) {
    begin();
    take(R"({"t":"tradeMoney","gaea":9,"money":300})");
    take(R"({"t":"tradeItem","gaea":9,"x":0,"y":0,"id":[1,18],"n":3})");
    take(R"({"t":"tradeLock","gaea":7})");
    take_lines();
    take(R"({"t":"tradeMoney","gaea":9,"money":3})");
    take(R"({"t":"tradeItemDel","gaea":9,"x":0,"y":0})");
    EXPECT_THAT(take_lines(), ElementsAre("ต้นกล้า ลดเงินเหลือ 3", testing::StartsWith("ต้นกล้า เอา ")));
    take(R"({"t":"tradeMoney","gaea":7,"money":50})");
    take(R"({"t":"tradeMoney","gaea":7,"money":5})");
    EXPECT_THAT(take_lines(), IsEmpty()) << "he did that himself";
}

// The other one locks last, so the button lights up under a finger that has tapped it all along.
TEST_F(TradeTest, nobody_agrees_to_what_was_taken_away_before_he_has_seen_it) {
    struct Case {
        const char* change;
        const char* told;
    };
    for (const Case& one : {Case{R"({"t":"tradeMoney","gaea":9,"money":50})", "เหลือ 50 (ลดลง 4,950)"},
                            {R"({"t":"tradeItemDel","gaea":9,"x":0,"y":0})", "×20"},
                            {R"({"t":"tradeItem","gaea":9,"x":0,"y":0,"id":[1,18],"n":2})", "×20"}}) {
        SCOPED_TRACE(one.change);
        begin();
        take(R"({"t":"tradeMoney","gaea":9,"money":5000})");
        take(R"({"t":"tradeItem","gaea":9,"x":0,"y":0,"id":[1,18],"n":20})");
        wait(0.05);
        press("ล็อก");
        take(R"({"t":"tradeLock","gaea":7})");
        take(one.change);
        take(R"({"t":"tradeLock","gaea":9})");
        wait(1);
        take_sent();
        Vec2 place = Hand::find("ตกลงเทรด")->screen_rect().centre();
        for (int i = 0; i < 6; ++i) {
            for (Touch::Phase phase : {Touch::PRESS, Touch::RELEASE}) {
                Ui::main().take_input({Touch{.phase = phase, .position = place}, now()});
            }
            wait(0.45);
        }
        EXPECT_THAT(take_sent(), IsEmpty());
        EXPECT_THAT(screen(), HasSubstr(one.told));
        press("ตกลงเท่านี้");
        EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"tradeAgree"})"));
    }
}

TEST_F(TradeTest, what_he_has_only_moved_or_gives_again_is_no_loss) {
    begin();
    take(R"({"t":"tradeMoney","gaea":9,"money":900})");
    take(R"({"t":"tradeItem","gaea":9,"x":0,"y":0,"id":[1,18],"n":20})");
    take(R"({"t":"tradeMoney","gaea":9,"money":500})");
    wait(0.05);
    press("ล็อก");
    take(R"({"t":"tradeMoney","gaea":9,"money":0})");
    take(R"({"t":"tradeMoney","gaea":9,"money":500})");
    take(R"({"t":"tradeItemDel","gaea":9,"x":0,"y":0})");
    take(R"({"t":"tradeItem","gaea":9,"x":3,"y":1,"id":[1,18],"n":25})");
    lock_both();
    take_sent();
    press("ตกลงเทรด");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"tradeAgree"})"));
}

TEST_F(TradeTest, who_has_left_the_window_sees_that_the_trade_goes_on) {
    begin();
    app.winl.close();
    wait(0.1);
    press("back to trade");
    EXPECT_TRUE(is_open("trade"));
    take(R"({"t":"tradeCancel","why":0})");
    wait(0.1);
    EXPECT_FALSE(Hand::find("back to trade"));
}

// He may be touching it in that very moment, and tap elsewhere right afterwards.
TEST_F(TradeTest, a_partner_who_cancels_leaves_nothing_of_the_hud_under_the_next_taps) {
    begin();
    wait(1);
    Vec2 potion = app.phone->potions.screen_rect().centre();
    take(R"({"t":"tradeCancel","why":1})");
    wait(0.2);
    EXPECT_FALSE(Ui::main().is_meant(potion, now()));
    wait(0.2);
    EXPECT_TRUE(Ui::main().is_meant(potion, now()));
}

TEST_F(TradeTest, ends_with_the_connection_and_says_what_came_of_it) {
    begin();
    take_lines();
    lose_line();
    wait(0.05);
    EXPECT_FALSE(is_open("trade"));
    EXPECT_THAT(take_lines(), ElementsAre("การเทรดถูกยกเลิก")) << "to be read when he is back";
    trade.ask(9, "ต้นกล้า");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"tradeReq","id":9})"));

    begin();
    lock_both();
    press("ตกลงเทรด");
    lose_line();
    EXPECT_THAT(take_lines(), ElementsAre(HasSubstr("อาจสำเร็จไปแล้ว"))) << "nobody knows";

    begin();
    app.winl.close();
    EXPECT_TRUE(trade.is_open()) << "the window can be left";
    trade.ask(9, "ต้นกล้า");
    EXPECT_EQ(toast(), "กำลังเทรดอยู่");
    EXPECT_TRUE(is_open("trade")) << "or nobody could end it any more";
    lines.clear();
    take(R"({"t":"tradeCancel","why":7})");
    take(R"({"t":"tradeDone"})");
    EXPECT_THAT(take_lines(), ElementsAre("การเทรดถูกยกเลิก"));
    EXPECT_FALSE(is_open("trade"));
    begin();
    take(R"({"t":"tradeDone"})");
    EXPECT_THAT(take_lines(), ElementsAre("เทรดกับ ต้นกล้า สำเร็จ"));
}

TEST_F(TradeTest, survives_nonsense) {
    take(R"({"t":"tradeItem","x":0,"y":0,"id":[0,1]})");
    begin();
    EXPECT_THAT(trade.theirs().pieces, IsEmpty());
    for (std::string_view bad :
         {R"({"t":"tradeItem","gaea":9,"x":6,"y":0,"id":[0,1]})",
          R"({"t":"tradeItem","gaea":9,"x":0,"y":2,"id":[0,1]})",
          R"({"t":"tradeItem","gaea":9,"x":-1,"y":99999999999,"id":[0,1]})", R"({"t":"tradeItem","gaea":"7"})",
          R"({"t":"tradeItemDel","gaea":9,"x":5,"y":1})", R"({"t":"tradeMoney","money":"much"})",
          R"({"t":"tradeLock","gaea":null})", R"({"t":"tradeAgree","fb":[]})"}) {
        take(bad);
        wait(0.05);
    }
    EXPECT_THAT(trade.theirs().pieces, IsEmpty());
    EXPECT_THAT(trade.mine().pieces, IsEmpty());
}

// ---- lockers

struct LockerTest : ExchangeTest {
    void open(int64_t keeper = 33) {
        app.service_answers.locker_open(keeper);
        wait(0.05);
        sent.clear();
    }
    void arrive(int channel, std::string_view items = "") {
        take(format(R"({"t":"storage","ch":%d,"money":500})", channel));
        if (!items.empty()) {
            take(format(R"({"t":"storageItem","ch":%d,"item":%s})", channel, items));
        }
        wait(0.05);
    }
};

TEST_F(LockerTest, asks_for_all_channels_and_shows_each_as_it_comes) {
    app.service_answers.locker_open(33);
    EXPECT_THAT(take_sent(), SizeIs(5));
    wait(0.05);
    EXPECT_TRUE(is_open("locker"));
    arrive(1, R"({"x":2,"y":1,"id":[0,1],"dmg":3})");
    EXPECT_TRUE(Hand::find("กำลังโหลด..."));
    EXPECT_TRUE(Hand::find("เงินในคลัง 500 · ติดตัว 120,000"));
    arrive(0);
    EXPECT_TRUE(Hand::find("คลังว่าง"));
    press("คลัง 2");
    tap("in locker 1", 8);
    EXPECT_THAT(take_sent(),
                ElementsAre(R"({"c":"storageMove","toStorage":false,"ch":1,"npc":33,"x":0,"y":0,"hx":2,"hy":1})"));
    take(R"({"t":"storageDel","ch":1,"x":2,"y":1})");
    wait(0.05);
    EXPECT_TRUE(Hand::find("คลังว่าง"));
}

TEST_F(LockerTest, quick_taps_store_each_piece_once_and_in_a_cell_of_its_own) {
    fill(4);
    open();
    tap("locker bag", 0);
    EXPECT_THAT(take_sent(), IsEmpty()) << "nobody knows yet which cells are free";
    arrive(0, R"({"x":0,"y":0,"id":[0,1]})");
    for (int i : {0, 1, 1, 2}) {
        tap("locker bag", i);
    }
    EXPECT_THAT(take_sent(),
                ElementsAre(R"({"c":"storageMove","toStorage":true,"ch":0,"npc":33,"x":1,"y":0,"hx":0,"hy":0})",
                            R"({"c":"storageMove","toStorage":true,"ch":0,"npc":33,"x":2,"y":0,"hx":1,"hy":0})",
                            R"({"c":"storageMove","toStorage":true,"ch":0,"npc":33,"x":3,"y":0,"hx":2,"hy":0})"));
    for (int i = 0; i < 24; ++i) {
        take(format(R"({"t":"storageItem","ch":0,"item":{"x":%d,"y":%d,"id":[0,1]}})", i % 6, i / 6));
    }
    wait(0.05);
    tap("locker bag", 3);
    EXPECT_THAT(take_lines(), testing::Contains("คลังช่องนี้เต็มแล้ว"));
}

TEST_F(LockerTest, says_why_nothing_comes_out) {
    fill(app.bag.rows() * BagCell::COLUMNS);
    open();
    arrive(0, R"({"x":0,"y":0,"id":[0,1]})");
    tap("in locker 0", 0);
    wait(4.1);
    EXPECT_THAT(toast(), HasSubstr("ช่องเก็บของเต็ม")) << "the server doesn't say it";
}

TEST_F(LockerTest, what_came_back_can_be_stored_again_at_once) {
    fill(1);
    open();
    arrive(0);
    tap("locker bag", 0);
    take(R"({"t":"invdel","x":0,"y":0})");
    fill(1);
    tap("locker bag", 0);
    EXPECT_THAT(take_sent(), SizeIs(2));
}

TEST_F(LockerTest, a_stack_is_taken_or_split_only_while_it_lies_there) {
    open();
    arrive(0, R"({"x":0,"y":0,"id":[1,18],"n":9})");
    tap("in locker 0", 0);
    press("ถอนเข้ากระเป๋า");
    EXPECT_THAT(take_sent(), SizeIs(1));
    tap("in locker 0", 0);
    press("✂ แยกกองในคลัง…");
    press("แยกกอง");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"x42","op":"lockerSplit","ch":0,"npc":33,"x":0,"y":0,"n":4})"));
    wait(4.1);
    EXPECT_EQ(toast(), "เซิร์ฟเวอร์ยังไม่ตอบ ดูในคลังก่อนลองอีกครั้ง") << "it is whole as before";
    tap("in locker 0", 0);
    take(R"({"t":"storageItem","ch":0,"item":{"x":0,"y":0,"id":[0,14]}})");
    press("ถอนเข้ากระเป๋า");
    EXPECT_THAT(take_sent(), IsEmpty()) << "another piece lies there";
}

TEST_F(LockerTest, a_card_is_closed_with_the_window_and_only_an_open_locker_asks_again) {
    open(-1);
    take(R"({"t":"storageDirty","ch":3})");
    press("ฝากเงิน");
    press("ครึ่ง (60,000)");
    press("ตกลง");
    app.winl.close();
    take(R"({"t":"storageDirty","ch":3})");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"storageOpen","ch":3,"npc":-1})",
                                         R"({"c":"storageMoney","save":true,"npc":-1,"amount":60000})",
                                         R"({"c":"storageCardClose"})"));
    open(33);
    app.winl.close();
    EXPECT_THAT(take_sent(), IsEmpty());
}

TEST_F(LockerTest, survives_nonsense) {
    open();
    arrive(4);
    for (std::string_view bad :
         {R"({"t":"storage","ch":5})", R"({"t":"storage","ch":-1,"money":{}})",
          R"({"t":"storageItem","ch":4,"item":{"x":0,"y":4,"id":[0,1]}})",
          R"({"t":"storageItem","ch":4,"item":{"x":6,"y":0,"id":[0,1]}})", R"({"t":"storageItem","ch":4,"item":7})",
          R"({"t":"storageDel","ch":4,"x":9,"y":9})", R"({"t":"storageNum","ch":4,"x":0,"y":0,"n":7})",
          R"({"t":"storageNum"})", R"({"t":"storageDirty","ch":77})"}) {
        take(bad);
        wait(0.05);
    }
    press("คลัง 5");
    EXPECT_TRUE(Hand::find("คลังว่าง"));
    EXPECT_THAT(take_sent(), IsEmpty());
}

}  // namespace
}  // namespace velkor
