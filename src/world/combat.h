// The own character's attack: it goes to its target, strikes again and again in a combination of three, and stops when
// there is nobody left to strike.
//
//     targeting.set_target(wolf);
//     combat.start_attack();
#pragma once

#include "world/skills.h"

namespace velkor {

class Combat {
public:
    Combat(WorldBase& base, const Skills& skills, Movement& movement, Targeting& targeting, const Actors& actors);

    // Nothing happens unless the target may be attacked.
    void start_attack();
    // The opponent in a duel, else whoever may be attacked and is nearest.
    void target_nearest();

    // Once a frame, unless the player steers.
    void tick(double seconds);

private:
    [[maybe_unused]] WorldBase& _base;
    [[maybe_unused]] const Skills& _skills;
    [[maybe_unused]] Movement& _movement;
    [[maybe_unused]] Targeting& _targeting;
    [[maybe_unused]] const Actors& _actors;
};

}  // namespace velkor
