#include "gateway/world/surprise.h"

#include "gateway/items.h"

namespace gateway {
namespace {

// As messages count them; boxes are numbered alike.
enum Type : int64_t { FAST_FEET = 1, SPINNING_HEAD = 2, HEALED = 12 };

struct Effect {
    int64_t speed = 0, attack_speed = 0;  // per cent
    double seconds = 0;
};

Effect effect_of(int64_t type) {
    switch (type) {
        case FAST_FEET:
            return {30, 0, 30};
        case SPINNING_HEAD:
            return {-20, -20, 20};
        default:
            return {};
    }
}

Task<> take_hold(Hero& hero, int64_t type) {
    Effect effect = effect_of(type);
    Value message{{"t", "qfact"},       {"gaea", hero.number},       {"type", type},
                  {"p1", effect.speed}, {"p2", effect.attack_speed}, {"time", effect.seconds}};
    hero.say(message);
    hero.tell(message);
    if (type == HEALED) {
        hero.heal(hero.full().hp, hero.full().mp, hero.full().sp);
    }
    if (effect.seconds > 0) {
        co_await seconds(effect.seconds);
        Value over{{"t", "qfactEnd"}, {"gaea", hero.number}};
        hero.say(over);
        hero.tell(over);
    }
}

}  // namespace

bool is_surprise(const Value& item) {
    constexpr int64_t SURPRISE = 26;
    return kind_of(item).type == SURPRISE;
}

void open_surprise(Hero& hero, const Value& item) { hero.life.start(take_hold(hero, as_integer(at(item, 1)))); }

}  // namespace gateway
