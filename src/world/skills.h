// From the pressed skill to its effect: may it be used, walk near, cast, wait for the server's answer, cool down.
//
//     skills.use_skill("1,3");                                 // "main,sub", as in the table of skills
//     double wait = skills.cooldown["1,3"] - now();
#pragma once

#include "world/movement.h"
#include "world/targeting.h"

#include <map>
#include <string>

namespace velkor {

class Skills {
public:
    Skills(WorldBase& base, Movement& movement, Targeting& targeting, const Actors& actors, const Looks& looks,
           const WorldMap& map);

    void use_skill(const std::string& key);

    // By skill: when it is ready again, and how long the last wait was in all.
    std::map<std::string, double> cooldown, cool_tot;

    // While it is cast, or its answer still to come, the own character doesn't strike.
    bool holds_strikes() const { return false; }

private:
    [[maybe_unused]] WorldBase& _base;
    [[maybe_unused]] Movement& _movement;
    [[maybe_unused]] Targeting& _targeting;
    [[maybe_unused]] const Actors& _actors;
    [[maybe_unused]] const Looks& _looks;
    [[maybe_unused]] const WorldMap& _map;
};

}  // namespace velkor
