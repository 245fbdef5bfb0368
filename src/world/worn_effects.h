// Some things play an effect around whoever wears them: a halo, a twinkle, falling petals. Which one is in
// data/genfx.json; of several things the first by its slot counts.
#pragma once

#include "world/actors.h"

namespace velkor {

class WornEffects {
public:
    WornEffects(WorldBase& base, const Actors& actors, const Looks& looks);

    // Empty for clothes without any.
    static std::string effect_of(const Worn& worn);

private:
    Task<> keep_up();
    void show(Actor& player);

    WorldBase& _base;
    const Actors& _actors;
    const Looks& _looks;
};

}  // namespace velkor
