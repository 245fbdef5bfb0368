#include "windows/bag_grid.h"

#include "windows/item_controls.h"

namespace velkor {

BagGrid add_bag_grid(Control& to, const Bag& bag, std::string name, std::optional<BagCell> chosen) {
    std::vector<ItemCell> cells;
    std::vector<BagSpot> spots;
    int selected = -1;
    for (const Bag::Lying& lying : bag.in_order()) {
        selected = chosen == lying.cell ? int(cells.size()) : selected;
        cells.push_back(cell_of(lying.item));
        spots.emplace_back(bag, lying.cell);
    }
    auto& grid = to.add<ItemGrid>();
    grid.name = std::move(name);
    grid.set_share(1);
    grid.set_cells(std::move(cells), selected);
    return {grid, std::move(spots)};
}

}  // namespace velkor
