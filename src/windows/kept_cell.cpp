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

const KeptCell* keeper_of(GameHost& game, const BagSpot& piece) {
    std::optional<BagCell> cell = piece.cell(BagSpot::Same::KIND);
    return cell ? keeper_of(game, *cell) : nullptr;
}

}  // namespace

bool may_move(GameHost& game, const BagSpot& piece) {
    const KeptCell* keeper = keeper_of(game, piece);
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

bool is_kept(GameHost& game, const BagSpot& piece) { return keeper_of(game, piece) != nullptr; }

BagSpot free_one(GameHost& game, const BagSpot& piece) {
    if (!is_kept(game, piece)) {
        return piece;
    }
    for (const Bag::Lying& lying : game.bag.in_order()) {
        if (lying.item.is_piece(piece.item()) && !keeper_of(game, lying.cell)) {
            return {game.bag, lying.cell};
        }
    }
    return {};
}

}  // namespace velkor
