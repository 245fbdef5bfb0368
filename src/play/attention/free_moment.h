// May this come now? Three answers for all that opens without a finger at that moment:
//
// - What the player has asked for comes at once, in place of the open window, but above no dialog and no typing:
//       _game.winl.open_when_free(*this);     co_await free_screen(_game);
// - What others ask lies on a card, beside which he goes on: `request` in core/prompts.h.
// - The rest also waits until he neither fights nor steers:
//       co_await free_moment(_game);
#pragma once

#include "core/game_host.h"
#include "engine/base/flow.h"

namespace velkor {

using namespace engine;

Task<> free_screen(GameHost& game);
Task<> free_moment(GameHost& game);

}  // namespace velkor
