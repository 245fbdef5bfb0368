#include "world/hp_regen.h"

#include "engine/base/time.h"
#include "engine/files/tables.h"

#include <algorithm>

namespace velkor {
namespace {

bool is_wounded(const Actor& monster) {
    auto [hp, most] = monster.hp;
    return monster.kind == Actor::MOB && !monster.dead && hp < most && most > 0;
}

// The part of all its health that it gets back in a second.
double rate_of(const Actor& monster) {
    constexpr double USUAL = 0.003;
    const Record& rates = tables().record("data/crowregen.json");
    return real(record(rates, "x"), monster.cid, real(rates, "d", USUAL));
}

}  // namespace

HpRegen::HpRegen(WorldBase& base, const Actors& actors) : _actors(actors) { base.life.start(keep_up()); }

Task<> HpRegen::keep_up() {
    constexpr double PAUSE = 0.5, MOST = 2;
    for (double last = now();;) {
        co_await seconds(PAUSE);
        double passed = std::min(MOST, now() - std::exchange(last, now()));
        std::map<int64_t, Wound> before = std::exchange(_wounds, {});
        for (Actor* actor : _actors.crows.all()) {
            if (is_wounded(*actor)) {
                Wound& wound = _wounds[actor->id] = before[actor->id];
                heal(*actor, wound, passed);
            }
        }
    }
}

void HpRegen::heal(Actor& monster, Wound& wound, double seconds) {
    constexpr double MAY_BE_DEAD = 2.5;  // until the server has said so
    auto& [hp, most] = monster.hp;
    double rate = rate_of(monster);
    if (rate <= 0) {
        return;
    }
    if (hp > 0) {
        wound.fell_at.reset();
    } else if (now() - *(wound.fell_at = wound.fell_at.value_or(now())) < MAY_BE_DEAD) {
        return;
    }
    wound.healed += double(most) * rate * seconds;
    auto whole = int64_t(wound.healed);
    wound.healed -= double(whole);
    hp += std::min(whole, most - std::max<int64_t>(0, hp));
}

}  // namespace velkor
