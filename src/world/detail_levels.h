// Keeps crowds fast: those who are near move in full, those farther away less often or not at all, and the farthest
// aren't drawn. Decided anew five times a second, by distance and by fixed budgets. At the highest graphics tier it
// also gives everyone light and a shadow.
//
//     detail.set_quality(3);
#pragma once

#include "world/actors.h"
#include "world/scenery.h"

#include <vector>

namespace velkor {

class DetailLevels {
public:
    DetailLevels(WorldBase& base, Scenery& scenery, const Actors& actors)
        : _base(base), _scenery(scenery), _actors(actors) {}
    // What characters look like in the lobby has its own light.
    ~DetailLevels() { Gfx::set_char_lit(false); }
    DetailLevels(const DetailLevels&) = delete;
    DetailLevels& operator=(const DetailLevels&) = delete;

    // Changes the graphics tier, for the map and for all who are here.
    void set_quality(int tier);

    // Once a frame: moves everyone but the own character.
    void tick(double seconds);

    // Of the last decision.
    struct {
        int vis = 0, full = 0, slow = 0;
    } stats;

private:
    void gather();
    static void follow_owners(const Actors& actors);
    void decide();
    int level_of(const Actor& actor);
    void step(Actor& actor, double seconds) const;
    void light_some();

    WorldBase& _base;
    Scenery& _scenery;
    const Actors& _actors;
    double _lod_t = 0;  // until the next decision
    int64_t _frame = 0;
    std::vector<Actor*> _others;  // of this frame
    size_t _hq_rr = 0;            // whose turn it is to be lit
};

}  // namespace velkor
