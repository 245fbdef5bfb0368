// When the player last gave a sign of himself: by a finger, a mouse, a key or a written text. A phone's keyboard sends
// no touches, so who only looks for these takes a letter for an absence.
//
//     if (now() - game.part<Presence>().seen_at() > 90) ...    // he has put the phone down
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"

namespace velkor {

class Presence {
public:
    explicit Presence(GameHost& game);
    Presence(const Presence&) = delete;
    Presence& operator=(const Presence&) = delete;

    double seen_at() const { return _seen_at; }

private:
    double _seen_at = -1000;
    Life _life;
};

}  // namespace velkor
