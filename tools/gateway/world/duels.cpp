// Duels: a challenge, a countdown, and a fight until one of both has hardly any life left or leaves the ring.
#include "gateway/world/world.h"

#include <array>

namespace gateway {
namespace {

enum Reason { OVER, WON, LOST, DRAW, LEFT_THE_RING, CALLED_OFF };

constexpr float RING = 140;

void end(const Ref<Hero>& hero, Reason reason) {
    if (hero) {
        hero->rival = nullptr;
        hero->duels = false;
        hero->say({{"t", "conftEnd"}, {"why", int(reason)}});
        if (reason == WON) {
            hero->won_duel();
        }
    }
}

// What ends the duel for a hero, or OVER while it goes on.
Reason trouble_of(const Hero& hero, Vec3 middle) {
    constexpr int64_t LAST_BIT = 1;
    return hero.hp <= LAST_BIT ? LOST : ground_distance(hero.place, middle) > RING ? LEFT_THE_RING : OVER;
}

Task<> duel(Ref<Hero> a, Ref<Hero> b) {
    constexpr double COUNTDOWN = 5, LONGEST = 180, PAUSE = 0.1;
    const std::array both{std::pair(a, b), std::pair(b, a)};
    Vec3 middle = mix(a->place, b->place, 0.5f);
    for (const auto& [hero, other] : both) {
        hero->duels = true;
        hero->say({{"t", "conftStart"},
                   {"name", other->name()},
                   {"tar", other->number},
                   {"pos", triple(middle)},
                   {"type", 1}});
    }
    co_await seconds(COUNTDOWN);
    for (const auto& [hero, other] : both) {
        if (hero && other) {
            hero->rival = other;
            hero->say({{"t", "conftFight"}});
        }
    }
    for (double left = LONGEST; left > 0; left -= PAUSE) {
        for (const auto& [hero, other] : both) {
            Reason reason = hero ? trouble_of(*hero, middle) : CALLED_OFF;
            if (reason != OVER) {
                end(hero, reason);
                end(other, hero ? WON : CALLED_OFF);
                co_return;
            }
        }
        co_await seconds(PAUSE);
    }
    end(a, DRAW);
    end(b, DRAW);
}

// As clients know them.
constexpr int FINE = 1, REFUSED = 2;

// Why there can be no duel, or FINE.
int problem(const Hero& hero, const Hero* other) {
    constexpr int FAILED = 0, FIGHTS_ALREADY = 7, OTHER_FIGHTS_ALREADY = 8, OTHER_IS_DEAD = 10, IS_DEAD = 11,
                  RIDES = 15;
    return !other || other == &hero ? FAILED
           : !hero.alive()          ? IS_DEAD
           : !other->alive()        ? OTHER_IS_DEAD
           : hero.duels             ? FIGHTS_ALREADY
           : other->duels           ? OTHER_FIGHTS_ALREADY
           : hero.rides()           ? RIDES
                                    : FINE;
}

class Duels {
public:
    explicit Duels(World& world) {
        world.on("confront", this, &Duels::ask);
        world.on("confrontAns", this, &Duels::answer);
    }

private:
    void ask(Hero& hero, const Value& command) {
        auto* other = hero.area->find<Hero>(Thing::PLAYER, integer(command, "id"));
        int code = problem(hero, other);
        if (code == FINE && other->turns_away(hero)) {
            code = REFUSED;
        }
        if (code != FINE) {
            hero.say({{"t", "conftFb"}, {"fb", code}});
            return;
        }
        _asked[other] = &hero;
        other->say({{"t", "conftAsk"}, {"name", hero.name()}});
    }

    void answer(Hero& hero, const Value& command) {
        Ref<Hero> asks = std::exchange(_asked[&hero], nullptr);
        if (!asks) {
            return;
        }
        int code = truth(command, "ok") ? problem(*asks, &hero) : REFUSED;
        asks->say({{"t", "conftFb"}, {"fb", code}});
        if (code == FINE) {
            _life.start(duel(asks, &hero));
        }
    }

    std::map<const Hero*, Ref<Hero>> _asked;  // who asks, by who was asked
    Life _life;
};

const WorldPart<Duels> MADE;

}  // namespace
}  // namespace gateway
