// What lies in a stall, one's own or somebody else's, and how a row of it looks.
//
//     add_list_row(list, good.slot.key(), look_of(item, price, sold));
//     std::optional<int64_t> sum = sum_of(price, number);         // none when nobody could have so much
#pragma once

#include "engine/base/value.h"
#include "windows/list_row.h"

#include <compare>
#include <cstdint>
#include <optional>
#include <string>

namespace velkor {

struct OwnedItem;

// A place in a stall, as the server numbers them.
struct StallSlot {
    int64_t x = 0, y = 0;

    // That of a message's "sale".
    static StallSlot from(const Value& m);
    std::string key() const { return std::to_string(x) + "," + std::to_string(y); }
    auto operator<=>(const StallSlot&) const = default;
};

std::optional<int64_t> sum_of(int64_t price, int64_t number);

// `item.n` is how many are for sale, `price` that of each.
RowLook look_of(const OwnedItem& item, int64_t price, bool sold = false);

}  // namespace velkor
