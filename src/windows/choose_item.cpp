#include "windows/choose_item.h"

#include "core/bag.h"
#include "engine/base/text.h"
#include "items/item_db.h"
#include "windows/item_controls.h"
#include "windows/win_layer.h"

namespace velkor {

std::vector<BagSpot> spots_of(const Bag& bag, int type) {
    return spots_of(bag, [type](const OwnedItem& item) { return item_db().get_def(item.id).type == type; });
}

std::vector<BagSpot> spots_of(const Bag& bag, const std::function<bool(const OwnedItem&)>& fits) {
    std::vector<BagSpot> spots;
    for (const Bag::Lying& lying : bag.in_order()) {
        if (fits(lying.item)) {
            spots.emplace_back(bag, lying.cell);
        }
    }
    return spots;
}

Task<std::optional<BagSpot>> choose_item(GameHost& game, std::string title, std::vector<BagSpot> from) {
    std::vector<WinLayer::PickRow> rows;
    for (const BagSpot& spot : from) {
        const OwnedItem& item = spot.item();
        BagCell cell = spot.cell().value_or(BagCell{});
        rows.push_back({.title = item_title(item) + (item.n > 1 ? format(" x%d", item.n) : ""),
                        .about = format("ช่อง %d,%d", cell.x + 1, cell.y + 1),
                        .item = cell_of(item)});
    }
    std::optional<size_t> chosen = co_await game.winl.pick(std::move(title), std::move(rows));
    co_return chosen ? std::optional(from[*chosen]) : std::nullopt;
}

Task<std::optional<BagSpot>> choose_if_several(GameHost& game, std::string title, std::vector<BagSpot> from) {
    if (from.size() == 1) {
        co_return from.front();
    }
    co_return co_await choose_item(game, std::move(title), std::move(from));
}

}  // namespace velkor
