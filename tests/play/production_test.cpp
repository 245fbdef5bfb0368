#include "play/crafting/production.h"
#include "../app/played.h"
#include "core/bag.h"
#include "engine/base/text.h"
#include "hud/hud_actions.h"
#include "play/crafting/batch.h"
#include "windows/item_actions.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// ---- the rules alone

TEST(RecipesTest, says_how_often_something_can_be_made_and_why_not) {
    Recipes recipes;
    recipes.pub = {0};
    recipes.studied = {0, 3};
    Recipe plain{.key = 1, .mats = {{{303, 22}, 10}, {{303, 23}, 25}, {{303, 25}, 20}}, .price = 100, .type = 0};
    auto changed = [&](auto change) {
        Recipe recipe = plain;
        change(recipe);
        return recipe;
    };
    Means rich{.level = 5, .money = 850, .items = {{{303, 22}, 30}, {{303, 23}, 60}, {{303, 25}, 40}}};
    Means poor{.level = 5, .money = 99, .items = rich.items};
    Means few{.level = 5, .money = 850, .items = {{{303, 22}, 5}}};
    Means endless{.level = 5, .money = 1'000'000, .items = {{{303, 22}, 2500}, {{303, 23}, 9999}, {{303, 25}, 9999}}};
    struct Case {
        const char* what;
        Recipe recipe;
        Means means;
        int most, stock, code;
        bool can;
    };
    const Case cases[] = {
        {"two materials are for two", plain, rich, 2, Recipes::ENOUGH, 2, true},
        {"never more than 99", plain, endless, 99, Recipes::ENOUGH, 2, true},
        {"too little of one", plain, few, 0, Recipes::SOME, 0, false},
        {"nothing at all", plain, {.money = 850}, 0, Recipes::NOTHING, 0, false},
        {"too little money", plain, poor, 0, Recipes::SOME, 4, false},
        {"uncertain", changed([](Recipe& r) { r.rate = 70; }), rich, 2, Recipes::ENOUGH, 1, true},
        {"without a price", changed([](Recipe& r) { r.price = 0; }), rich, 0, Recipes::SOME, -2, false},
        {"too hard", changed([](Recipe& r) { r.lv = 6; }), rich, 2, Recipes::ENOUGH, -1, false},
        {"for everybody", changed([](Recipe& r) { r.lv = 65535; }), rich, 2, Recipes::ENOUGH, 2, true},
        {"in a book", changed([](Recipe& r) { r.learn = true; }), rich, 2, Recipes::ENOUGH, 3, false},
        {"of a type that wasn't studied", changed([](Recipe& r) { r.type = 5; }), rich, 2, Recipes::ENOUGH, 8, false},
        {"of one that was", changed([](Recipe& r) { r.type = 3; }), rich, 2, Recipes::ENOUGH, 2, true},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        EXPECT_EQ(Recipes::most(one.recipe, one.means), one.most);
        EXPECT_EQ(Recipes::stock(one.recipe, one.means), one.stock);
        EXPECT_EQ(recipes.why(one.recipe, one.means).code, one.code);
        EXPECT_EQ(recipes.why(one.recipe, one.means).can, one.can);
    }
    EXPECT_EQ(recipes.points(), 3) << "what everybody can takes no point";
}

// ---- played

struct ProductionTest : Played {
    ProductionTest() {
        take(R"({"t":"me","gaea":7,"name":"น้ำผึ้ง","level":50,"money":1000000})");
        take(R"({"t":"inven","list":[{"x":0,"y":0,"id":[303,22],"n":30},{"x":1,"y":0,"id":[303,23],"n":60},
                 {"x":2,"y":0,"id":[303,25],"n":40},{"x":3,"y":0,"id":[200,70]}]})");
        app.hud_actions.open("PRODUCT");
        take(R"({"t":"productTypes","list":[]})");
        take(R"({"t":"productBooks","list":[]})");
        wait(0.05);
        sent.clear();
    }
    Batch& batch = app.part<Batch>();
    Production& production = app.part<Production>();

    void feedback(int status, int64_t key = 64) {
        take(format(R"({"t":"productFb","st":%d,"key":%d})", status, key));
        wait(0.02);
    }
    void start(int64_t n) {
        batch.start(*production.recipes.find(64), n);
        wait(0.1);
    }
};

