#include "world/skills.h"

namespace velkor {

Skills::Skills(WorldBase& base, Movement& movement, Targeting& targeting, const Actors& actors, const Looks& looks,
               const WorldMap& map)
    : _base(base), _movement(movement), _targeting(targeting), _actors(actors), _looks(looks), _map(map) {}

void Skills::use_skill(const std::string&) {}

}  // namespace velkor
