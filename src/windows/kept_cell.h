// What lies on the table of a trade or in an open stall the server remembers only by its cell: whatever comes to lie
// there would go instead. So until then these pieces stay where they are, and the bag isn't sorted. Whoever tells the
// server such a cell says so here:
//
//     const KeptCell ON_THE_TABLE{"ไอเทมนี้อยู่ในช่องเทรดแล้ว", [](GameHost& game, BagCell cell) { ... }};
//
// and who takes a piece out of its cell asks before:
//
//     if (!may_move(game, piece)) return;
#pragma once

#include "core/bag_spot.h"
#include "core/game_host.h"
#include "engine/base/listed.h"

#include <string_view>

namespace velkor {

class KeptCell : public Listed<KeptCell> {
public:
    KeptCell(std::string_view w, bool (*k)(GameHost&, BagCell)) : why(w), keeps(k) {}

    const std::string_view why;
    bool (*const keeps)(GameHost&, BagCell);
};

// False after the player was told why not.
bool may_move(GameHost& game, const BagSpot& piece);
bool may_sort(GameHost& game);

}  // namespace velkor
