// Whom the player means: the chosen actor, who is a foe, and which foes a skill reaches.
//
//     targeting.set_target(wolf);
//     if (targeting.foe_pc(*other)) ...
#pragma once

#include "world/actors.h"

namespace velkor {

class Targeting {
public:
    Targeting(WorldBase& base, const Actors& actors);

    Ref<Actor> target;
    // Null ends the attack too. Always raises `target_changed`.
    void set_target(Actor* actor);
    // The own character attacks `target` by itself. It lies here because many end it; only Combat acts on it.
    bool auto_attack = false;

    // ---- foes among players
    bool pk_on = false;
    int64_t duel_tar = -1;  // the opponent in a duel, -1 without one
    bool foe_pc(const Actor& actor) const { return foe_pc_f(actor, pk_on); }
    bool foe_pc_f(const Actor& actor, bool forced) const;

    // Null when none is nearer than `radius`.
    Actor* nearest_mob(float radius) const;

    // Once a frame: the ring under the target.
    void tick();

private:
    [[maybe_unused]] WorldBase& _base;
    [[maybe_unused]] const Actors& _actors;
};

}  // namespace velkor
