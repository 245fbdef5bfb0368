#include "gateway/world/creature.h"

#include "gateway/world/area.h"

namespace gateway {

// ---- walking

bool Creature::walk_to(Vec3 goal, bool runs) {
    std::vector<Vec3> way = area->ground().path(place, goal);
    if (way.empty()) {
        return false;
    }
    _way = std::move(way);
    _runs = runs;
    tell_way();
    return true;
}

void Creature::stop() {
    if (walks()) {
        _way.clear();
        tell_way();
    }
}

void Creature::tick(double seconds) {
    auto budget = float(speed() * seconds);
    while (walks() && budget > 0) {
        float rest = ground_distance(place, _way.front());
        if (rest > budget) {
            place = mix(place, _way.front(), budget / rest);
            return;
        }
        budget -= rest;
        place = _way.front();
        _way.erase(_way.begin());
        if (walks()) {
            tell_way();
        }
    }
}

// ---- fighting

void Creature::strike(Creature& target, double power, double delay) { life.start(land(&target, power, delay)); }

Task<> Creature::land(Ref<Creature> target, double power, double delay) {
    co_await seconds(delay);
    // Meanwhile a duel may have ended.
    if (!target || !target->alive() || target->area != area || !fights_for().may_hit(*target)) {
        co_return;
    }
    Blow blow = roll(strength(), target->strength(), power);
    tell_blow(*target, blow);
    target->lose(blow.damage, fights_for());
}

void Creature::lose(int64_t damage, Creature& by) {
    if (damage <= 0 || !alive()) {
        return;
    }
    hp = std::max<int64_t>(spared_by(by), hp - damage);
    tell_hp();
    if (alive()) {
        was_hit_by(by);
    } else {
        _way.clear();
        die(by);
    }
}

}  // namespace gateway
