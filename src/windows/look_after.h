// For commands that have no answer: what was done shows, late on a bad line, and who refuses one does so in silence. So
// this waits for the change itself, and where none comes says no more than that, or why, where it is known.
//
//     net().send(take_it_out);
//     look_after(game, [this, cell] { return !lies_there(cell); }, SEE_THE_BAG, is_full ? "ช่องเก็บของเต็ม" : "");
//
// It looks after each message: what is undone right afterwards was done all the same.
#pragma once

#include "core/game_host.h"
#include "engine/base/flow.h"
#include "windows/paying.h"

#include <functional>
#include <string>

namespace velkor {

void look_after(GameHost& game, std::function<bool()> is_done, std::string_view advice = SEE_THE_BAG,
                std::string_view reason = {});
// The same for flows that say themselves what has happened.
Task<bool> comes_true(GameHost& game, std::function<bool()> is_done);

}  // namespace velkor
