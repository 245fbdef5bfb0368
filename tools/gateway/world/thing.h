// Whatever can be seen in the world, from a coin to a player.
//
//     class Stone : public Thing {
//         std::vector<Value> look() const override { return {{{"t", "stone"}, {"pos", triple(place)}}}; }
//     };
#pragma once

#include "engine/base/math.h"
#include "engine/base/ref.h"
#include "engine/base/value.h"
#include "engine/nav/path_links.h"  // ground_distance

#include <cstdint>
#include <vector>

namespace gateway {

using namespace engine;

class Area;
class Player;

// Places in messages.
List triple(Vec3 place);
Vec3 place_in(const Value& triple);

class Thing : public Tracked {
public:
    // As messages count them.
    enum Kind : int { PLAYER, VILLAGER, MONSTER, ITEM, MONEY, PET, SUMMON };

    Thing(Kind what, int64_t named, Vec3 where) : kind(what), number(named), place(where) {}

    // What someone hears when it comes into view.
    virtual std::vector<Value> look() const = 0;
    virtual bool is_there() const { return true; }
    virtual void tick(double) {}

    // To all players who see it.
    void tell(const Value& event) const;
    // It leaves the world with the next tick.
    void vanish() { gone = true; }

    const Kind kind;
    const int64_t number;  // by which messages name it
    Vec3 place;
    Area* area = nullptr;
    bool gone = false;
};

// One that nothing else has or had.
int64_t new_number();

}  // namespace gateway
