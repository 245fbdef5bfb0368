#include "windows/kept_cell.h"

#include "core/bag.h"
#include "core/notices.h"

#include <algorithm>

namespace velkor {
namespace {

// Null when nobody keeps it.
const KeptCell* keeper_of(GameHost& game, BagCell cell) {
    auto found = std::ranges::find_if(KeptCell::all(), [&](const KeptCell* one) { return one->keeps(game, cell); });
    return found == KeptCell::all().end() ? nullptr : *found;
}

}  // namespace

bool may_move(GameHost& game, const BagSpot& piece) {
    std::optional<BagCell> cell = piece.cell(BagSpot::Same::KIND);
    const KeptCell* keeper = cell ? keeper_of(game, *cell) : nullptr;
    if (keeper) {
        game.notices.toast(std::string(keeper->why));
    }
    return !keeper;
}

bool may_sort(GameHost& game) {
    bool is_kept = std::ranges::any_of(game.bag.in_order(),
                                       [&](const Bag::Lying& lying) { return keeper_of(game, lying.cell) != nullptr; });
    if (is_kept) {
        game.notices.toast("จัดเรียงไม่ได้ระหว่างเทรดหรือเปิดร้าน");
    }
    return !is_kept;
}

}  // namespace velkor
