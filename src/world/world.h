// The world that the player walks in: one map with all who are there. It is made for each map that is entered, and
// freed when the player leaves it.
//
//     World& world = root.add<World>(own_character.me);
//     world.signals.sys_msg.connect(life, ...);
//     world.setup(tables.map_for(map), false, default_font());
//     co_await world.signals.loaded;
//     world.movement.joy = stick;
//     world.on_event(message);
//
// It consists of rooms, each with one concern. A room is given those that it may call, which all stand before it, so
// calls go one way; upwards a room speaks by events. The world itself only keeps the order in which they load and work.
#pragma once

#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/detail_levels.h"
#include "world/looks.h"
#include "world/movement.h"
#include "world/scenery.h"
#include "world/world_base.h"
#include "world/world_map.h"

namespace velkor {

class World : public WorldBase {
public:
    explicit World(const Record& own_character);

    WorldMap map{*this};
    CameraRig camera{*this};
    Looks looks{*this};
    Actors actors{*this, map, looks};
    Movement movement{*this, map, camera, actors};
    Scenery scenery{*this, camera};
    DetailLevels detail{*this, actors};

    // Begins to load the map; `loaded` comes in a later frame, or never when the player leaves before. On a map that is
    // shown as a substitute for one that isn't there, the server hears of no step.
    void setup(Value map_info, bool substitute, FontPtr font);

    // False when no room wants such messages.
    bool on_event(const Value& message) { return events.take(message); }

protected:
    void update(double seconds) override;

private:
    Task<> load_map();
};

}  // namespace velkor
