// Vehicles with a booster, and with somebody on the second seat.
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/files/tables.h"
#include "gateway/characters.h"
#include "gateway/world/world.h"

#include <memory>

namespace gateway {
namespace {

// ---- boosters

class Boosters {
public:
    explicit Boosters(World& world) { world.on("x42/boost", this, &Boosters::use); }

private:
    void use(Hero& hero) {
        int answer = problem(hero);
        hero.say({{"t", "boostFb"}, {"fb", answer}});
        if (answer == DONE) {
            hero.tell({{"t", "boostBrd"}, {"gaea", hero.number}});
            _life.start(run(&hero));
        }
    }

    enum { DONE = 1, NO_VEHICLE, IS_BOARD, DOES_NOT_DRIVE, NO_BOOSTER, RESTS, RUNS };
    static constexpr double LENGTH = 6, REST = 20;

    int problem(Hero& hero) const {
        const Value& vehicle = at(record(hero.character, "puton"), "13");
        const Value& facts = at(record(tables().record("data/vehicles.json"), "items"), key_of(vehicle));
        auto began = _began.find(hero.id());
        double since = began == _began.end() ? LENGTH + REST : now() - began->second;
        return vehicle.is_null()                       ? NO_VEHICLE
               : as_integer(at(facts, size_t(0))) == 0 ? IS_BOARD
               : !hero.rides()                         ? DOES_NOT_DRIVE
               : integer(hero.kept(), "booster") == 0  ? NO_BOOSTER
               : since < LENGTH                        ? RUNS
               : since < LENGTH + REST                 ? RESTS
                                                       : DONE;
    }

    Task<> run(Ref<Hero> hero) {
        constexpr int OVER = 0, HAS_RESTED = 1;
        _began[hero->id()] = now();
        hero->boosted_until = now() + LENGTH;
        for (auto [length, answer] : {std::pair(LENGTH, OVER), {REST, HAS_RESTED}}) {
            co_await seconds(length);
            if (hero) {
                hero->say({{"t", "boostEnd"}, {"fb", answer}});
            }
        }
    }

    std::map<int64_t, double> _began;  // by character
    Life _life;
};

// ---- the second seat

class Seats {
public:
    explicit Seats(World& world) {
        world.on("x42/rideInvite", this, &Seats::invite);
        world.on("x42/rideAns", this, &Seats::answer);
    }

private:
    void invite(Hero& hero, const Value& command) {
        constexpr int REFUSED = 1, TOO_FAR = 3, DRIVES = 4;
        constexpr float NEAR = 100;
        auto* guest = hero.area->find<Hero>(Thing::PLAYER, integer(command, "id"));
        bool is_near = guest && guest != &hero && ground_distance(hero.place, guest->place) < NEAR;
        if (!is_near || guest->rides()) {
            hero.say({{"t", "rideFb"}, {"ans", is_near ? DRIVES : TOO_FAR}});
            return;
        }
        if (guest->turns_away(hero)) {
            return hero.say({{"t", "rideFb"}, {"ans", REFUSED}});
        }
        _asked[guest] = &hero;
        guest->say({{"t", "rideAsk"}, {"master", hero.number}});
    }

    void answer(Hero& guest, const Value& command) {
        constexpr int YES = 0, NO = 1;
        Ref<Hero> driver = std::exchange(_asked[&guest], nullptr);
        if (!driver || driver->number != integer(command, "master")) {
            return;
        }
        bool comes = truth(command, "ok") && driver->rides() && driver->area == guest.area;
        driver->say({{"t", "rideFb"}, {"ans", comes ? YES : NO}});
        if (comes) {
            _life.start(ride(driver, &guest));
        }
    }

    // Until one of them gets off. Nobody can tell others of seats, so the guest keeps close behind the driver. He may
    // have been walking when he said yes, and hears a moment later that he sits.
    static Task<> ride(Ref<Hero> driver, Ref<Hero> guest) {
        constexpr double PAUSE = 0.2, TO_SIT_DOWN = 1.5;
        constexpr float CLOSE = 7;
        guest->say({{"t", "rideActive"}, {"on", true}, {"ids", {driver->number, guest->number}}});
        auto drives_here = [&] { return driver && !driver->gone && driver->rides() && driver->area == guest->area; };
        double sits_from = now() + TO_SIT_DOWN;
        while (guest && drives_here() && guest->alive() && (now() < sits_from || !guest->walks())) {
            Vec3 behind = normalized(guest->place - driver->place) * CLOSE;
            guest->be_taken_to(driver->place + behind, driver->next_corner() + behind);
            co_await seconds(PAUSE);
        }
        if (guest) {
            guest->say({{"t", "rideActive"}, {"on", false}});
            guest->jump(guest->place);
        }
    }

    std::map<const Hero*, Ref<Hero>> _asked;  // and who asks
    Life _life;
};

const WorldPart<Boosters> BOOSTERS;
const WorldPart<Seats> SEATS;

}  // namespace
}  // namespace gateway
