// Whether what is known of an event belongs to the map on which the player is. A match or a dungeon ends with a packet,
// which is lost when the connection breaks, and its last words still come while one is sent home: so what counts is
// when it was first spoken of. That is after the player set out for this map, or while the others for it were gathered.
// Who loses the connection and comes back to the same map hasn't left it.
//
//     if (game.part<OnThisMap>().begins(_first, packet)) forget();            // the last one's figures
//     _score = ...;
//     bool runs() const { return game.part<OnThisMap>().holds(_first); }
#pragma once

#include "core/current_world.h"
#include "core/game_host.h"
#include "core/own_character.h"
#include "engine/base/event.h"
#include "engine/base/time.h"
#include "service/packet.h"

namespace velkor {

class OnThisMap {
public:
    static constexpr double NEVER = 0;

    explicit OnThisMap(GameHost& game) : _game(game) {
        game.own_character.anew.connect(_life, [this] { _map = {}; });
        game.own_character.arrived.connect(_life, [this] { look(); });
        game.now.left.connect(_life, [this] { look(); });
    }

    // Nobody knows how old one is that is heard first when it is sent again.
    static double time_of(const Packet& p) { return p.news && !p.live ? NEVER : p.heard; }

    bool holds(double first) const {
        constexpr double TO_GATHER = 60;  // the longest that players are asked whether they are ready
        return first != NEVER && first >= _set_out - TO_GATHER;
    }
    // Whether this is the first word about another one. `first` is kept by whoever asks.
    bool begins(double& first, const Packet& p) const {
        bool is_new = !holds(first);
        first = is_new ? time_of(p) : first;
        return is_new;
    }

private:
    void look() {
        if (Id map = _game.own_character.map(); map != _map) {
            _map = map;
            _set_out = unix_time();
        }
    }

    GameHost& _game;
    Id _map;
    double _set_out = NEVER;
    Life _life;
};

}  // namespace velkor
