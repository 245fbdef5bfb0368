#include "core/free_cells.h"

#include "engine/base/time.h"

namespace velkor {

std::optional<BagCell> FreeCells::next(int rows, const std::function<bool(BagCell)>& holds) {
    constexpr double PATIENCE = 2;
    std::erase_if(_reserved, [&](const auto& one) { return one.second <= now() || holds(one.first); });
    for (int i = 0; i < rows * BagCell::COLUMNS; ++i) {
        BagCell cell = BagCell::at_index(i);
        if (!holds(cell) && !_reserved.contains(cell)) {
            _reserved[cell] = now() + PATIENCE;
            return cell;
        }
    }
    return std::nullopt;
}

}  // namespace velkor
