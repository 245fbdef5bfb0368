// Who is here, and how they come, move, dress and leave, as the server says.
//
//     if (Actor* player = actors.player.get()) ...            // null while the map is being loaded
//     if (Actor* wolf = actors.crows.find(gid)) ...
//     for (Actor* other : actors.pcs.all()) ...               // in the order of their arrival
#pragma once

#include "models/actor.h"
#include "world/looks.h"
#include "world/world_map.h"

#include <map>
#include <string>
#include <unordered_map>
#include <vector>

namespace velkor {

// Actors of one sort by the id that the server gave them.
class Roster {
public:
    Actor* find(int64_t id) const;
    const std::vector<Actor*>& all() const { return _all; }
    void add(Actor& actor);
    // Doesn't free it.
    void remove(const Actor& actor);

private:
    std::vector<Actor*> _all;
    std::unordered_map<int64_t, Actor*> _by_id;
};

class Actors {
public:
    Actors(WorldBase& base, const WorldMap& map, Looks& looks);

    Ref<Actor> player;
    // Whether the player's character is dead, or rides; false before it exists.
    bool dead() const { return player && player->dead; }
    bool riding() const { return player && player->riding; }

    Roster pcs;    // other players
    Roster crows;  // monsters and villagers
    Roster pets;   // Pets makes and frees them
    // Creatures that fight for a player, by whatever numbers their maker gives them; he frees them too.
    Roster summons;
    // Titles of open shops, also of players who aren't in sight.
    std::map<int64_t, std::string> pm_titles;

    Event<Actor&> leaves;  // it is freed right after

    // By the kind that messages give: 0 is a player, the own one too. Null for those who aren't here.
    Actor* actor_of(int64_t kind, int64_t id) const;
    Actor* actor_of(const Value& kind_and_id) const;
    // Whoever called this pet or creature, by the "owner" in its `info`, doesn't want to be seen: it would betray him.
    bool owner_is_unseen(const Actor& companion) const;
    // Stands in the world; who makes it keeps track of it.
    Actor& make_actor(Actor::Kind kind, int64_t id) { return _base.add<Actor>(kind, id); }
    // The own character, in its clothes as soon as they are loaded.
    void make_player();
    // Mounts what a player wears as his vehicle, or gets off.
    void ride(Actor& rider, bool on);
    // Builds all players anew, with parts that were missing until now.
    void refresh_looks();

    // How fast a class walks and runs, in units a second.
    struct Velocity {
        float walk, run;
    };
    static Velocity velocity_of(uint32_t cls);

private:
    void pc(const Value& m);
    void crow(const Value& m);
    void out(const Value& m);
    void jump(const Value& m);
    void dressed(const Value& m);
    void changed_piece(const Value& m);
    void shop(const Value& m);
    void other_rides(const Value& m);
    void own_rides(const Value& m);

    Actor& make_pc(const Value& m);
    // Null for those that are never shown.
    Actor* make_crow(const Value& m);
    void go(Actor* actor, const Value& m) const;
    bool is_own(int64_t id) const;
    // How often a piece was upgraded that another player took out of its slot `from`, or elsewhere.
    int grade_of(int64_t character, Id piece, Slot from) const;

    WorldBase& _base;
    const WorldMap& _map;
    Looks& _looks;
    // What each player wore when the server last told all of it: single changes come without their grades.
    std::unordered_map<int64_t, Look> _told;
};

}  // namespace velkor
