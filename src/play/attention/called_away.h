// Something begins without the player's finger, and needs his character: a duel that somebody has accepted, a match, a
// war, a seat behind another, a dungeon. Whatever he was about ends then, all in one way. In a fight he also has to see
// what comes: whatever lies over the HUD closes. Who is only attacked isn't called: that happens all the time.
//
//     game.part<CalledAway>().to_fight();
//     game.part<CalledAway>().called.connect(_life, [this] { close(); });      // whoever keeps him where he is
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"

namespace velkor {

class CalledAway {
public:
    explicit CalledAway(GameHost& game) : _game(game) {}
    CalledAway(const CalledAway&) = delete;
    CalledAway& operator=(const CalledAway&) = delete;

    void to_fight();
    void to_come_along();

    Event<> called;

private:
    GameHost& _game;
};

}  // namespace velkor
