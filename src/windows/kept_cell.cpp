#include "windows/kept_cell.h"

#include "core/bag.h"
#include "core/notices.h"
#include "engine/base/text.h"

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
        game.notices.toast(format("ไอเทมนี้อยู่ใน%sแล้ว", keeper->place));
    }
    return !keeper;
}

bool may_sort(GameHost& game) {
    for (const Bag::Lying& lying : game.bag.in_order()) {
        if (const KeptCell* keeper = keeper_of(game, lying.cell)) {
            game.notices.toast(format("จัดเรียงไม่ได้ขณะมีไอเทมอยู่ใน%s", keeper->place));
            return false;
        }
    }
    return true;
}

}  // namespace velkor
