// The world in which the player is. Nearly everyone asks; only WorldEntry changes it.
//
//     if (World* world = now.shown()) world->targeting.set_target(nullptr);
//     now.created.connect(life, [this](World& world) { world.signals.killed.connect(life, ...); });
#pragma once

#include "engine/base/event.h"
#include "engine/base/ref.h"

namespace velkor {

using namespace engine;

class Actor;
class World;

struct CurrentWorld {
    Ref<World> world;  // also while its map is still being loaded
    bool in_world = false;
    // Null until the player stands in it.
    World* shown() const { return in_world ? world.get() : nullptr; }

    Ref<Actor> npc_near;  // the villager whom the player asked for a talk, until he answers

    Event<World&> created;  // nothing of it is loaded yet
    Event<double> entered;  // after so many milliseconds of loading
    // Its map is left: through a gate, called away, revived elsewhere, or out of the game, also when it was still being
    // loaded. What belongs to a place or to somebody there ends now; what the server tells once at each start doesn't.
    Event<> left;
};

}  // namespace velkor
