// A ring of flames that stands on the ground and tells how far somebody may go.
//
//     Ref<MeshNode> ring = &add_ground_ring(world, world.map, middle, 140, player_height);
#pragma once

#include "engine/scene/mesh_node.h"

namespace velkor {

using namespace engine;

class WorldMap;

// Where there is no ground, it stands at the height.
MeshNode& add_ground_ring(Node& to, const WorldMap& map, Vec3 middle, float radius, float height);

}  // namespace velkor
