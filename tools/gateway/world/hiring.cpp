// Creatures that magicians hire, to call them in place of their usual one.
#include "engine/files/tables.h"
#include "gateway/world/world.h"

namespace gateway {
namespace {

void hire(Hero& hero, const Value& command) {
    constexpr int DONE = 0, NO_MAGICIAN = 2, UNKNOWN = 3;
    constexpr int64_t MAGICIANS = 49152;
    Value creature{integer(command, "mid", -1), integer(command, "sid", -1)};
    int answer = (hero.class_bit() & MAGICIANS) == 0                              ? NO_MAGICIAN
                 : !tables().record("data/crows.json").contains(key_of(creature)) ? UNKNOWN
                                                                                  : DONE;
    hero.say({{"t", "hireFc"}, {"fc", answer}});
    if (answer == DONE) {
        hero.kept()["hired"] = creature;
        hero.say({{"t", "hireState"}, {"id", std::move(creature)}});
    }
}

}  // namespace

void add_hiring(World& world) {
    world.on("hireSummon", hire);
    world.landed.connect([](Hero& hero) { hero.say({{"t", "hireState"}, {"id", at(hero.kept(), "hired")}}); });
}

}  // namespace gateway
