// Wounded monsters recover a little all the time, and nobody tells of it: their health is right again with the next
// blow.
#pragma once

#include "world/actors.h"

namespace velkor {

class HpRegen {
public:
    HpRegen(WorldBase& base, const Actors& actors);

private:
    Task<> keep_up();
    static void heal(Actor& monster, double seconds);

    const Actors& _actors;
};

}  // namespace velkor
