// One piece that the own character wears, out of its record, which has a map by slot for each quality.
//
//     if (OwnedItem sword = worn_item(me, Slot::RIGHT_HAND); sword.id) ...
#pragma once

#include "items/item.h"

namespace velkor {

// Without an id when the slot is empty.
OwnedItem worn_item(const Record& me, Slot slot);

}  // namespace velkor
