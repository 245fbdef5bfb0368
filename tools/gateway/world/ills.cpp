#include "gateway/world/ills.h"

#include "engine/base/random.h"
#include "engine/base/time.h"
#include "gateway/world/area.h"

#include <algorithm>

namespace gateway {
namespace {

// As messages count them.
enum Ill : int64_t { DAZED = 1, STUNNED = 2, BURNS = 4 };

void tell_ill(Hero& hero, Ill ill, double length, double slower = 0, double longer_waits = 0) {
    hero.ill_until = now() + length;
    hero.announce({{"t", "blow"},
                   {"blow", int64_t(ill)},
                   {"crow", int(hero.kind)},
                   {"id", hero.number},
                   {"age", length},
                   {"v1", slower},
                   {"v2", longer_waits}});
}

// Nobody dies of it.
Task<> burn(Hero& hero, int64_t by) {
    constexpr int TIMES = 3, PART = 40;
    tell_ill(hero, BURNS, TIMES);
    for (int i = 0; i < TIMES; ++i) {
        co_await seconds(0.9);
        int64_t lost = std::min(hero.hp - 1, 1 + hero.full().hp / PART);
        if (lost > 0) {
            hero.announce({{"t", "skillfact"},
                           {"hp", -lost},
                           {"crow", int(hero.kind)},
                           {"id", hero.number},
                           {"acrow", int(Thing::MONSTER)},
                           {"aid", by}});
            hero.heal(-lost);
        }
    }
}

void daze(Hero& hero) {
    constexpr double LENGTH = 3, SLOWER = Hero::DAZED_PACE - 1, LONGER_WAITS = 0.5;
    hero.dazed_until = now() + LENGTH;
    tell_ill(hero, DAZED, LENGTH, SLOWER, LONGER_WAITS);
}

void stun(Hero& hero) {
    constexpr double LENGTH = 1.2;
    hero.stop();
    hero.stunned_until = now() + LENGTH;
    tell_ill(hero, STUNNED, LENGTH);
}

void push(Hero& hero, const Creature& by) {
    constexpr float FAR = 25;
    constexpr double SPEED = 90;
    std::vector<Vec3> way = hero.area->ground().path(hero.place, hero.place + normalized(hero.place - by.place) * FAR);
    if (way.empty()) {
        return;
    }
    hero.stop();
    hero.place = way.front();  // not around corners
    hero.announce({{"t", "pushpull"},
                   {"crow", int(hero.kind)},
                   {"id", hero.number},
                   {"pos", triple(hero.place)},
                   {"speed", SPEED}});
}

}  // namespace

void leave_ill(Hero& hero, const Creature& by, const Value& kind) {
    std::string key = key_of(kind);
    if (key == "0,6") {
        hero.burning.cut();
        hero.burning.start(burn(hero, by.number));
    } else if (key == "0,7") {
        daze(hero);
    } else if (key == "0,8") {
        random_real() < 0.5 ? stun(hero) : push(hero, by);
    }
}

void cure(Hero& hero) {
    if (now() >= hero.ill_until) {
        return;
    }
    hero.burning.cut();
    hero.ill_until = hero.stunned_until = hero.dazed_until = 0;
    hero.announce({{"t", "blowCure"}, {"crow", int(hero.kind)}, {"id", hero.number}});
}

}  // namespace gateway
