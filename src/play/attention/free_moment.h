// A dialog that comes by itself waits until the player can do with it: not while another window or question is open, or
// while he writes, steers or fights.
//
//     co_await free_moment(_game);                             // at once, or when he has been free for a little while
//     open_board();                                            // if it is still wanted
//
// What comes with an answer may lie above the window in which he asked for it:
//
//     std::string asked_in = window_name(game);
//     co_await ask(...);
//     co_await free_moment(game, asked_in);
#pragma once

#include "core/game_host.h"
#include "engine/base/flow.h"

#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

bool is_player_free(GameHost& game, std::string_view asked_in = {});
Task<> free_moment(GameHost& game, std::string asked_in = {});
// Of the one that is open; empty without one.
std::string window_name(const GameHost& game);

// For what the server waits to hear. It comes in a free moment, and again when something else has closed it: only the
// player says no.
Task<bool> decide(GameHost& game, std::string title, std::string yes, std::string asked_in = {});

}  // namespace velkor
