// Who did how much in the schools' war, and how its players hear of it.
#pragma once

#include "gateway/world/base_stone.h"
#include "gateway/world/world.h"

#include <map>
#include <string>
#include <vector>

namespace gateway {

class BaseWarScores {
public:
    explicit BaseWarScores(World& world) : _world(world) {}

    struct Score {
        std::string name, club = {};
        int64_t club_id = 0, class_bit = 0;
        size_t school = NO_SCHOOL;
        int64_t kills = 0, deaths = 0, damage = 0, points = 0;
    };
    Score& of(const Hero& hero);
    void clear() { _all.clear(); }

    // The messages with the best of them.
    enum Whose : uint8_t { PLAYERS = 1, CLUBS = 2 };
    Value statistics(Whose whose) const;
    Value ranking() const;

private:
    std::vector<Score> best(Whose whose) const;

    World& _world;
    std::map<int64_t, Score> _all;  // by character
};

}  // namespace gateway
