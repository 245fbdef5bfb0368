// The heights of a map, measured once in small steps, and what follows from them.
//
//     Land land(1300, [](Vec2 at) { return 12 * noise(at / 300); });
//     tree.at(land.place({120, -40}));
//     if (land.steepness(at) < 30) ...
//
// Places on the ground are the x and z of the scene. Plans have their second axis towards the north: see `plan`.
#pragma once

#include "assets/maps/net.h"

#include <functional>

namespace maps {

// East and north, as on paper.
constexpr Vec2 plan(float east, float north) { return {east, -north}; }

class Land {
public:
    // From -reach to reach in both directions.
    Land(float reach, const std::function<float(Vec2)>& height);

    float reach() const { return _reach; }
    float height(Vec2 at) const;
    Vec3 place(Vec2 at, float above = 0) const { return {at.x, height(at) + above, at.y}; }
    Vec3 normal(Vec2 at) const;
    // In degrees.
    float steepness(Vec2 at) const;

private:
    static constexpr float STEP = 4;

    float _reach;
    int _side;
    std::vector<float> _heights;
};

// ---- triangles that follow a height

struct ReliefOptions {
    // By how much the triangles may miss the height at a place.
    std::function<float(Vec2)> error = [](Vec2) { return 0.5f; };
    float grain = 8;  // how closely that is looked at
    size_t most = 100000;
};

// The net measures in such parts of a unit, from the corner of the map.
constexpr float NET_SCALE = 8;
Net::Place on_net(Vec2 at, float reach);
Vec2 from_net(Net::Place at, float reach);
// Adds points where a net misses the height most.
void follow(Net& net, float reach, const std::function<float(Vec2)>& height, const ReliefOptions& options);

}  // namespace maps
