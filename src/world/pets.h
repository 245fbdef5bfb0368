// The player's own pet, which follows and fetches, and the pets of others.
//
//     pets.my_pet                                              // its record, as the server told it
#pragma once

#include "world/drops.h"
#include "world/holsters.h"
#include "world/pet_dressing.h"

#include <optional>
#include <unordered_map>

namespace velkor {

class Pets {
public:
    Pets(WorldBase& base, Drops& drops, const Movement& movement, Actors& actors, const Holsters& holsters,
         Looks& looks, const WorldMap& map);

    // The record of the own pet; empty without one.
    Record my_pet;
    int64_t pet_full = 0;         // how well it is fed, from 0 to 1000
    bool pet_feed_quiet = false;  // whoever feeds it tells the player himself

    // What the player changed about the own pet; nothing without one.
    void change_look(const Record& news);  // any of "name", "style", "color", "maxSlot" and "skin"; null says nothing
    void use_skill(int64_t slot, Id skill);
    void dress(int64_t suit, Id accessory);

    // As it stands in the world; null without one.
    Actor* own_pet() const { return my_pet.empty() ? nullptr : _actors.pets.find(integer(my_pet, "guid")); }

    // Once a frame, also while the own character is dead.
    void tick(double seconds);

private:
    // ---- what the server says
    void called_out(const Value& m);
    void in_sight(const Value& m);
    void walks(const Value& m);
    void put_away(const Value& m);
    void out(const Value& m);
    void fed(const Value& m);
    void learned(const Value& m);
    void forgot(const Value& m);
    void set_skill(int64_t slot, const Value& skill);
    void changed_look(const Value& m);
    void changed_accessory(const Value& m);
    void change_look(int64_t guid, const Record& news);
    void wear(List accessories);  // the own one

    // ---- pets on the map
    bool is_own(int64_t guid) const { return !my_pet.empty() && guid == integer(my_pet, "guid"); }
    // Makes it if need be.
    Actor& show(const Record& pet);
    Actor& make(const Record& pet);
    void remove(Actor& pet);

    // ---- the own one's steps
    void follow(Actor& pet);
    bool is_in_the_way(const Actor& pet) const;
    // False when there is nothing to fetch.
    bool fetch(Actor& pet);
    const Drop* nearest_wanted() const;
    bool wants(const Drop& drop) const;
    void go(Actor& pet, Vec3 place, bool run);
    void tell_stop(const Actor& pet);

    WorldBase& _base;
    Drops& _drops;
    const Movement& _movement;
    Actors& _actors;
    const Holsters& _holsters;
    Looks& _looks;
    const WorldMap& _map;
    PetDressing _dressing{_base, _actors.pets};

    double _pet_acc = 0;       // since the last step
    bool _pet_moving = false;  // the server believes so
    struct Fetched {
        int64_t drop = 0;
        double since = 0;
    };
    std::optional<Fetched> _pet_fetch;
    std::unordered_map<int64_t, double> _pet_tried;  // left alone until then
};

}  // namespace velkor
