// What players read about an item wherever it is shown: who may use it, what it needs and gives, what may be done with
// it, and what it costs. Lines that say "not for you" are red.
//
//     for (const TipLine& line : tip_lines(item, ItemReader::from(own_character.me), ItemPrice{150, true})) ...
//     add_item_tips(column, game, item);                                // in windows, see item_controls.h
//
// Merchants add the land's tax to what costs its usual price:
//
//     int64_t price = buy_price(item, listed_price);
#pragma once

#include "items/item.h"
#include "items/tip_line.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor {

// For whom it is written.
struct ItemReader {
    uint32_t cls = 0;     // 0: anybody
    int64_t school = -1;  // below 0: none
    int64_t level = 1;
    int64_t money = 0;
    std::optional<int64_t> merit = {};  // points of contribution, when they are known
    Worn worn = {};

    // From the own character's record.
    static ItemReader from(const Record& me);
};

struct ItemPrice {
    int64_t price = 0;
    bool taxed = false;
};

// Nothing for an unknown item.
std::vector<TipLine> tip_lines(const OwnedItem& item, const ItemReader& reader, std::optional<ItemPrice> price = {});

int64_t buy_price(Id item, int64_t listed);

}  // namespace velkor
