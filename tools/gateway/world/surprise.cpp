/*
 * Opens boxes whose effects either happen at once or hold the hero for some seconds. open_surprise
 * ends the running effect, then starts a task that announces the new one, applies it, and ends a
 * lasting one after its time. The hero carries the state between them: the task, and moments that
 * are 0 when nothing holds.
 */
#include "gateway/world/surprise.h"

#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "gateway/items.h"
#include "gateway/world/area.h"
#include "gateway/world/monster.h"

#include <algorithm>
#include <array>

namespace gateway {
namespace {

// As messages count them.
enum Type : int64_t {
    FAST_FEET = 1,
    SPINNING_HEAD = 2,
    HARD_FIST = 3,
    LEARNED = 5,
    LUCKY = 6,
    BOMB = 7,
    GUEST = 8,
    HEALED = 12
};

struct Effect {
    int64_t speed = 0, attack_speed = 0;  // per cent
    double seconds = 0;
};

Effect effect_of(int64_t type) {
    switch (type) {
        case FAST_FEET:
            return {30, 0, 30};
        case SPINNING_HEAD:
            return {20, 30, 20};
        case HARD_FIST:
        case LUCKY:
            return {0, 0, 60};
        // Zero seconds: take_hold does not wait for these, and nothing has to be ended.
        default:
            return {};
    }
}

void do_at_once(Hero& hero, int64_t type, double length) {
    switch (type) {
        case HARD_FIST:
            hero.strong_until = now() + length;
            break;
        case LUCKY:
            hero.lucky_until = now() + length;
            break;
        case LEARNED:
            hero.learn(monster_exp(hero.level()) * 3);
            break;
        case BOMB:
            // Takes a tenth of full hp but leaves 1 to a weak hero: with 30 of 1000, min(29, 100)
            // takes 29.
            hero.heal(-std::min(hero.hp - 1, hero.full().hp / 10));
            break;
        case GUEST:
            hero.area->add<Monster>(Value{0, 2}, hero.area->ground().nearest(hero.place + Vec3{15, 0, 0}), true);
            break;
        case HEALED:
            hero.heal(hero.full().hp, hero.full().mp, hero.full().sp);
            break;
        default:
            break;
    }
}

void let_go(Hero& hero) {
    hero.surprised_until = hero.strong_until = hero.lucky_until = 0;
    Value over{{"t", "qfactEnd"}, {"gaea", hero.number}};
    hero.announce(over);
}

Task<> take_hold(Hero& hero, int64_t type) {
    Effect effect = effect_of(type);
    Value message{{"t", "qfact"},       {"gaea", hero.number},       {"type", type},
                  {"p1", effect.speed}, {"p2", effect.attack_speed}, {"time", effect.seconds}};
    hero.announce(message);
    do_at_once(hero, type, effect.seconds);
    if (effect.seconds > 0) {
        // Set before the wait: if the task is cut there, the moment stays other than 0, and
        // open_surprise sees that it must call let_go itself.
        hero.surprised_until = now() + effect.seconds;
        co_await seconds(effect.seconds);
        let_go(hero);
    }
}

}  // namespace

bool is_surprise(const Value& item) {
    constexpr int64_t SURPRISE = 26;
    return kind_of(item).type == SURPRISE;
}

void open_surprise(Hero& hero, const Value& item) {
    int64_t type = as_integer(at(list(tables().record("data/qtype.json"), key_of(item)), size_t(0)));
    // Before the new task starts, or the old one would wake later and end the new effect early.
    hero.surprised.cut();
    if (hero.surprised_until != 0) {
        let_go(hero);
    }
    hero.surprised.start(take_hold(hero, type));
}

Value some_surprise() {
    constexpr std::array BOXES{1, 2, 3, 4, 6, 7, 10, 12};
    // Both ends can be drawn, hence the size less one: places 0 to 7 of eight.
    return {9, BOXES[size_t(random_integer(0, int64_t(BOXES.size()) - 1))]};
}

}  // namespace gateway
