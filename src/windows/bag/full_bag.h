// Where the bag has no room, servers refuse in silence. This says why nothing happens.
//
//     net().send(take_it_out);
//     tell_if_full(game, [this, cell] { return lies_there(cell); });
#pragma once

#include "app_core/game_host.h"

#include <functional>
#include <string>

namespace velkor {

// After a moment, if it was refused and the bag is full.
void tell_if_full(GameHost& game, std::function<bool()> was_refused, std::string said = "ช่องเก็บของเต็ม");

}  // namespace velkor
