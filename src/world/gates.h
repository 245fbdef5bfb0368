// The places that lead to other maps. Whoever steps into one is asked where to go.
//
//     base.signals.gate_enter.connect(life, [this](const Value& gate) { show_card(gate); });
//     gates.gate_go(integer(gate, "id"), 0);
#pragma once

#include "world/movement.h"

namespace velkor {

class Gates {
public:
    Gates(WorldBase& base, Movement& movement, const Actors& actors, const WorldMap& map)
        : _base(base), _movement(movement), _actors(actors), _map(map) {}

    // Stops, and asks the server to go through, to the destination of that place in the gate's list.
    void gate_go(int64_t gate, int64_t destination);
    // Whether it leads anywhere at present.
    static bool usable(const Value& gate);
    // The gate in which the own character stands; -1 without one. Whoever sets it keeps that gate from asking.
    int64_t gate_around_me = -1;
    // Somebody leads the character through this gate, so it needn't ask; with -1 nobody does, and the gate in which the
    // character stands asks again.
    void lead_through(int64_t gate);

    // Once a frame while the own character lives.
    void tick(double seconds);

private:
    // Null when there is none.
    const Value* gate_around(Vec3 place) const;
    bool leads_to_old_map(int64_t gate, int64_t destination) const;
    static Task<> pass(Value command);

    WorldBase& _base;
    Movement& _movement;
    const Actors& _actors;
    const WorldMap& _map;
    double _gate_t = 0;  // until the next look around
    int64_t _led_through = -1;
};

}  // namespace velkor
