/*
 * Turns places seen from a house's front into places on the map and hands them on to Scenery.
 */
#include "assets/maps/site.h"

namespace maps {

Vec2 Site::on_map(Vec2 at) const {
    Vec3 place = _at * Vec3{at.x, 0, at.y};
    return {place.x, place.z};
}

void Site::put(const Thing& thing, Vec2 at, float above, float turn, float size) {
    Placement here = _at * standing({}, turn, size);
    _map.build(thing, here.at(_map.land.place(on_map(at), above)));
}

// The radius counts in map units: a larger size does not widen it.
void Site::put_solid(const Thing& thing, Vec2 at, float radius, float turn, float size) {
    put(thing, at, turn, size);
    _map.footing.block(on_map(at), radius);
}

void Site::block(Vec2 middle, Vec2 size) { _map.block(_at * Placement::moved({middle.x, 0, middle.y}), size); }

}  // namespace maps
