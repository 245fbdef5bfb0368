// The ways out of the fields on which matches are played.
#include "engine/base/timers.h"
#include "gateway/world/match_result.h"

namespace gateway {
namespace {

// Whoever comes back to a field after his match would find no way out.
void look_after(World& world, Hero& hero) {
    constexpr double A_MOMENT = 2;
    bool is_field = same(hero.area->id, FLAG_FIELD) || same(hero.area->id, ARENA_FIELD);
    if (is_field) {
        after(hero.life, A_MOMENT, [&world, &hero] {
            if (hero.side == 0) {
                leave_field(world, hero);
            }
        });
    }
}

struct FieldExits {
    explicit FieldExits(World& world) {
        world.landed.connect([&world](Hero& hero) { look_after(world, hero); });
        world.on("timerBox", [&world](Hero& hero, const Value& m) {
            if (integer(m, "p1") == LEAVE_FIELD && hero.side != 0) {
                leave_field(world, hero);
            }
        });
    }
};

const WorldPart<FieldExits> MADE;

}  // namespace
}  // namespace gateway
