// Some cards change what can't be seen from the bag, and the server says nothing about them. Then this says that they
// were used, once they have gone, or that they weren't.
//
//     send(...);
//     tell_once_used(game, card.item().id);
#pragma once

#include "app_core/game_host.h"
#include "ui_toolkit/id.h"

namespace velkor {

void tell_once_used(GameHost& game, Id card);

}  // namespace velkor
