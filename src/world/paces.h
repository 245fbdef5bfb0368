// Others are slowed and hastened by blows and by skills that hold on them, so that they walk here as fast as they do on
// the server. For the own character see `Conditions`.
//
//     paces.change(wolf, 0, 3);                                // it stands still for three seconds
#pragma once

#include "world/actors.h"

#include <vector>

namespace velkor {

class Paces {
public:
    Paces(WorldBase& base, const Actors& actors);

    // A blow: 1 is as usual.
    void change(Actor& actor, double rate, double seconds);

private:
    void hold(const Value& m);
    void release(const Value& m);
    // Null for the own character, and for those who aren't here.
    Actor* other(const Value& m) const;
    // What runs out is told by nobody.
    Task<> keep_up();
    void refresh(Actor& actor);

    const Actors& _actors;
    std::vector<Ref<Actor>> _changed;
};

}  // namespace velkor
