// For commands that have no answer: who refuses one does so in silence. A moment later this looks what has come of it,
// and says what is wrong.
//
//     net().send(take_it_out);
//     look_after(game, [this, cell] { return lies_there(cell) ? "นำออกไม่สำเร็จ" : ""; });
#pragma once

#include "app_core/game_host.h"

#include <functional>
#include <string>

namespace velkor {

void look_after(GameHost& game, std::function<std::string()> what_is_wrong);

}  // namespace velkor
