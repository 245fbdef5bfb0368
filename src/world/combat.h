// The own character's attack: it goes to its target, strikes again and again in a combination of three, and stops when
// there is nobody left to strike. What a strike did is told by the server.
//
//     targeting.set_target(wolf);
//     combat.start_attack();
#pragma once

#include "world/drops.h"
#include "world/skills.h"

namespace velkor {

class Combat {
public:
    struct Rooms {
        const Skills& skills;
        const Drops& drops;
        Movement& movement;
        Targeting& targeting;
        const Actors& actors;
    };
    Combat(WorldBase& base, const Rooms& rooms);

    // Nothing happens unless the target may be attacked.
    void start_attack();
    // The opponent in a duel, else whoever may be attacked and is nearest.
    void target_nearest();
    // From how far away the own weapon reaches somebody.
    float atk_range(const Actor& target) const;

    // The player insists on attacking another player, whatever the rules of the map say.
    bool atk_forced = false;

    // Once a frame, unless the player steers.
    void tick();

private:
    bool may_go_on() const;
    void chase(const Actor& target, float reach);
    void swing(const Actor& target);

    WorldBase& _base;
    const Skills& _skills;
    const Drops& _drops;
    Movement& _movement;
    Targeting& _targeting;
    const Actors& _actors;
    CombatRates _rates{_base, _actors};

    Ref<Actor> _attacked;
    int _combo = 0;          // the last strike, from 1 to 3; 0 before the first
    double _next_swing = 0;  // not before
    int _way = 0;            // to the target
    double _way_from = 0;    // when it was looked for
    Vec3 _chased_to;         // where the target was then
};

}  // namespace velkor
