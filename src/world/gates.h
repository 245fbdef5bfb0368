// The places that lead to other maps. Whoever steps into one is asked where to go.
//
//     base.signals.gate_enter.connect(life, [this](const Value& gate) { show_card(gate); });
//     gates.gate_go(integer(gate, "id"), 0);
#pragma once

#include "world/movement.h"

namespace velkor {

class Gates {
public:
    Gates(WorldBase& base, Movement& movement, const Actors& actors, const WorldMap& map);

    // Asks the server to go through, to the destination of that place in the gate's list.
    void gate_go(int64_t gate, int64_t destination);
    // The gate in which the own character stands; -1 without one. Whoever sets it keeps that gate from asking.
    int64_t gate_pick_id = -1;

    // Once a frame while the own character lives.
    void tick(double seconds);

private:
    [[maybe_unused]] WorldBase& _base;
    [[maybe_unused]] Movement& _movement;
    [[maybe_unused]] const Actors& _actors;
    [[maybe_unused]] const WorldMap& _map;
};

}  // namespace velkor
