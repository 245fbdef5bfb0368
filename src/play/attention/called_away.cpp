#include "play/attention/called_away.h"

#include "core/current_world.h"
#include "hud/phone.h"
#include "windows/win_layer.h"
#include "world/movement.h"
#include "world/world.h"

namespace velkor {

void CalledAway::to_fight() {
    to_come_along();
    _game.winl.close();
    _game.phone->sheet.close();
    _game.phone->editor.close();
}

void CalledAway::to_come_along() {
    called();
    if (World* world = _game.now.shown()) {
        world->movement.settle();  // who walks on leaves the ring, or gets off
    }
}

}  // namespace velkor
