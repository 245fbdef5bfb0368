#include "world/pets.h"
#include "../app/on_the_green.h"
#include "core/bag.h"
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "hud/hud_actions.h"
#include "play/bag/parting.h"
#include "play/pets/pet_care.h"
#include "windows/item_actions.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/drops.h"
#include "world/world.h"

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr Id SWORD{0, 1}, CARD{142, 3}, WHITE_CARD{142, 5}, BANANA{142, 114}, CANE{142, 29}, SCARF{143, 1},
    FLOWER{143, 2}, COLORS{200, 38}, PATTERNS{200, 39}, LESSON{200, 40}, TWO_SKILLS{200, 59}, NAME{200, 37},
    SKIN{200, 52};

struct PetWindowTest : OnTheGreen {
    PetWindowTest() {
        take(R"({"t":"me","gaea":7,"name":"น้ำผึ้ง","level":40,"hp":[50,50]})");
        Ui::main().resize({1600, 2400});  // all of it is in view
    }

    void fill(const std::vector<Id>& pieces) {
        List all;
        for (Id id : pieces) {
            all.push_back({{"x", all.size()}, {"y", 0}, {"id", id.pair()}, {"n", 2}});
        }
        app.dispatcher.take({{"t", "inven"}, {"list", std::move(all)}});
        wait(TO_FOLLOW);
    }
    // With the first card, as the server tells it.
    void call_out(Record more = {}) {
        Record pet{{"t", "petMe"}, {"guid", 51}, {"dbnum", 3}, {"petId", {64, 2}}, {"name", "บัว"}, {"full", 199}};
        for (const auto& [key, value] : more) {
            set(pet, key, value);
        }
        app.dispatcher.take(pet);
        open();
    }
    void open() {
        app.hud_actions.open("PET");
        wait(0.05);
    }
    void use(int column) {
        use_item(app, BagSpot(app.bag, {0, column}));
        wait(0.05);
    }
    std::string take_sent() {
        std::vector<std::string> all = Played::take_sent();
        std::erase_if(all, [](const std::string& command) { return contains(command, "petGoto"); });
        return join(all, "\n");
    }
    static bool shows(std::string_view text) { return Hand::find(text) != nullptr; }
};

TEST_F(PetWindowTest, comes_out_of_its_card_and_goes_back) {
    open();
    EXPECT_TRUE(shows("ไม่มีบัตรสัตว์เลี้ยงในกระเป๋า"));
    fill({SWORD, CARD});
    press("142,3 1,0 เรียกออกมา");
    EXPECT_EQ(take_sent(), R"({"c":"petUse","x":1,"y":0})");
    call_out();
    EXPECT_TRUE(shows("🐾 บัว"));
    EXPECT_TRUE(shows("🍖  ความอิ่ม 19%"));
    EXPECT_TRUE(shows("หิวมาก — ถ้าอิ่ม 0% สัตว์เลี้ยงจะกลับเข้าบัตร"));
    tell(R"({"t":"petFull","full":200})");
    EXPECT_TRUE(shows("ให้อาหารด้วยอาหารสัตว์เลี้ยง"));
    use(1);
    EXPECT_EQ(take_sent(), R"({"c":"petUnuse","guid":51,"dbnum":3})");
    tell(R"({"t":"petGone"})");
    EXPECT_TRUE(shows("🐾  ยังไม่ได้เรียกสัตว์เลี้ยง"));
}

TEST_F(PetWindowTest, its_card_is_found_again_wherever_it_lies) {
    fill({CARD, SWORD, WHITE_CARD, BANANA});
    use(0);
    call_out({{"type", 4}});
    take_sent();
    app.bag.rearrange({{{0, 0}, {0, 1}, 1}, {{0, 1}, {0, 0}, 1}, {{0, 2}, {0, 2}, 1}, {{0, 3}, {0, 3}, 2}});
    press("feed");
    EXPECT_EQ(take_sent(), R"({"c":"petFood","cx":1,"cy":0,"type":4,"x":3,"y":0})");
    press("feed");
    EXPECT_EQ(take_sent(), "") << "the server hasn't answered";
    tell(R"({"t":"petFoodFb","fb":0,"full":700})");

    fill({CARD, SWORD, WHITE_CARD, BANANA, CANE});
    press("feed");
    EXPECT_TRUE(shows("ให้อาหารสัตว์เลี้ยงตัวไหน")) << "a sword lies where the card was";
    press("1");
    EXPECT_TRUE(shows("เลือกอาหาร"));
    press("1");
    EXPECT_EQ(take_sent(), R"({"c":"petFood","cx":2,"cy":0,"type":4,"x":4,"y":0})");
}

