// Where one can walk on a map. Places are those of messages, in which z grows towards the north.
//
//     std::shared_ptr<Ground> ground = ground_of("village");
//     std::vector<Vec3> way = ground->path(from, to);       // straight lines from corner to corner
#pragma once

#include "engine/nav/walk_mesh.h"

#include <memory>
#include <span>
#include <string>
#include <vector>

namespace gateway {

using namespace engine;

class Ground {
public:
    // Flat and without end, for maps that aren't built.
    Ground() = default;
    // Three corners a triangle, as the scene has them.
    explicit Ground(std::span<const Vec3> corners) : _mesh(corners) {}

    // Below the place or just above it; beside the ground it is the nearest point of it.
    Vec3 nearest(Vec3 place) const;
    // The highest ground there.
    Vec3 at(float x, float z) const { return nearest({x, 1000, z}); }
    // Without the start; empty when there is no way.
    std::vector<Vec3> path(Vec3 from, Vec3 to);

private:
    WalkMesh _mesh;
};

// The same for all channels. Read when it is first asked for.
std::shared_ptr<Ground> ground_of(const std::string& map);

}  // namespace gateway
