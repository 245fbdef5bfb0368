// Who is at peace carries his weapons on his back or at the hip; whoever fights has them in his hands. Other players
// say so when they come and when they move. On a map where nobody fights all weapons are put away.
//
//     world.holsters.set_own(true);
#pragma once

#include "world/actors.h"

#include <unordered_map>

namespace velkor {

class Holsters {
public:
    Holsters(WorldBase& base, const Actors& actors, Looks& looks);

    // Whether the own character is at peace.
    void set_own(bool at_peace);
    // By the number in the world. Who never said anything has them in his hands.
    bool at_peace(const Actor& player) const;

private:
    void take(const Value& m);
    void show(Actor& player) const;

    const Actors& _actors;
    const bool _zone;
    bool _own = true;
    std::unordered_map<int64_t, bool> _others;
};

}  // namespace velkor
