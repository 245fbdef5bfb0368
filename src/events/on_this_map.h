// Whether news of an event still hold. A match or a dungeon ends with a packet, which is lost when the connection
// breaks; so what was said before the player came to the map on which he is counts no more. The last word just before
// he came, over the same connection, is about what begins here.
//
//     _heard = OnThisMap::time_of(packet);
//     if (_match && game.part<OnThisMap>().holds(_heard)) show(*_match);
#pragma once

#include "app_core/current_world.h"
#include "app_core/game_host.h"
#include "app_core/own_character.h"
#include "app_core/packet.h"
#include "engine/base/event.h"
#include "engine/base/time.h"

namespace velkor {

class OnThisMap {
public:
    explicit OnThisMap(GameHost& game) {
        game.own_character.arrived.connect(_life, [this] { _connected = unix_time(); });
        game.now.created.connect(_life, [this](World&) { _came = unix_time(); });
    }

    // Nobody knows how old one is that is heard first when it is sent again.
    static double time_of(const Packet& p) { return p.news && !p.live ? 0 : p.heard; }
    bool holds(double heard) const {
        constexpr double JUST_BEFORE = 10;
        return heard > _came || (heard > _connected && heard >= _came - JUST_BEFORE);
    }

private:
    double _connected = 0, _came = 0;
    Life _life;
};

}  // namespace velkor
