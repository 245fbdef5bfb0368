// The player's own pet, which follows and fetches, and the pets of others.
#pragma once

#include "world/drops.h"

namespace velkor {

class Pets {
public:
    Pets(WorldBase& base, Drops& drops, const Movement& movement, Actors& actors, Looks& looks, const WorldMap& map);

    // The record of the own pet; empty without one.
    Record my_pet;

    // Once a frame, also while the own character is dead.
    void tick(double seconds);

private:
    [[maybe_unused]] WorldBase& _base;
    [[maybe_unused]] Drops& _drops;
    [[maybe_unused]] const Movement& _movement;
    [[maybe_unused]] Actors& _actors;
    [[maybe_unused]] Looks& _looks;
    [[maybe_unused]] const WorldMap& _map;
};

}  // namespace velkor
