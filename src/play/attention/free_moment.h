// When something may open that no finger opens at that moment. It lies above an open window, or takes its place.
//
//     co_await free_screen(_game);           // the player has asked for it: at once, but above no dialog and no typing
//     co_await free_moment(_game);           // it comes by itself: neither does it stop who fights or steers
#pragma once

#include "core/game_host.h"
#include "engine/base/flow.h"

#include <string>

namespace velkor {

using namespace engine;

bool is_player_free(const GameHost& game);
Task<> free_screen(GameHost& game);
Task<> free_moment(GameHost& game);

// For what the server waits to hear. It comes in a free moment, and again when something else has closed it: only the
// player says no.
Task<bool> decide(GameHost& game, std::string title, std::string yes);

}  // namespace velkor