TEST_F(ProductionTest, makes_what_was_chosen_as_often_as_wanted) {
    press("only possible");
    press("recipe 64");
    EXPECT_THAT(screen(), HasSubstr("30 / 10"));
    press("สูงสุด");
    EXPECT_THAT(screen(), HasSubstr("รวม 2 ครั้ง: เงิน 600 · เวลา 12 วินาที"));
    press("ผลิต");
    touch("ยกเลิก");  // the second half of a double tap
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"productReq","key":64,"n":2,"ongoing":true})"));
    feedback(13);
    press("recipe 65");
    EXPECT_THAT(screen(), HasSubstr("30 / 10")) << "the other one can't be chosen meanwhile";
    app.winl.close();
    wait(0.05);
    EXPECT_THAT(screen(), HasSubstr("กำลังผลิต 1 / 2"));
    feedback(17);
    feedback(14);
    EXPECT_THAT(screen(), HasSubstr("กำลังผลิต 2 / 2"));
    take(R"({"t":"invdel","x":0,"y":0})");
    app.hud_actions.open("PRODUCT");
    wait(0.05);
    EXPECT_THAT(screen(), AllOf(HasSubstr("0 / 10"), HasSubstr("ยกเลิก"))) << "it can still be stopped";
    app.winl.close();
    feedback(7);
    EXPECT_EQ(toast(), "ผลิตเสร็จ: สำเร็จ 1 · ล้มเหลว 1");
    EXPECT_FALSE(batch.run());
    EXPECT_THAT(screen(), Not(HasSubstr("กำลังผลิต")));
}

TEST_F(ProductionTest, ends_with_what_the_server_says) {
    struct Case {
        int status;
        int64_t key;
        const char* said;
    };
    for (const Case& one : {Case{5, 64, "เงินไม่พอ"}, Case{6, 64, "ช่องว่างในกระเป๋าไม่พอ"}, Case{12, 64, "วัตถุดิบติดอยู่กับชุด"},
                            Case{33, 64, "ผลิตไม่สำเร็จ (33)"}, Case{16, 4294967295, "หยุดการผลิตแล้ว"}}) {
        start(2);
        feedback(one.status, one.key);
        EXPECT_FALSE(batch.run());
        EXPECT_EQ(toast(), one.said);
    }
    // The last result comes after the word that all is over.
    start(2);
    feedback(13);
    feedback(17);
    feedback(14);
    feedback(19);
    feedback(17);
    wait(1);
    EXPECT_EQ(toast(), "ผลิตเสร็จ: สำเร็จ 2");
}

TEST_F(ProductionTest, never_waits_for_ever) {
    start(3);
    feedback(13);
    feedback(17);
    wait(15);
    EXPECT_TRUE(batch.run()) << "one takes 6 seconds";
    wait(7);
    EXPECT_FALSE(batch.run());
    EXPECT_EQ(toast(), "เซิร์ฟเวอร์ไม่ตอบคำขอผลิต ลองใหม่อีกครั้ง");
    start(3);
    feedback(13);
    take_lines();
    lose_line();
    EXPECT_FALSE(batch.run());
    EXPECT_THAT(take_lines(), testing::ElementsAre("หยุดการผลิตแล้ว"));
}

TEST_F(ProductionTest, asks_once_about_materials_with_options) {
    for (bool goes_on : {true, false}) {
        start(2);
        sent.clear();
        feedback(15);
        wait(30);
        EXPECT_TRUE(batch.run()) << "it waits for the player";
        press(goes_on ? "ผลิตต่อ" : "ยกเลิก");
        EXPECT_THAT(take_sent(), ElementsAre(goes_on ? R"({"c":"productReq","key":64,"n":2,"ongoing":true})"
                                                     : R"({"c":"productCancel"})"));
        feedback(16, 4294967295);
        EXPECT_FALSE(batch.run());
    }
}

TEST_F(ProductionTest, studies_and_forgets_types) {
    press("ปรุงยา ＋");
    press("เรียน");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"productTypeAdd","type":6})"));
    take(R"({"t":"productTypeAdd","ok":true,"type":6})");
    EXPECT_EQ(toast(), "เรียนหมวด ปรุงยา แล้ว");
    wait(0.05);
    EXPECT_THAT(screen(), Not(HasSubstr("ปรุงยา ＋")));
    // The server takes its time.
    use_item(app, BagSpot(app.bag, {.y = 0, .x = 3}));
    wait(3);
    EXPECT_THAT(screen(), Not(HasSubstr("ล้างหมวด ปรุงยา")));
    take(R"({"t":"productTypes","list":[6,10]})");
    wait(0.05);
    sent.clear();
    press("ล้างหมวด ปรุงยา");
    EXPECT_THAT(take_sent(), ElementsAre(R"({"c":"productTypeDel","types":[6],"x":3,"y":0})"));
    take(R"({"t":"productTypeDel","ok":true,"types":[6]})");
    EXPECT_EQ(toast(), "คืนแต้มเรียน 1 หมวด");
    production.recipes.studied = {1, 2, 3, 4};
    production.ask_to_study(5);
    EXPECT_THAT(toast(), HasSubstr("ไม่มีแต้มเรียน"));
}

}  // namespace
}  // namespace velkor
