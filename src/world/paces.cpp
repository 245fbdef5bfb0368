#include "world/paces.h"

#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "world/combat_rates.h"
#include "world/skill_info.h"

#include <algorithm>

namespace velkor {
namespace {

template <class Which>
void drop(List& holds, Which which) {
    holds.erase(std::remove_if(holds.begin(), holds.end(), which), holds.end());
}

void apply_holds(Actor& actor) {
    auto rate = float(CombatRates::actor_rate(actor));
    if (std::exchange(actor.mv_rate, rate) != rate) {
        actor.play_state();
    }
}

}  // namespace

Paces::Paces(WorldBase& base, const Actors& actors) : _actors(actors) {
    base.on("skillhold", this, &Paces::hold);
    base.on("skillholdRs", this, &Paces::release);
    base.life.start(keep_up());
}

void Paces::change(Actor& actor, double rate, double seconds) {
    auto& holds = actor.attached<MoveHolds>();
    holds.sr = rate;
    holds.sr_until = now() + seconds;
    refresh(actor);
}

Actor* Paces::other(const Value& m) const {
    Actor* actor = _actors.actor_of(integer(m, "crow"), integer(m, "id", -1));
    return actor && !actor->own ? actor : nullptr;
}

void Paces::hold(const Value& m) {
    Actor* actor = other(m);
    std::string skill = Id::from(at(m, "skill")).key();
    if (!actor || !tables().record("data/skillmove.json").contains(skill)) {
        return;
    }
    int64_t slot = integer(m, "slot"), level = integer(m, "lv");
    List& holding = actor->attached<MoveHolds>().skh;
    drop(holding, [slot](const Value& held) { return integer(held, "slot") == slot; });
    holding.push_back(
        {{"slot", slot}, {"key", skill}, {"lv", level}, {"until", now() + seconds_of_hold(skill, level)}});
    refresh(*actor);
}

void Paces::release(const Value& m) {
    Actor* actor = other(m);
    MoveHolds* holds = actor ? actor->find_attached<MoveHolds>() : nullptr;
    if (!holds) {
        return;
    }
    const List& reset = list(m, "reset");
    drop(holds->skh, [&reset](const Value& held) {
        int64_t slot = integer(held, "slot");
        return slot >= 0 && as_truth(at(reset, size_t(slot)));
    });
    refresh(*actor);
}

void Paces::refresh(Actor& actor) {
    if (std::ranges::find(_changed, &actor, &Ref<Actor>::get) == _changed.end()) {
        _changed.emplace_back(&actor);
    }
    apply_holds(actor);
}

Task<> Paces::keep_up() {
    constexpr double PAUSE = 0.5;
    while (true) {
        co_await seconds(PAUSE);
        std::erase_if(_changed, [](const Ref<Actor>& actor) {
            if (!actor) {
                return true;
            }
            apply_holds(*actor);
            auto& holds = actor->attached<MoveHolds>();
            drop(holds.skh, [](const Value& held) { return real(held, "until") <= now(); });
            return holds.skh.empty() && holds.sr_until <= now();
        });
    }
}

}  // namespace velkor
