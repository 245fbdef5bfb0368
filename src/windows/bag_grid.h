// The things of the bag in their order, beside a table or a locker into which they can be put.
//
//     BagGrid bag = add_bag_grid(column, game.bag, "trade bag");
//     bag.grid.tapped.connect([this, spots = bag.spots](int i) { _trade.put(spots[size_t(i)]); });
#pragma once

#include "core/bag.h"
#include "core/bag_spot.h"
#include "engine/ui/containers.h"
#include "items/item_grid.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor {

struct BagGrid {
    ItemGrid& grid;
    std::vector<BagSpot> spots;  // what lies in each of its cells
};

BagGrid add_bag_grid(Control& to, const Bag& bag, std::string name, std::optional<BagCell> chosen = {});

}  // namespace velkor
