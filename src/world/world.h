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
// Rooms are only declared here: include the header of the one that you call.
#pragma once

#include "world/world_base.h"

namespace velkor {

class Actors;
class Blows;
class CameraRig;
class Combat;
class DetailLevels;
class Drops;
class Errands;
class FightEvents;
class Gates;
class Holsters;
class HpRegen;
class LandFx;
class Looks;
class Movement;
class NpcTalk;
class Paces;
class Pets;
class Picking;
class Pushes;
class Roofs;
class Scenery;
class Skills;
class Summons;
class TargetMarks;
class Targeting;
class WorldMap;
class WornEffects;

class World : public WorldBase {
    struct Rooms;
    const std::unique_ptr<Rooms> _rooms;  // before those that name them

public:
    explicit World(const Record& own_character);
    ~World() override;

    WorldMap& map;
    CameraRig& camera;
    Looks& looks;
    Actors& actors;
    Holsters& holsters;
    WornEffects& worn_effects;
    Targeting& targeting;
    TargetMarks& target_marks;
    Movement& movement;
    Paces& paces;
    Blows& blows;
    Pushes& pushes;
    HpRegen& hp_regen;
    Skills& skills;
    Drops& drops;
    Combat& combat;
    Pets& pets;
    Summons& summons;
    Errands& errands;
    NpcTalk& talk;
    FightEvents& fights;
    Picking& picking;
    Gates& gates;
    LandFx& land_fx;
    Scenery& scenery;
    Roofs& roofs;
    DetailLevels& detail;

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
