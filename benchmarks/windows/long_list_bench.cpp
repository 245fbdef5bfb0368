// Windows with hundreds of rows: 200 recipes, and 400 things for sale. Opening one, and moving its list.
//
//     ./bench long_list
#include "engine/ui/scroll.h"
#include "items/item_db.h"
#include "play/crafting/production.h"
#include "window_screen.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr char RECIPES[] = "PRODUCT", GOODS[] = "MENU_ITEMSHOP_BUTTON";

WindowScreen& with_recipes() {
    constexpr size_t WANTED = 200;
    WindowScreen& screen = WindowScreen::fresh();
    screen.say({{"t", "me"}, {"gaea", 7}, {"level", 50}, {"money", 1'000'000}});
    Recipes& recipes = screen.app.part<Production>().recipes;
    recipes.load();
    for (size_t i = 0; recipes.recipes.size() < WANTED; ++i) {
        Recipe copy = recipes.recipes[i];
        copy.key = 100'000 + int64_t(i);
        copy.type = 0;
        recipes.recipes.push_back(std::move(copy));
    }
    screen.app.hud_actions.open(RECIPES);
    screen.show();
    return screen;
}

WindowScreen& with_goods() {
    constexpr size_t WANTED = 400;
    WindowScreen& screen = WindowScreen::fresh();
    screen.app.hud_actions.open(GOODS);
    List offers;
    for (size_t i = 0; i < WANTED; ++i) {
        Id item = item_db().all()[i % item_db().all().size()].id;
        offers.push_back({item.main, item.sub, 100 + i, 1});
    }
    screen.say({{"t", "psList"}, {"items", std::move(offers)}});
    screen.show();
    return screen;
}

// The longest one goes up and down by what a quick thumb moves it in a frame.
void scroll(benchmark::State& state, WindowScreen& screen) {
    constexpr float STEP = 30;
    std::vector<ScrollArea*> areas = Ui::main().root().all<ScrollArea>();
    ScrollArea& list = **std::ranges::max_element(
        areas, {}, [](const ScrollArea* area) { return area->visible_in_tree() ? area->most_offset().y : 0; });
    float way = STEP;
    for (auto _ : state) {
        float next = list.offset().y + way;
        way = next > list.most_offset().y ? -STEP : next < 0 ? STEP : way;
        list.set_offset({0, next});
        screen.show();
    }
}

void long_list_recipes_open(benchmark::State& state) { measure_opening(state, with_recipes(), RECIPES); }
BENCHMARK(long_list_recipes_open)->Unit(benchmark::kMicrosecond);

void long_list_recipes_scroll(benchmark::State& state) { scroll(state, with_recipes()); }
BENCHMARK(long_list_recipes_scroll)->Unit(benchmark::kMicrosecond);

void long_list_recipes_follow(benchmark::State& state) { measure_following(state, with_recipes()); }
BENCHMARK(long_list_recipes_follow)->Unit(benchmark::kMicrosecond);

void long_list_goods_follow(benchmark::State& state) { measure_following(state, with_goods()); }
BENCHMARK(long_list_goods_follow)->Unit(benchmark::kMicrosecond);

void long_list_goods_open(benchmark::State& state) { measure_opening(state, with_goods(), GOODS); }
BENCHMARK(long_list_goods_open)->Unit(benchmark::kMicrosecond);

void long_list_goods_scroll(benchmark::State& state) { scroll(state, with_goods()); }
BENCHMARK(long_list_goods_scroll)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
