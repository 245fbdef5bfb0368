// A dialog that comes by itself waits until the player can do with it: when he hasn't read, written, steered, fought or
// touched anything for a little while.
//
//     co_await free_moment(_game);
//     open_board();                                            // if it is still wanted
//
// What he has asked for himself follows at once, whatever his hands are doing and whichever window is open: only
// another dialog, typing, and further taps, which mean something else, hold it back. When the answer is late it waits,
// too, but may lie above the window in which he asked:
//
//     Wish wish = begin_wish(game, "friends");
//     co_await ask(...);
//     co_await free_moment(game, wish);
//
// Of two presses about the same only the flow of one goes on from there.
#pragma once

#include "core/game_host.h"
#include "engine/base/flow.h"
#include "engine/base/listed.h"

#include <optional>
#include <string>

namespace velkor {

using namespace engine;

// Whatever of a subject's own keeps the player busy:
//
//     const KeepsBusy RUNS{[](GameHost& game) { return game.part<Duel>().runs(); }};
struct KeepsBusy : Listed<KeepsBusy> {
    explicit KeepsBusy(bool (*at_present)(GameHost&)) : now(at_present) {}
    bool (*const now)(GameHost&);
};

struct Wish {
    std::string window;  // in which the player had it; empty without one
    double since = -1000;
    std::string about;
};
Wish begin_wish(const GameHost& game, std::string about);
// Of the one that is open; empty without one.
std::string window_name(const GameHost& game);

bool is_player_free(GameHost& game, const Wish& wish = {});
Task<> free_moment(GameHost& game, std::optional<Wish> wish = {});

// For what the server waits to hear. It comes in a free moment, and again when something else has closed it: only the
// player says no.
Task<bool> decide(GameHost& game, std::string title, std::string yes, Wish wish = {});

}  // namespace velkor
