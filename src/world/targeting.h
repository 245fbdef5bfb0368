// Whom the player means: the chosen actor, who is a foe, and who stands nearest.
//
//     targeting.set_target(wolf);
//     if (targeting.foe_pc(*other)) ...
//
// Whom a skill reaches beside its target: see SkillTargets.
#pragma once

#include "engine/scene/mesh_node.h"
#include "world/actors.h"

namespace velkor {

class Targeting {
public:
    Targeting(WorldBase& base, Actors& actors);

    Ref<Actor> target;
    // Null ends the attack too. Always raises `target_changed`.
    void set_target(Actor* actor);
    // The own character attacks `target` by itself. It lies here because many end it; only Combat acts on it.
    bool auto_attack = false;
    double stands_since = 0;  // and strikes only who comes near; at 0 it runs after its target

    // ---- foes among players
    bool pk_on = false;
    int64_t duel_tar = -1;  // the opponent in a duel, -1 without one
    bool foe_pc(const Actor& actor) const { return foe_pc_f(actor, pk_on); }
    bool foe_pc_f(const Actor& actor, bool forced) const;
    // A monster, or a player who is a foe.
    bool may_attack(const Actor& actor) const { return actor.kind == Actor::MOB || foe_pc(actor); }

    // How far away somebody is for whoever chooses a target by himself: who stands in free view goes first.
    float far_as_target(const Actor& actor) const;
    // Of those in sight; null when none is nearer than `radius`.
    Actor* nearest_mob(float radius) const;

    // Somebody else marks the target; the ring hides.
    bool tgt_fx_on = false;
    // Once a frame: the ring under the target.
    void tick();

private:
    WorldBase& _base;
    const Actors& _actors;
    MeshNode& _sel_ring;
};

}  // namespace velkor
