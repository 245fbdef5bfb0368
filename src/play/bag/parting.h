// Before the player parts with a piece for good, by a slip of the thumb perhaps: the question shows which one it is.
//
//     if (is_dear(item) && !co_await sure_to_part(game, item, "ขาย " + item_title(item) + "?", "ขาย")) co_return;
#pragma once

#include "core/bag_spot.h"
#include "core/game_host.h"
#include "engine/base/flow.h"
#include "windows/used_up.h"

#include <string>

namespace velkor {

// Rare, or upgraded. Whoever drops, destroys or sells such a piece is asked.
bool is_dear(const OwnedItem& item);

// False when it has to stay, and the player was told why: a pet that is out would be gone with its card.
bool may_part(GameHost& game, const BagSpot& piece);

// `about` says what else it costs, and what may come of it.
Task<bool> sure_to_part(GameHost& game, OwnedItem item, std::string title, std::string yes, std::string about = {});

// Sends the command that takes it away, with its cell. False, after the player was told, when more lie there by now
// than he was asked about, or the last such command is still on its way.
bool let_go(GameHost& game, const BagSpot& piece, Record command, const std::string& answer = {},
            Tell tell = Tell::FAILURE);

// Asks, and destroys it.
Task<> destroy_item(GameHost& game, BagSpot spot);

}  // namespace velkor
