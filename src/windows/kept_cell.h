// What lies on the table of a trade, in an open stall or in the rebuild the server remembers only by its cell: whatever
// comes to lie there would be meant instead. So until then these pieces stay where they are, and the bag isn't sorted.
// Whoever tells the server such a cell says so here:
//
//     const KeptCell ON_THE_TABLE{"ช่องเทรด", [](GameHost& game, BagCell cell) { ... }};
//
// and who takes a piece out of its cell, or uses it, asks before:
//
//     if (!may_move(game, piece)) return;
//
// Who only looks at it or shows it to others needs nothing.
#pragma once

#include "core/bag_spot.h"
#include "core/game_host.h"
#include "engine/base/listed.h"

#include <string_view>

namespace velkor {

class KeptCell : public Listed<KeptCell> {
public:
    KeptCell(std::string_view p, bool (*k)(GameHost&, BagCell)) : place(p), keeps(k) {}

    const std::string_view place;  // where the piece seems to lie
    bool (*const keeps)(GameHost&, BagCell);
};

// False after the player was told why not.
bool may_move(GameHost& game, const BagSpot& piece);
bool may_sort(GameHost& game);
// For who chooses among several.
bool is_kept(GameHost& game, const BagSpot& piece);
// The piece itself, or an equal one that lies where nobody keeps it: any potion does. Nowhere when there is none.
BagSpot free_one(GameHost& game, const BagSpot& piece);

}  // namespace velkor
