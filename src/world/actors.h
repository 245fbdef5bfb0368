// Who is here. So far that is the player's own character.
//
//     if (Actor* player = actors.player.get()) ...            // null while the map is being loaded
#pragma once

#include "models/actor.h"
#include "world/looks.h"

namespace velkor {

class Actors {
public:
    Actors(WorldBase& base, Looks& looks);

    Ref<Actor> player;
    // Whether the player's character is dead, or rides; false before it exists.
    bool dead() const { return player && player->dead; }
    bool riding() const { return player && player->riding; }

    // Stands in the world; who makes it keeps track of it.
    Actor& _make_actor(Actor::Kind kind, int64_t id) { return _base.add<Actor>(kind, id); }
    // The own character, in its clothes as soon as they are loaded.
    void make_player();

    // How fast a class walks and runs, in units a second.
    struct Velocity {
        float walk, run;
    };
    static Velocity velocity_of(uint32_t cls);

private:
    WorldBase& _base;
    Looks& _looks;
};

}  // namespace velkor
