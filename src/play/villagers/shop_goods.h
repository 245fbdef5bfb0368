// What merchants sell, page by page, as data/crowsale.json has it.
//
//     for (const SalePage& page : sale_pages(villager.kind)) add_tab(page.label);
//     const Offer& arrows = page.offers[0];
//     if (arrows.price() <= bag.money() && room_for(bag, arrows.item) >= arrows.pieces(1)) ...
#pragma once

#include "items/id.h"

#include <string>
#include <vector>

namespace velkor {

class Bag;

struct Offer {
    int64_t x = 0, y = 0;  // by which the server knows it
    Id item;
    int64_t listed = 0;  // the price before the land's tax
    int64_t shown = 1;   // how many stand on it

    int64_t price() const;
    bool taxed() const { return price() != listed; }

    // Things that stack are sold by the piece, or some of them by the bundle; of others one buys one at a time.
    enum Way { SINGLE, PIECES, BUNDLES };
    Way way() const;
    // What one gets for buying so many times.
    int64_t pieces(int64_t times) const;
};

struct SalePage {
    std::string label;
    std::vector<Offer> offers;  // row by row
};

// Empty for a villager who has nothing to sell.
std::vector<SalePage> sale_pages(Id merchant);

// How many more of a kind the bag can hold.
int64_t room_for(const Bag& bag, Id item);

}  // namespace velkor
