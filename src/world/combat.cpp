#include "world/combat.h"

namespace velkor {

Combat::Combat(WorldBase& base, const Skills& skills, Movement& movement, Targeting& targeting, const Actors& actors)
    : _base(base), _skills(skills), _movement(movement), _targeting(targeting), _actors(actors) {}

void Combat::start_attack() {}

void Combat::target_nearest() {}

void Combat::tick(double) {}

}  // namespace velkor