TEST_F(PetWindowTest, its_card_stays_as_long_as_it_is_out) {
    fill({WHITE_CARD, CARD});
    use(1);
    call_out();
    BagSpot white(app.bag, {0, 0}), its_own(app.bag, {0, 1});
    EXPECT_TRUE(may_part(app, white));
    start_flow(app, destroy_item(app, its_own));
    wait(0.05);
    EXPECT_EQ(toast(), "สัตว์เลี้ยงยังอยู่ข้างนอก เก็บกลับเข้าบัตรก่อน");
    EXPECT_FALSE(shows("ยืนยันทิ้ง"));
    tell(R"({"t":"petGone"})");
    start_flow(app, destroy_item(app, its_own));
    wait(0.05);
    EXPECT_TRUE(shows("ยืนยันทิ้ง"));
}

TEST_F(PetWindowTest, one_that_is_too_hungry_is_fed_in_its_card) {
    fill({CARD, WHITE_CARD});
    open();
    press("feed 142,5 1,0");
    EXPECT_EQ(toast(), "ไม่มีอาหารสัตว์เลี้ยงในกระเป๋า");
    fill({CARD, WHITE_CARD, BANANA});
    press("feed 142,5 1,0");
    EXPECT_EQ(take_sent(), R"({"c":"petFood","cx":1,"cy":0,"type":0,"x":2,"y":0})");
}

TEST_F(PetWindowTest, learns_and_uses_skills) {
    fill({LESSON});
    call_out({{"maxSlot", 5}, {"act", {{26, 6}}}, {"skills", {{{26, 6}, 0}, {{65535, 0}, 0}, "?", {{99, 1}, 2}}}});
    EXPECT_TRUE(shows("เก็บของอัตโนมัติ: ทุกอย่าง"));
    EXPECT_TRUE(shows("ช่อง 2: ว่าง"));
    EXPECT_TRUE(shows("• สกิล 99/1 Lv.3"));
    press("skill slot 1");
    press("1");
    press("skill slot 0");
    press("2");
    EXPECT_EQ(take_sent(),
              "{\"c\":\"petSkill\",\"mid\":99,\"sid\":1,\"slot\":1}\n"
              "{\"c\":\"petSkill\",\"mid\":null,\"sid\":null,\"slot\":0}");
    tell(R"({"t":"petSkAct","guid":51,"act":[[65535,65535],[99,1]]})");
    EXPECT_TRUE(shows("ช่อง 2: สกิล 99/1"));
    EXPECT_TRUE(shows("เก็บของอัตโนมัติ: ทุกอย่าง")) << "the first stays as it was";
    press("learn");
    press("0");
    EXPECT_EQ(take_sent(), R"({"c":"petLearn","x":0,"y":0})");
}

TEST_F(PetWindowTest, wears_what_is_made_for_it) {
    auto& care = app.part<PetCare>();
    auto put_on = [&](int column) {
        care.put_on(BagSpot(app.bag, {0, column}));
        return take_sent();
    };
    fill({SCARF, FLOWER});
    EXPECT_EQ(put_on(0), "");
    EXPECT_EQ(toast(), "เรียกสัตว์เลี้ยงออกมาก่อน");
    call_out({{"type", 3}});
    EXPECT_EQ(put_on(0), "");
    EXPECT_EQ(toast(), "อุปกรณ์นี้เป็นของสัตว์เลี้ยงชนิดอื่น ใส่ให้ตัวนี้ไม่ได้");
    call_out({{"type", 0}, {"puton", {nullptr, {143, 2}}}});
    EXPECT_EQ(put_on(0), R"({"c":"petEquip","suit":265,"x":0,"y":0})");
    EXPECT_EQ(put_on(1), R"({"c":"petEquip","suit":10,"x":1,"y":0})");

    take_lines();
    tell(R"({"t":"petSlot","suit":9,"fb":1,"item":[143,1]})");
    press("suit 10 ถอด");
    EXPECT_EQ(take_sent(), R"({"c":"petUnequip","suit":266,"x":0,"y":0})");
    tell(R"({"t":"petSlot","suit":10,"fb":0,"item":null})");
    EXPECT_THAT(take_lines(), ElementsAre("สัตว์เลี้ยงสวม ผ้าพันคอสีมะม่วง แล้ว", "ถอดอุปกรณ์ช่อง B ของสัตว์เลี้ยงแล้ว"));
    EXPECT_EQ(write_json(at(*care.pet(), "puton")), "[[143,1],null]");
    tell(R"({"t":"petSlot","suit":9,"fb":0,"item":[143,1]})");
    EXPECT_EQ(toast(), "ใส่อุปกรณ์สัตว์เลี้ยงไม่สำเร็จ");
}

