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
#include "world/blows.h"
#include "world/camera_rig.h"
#include "world/combat.h"
#include "world/detail_levels.h"
#include "world/drops.h"
#include "world/errands.h"
#include "world/fight_events.h"
#include "world/gates.h"
#include "world/holsters.h"
#include "world/hp_regen.h"
#include "world/land_fx.h"
#include "world/looks.h"
#include "world/movement.h"
#include "world/npc_talk.h"
#include "world/pets.h"
#include "world/picking.h"
#include "world/pushes.h"
#include "world/roofs.h"
#include "world/scenery.h"
#include "world/skills.h"
#include "world/summons.h"
#include "world/target_marks.h"
#include "world/targeting.h"
#include "world/world_base.h"
#include "world/world_map.h"
#include "world/worn_effects.h"

namespace velkor {

class World : public WorldBase {
public:
    explicit World(const Record& own_character);

    WorldMap map{*this};
    CameraRig camera{*this};
    Looks looks{*this};
    Actors actors{*this, map, looks};
    Holsters holsters{*this, actors, looks};
    WornEffects worn_effects{*this, actors, looks};
    Targeting targeting{*this, actors};
    TargetMarks target_marks{*this, targeting};
    Movement movement{*this, map, camera, actors};
    Paces paces{*this, actors};
    Blows blows{*this, {paces, movement, targeting, actors, looks}};
    Pushes pushes{*this, movement, targeting, actors, map};
    HpRegen hp_regen{*this, actors};
    Skills skills{*this, movement, targeting, actors, map};
    Drops drops{*this, movement, actors, map, camera};
    Combat combat{*this, {skills, drops, movement, targeting, actors}};
    Pets pets{*this, drops, movement, actors, looks, map};
    Summons summons{*this, actors, looks, map};
    Errands errands{movement, actors};
    NpcTalk talk{*this, errands, actors};
    FightEvents fights{*this, {looks, skills, movement, targeting, actors, map}};
    Picking picking{*this, {combat, talk, drops, movement, targeting, actors, map, camera}};
    Gates gates{*this, movement, actors, map};
    LandFx land_fx{*this, actors, map};
    Scenery scenery{*this, camera};
    Roofs roofs{camera, actors, targeting};
    DetailLevels detail{*this, scenery, actors};

    // Begins to load the map; `loaded` comes in a later frame, or never when the player leaves before. On a map that is
    // shown as a substitute for one that isn't there, the server hears of no step.
    void setup(Value map_info, bool substitute, FontPtr font);

    // False when no room wants such messages.
    bool on_event(const Value& message) { return events.take(message); }

protected:
    void update(double seconds) override;

private:
    // What the own character does by itself, while it lives.
    void live(double seconds);
    Task<> load_map();
    // What the first blow, skill and step show, so that nothing loads then.
    Task<> load_effects();
};

}  // namespace velkor
