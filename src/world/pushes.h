// Who is pushed away or pulled near slides there, whatever he was about to do. It ends when the server puts him
// elsewhere or sends him on.
#pragma once

#include "world/movement.h"
#include "world/targeting.h"

namespace velkor {

class Pushes {
public:
    Pushes(WorldBase& base, Movement& movement, Targeting& targeting, const Actors& actors, const WorldMap& map);

private:
    void push(const Value& m);
    static Task<> slide(Ref<Actor> actor, Vec3 to, double length);

    Movement& _movement;
    Targeting& _targeting;
    const Actors& _actors;
    const WorldMap& _map;
};

}  // namespace velkor
