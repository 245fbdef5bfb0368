// Two on one vehicle: who drives invites another player, and that one rides along.
//
//     if (game.part<RideTogether>().drives()) ...          // the own character, alone or with somebody behind
#pragma once

#include "core/game_host.h"
#include "core/prompts.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/value.h"

#include <cstdint>
#include <string>

namespace velkor {

class RideTogether {
public:
    explicit RideTogether(GameHost& game);

    // On whose vehicle the own character rides along, by his number in the world; 0 for nobody's.
    int64_t ride_driver = 0;
    bool drives() const;

    void ride_invite(int64_t id, const std::string& name);

private:
    void ask_player(const Value& m);
    void take_seat(const Value& m);
    Task<> sit_behind(int64_t driver) const;
    void get_off();
    Asker player(int64_t id) const;

    GameHost& _game;
    Life _life, _ride;
};

}  // namespace velkor
