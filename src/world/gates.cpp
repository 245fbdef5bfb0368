#include "world/gates.h"

namespace velkor {

Gates::Gates(WorldBase& base, Movement& movement, const Actors& actors, const WorldMap& map)
    : _base(base), _movement(movement), _actors(actors), _map(map) {}

void Gates::gate_go(int64_t, int64_t) {}

void Gates::tick(double) {}

}  // namespace velkor
