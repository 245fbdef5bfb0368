// What clothes and skills do to the own character's speed, to its strikes and to the waits of its skills. The
// server knows better; these numbers make the character feel right until it has spoken.
//
//     CombatRates rates(base, actors);                         // costs nothing, so each room has its own
//     double length = clip_length / rates.atk_spd();
//     if (std::string_view refusal = rates.ammo_msg("8,0", level); !refusal.empty()) ...
//
// Levels begin with 0; one beyond a table's last counts as the last.
#pragma once

#include "world/actors.h"
#include "world/world_base.h"

#include <string_view>

namespace velkor {

class CombatRates {
public:
    CombatRates(const WorldBase& base, const Actors& actors) : _base(base), _actors(actors) {}

    // ---- speed: 1 is as usual
    // Of strikes, from 0.2 to 4.
    double atk_spd() const;
    struct MoveLimits {
        double sum = 0;  // to be added
        double floor = -1, ceiling = 1000;
    };
    // By the skills that hold on the own character.
    MoveLimits own_move() const;
    // What `MoveHolds` make of somebody else's speed, for his `mv_rate`: 1 is as usual, 0 for who can't move.
    static double actor_rate(Actor& actor);

    // ---- skills
    // How many times as long the own character waits for a skill; it may be different each time.
    double state_delay() const;
    // The part of its wait that a skill of that group is spared: 0.2 for a fifth.
    double delay_dec(int64_t group) const;
    // Why a skill can't be used without arrows, charms or bullets in the left hand; empty when it can.
    std::string_view ammo_msg(std::string_view skill, int64_t level) const;
    // In degrees, 0 for all around.
    static int64_t fan_angle(std::string_view skill, int64_t level);
    // How far the own body reaches.
    static float body();

private:
    const WorldBase& _base;
    const Actors& _actors;
};

}  // namespace velkor
