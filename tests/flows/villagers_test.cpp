#include "core/bag.h"
#include "core/quests.h"
#include "items/item_grid.h"
#include "player.h"
#include "world/actors.h"

namespace velkor {
namespace {

constexpr Id POTION{1, 18};

struct VillagersFlow : Player {
    // The herbalist is a few steps away.
    VillagersFlow() {
        stand_in_village({100, 0, -115});
        character()["money"] = 100;
    }
    Bag& bag() const { return app->bag; }
    Actor* villager(std::string_view kind) const {
        auto is_it = [kind](const Actor* actor) { return actor->cid == kind; };
        const auto& all = world().actors.crows.all();
        auto found = std::ranges::find_if(all, is_it);
        return found == all.end() ? nullptr : *found;
    }
    static Task<> until(std::function<bool()> done) {
        for (double end = now() + 10; !done() && now() < end; co_await next_frame()) {
        }
        EXPECT_TRUE(done()) << Hand::screen_text();
    }
};

TEST_F(VillagersFlow, talk_shop_bought_and_money_is_right) {
    play([](VillagersFlow& t) -> Task<> {
        co_await t.enter();
        int64_t before = t.bag().count_of(POTION);
        co_await t.tap_on(t.villager("8,4"));
        co_await t.hand.press("▸ ซื้อยา");
        co_await t.hand.see("💰 100");
        Ui::main().root().all<ItemGrid>().front()->double_tapped(0);
        co_await t.hand.press("ซื้อ");
        co_await until([&t, before] { return t.bag().count_of(POTION) == before + 1; });
        co_await t.hand.see("💰 88");
    }(*this));
}

// With a slow line: two taps sell a thing, and then the list closes up.
TEST_F(VillagersFlow, sells_one_thing_after_the_other_and_never_another) {
    const std::vector<Id> kinds{{0, 0}, {1, 18}, {2, 1}, {6, 1}, {11, 1}, {12, 1}};
    List bag;
    for (int x = 0; x < int(kinds.size()); ++x) {
        bag.push_back({{"x", x}, {"y", 0}, {"id", kinds[size_t(x)].pair()}, {"n", 1}});
    }
    character()["bag"] = std::move(bag);
    play([](VillagersFlow& t, const std::vector<Id>& all) -> Task<> {
        co_await t.sign_in_and_pick("lom+delay=0.2");
        co_await t.hand.press("SELECT_CHARACTER_GAME_START");
        co_await t.wait_for(Screen::GAME);
        co_await seconds(2);
        co_await t.tap_on(t.villager("8,4"));
        co_await t.hand.press("▸ ซื้อยา");
        co_await t.hand.press("ขายของ");
        co_await seconds(1);
        auto sell = [&t](int cell) -> Task<> {
            Vec2 place = dynamic_cast<ItemGrid*>(Hand::find("belongings"))->cell_on_screen(cell).centre();
            co_await t.tap(place);
            co_await seconds(0.12);
            co_await t.tap(place);
        };
        auto left = [&t] {
            std::vector<Id> kinds;
            for (const Bag::Lying& lying : t.bag().in_order()) {
                kinds.push_back(lying.item.id);
            }
            return kinds;
        };
        co_await sell(0);
        co_await seconds(0.6);
        co_await sell(0);
        co_await seconds(1);
        EXPECT_EQ(left(), std::vector<Id>(all.begin() + 2, all.end())) << "who looks sells as quickly as he sees";
        co_await sell(0);
        co_await seconds(0.4);
        co_await sell(2);
        co_await seconds(1);
        EXPECT_EQ(left(), std::vector<Id>(all.begin() + 3, all.end())) << "another thing lay there by then";
    }(*this, kinds));
}

TEST_F(VillagersFlow, a_quest_is_taken_and_no_longer_offered) {
    constexpr int64_t GET_STRONGER = 7;
    play([](VillagersFlow& t) -> Task<> {
        co_await t.enter();
        co_await t.tap_on(t.villager("8,4"));
        co_await t.hand.press("▸ ทำยังไงถึงจะแข็งแรงเหมือนยาย (เควส)");
        co_await until([&t] { return t.app->quests.progress(GET_STRONGER) != nullptr; });
        co_await t.hand.press("▸ ได้เลยยาย");
        co_await t.tap_on(t.villager("8,4"));
        co_await t.hand.see("▸ ซื้อยา");
        EXPECT_FALSE(Hand::find("▸ ทำยังไงถึงจะแข็งแรงเหมือนยาย (เควส)"));
    }(*this));
}

}  // namespace
}  // namespace velkor
