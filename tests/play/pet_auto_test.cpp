#include "play/pets/pet_auto.h"

#include "../app/on_the_green.h"
#include "core/bag.h"
#include "core/bag_sort.h"
#include "engine/base/text.h"
#include "hud/hud_actions.h"
#include "play/pets/food_amount.h"
#include "play/pets/pet_auto_window.h"
#include "play/pets/pet_care.h"
#include "play/trade/trade.h"
#include "world/pets.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr Id CARD{142, 3}, WHITE_CARD{142, 5}, SWORD{0, 1};
constexpr Id BANANA{142, 114}, CANE{142, 29}, BASKET{142, 118}, CORN{142, 119};  // 20, 30, 100 and 50 percent

struct PetAutoTest : OnTheGreen {
    void fill(const std::vector<Id>& pieces) {
        List all;
        for (Id id : pieces) {
            all.push_back({{"x", all.size()}, {"y", 0}, {"id", id.pair()}, {"n", 5}});
        }
        app.dispatcher.take({{"t", "inven"}, {"list", std::move(all)}});
    }
    void call_out(int full) {
        take(format(R"({"t":"petMe","guid":51,"dbnum":3,"petId":[64,2],"name":"บัว","type":4,"full":%d})", full));
        sent.clear();
    }
    void feed(int full, int answer = 0) { take(format(R"({"t":"petFoodFb","fb":%d,"full":%d})", answer, full)); }
    // In which columns the meals lay that went out meanwhile.
    std::vector<int64_t> meals(double seconds = 2) {
        wait(seconds);
        std::vector<int64_t> all;
        for (const Value& command : std::exchange(sent, {})) {
            if (text(command, "c") == "petFood") {
                all.push_back(integer(command, "x"));
            }
        }
        return all;
    }

    PetAuto& feeder = app.part<PetAuto>();
};

TEST_F(PetAutoTest, waits_while_the_bag_is_sorted_and_says_nothing) {
    fill({SWORD, CANE, CARD});
    call_out(150);
    app.bag_sort.sort();
    feeder.toggle(true);
    EXPECT_THAT(meals(3), IsEmpty());
    EXPECT_EQ(toast(), "กำลังจัดเรียงกระเป๋า…");
    take(R"({"t":"invSortEnd","pile":false})");
    EXPECT_EQ(meals(3).size(), 1u);
}

TEST_F(PetAutoTest, feeds_until_the_next_portion_would_be_wasted) {
    fill({CARD, CANE});
    call_out(150);
    EXPECT_THAT(meals(), IsEmpty()) << "it is off";
    feeder.toggle(true);
    EXPECT_THAT(meals(), ElementsAre(1));
    take_lines();
    feed(450);
    EXPECT_THAT(take_lines(), ElementsAre("🍖 ให้อาหารอัตโนมัติ: อ้อยหวานมัดเล็ก · อิ่ม 15% → 45%")) << "once, not twice";
    EXPECT_THAT(meals(1), IsEmpty()) << "it chews";
    EXPECT_THAT(meals(), ElementsAre(1));
    feed(750);
    EXPECT_THAT(meals(5), IsEmpty());
    EXPECT_THAT(feeder.status(), HasSubstr("กันเสียของ"));

    FeedingNotes kept;
    kept.load();
    EXPECT_TRUE(kept.on);
    EXPECT_EQ(kept.day().meals, 2);
    EXPECT_EQ(integer(kept.learned, CANE.key()), 30);
    EXPECT_EQ(kept.log.front().before, 45);
}

TEST_F(PetAutoTest, chooses_what_fills_most_and_what_expires_first) {
    fill({CARD, BANANA, BASKET});
    call_out(150);
    feeder.toggle(true);
    EXPECT_THAT(meals(), ElementsAre(2));
    feed(0, 3);
    EXPECT_THAT(meals(), ElementsAre(1)) << "it doesn't like that one";
    feed(0, 7);
    fill({CARD, BANANA, CORN});
    feeder.toggle(true);
    EXPECT_THAT(meals(), ElementsAre(2));
    feed(0, 7);
    feeder.notes.food = BANANA;
    feeder.toggle(true);
    EXPECT_THAT(meals(), ElementsAre(1));
}

