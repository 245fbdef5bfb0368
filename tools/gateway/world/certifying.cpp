// Clubs put discs into a machine to hold an area. Here it takes them at any time.
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "gateway/world/bag.h"
#include "gateway/world/clubs.h"
#include "gateway/world/relay.h"
#include "gateway/world/villager.h"

namespace gateway {
namespace {

enum Answer { BEGUN = 1, NO_MACHINE = 2, NO_CLUB = 3, BUSY = 4, NO_DISC = 9, GONE_AWAY = 14, DIED = 15, DONE = 16 };

constexpr std::string_view COMMAND = "cdCertify", AREA = "หมู่บ้านลมทอง";
const Value MACHINE{9, 54}, DISC{310, 9};

void answer(Hero& hero, Answer what) {
    hero.say(relayed("NET_MSG_GCTRL_CLUB_CD_CERTIFY_FB", ByteRecord(12).u32(8, what)));
}

void tell_all(World& world, const Club& club, const Hero& hero) {
    world.say_all(relayed("NET_MSG_GCTRL_CLUB_CD_CERTIFY_BRD",
                          ByteRecord(107).text(8, 33, AREA).text(41, 33, hero.name()).text(74, 33, club.name())));
}

// For as long as he stands beside it and lives.
Task<> certify(World& world, Ref<Hero> hero, Vec3 machine) {
    constexpr double LENGTH = 10;
    constexpr float NEAR = 60;
    answer(*hero, BEGUN);
    double end = now() + LENGTH;
    hero->ready[std::string(COMMAND)] = end;
    while (now() < end) {
        co_await seconds(1);
        if (!hero->alive() || ground_distance(hero->place, machine) > NEAR) {
            hero->ready.erase(std::string(COMMAND));
            co_return answer(*hero, hero->alive() ? GONE_AWAY : DIED);
        }
    }
    Club club = club_of(world, *hero);
    if (club && Bag(*hero).take_kind(DISC)) {
        answer(*hero, DONE);
        tell_all(world, club, *hero);
    } else {
        answer(*hero, NO_DISC);
    }
}

void begin(World& world, Hero& hero, const Value& command) {
    const Villager* machine = villager_near(hero, integer(command, "npc"));
    if (!machine || !same(machine->type, MACHINE)) {
        return answer(hero, NO_MACHINE);
    }
    if (!club_of(world, hero)) {
        return answer(hero, NO_CLUB);
    }
    if (Bag(hero).count(DISC) == 0) {
        return answer(hero, NO_DISC);
    }
    if (hero.ready[std::string(COMMAND)] > now()) {
        return answer(hero, BUSY);
    }
    hero.life.start(certify(world, &hero, machine->place));
}

struct Certifying {
    explicit Certifying(World& world) { world.on(std::string(COMMAND), begin); }
};
const WorldPart<Certifying> MADE;

}  // namespace
}  // namespace gateway
