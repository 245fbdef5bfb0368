// Blows. For skills see skills.cpp.
#include "gateway/world/world.h"

namespace gateway {
namespace {

struct Fights {
    explicit Fights(World& world) {
        world.on("attack", [](Hero& hero, const Value& command) {
            // The target is looked up in the hero's own area, and a command for one who isn't
            // there is dropped without an answer.
            if (auto* target = hero.area->find<Creature>(integer(command, "crow"), integer(command, "id"))) {
                hero.attack(*target, int(integer(command, "sel")));
            }
        });
        world.on("actState", [](Hero& hero, const Value& command) {
            constexpr int64_t AT_PEACE = 4;
            // Only this bit of the value counts: 4 and 6 mean peace, 3 doesn't.
            hero.set_peaceful((integer(command, "act") & AT_PEACE) != 0);
        });
    }
};
const WorldPart<Fights> MADE;

}  // namespace
}  // namespace gateway
