// A cell of the bag together with the piece that lay there. Whoever asks the player something before he sends a command
// remembers this instead of the cell: a potion that is drunk meanwhile must not sell the sword that takes its place.
//
//     Task<> PetCards::allow_two_skills(BagSpot spot) {
//         if (!co_await _game.winl.sure("ใช้บัตร?", "ใช้")) co_return;
//         if (std::optional<BagCell> cell = spot.cell()) {               // else it isn't there any more: do nothing
//             spend(_game, spot, {{"c", "x44"}, {"op", "petDual"}, {"x", cell->x}, {"y", cell->y}}, "x44/petDual");
//         }
//     }
//
// It follows its piece when the bag is sorted. Only the number of a stack may change meanwhile.
#pragma once

#include "core/bag_cell.h"
#include "items/item.h"

namespace velkor {

class Bag;

class BagSpot {
public:
    // Nowhere.
    BagSpot() = default;
    // What lies there now.
    BagSpot(const Bag& bag, BagCell cell);

    // PIECE compares id, grades and options. KIND only the id, for what changes by itself, such as the card of a pet.
    enum class Same { PIECE, KIND };
    // Where it lies; none when it is gone.
    std::optional<BagCell> cell(Same same = Same::PIECE) const;
    // As it was when the spot was made. How many there are by now: `bag.item(*spot.cell()).n`
    const OwnedItem& item() const { return _item; }

    explicit operator bool() const { return cell().has_value(); }

private:
    const Bag* _bag = nullptr;
    BagCell _cell;
    OwnedItem _item;
    uint64_t _sorts = 0;  // of the bag by then
};

}  // namespace velkor
