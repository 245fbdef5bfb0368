#include "windows/called_away.h"

#include "core/current_world.h"
#include "windows/win_layer.h"
#include "world/movement.h"
#include "world/world.h"

namespace velkor {

void CalledAway::to_fight() {
    to_ride();
    _game.winl.close();
    has_to_see();
}

void CalledAway::to_ride() {
    if (World* world = _game.now.shown()) {
        world->movement.settle();  // who walks on leaves the ring, or gets off
    }
    called();
}

}  // namespace velkor
