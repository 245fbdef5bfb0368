#include "core/bag_spot.h"

#include "core/bag.h"

namespace velkor {

BagSpot::BagSpot(const Bag& bag, BagCell cell) : _bag(&bag), _cell(cell), _item(bag.item(cell)), _sorts(bag.sorts()) {}

std::optional<BagCell> BagSpot::cell(Same same) const {
    std::optional<BagCell> cell = _bag && _item.id ? _bag->after_sorts(_cell, _sorts) : std::nullopt;
    if (!cell) {
        return std::nullopt;
    }
    OwnedItem there = _bag->item(*cell);
    bool still = same == Same::KIND ? there.id == _item.id : there.is_piece(_item);
    return still ? cell : std::nullopt;
}

}  // namespace velkor
