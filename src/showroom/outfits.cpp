/*
 * Dresses a Look from fixed rows of item ids, and finds a weapon by going through the item table.
 */
#include "showroom/outfits.h"

#include "items/item_db.h"

namespace showroom {

void wear(Look& look, Clothes clothes) {
    constexpr Id PIECES[][4] = {
        {},
        {{50, 1}, {53, 1}, {}, {56, 1}},
        {{51, 4}, {54, 4}, {33, 4}, {57, 4}},
        {{51, 5}, {54, 5}, {33, 5}, {57, 5}},
    };
    // Clothes is the row index, so both must keep the same order; empty ids overwrite what was
    // worn.
    for (int i = 0; i < 4; ++i) {
        look.puton[Slot(int(Slot::TOP) + i)] = PIECES[size_t(clothes)][i];
    }
}

Id weapon_for(uint32_t cls) {
    Id weapon;
    for (const Item& item : item_db().all()) {
        if (item.cls & cls && ItemDB::equip_slot(item, {}) == Slot::RIGHT_HAND) {
            weapon = item.id;
        }
    }
    return weapon;
}

}  // namespace showroom
