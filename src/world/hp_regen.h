// Wounded monsters recover a little all the time, and nobody tells of it: their health is right again with the next
// blow.
#pragma once

#include "world/actors.h"

#include <map>
#include <optional>

namespace velkor {

class HpRegen {
public:
    HpRegen(WorldBase& base, const Actors& actors);

private:
    struct Wound {
        double healed = 0;  // the part of a point that is still to come
        std::optional<double> fell_at;
    };

    Task<> keep_up();
    static void heal(Actor& monster, Wound& wound, double seconds);

    const Actors& _actors;
    std::map<int64_t, Wound> _wounds;  // by the monster's number
};

}  // namespace velkor
