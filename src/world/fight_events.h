// What the server reports about fighting, made visible: strikes, skills, damage, deaths, and the return to life.
#pragma once

#include "world/skills.h"

#include <unordered_map>

namespace velkor {

class FightEvents {
public:
    FightEvents(WorldBase& base, Skills& skills, Movement& movement, Targeting& targeting, Actors& actors,
                const Looks& looks, const WorldMap& map);

    // When each monster last reached the own character.
    std::unordered_map<int64_t, double> hit_me_by;

private:
    [[maybe_unused]] WorldBase& _base;
    [[maybe_unused]] Skills& _skills;
    [[maybe_unused]] Movement& _movement;
    [[maybe_unused]] Targeting& _targeting;
    [[maybe_unused]] Actors& _actors;
    [[maybe_unused]] const Looks& _looks;
    [[maybe_unused]] const WorldMap& _map;
};

}  // namespace velkor
