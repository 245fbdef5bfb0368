// What plays in the land itself, for those who come near: petals below a tree, mist over a pond, the light of gates.
//
//     land_fx.begin(map_id);                                   // once the ground is there
#pragma once

#include "world/actors.h"

#include <string>
#include <vector>

namespace velkor {

class LandFx {
public:
    LandFx(WorldBase& base, const Actors& actors, const WorldMap& map) : _base(base), _actors(actors), _map(map) {}

    void begin(std::string_view map_id);
    // Once a frame.
    void tick(double seconds);

private:
    struct Place {
        std::string effect;
        Vec3 at;  // in the scene
        float yaw = 0, scale = 1;
        Ref<FxInst> plays{};
        bool refused = false;  // it isn't there
    };

    void add_gates();
    void look_at(Place& place, float radius);

    WorldBase& _base;
    const Actors& _actors;
    const WorldMap& _map;
    std::vector<Place> _places;
    double _wait = 0;  // until the next look around
};

}  // namespace velkor
