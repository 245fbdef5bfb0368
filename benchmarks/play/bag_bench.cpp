// A full bag with a piece chosen: opening it, and following a change.
#include "../windows/window_screen.h"
#include "core/bag.h"
#include "items/item_db.h"
#include "items/item_grid.h"

namespace velkor {
namespace {

constexpr char KEY[] = "MENU_INVENTORY_BUTTON";

WindowScreen& with_full_bag() {
    constexpr int CELLS = 300;
    WindowScreen& screen = WindowScreen::fresh();
    screen.say({{"t", "me"}, {"gaea", 7}, {"money", 1000}});
    List all;
    for (int i = 0; i < CELLS; ++i) {
        const Item& item = item_db().all()[size_t(i) % item_db().all().size()];
        all.push_back({{"x", i % 6}, {"y", i / 6}, {"id", item.id.pair()}, {"n", item.stacks() ? 9 : 1}});
    }
    screen.say({{"t", "inven"}, {"list", std::move(all)}});
    screen.app.hud_actions.open(KEY);
    screen.show();
    Ui::main().root().all<ItemGrid>().front()->tapped(0);
    screen.show();
    return screen;
}

void bag_open(benchmark::State& state) { measure_opening(state, with_full_bag(), KEY); }
BENCHMARK(bag_open)->Unit(benchmark::kMicrosecond);

void bag_follows(benchmark::State& state) { measure_following(state, with_full_bag()); }
BENCHMARK(bag_follows)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
