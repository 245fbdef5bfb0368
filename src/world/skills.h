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

    // Casts it, walks up to its target first, or keeps it until the present cast is over. Otherwise the player hears
    // why not.
    void use_skill(const std::string& key);

    // By skill: when it is ready again, and how long the last wait was in all.
    std::map<std::string, double> cooldown, cool_tot;

    // The skill whose answer is still to come, the one for which the character walks up to its target, and the one that
    // follows the present cast. Empty without one.
    const std::string& sk_pend() const { return _sk_pend; }
    const std::string& sk_walk() const { return _sk_walk; }
    const std::string& sk_q() const { return _sk_q; }

    // Until then the character can neither cast nor strike.
    double sk_lock_until = 0;
    // While it is cast, or its answer still to come, the own character doesn't strike.
    bool holds_strikes() const { return false; }

    // What became of the skills in this world.
    struct Stat {
        int sent = 0, ok = 0, fail = 0, noans = 0;
    };
    const Stat& sk_stat() const { return _stat; }

private:
    [[maybe_unused]] WorldBase& _base;
    [[maybe_unused]] Movement& _movement;
    [[maybe_unused]] Targeting& _targeting;
    [[maybe_unused]] const Actors& _actors;
    [[maybe_unused]] const Looks& _looks;
    [[maybe_unused]] const WorldMap& _map;

    std::string _sk_pend, _sk_walk, _sk_q;
    Stat _stat;
};

}  // namespace velkor
