#include "world/targeting.h"

namespace velkor {

Targeting::Targeting(WorldBase& base, const Actors& actors) : _base(base), _actors(actors) {}

void Targeting::set_target(Actor* actor) {
    target = actor;
    if (!actor) {
        auto_attack = false;
    }
    _base.signals.target_changed(actor);
}

bool Targeting::foe_pc_f(const Actor& actor, bool forced) const {
    return actor.kind == Actor::PC && !actor.own && (forced || actor.id == duel_tar);
}

Actor* Targeting::nearest_mob(float) const { return nullptr; }

void Targeting::tick() {}

}  // namespace velkor
