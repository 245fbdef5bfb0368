// A cell of a bag, a locker or any other place that holds items, six to a row.
//
//     net().send({{"c", "drug"}, {"x", cell.x}, {"y", cell.y}});
//     const Value& item = at(bag.inv, cell.key());
#pragma once

#include "engine/base/value.h"

#include <compare>
#include <optional>
#include <string>

namespace velkor {

using namespace engine;

struct BagCell {
    static constexpr int COLUMNS = 6;

    int y = 0, x = 0;  // row and column; in this order they compare as one reads

    static constexpr BagCell at_index(int index) { return {index / COLUMNS, index % COLUMNS}; }
    // That of a message's or a record's "x" and "y"; none for what is no cell of any bag.
    static std::optional<BagCell> from(const Value& m);

    constexpr int index() const { return y * COLUMNS + x; }
    // "column,row"
    std::string key() const { return std::to_string(x) + "," + std::to_string(y); }

    constexpr auto operator<=>(const BagCell&) const = default;
};

}  // namespace velkor
