#include "world/fight_events.h"

namespace velkor {

FightEvents::FightEvents(WorldBase& base, Skills& skills, Movement& movement, Targeting& targeting, Actors& actors,
                         const Looks& looks, const WorldMap& map)
    : _base(base),
      _skills(skills),
      _movement(movement),
      _targeting(targeting),
      _actors(actors),
      _looks(looks),
      _map(map) {}

}  // namespace velkor
