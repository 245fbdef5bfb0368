#include "core/bag.h"
#include "core/own_character.h"
#include "hud/hud_actions.h"
#include "player.h"
#include "windows/item_actions.h"

namespace velkor {
namespace {

constexpr Id SHIRT{51, 4}, COSTUME{51, 5};

struct ItemCardFlowTest : Player {
    // In a row, from the first cell on.
    void carry(std::initializer_list<Id> items) {
        List bag;
        for (Id id : items) {
            bag.push_back({{"x", bag.size()}, {"y", 0}, {"id", id.pair()}, {"n", 1}});
        }
        character()["bag"] = std::move(bag);
    }
    const Value& record_of(Id id) const {
        std::optional<BagCell> cell = app->bag.find(id);
        return at(app->bag.inv, cell ? cell->key() : "");
    }
    Task<> use(Id id) {
        std::optional<BagCell> cell = app->bag.find(id);
        EXPECT_TRUE(cell) << id.key();
        use_item(*app, BagSpot(app->bag, cell.value_or(BagCell{})));
        co_await next_frame();
    }
    Task<> wait_until(std::string what, std::function<bool()> done) {
        for (double end = now() + 10; !done(); co_await next_frame()) {
            if (now() > end) {
                ADD_FAILURE() << what << " never happened; on the screen:\n" << Hand::screen_text();
                co_return;
            }
        }
    }
};

TEST_F(ItemCardFlowTest, a_shirt_gets_a_costume_and_stats_and_loses_both) {
    carry({SHIRT, COSTUME, {200, 87}, {200, 89}, {200, 23}});
    play([](ItemCardFlowTest& t) -> Task<> {
        co_await t.enter();
        t.app->hud_actions.open("MENU_INVENTORY_BUTTON");
        BagSpot costume(t.app->bag, {0, 1});
        for (const ItemAction* action : ItemAction::of(*t.app, costume.item())) {
            if (action->place == ItemAction::COSTUME) {
                action->deed(*t.app, costume);
            }
        }
        co_await t.hand.press("target 0,0");
        co_await t.hand.press("ยืนยัน");
        co_await t.wait_until("the costume", [&t] { return t.app->bag.item({0, 0}).dis == COSTUME; });

        co_await t.use({200, 87});
        co_await t.hand.press("target 0,0");
        co_await t.hand.press("ยืนยัน");
        co_await t.hand.press("stat 9 สุด");
        co_await t.hand.press("ยืนยัน");
        co_await t.hand.press("ยืนยันเช่าสเตตัส");
        co_await t.wait_until("the rent", [&t] { return at(t.record_of(SHIRT), "cs").is_object(); });

        co_await t.use({200, 89});
        co_await t.hand.press("target 0,0");
        co_await t.hand.press("ยืนยัน");
        co_await t.hand.press("ลบสเตตัส");
        co_await t.wait_until("its end", [&t] { return at(t.record_of(SHIRT), "cs").is_null(); });

        co_await t.use({200, 23});
        co_await t.hand.press("target 0,0");
        co_await t.hand.press("ยืนยัน");
        co_await t.wait_until("the parting",
                              [&t] { return !t.app->bag.item({0, 0}).dis && t.app->bag.count_of(COSTUME) == 1; });
        EXPECT_EQ(t.app->bag.count_of({200, 23}), 0);
    }(*this));
}

TEST_F(ItemCardFlowTest, a_taxi_leads_to_another_map_and_a_potion_gives_points_back) {
    carry({{200, 54}, {200, 11}, {200, 91}});
    character()["stats"] = {5, 0, 0, 4, 0, 0};
    play([](ItemCardFlowTest& t) -> Task<> {
        co_await t.enter();
        int64_t points = integer(t.app->own_character.me, "statPoint");
        co_await t.use({200, 11});
        co_await t.hand.press("ใช้น้ำยา");
        co_await t.wait_until("the potion",
                              [&t, points] { return integer(t.app->own_character.me, "statPoint") == points + 9; });
        co_await t.use({200, 91});
        co_await t.hand.press("item 200,38 " + std::string(item_db().name_of({200, 38})));
        co_await t.hand.press("รับไอเทม");
        co_await t.wait_until("the present", [&t] { return t.app->bag.count_of({200, 38}) == 1; });
        t.app->hud_actions.open("TAXI");
        co_await t.hand.press("stop 1 1");
        co_await t.hand.press("ยืนยันเรียกแท็กซี่");
        co_await t.wait_until("the ride",
                              [&t] { return t.app->own_character.map() == Id{2, 0} && t.app->now.shown(); });
    }(*this));
}

}  // namespace
}  // namespace velkor
