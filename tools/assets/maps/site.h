// A piece of land with a house, and all that belongs to it. Places are seen from the middle of its front: +z leads away
// from the house, towards whoever comes.
//
//     Site smithy(village, plan(165, 112), -90);
//     smithy.put(barrel(), {20, 6});
//     smithy.block({0, -24}, {64, 48});
#pragma once

#include "assets/maps/scenery.h"

namespace maps {

class Site {
public:
    Site(Scenery& map, Vec2 front, float degrees)
        : _map(map), _at(standing(map.land.place(front), degrees)), _house(map.add_house(_at)) {}

    // Stands on the ground, wherever that is.
    void put(const Thing& thing, Vec2 at, float degrees = 0, float size = 1) { put(thing, at, 0, degrees, size); }
    void put(const Thing& thing, Vec2 at, float above, float degrees, float size);
    // The same, and nobody walks through it.
    void put_solid(const Thing& thing, Vec2 at, float radius, float degrees = 0, float size = 1);
    // Right at the house: heights count from its foot.
    void build(const Thing& thing, const Placement& at = {}) { _map.build(thing, _at * at, _house); }
    void block(Vec2 middle, Vec2 size);
    void lamp(Vec3 at, float reach, float strength = 0.5f) { _map.lamps.push_back({_at * at, reach, strength}); }

    Vec2 on_map(Vec2 at) const;

private:
    Scenery& _map;
    Placement _at;
    int _house;
};

}  // namespace maps
