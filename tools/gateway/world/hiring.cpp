// Creatures that magicians hire. As nobody here has learned to call them, they come by themselves and stay.
#include "engine/files/tables.h"
#include "gateway/world/summon.h"
#include "gateway/world/world.h"

namespace gateway {
namespace {

void call(Hero& hero) {
    for (Summon* summon : hero.area->all<Summon>()) {
        if (summon->belongs_to(hero)) {
            summon->vanish();
        }
    }
    if (const Value& hired = at(hero.kept(), "hired"); hired.is_array()) {
        hero.area->add<Summon>(hero, hired);
    }
}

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
        call(hero);
        hero.say({{"t", "hireState"}, {"id", std::move(creature)}});
    }
}

struct Hiring {
    explicit Hiring(World& world) {
        world.on("hireSummon", hire);
        world.landed.connect([](Hero& hero) {
            hero.say({{"t", "hireState"}, {"id", at(hero.kept(), "hired")}});
            call(hero);
        });
    }
};
const WorldPart<Hiring> MADE;

}  // namespace
}  // namespace gateway
