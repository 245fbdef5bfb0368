#include "world/drops.h"

namespace velkor {

Drops::Drops(WorldBase& base, Movement& movement, const Actors& actors, const WorldMap& map, const CameraRig& camera)
    : _base(base), _movement(movement), _actors(actors), _map(map), _camera(camera) {}

const Drop* Drops::find(int64_t) const { return nullptr; }

const Drop* Drops::at_pixel(Vec2) const { return nullptr; }

bool Drops::pick_ok(const Drop&) const { return true; }

void Drops::pickup(int64_t) {}

void Drops::pick_all() {}

void Drops::tick() {}

}  // namespace velkor
