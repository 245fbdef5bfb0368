#include "windows/bag/full_bag.h"

#include "app_core/ask.h"
#include "app_core/bag.h"
#include "hud/notices.h"
#include "windows/game_deed.h"

#include <algorithm>

namespace velkor {
namespace {

bool is_full(const Bag& bag) {
    auto filled = std::ranges::count_if(bag.in_order(),
                                        [rows = bag.rows()](const Bag::Lying& lying) { return lying.cell.y < rows; });
    return filled >= bag.rows() * BagCell::COLUMNS;
}

Task<> wait_and_tell(GameHost& game, std::function<bool()> was_refused, std::string said) {
    constexpr double PATIENCE = 2;
    NeedsLine line;
    co_await seconds(PATIENCE);
    if (is_full(game.bag) && was_refused()) {
        game.notices.toast(std::move(said));
    }
}

}  // namespace

void tell_if_full(GameHost& game, std::function<bool()> was_refused, std::string said) {
    start_flow(game, wait_and_tell(game, std::move(was_refused), std::move(said)));
}

}  // namespace velkor
