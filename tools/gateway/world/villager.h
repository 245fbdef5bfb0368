// A villager, who stands at his place and has something to say.
#pragma once

#include "gateway/world/hero.h"

namespace gateway {

class Villager : public Thing {
public:
    // A kind of data/crows.json: [8, 1].
    Villager(const Value& what, Vec3 where) : Thing(VILLAGER, new_number(), where), type(what) {}

    // He looks to the middle of the map, where people come from.
    std::vector<Value> look() const override {
        return {{{"t", "crow"},
                 {"gid", number},
                 {"cid", type},
                 {"hp", 1},
                 {"pos", triple(place)},
                 {"dir", triple(normalized(Vec3{-place.x, 0, -place.z}))}}};
    }

    const Value type;
};

// By his number; null when he is too far away to listen.
Villager* villager_near(const Hero& hero, int64_t number);

}  // namespace gateway
