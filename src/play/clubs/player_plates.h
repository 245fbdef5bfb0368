// Over the name of every player stand his title, and the mark of his club and what it calls him.
//
//     set(actor.info, "title", "ผู้กล้า");
//     game.part<PlayerPlates>().plate(actor);           // the own character's follows its record
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"

#include <cstdint>

namespace velkor {

class Actor;

class PlayerPlates {
public:
    explicit PlayerPlates(GameHost& game);

    // As the records say by now.
    void plate(Actor& actor);

private:
    struct Membership;
    Membership membership_of(const Actor& actor) const;
    void plate_own();
    void show_again(uint32_t club);
    void take_club(const Value& m);

    GameHost& _game;
    Life _life;
};

}  // namespace velkor
