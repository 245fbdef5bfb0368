// The channels of the server, and the one on which the player is or wants to be.
//
// To get to another one the connection is made anew, and for a while again and again: the account may still be on its
// old channel, or the way to the new one be cut for a moment.
#pragma once

#include "engine/base/value.h"

#include <cstdint>
#include <optional>

namespace velkor {

using namespace engine;

class Screens;

class ChosenChannel {
public:
    explicit ChosenChannel(Screens& screens) : _screens(screens) {}
    ChosenChannel(const ChosenChannel&) = delete;
    ChosenChannel& operator=(const ChosenChannel&) = delete;

    // What the next connection asks for: to be let in where the player was, or a list from which he picks.
    void begin(bool picks);
    // The message "chans".
    void take_list(const Value& m);
    bool has_list() const { return !_list.empty(); }
    // From the characters back to the list.
    void show_list();

    // The server waits for the player, who picks one.
    bool is_asked() const { return _is_asked; }
    void pick(int64_t channel);
    bool is(int64_t channel) const { return channel == _current; }

    // ---- to another one
    static constexpr double PAUSE = 0.8;     // seconds for the server to notice that the player left
    static constexpr double NEXT_TRY = 2.5;  // and until the next try
    void move_to(int64_t channel);
    bool is_moving() const { return _failed_moves.has_value(); }
    // That try failed. False when it was the last one, or the player isn't moving.
    bool may_try_again();
    void end_move() { _failed_moves.reset(); }

private:
    void set_current(int64_t channel);
    void show_current();

    Screens& _screens;
    List _list;
    int64_t _current = -1;
    bool _is_asked = false;
    std::optional<int> _failed_moves;  // while the player moves
};

}  // namespace velkor
