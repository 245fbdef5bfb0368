// What lies on the ground, and picking it up: the own character goes from one to the next.
//
//     drops.pick_all();                                        // those around, the nearest first
//     drops.pickup(id);
#pragma once

#include "world/movement.h"

#include <optional>
#include <vector>

namespace velkor {

struct Drop {
    int64_t id = 0;
    int kind = 3;  // 3 is an item, 4 is money
    Value item;    // its "[main, sub]"; null for money
    Ref<Node3D> node;
};

class Drops {
public:
    Drops(WorldBase& base, Movement& movement, const Actors& actors, const WorldMap& map, const CameraRig& camera);

    // In the order of their arrival.
    std::vector<Drop> drops;
    const Drop* find(int64_t id) const;
    // The one under a pixel of the view.
    const Drop* at_pixel(Vec2 pixel) const;
    // False for what the player locked.
    bool pick_ok(const Drop& drop) const;

    void pickup(int64_t id);
    void pick_all();

    // Once a frame while the own character lives.
    void tick();

private:
    [[maybe_unused]] WorldBase& _base;
    [[maybe_unused]] Movement& _movement;
    [[maybe_unused]] const Actors& _actors;
    [[maybe_unused]] const WorldMap& _map;
    [[maybe_unused]] const CameraRig& _camera;
};

}  // namespace velkor
