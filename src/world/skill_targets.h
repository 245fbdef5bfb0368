// Whom a skill reaches that doesn't only mean one: those around a place, in a fan, along a line, or the own party.
//
//     SkillTargets reached(base, targeting, actors);
//     List tars = reached.foes_near(fox.position(), range, 5, &fox);      // [[2, 31], [2, 7]]
//
// The answers are what the command "skill" wants: pairs of kind and id, at most `most`, nobody twice. Distances are
// those seen from above.
#pragma once

#include "world/targeting.h"

#include <string_view>
#include <vector>

namespace velkor {

class SkillTargets {
public:
    SkillTargets(const WorldBase& base, const Targeting& targeting, const Actors& actors)
        : _base(base), _targeting(targeting), _actors(actors) {}

    // Those whom such skills may hit: monsters in the order of their arrival, then hostile players.
    std::vector<const Actor*> pool() const;

    // The nearest to the centre; `first` leads them whatever its distance.
    List foes_near(Vec3 centre, float range, int64_t most, const Actor* first = nullptr) const;
    // In front of the own character, as it looks at the target, which comes first.
    List fan_tars(std::string_view skill, int64_t level, const Actor& target, float range, int64_t most) const;
    // On the way to the target and a little beyond; the target comes first.
    List line_tars(const Actor& target, float range, int64_t most) const;
    // The own character, and the members of its party around it: the dead ones for a skill that wakes them.
    List party_zone(float range, int64_t most, std::string_view skill) const;

private:
    const WorldBase& _base;
    const Targeting& _targeting;
    const Actors& _actors;
};

}  // namespace velkor
