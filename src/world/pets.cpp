#include "world/pets.h"

namespace velkor {

Pets::Pets(WorldBase& base, Drops& drops, const Movement& movement, Actors& actors, Looks& looks, const WorldMap& map)
    : _base(base), _drops(drops), _movement(movement), _actors(actors), _looks(looks), _map(map) {}

void Pets::tick(double) {}

}  // namespace velkor