TEST_F(PetWindowTest, cards_change_its_looks) {
    fill({COLORS, PATTERNS, TWO_SKILLS});
    call_out({{"type", 0}, {"style", 1}, {"maxSlot", 1}, {"color", 31}});
    use(1);
    EXPECT_TRUE(shows("แบบ B (ปัจจุบัน)"));
    press("1");
    EXPECT_EQ(take_sent(), "") << "it looks so already";
    press("ลวดลาย");
    press("2");
    EXPECT_EQ(take_sent(), R"({"c":"x44","op":"petStyle","x":1,"y":0,"style":2})");
    tell(R"({"t":"x44","k":"petStyle","fb":1,"style":2})");
    EXPECT_TRUE(shows("ลวดลาย C · สกิลพร้อมกัน 1 ช่อง"));

    press("สี");
    press("เปลี่ยนสี");
    EXPECT_EQ(take_sent(), "") << "nor does it need another card for the colour that it has";
    press("swatch 1");
    EXPECT_EQ(take_sent(), R"({"c":"x44","op":"petColor","x":0,"y":0,"color":31744})");
    tell(R"({"t":"x44","k":"petColor","fb":1})");
    EXPECT_EQ(toast(), "เปลี่ยนสีไม่สำเร็จ (1)") << "for colours it is 2";
    press("swatch 1");
    EXPECT_EQ(take_sent(), R"({"c":"x44","op":"petColor","x":0,"y":0,"color":31744})");
    tell(R"({"t":"x44","k":"petColor","fb":2,"color":31744})");

    press("สกิลคู่");
    press("ใช้บัตร");
    EXPECT_EQ(take_sent(), R"({"c":"x44","op":"petDual","x":2,"y":0})");
    tell(R"({"t":"x44","k":"petDual","fb":1})");
    EXPECT_TRUE(shows("ช่อง 2: ว่าง"));
    press("สกิลคู่");
    EXPECT_EQ(toast(), "สัตว์เลี้ยงใช้สกิลคู่ได้อยู่แล้ว");
    fill({});
    press("สี");
    EXPECT_EQ(toast(), "ไม่มีบัตรเปลี่ยนสีสัตว์เลี้ยงในกระเป๋า");
    EXPECT_FALSE(shows("swatch 1"));
}

TEST_F(PetWindowTest, gets_names_and_skins) {
    fill({NAME, SKIN, CARD});
    use(0);
    EXPECT_EQ(toast(), "ต้องเรียกสัตว์เลี้ยงตัวที่จะเปลี่ยนชื่อออกมาก่อน");
    use(1);
    EXPECT_EQ(toast(), "ต้องเรียกสัตว์เลี้ยงออกมาก่อน");
    call_out();
    take_sent();
    use(1);
    EXPECT_EQ(take_sent(), R"({"c":"x44","op":"petSkin","x":2,"y":0,"mid":200,"sid":52,"hx":1,"hy":0})");
    tell(R"({"t":"x44","k":"petSkin","fb":2,"skin":"00"})");
    EXPECT_EQ(text(world.pets.my_pet, "skin"), "00");

    auto rename = [](std::string_view name) {
        auto* field = dynamic_cast<TextInput*>(Hand::find("pet name"));
        ASSERT_TRUE(field) << Hand::screen_text();
        field->select_all();
        field->insert(name);
        field->changed(field->text());
        press("เปลี่ยนชื่อ");
    };
    use(0);
    const std::pair<const char*, const char*> wrong[] = {
        {"", "พิมพ์ชื่อก่อน"},
        {"ab cd", "ชื่อสัตว์เลี้ยงห้ามมีช่องว่าง"},
        {"abc", "ชื่อสั้นเกินไป (ภาษาอังกฤษอย่างน้อย 4 ตัว / ภาษาไทยอย่างน้อย 2 ตัว)"},
        {"กขคงจ", "ชื่อยาวเกินไป (ภาษาไทยได้ไม่เกินประมาณ 4 ตัวอักษร)"}};
    for (auto [name, problem] : wrong) {
        rename(name);
        EXPECT_EQ(toast(), problem);
    }
    rename(" กขคง ");
    EXPECT_EQ(take_sent(), R"({"c":"x44","op":"petRename","x":0,"y":0,"name":"กขคง"})");
    tell(R"({"t":"x44","k":"petRename","fb":5,"name":"กขคง"})");
    EXPECT_EQ(text(world.pets.my_pet, "name"), "กขคง");

    use(0);
    tell(R"({"t":"petGone"})");
    tell(R"({"t":"petMe","guid":52,"dbnum":4,"petId":[64,2],"name":"ก้อน","full":199})");
    rename("bua1");
    EXPECT_EQ(take_sent(), "") << "it was about another one";
}

TEST_F(PetWindowTest, what_it_may_not_bring_disturbs_nobody) {
    call_out({{"act", {{26, 6}, {65535, 0}}}});
    take(R"({"t":"drop","gid":1,"kind":"money","amount":5,"pos":[6,0,-6]})");
    take_sent();
    world.pets.tick(1);
    EXPECT_EQ(take_sent(), R"({"c":"pickup","crow":4,"id":1,"pet":true})");
    auto refused = [this](int code) {
        app.notices.toast("");
        take(format(R"({"t":"takeFb","fb":%d})", code));
        return toast();
    };
    EXPECT_EQ(refused(1), "");
    EXPECT_EQ(refused(2), "ช่องเก็บของเต็ม");
    EXPECT_EQ(refused(2), "") << "it tries again and again";
    world.drops.pickup(1);
    world.drops.tick();
    EXPECT_EQ(refused(2), "ช่องเก็บของเต็ม") << "the player asked himself";
}

}  // namespace
}  // namespace velkor
