// Drinks before it is too late: for HP, MP and SP each what lies in its potion slot.
//
//     potions.drink();                                         // several times a second
#pragma once

#include "core/game_host.h"
#include "play/bot/bot_settings.h"

#include <array>

namespace velkor {

class BotPotions {
public:
    BotPotions(GameHost& game, const BotSettings& settings) : _game(game), _s(settings) {}

    void drink();
    // Another character has his own.
    void forget() { _gauges = {}; }

private:
    struct Gauge {
        double wait = 0;         // not before
        double last_at = -1e9;   // the last one that was drunk...
        int64_t last_value = 0;  // ... and how much there was
        bool empty = false;      // the player knows that there is none left
    };
    void drink(size_t gauge);

    GameHost& _game;
    const BotSettings& _s;
    std::array<Gauge, 3> _gauges;
};

}  // namespace velkor
