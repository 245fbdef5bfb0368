// Flat ground with the own character in its middle, for worlds without a map. Most tests have it already: a world alone
// from green.h, one in the whole game from app/on_the_green.h.
#pragma once

#include "world/actors.h"
#include "world/world.h"
#include "world/world_map.h"

#include <memory>
#include <vector>

namespace velkor {

inline void stand_on_green(World& world, float reach = 900) {
    std::vector<Vec3> corners{{-reach, 0, -reach}, {reach, 0, -reach}, {0, 0, reach * 1.5f}};
    world.map.set_ground(std::make_shared<WalkMesh>(corners));
    world.actors.make_player();
}

}  // namespace velkor
