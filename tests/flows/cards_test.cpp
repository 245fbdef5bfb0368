#include "core/bag.h"
#include "hud/hud_actions.h"
#include "player.h"
#include "windows/item_actions.h"
#include "windows/win_layer.h"
#include "world/pets.h"

namespace velkor {
namespace {

struct CardFlowTest : Player {
    // The second character has every card there is.
    CardFlowTest() {
        Record& rich = gateway.accounts.find("lom")->characters.back();
        for (std::string_view own : {"bag", "invLine", "money"}) {
            character()[own] = rich[own];
        }
    }
    void give(BagCell cell, Record item) {
        List& bag = character()["bag"].as_array();
        set(item, "x", cell.x);
        set(item, "y", cell.y);
        auto lies_there = [&](const Value& other) { return BagCell::from(other) == cell; };
        bag.erase(std::ranges::find_if(bag, lies_there));
        bag.push_back(std::move(item));
    }
    Task<> wait_until(std::string what, std::function<bool()> done) {
        for (double end = now() + 10; !done(); co_await next_frame()) {
            if (now() > end) {
                ADD_FAILURE() << what << " never happened; on the screen:\n" << Hand::screen_text();
                co_return;
            }
        }
    }
    static constexpr BagCell SWORD{0, 0}, CARDS{0, 1};
    int64_t pet(std::string_view quality) const { return integer(world().pets.my_pet, quality, -1); }
};

TEST_F(CardFlowTest, a_pet_is_fed_painted_taught_and_put_away) {
    play([](CardFlowTest& t) -> Task<> {
        co_await t.enter();
        t.app->hud_actions.open("PET");
        int64_t full = t.world().pets.pet_full;
        co_await t.hand.press("feed");
        co_await t.hand.press("บัตรช้างน้อยใบบัว");
        co_await t.hand.press("กล้วยน้ำว้าสุก");
        co_await t.wait_until("the meal", [&t, full] { return t.world().pets.pet_full > full; });
        co_await t.hand.press("สี");
        co_await t.hand.press("swatch 1");
        co_await t.hand.press("เปลี่ยนสี");
        co_await t.wait_until("the red", [&t] { return t.pet("color") == 31744; });
        co_await t.hand.press("ลวดลาย");
        co_await t.hand.press("แบบ C");
        co_await t.wait_until("the pattern", [&t] { return t.pet("style") == 2; });
        co_await t.hand.press("learn");
        co_await t.hand.press("บัตรสกิลสัตว์เลี้ยง: ตาแหลม");
        co_await t.wait_until("the lesson", [&t] { return list(t.world().pets.my_pet, "skills").size() == 2; });
        co_await t.hand.press("skill slot 0");
        co_await t.hand.press("ตาแหลม Lv.1");
        co_await t.hand.see("เก็บของอัตโนมัติ: ของหายาก");
        co_await t.hand.press("เก็บสัตว์เลี้ยงเข้าบัตร");
        co_await t.hand.see("ยังไม่ได้เรียกสัตว์เลี้ยง");
    }(*this));
}

TEST_F(CardFlowTest, a_sword_gets_new_options_and_its_last_ones_back) {
    give(SWORD, {{"id", {0, 14}}, {"n", 1}, {"dmg", 2}, {"ro", {{1, 30}, {2, 20}}}});
    give(CARDS, {{"id", {200, 44}}, {"n", 9}});
    play([](CardFlowTest& t) -> Task<> {
        co_await t.enter();
        Bag& bag = t.app->bag;
        auto roll = [](CardFlowTest& test) -> Task<> {
            OwnedItem before = test.app->bag.item(SWORD);
            co_await test.hand.press("ปรับเรท");
            co_await test.wait_until("the throw", [&] { return test.app->bag.item(SWORD).ro != before.ro; });
            co_await test.hand.see("ปรับเรท");
        };
        use_item(*t.app, BagSpot(bag, CARDS));
        co_await t.hand.press("piece 0,14 0,0 เลือก");
        co_await roll(t);
        OwnedItem first = bag.item(SWORD);
        co_await roll(t);
        co_await t.hand.press("ใช้ค่าเดิม");
        co_await t.hand.press("ยืนยัน");
        co_await t.wait_until("the way back", [&] { return bag.item(SWORD).ro == first.ro; });
    }(*this));
}

}  // namespace
}  // namespace velkor