TEST_F(PetAutoTest, leaves_alone_what_lies_on_a_trades_table) {
    fill({CARD, BANANA, BASKET});
    call_out(150);
    take(R"({"t":"tradeFb","ans":0,"tar":9,"name":"ต้นกล้า"})");
    app.part<Trade>().put(BagSpot(app.bag, {0, 2}));
    take(R"({"t":"tradeItem","gaea":7,"x":0,"y":0,"id":[142,118],"n":5})");
    feeder.toggle(true);
    EXPECT_THAT(meals(), ElementsAre(1));
}

TEST_F(PetAutoTest, one_by_hand_is_given_up_when_nobody_answers) {
    fill({CARD, BANANA});
    feeder.feed_now();
    EXPECT_EQ(toast(), "เรียกสัตว์เลี้ยงออกมาก่อน (หรือกดให้อาหารที่บัตรในหน้าสัตว์เลี้ยง)");
    call_out(500);
    feeder.feed_now();
    feeder.feed_now();
    EXPECT_THAT(meals(7), ElementsAre(1));
    EXPECT_FALSE(world.pets.pet_feed_quiet);
    feeder.feed_now();
    EXPECT_THAT(meals(), ElementsAre(1));
    feed(700);
    EXPECT_THAT(feeder.notes.learned, IsEmpty());
    EXPECT_EQ(feeder.notes.log.front().how, "manual");
    call_out(996);
    feeder.feed_now();
    EXPECT_EQ(toast(), "สัตว์เลี้ยงอิ่มเต็มแล้ว");
}

TEST_F(PetAutoTest, one_too_hungry_to_come_out_is_fed_in_its_card_wherever_that_lies) {
    fill({SWORD, CARD, WHITE_CARD, BASKET});
    feeder.toggle(true);
    app.part<PetCare>().use_card(BagSpot(app.bag, {0, 1}));
    app.bag.rearrange({{{0, 0}, {0, 1}, 1}, {{0, 1}, {0, 0}, 1}, {{0, 2}, {0, 2}, 1}, {{0, 3}, {0, 3}, 5}});
    sent.clear();
    take(R"({"t":"petFail","fb":4})");
    wait(1);
    EXPECT_THAT(take_sent({"petFood"}), ElementsAre(R"({"c":"petFood","cx":0,"cy":0,"type":0,"x":3,"y":0})"));
    feed(1000);
    wait(4);
    EXPECT_THAT(take_sent({"petFood", "petUse"}), ElementsAre(R"({"c":"petUse","x":0,"y":0})"));
}

TEST_F(PetAutoTest, its_window_shows_each_page) {
    Ui::main().resize({1600, 2400});  // all of it is in view
    fill({CARD, WHITE_CARD, CANE, CORN});
    app.part<PetCare>().use_card(BagSpot(app.bag, {0, 0}));
    call_out(250);
    app.hud_actions.open("PETAUTO");
    wait(0.05);
    press("▶ เปิดออโต้");
    EXPECT_TRUE(feeder.notes.on);
    feed(750);
    press("ตั้งค่า");
    EXPECT_TRUE(Hand::find("บัตรสัตว์เลี้ยงที่ใช้ (มีหลายใบ)")) << Hand::screen_text();
    press("อาหาร");
    EXPECT_TRUE(Hand::find("อ้อยหวานมัดเล็ก × 5")) << Hand::screen_text();
    press("ประวัติ");
    EXPECT_THAT(Hand::screen_text(), HasSubstr("อัตโนมัติ · อิ่ม 25% → 75%"));
}

TEST(PetFood, says_how_much_a_portion_fills) {
    EXPECT_EQ(percent_in_name("กระป๋อง 30 %"), 30);
    EXPECT_EQ(percent_in_name("กระป๋อง (30 วัน)"), std::nullopt);
    EXPECT_EQ(percent_in_description("ลด 5% · เพิ่มความอิ่ม 20% ทันที"), 20);
    EXPECT_EQ(percent_in_description("ให้อิ่มนานกว่าที่เคยเป็นมาทุกครั้งที่กิน 20%"), std::nullopt);
}

TEST(PetFood, lasts_for_minutes_hours_or_days) {
    EXPECT_EQ(hours_text(0.01), "1 นาที");
    EXPECT_EQ(hours_text(47.99), "47 ชม. 59 นาที");
    EXPECT_EQ(hours_text(72), "3 วัน");
}

}  // namespace
}  // namespace velkor
