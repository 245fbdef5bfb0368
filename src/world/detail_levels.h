// Keeps crowds fast: those who are near move in full, those farther away less often or not at all, and the farthest
// aren't drawn. Decided anew five times a second, by distance and by fixed budgets.
#pragma once

#include "world/actors.h"

namespace velkor {

class DetailLevels {
public:
    DetailLevels(const WorldBase& base, const Actors& actors) : _base(base), _actors(actors) {}

    // Once a frame: moves everyone but the own character.
    void tick(double seconds);

    // Of the last decision.
    struct {
        int vis = 0, full = 0, slow = 0;
    } stats;

private:
    void decide();
    int level_of(const Actor& actor);
    void step(Actor& actor, double seconds) const;

    const WorldBase& _base;
    const Actors& _actors;
    double _lod_t = 0;  // until the next decision
    int64_t _frame = 0;
    std::vector<Actor*> _others;  // of this frame
};

}  // namespace velkor
