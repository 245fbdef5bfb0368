#include "world/combat.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "service/net.h"

#include <utility>

namespace velkor {

Combat::Combat(WorldBase& base, const Rooms& rooms)
    : _base(base),
      _skills(rooms.skills),
      _drops(rooms.drops),
      _movement(rooms.movement),
      _targeting(rooms.targeting),
      _actors(rooms.actors) {
    for (Event<>* end : {&_movement.steered, &_movement.blocked}) {
        end->connect(base.life, [this] { _targeting.auto_attack = false; });
    }
}

// ---- whom

void Combat::start_attack() {
    Actor* target = _targeting.target.get();
    if (!target || target->dead || !_targeting.may_attack(*target)) {
        return;
    }
    atk_forced = target->kind == Actor::PC && _targeting.pk_on;
    _targeting.stands_since = 0;
    // Who presses again and again strikes no faster.
    bool goes_on = std::exchange(_targeting.auto_attack, true) && _attacked == target;
    if (!goes_on) {
        _attacked = target;
        _next_swing = 0;
        _way_from = -1e9;
    }
    if (_skills.sk_walk().empty()) {
        chase(*target, atk_range(*target));  // and nowhere else
    }
}

void Combat::target_nearest() {
    constexpr float IN_SIGHT = 300;
    if (!_actors.player) {
        return;
    }
    Actor* chosen = _targeting.duel_tar == -1 ? nullptr : _actors.pcs.find(_targeting.duel_tar);
    if (!chosen || chosen->dead) {
        chosen = _targeting.nearest_mob(IN_SIGHT);
        float nearest = chosen ? _targeting.far_as_target(*chosen) : IN_SIGHT;
        for (Actor* pc : _actors.pcs.all()) {
            float far = _targeting.far_as_target(*pc);
            if (far < nearest && !pc->dead && pc->in_sight() && _targeting.foe_pc(*pc)) {
                nearest = far;
                chosen = pc;
            }
        }
    }
    if (chosen) {
        _targeting.set_target(chosen);
        start_attack();
    }
}

float Combat::atk_range(const Actor& target) const {
    constexpr float BARE_HAND = 2, OWN_BODY = 4, PLAYERS_BODY = 4, TOLERANCE = 4;
    const Value& weapons = at(_base.tables.combat, "wr");
    Worn worn = Worn::from(at(_base.me, "puton"));
    float reach = BARE_HAND;
    for (Slot hand : {Slot::LEFT_HAND, Slot::RIGHT_HAND}) {
        reach = float(real(weapons, worn[hand].key(), reach));
    }
    return (target.kind == Actor::PC ? PLAYERS_BODY : target.body_r) + OWN_BODY + reach + TOLERANCE;
}

// ---- the fight

void Combat::tick() {
    constexpr double PATIENCE = 10;
    if (!_targeting.auto_attack) {
        return;
    }
    if (!may_go_on()) {
        _targeting.auto_attack = false;
        return;
    }
    if (_drops.fetching() || !_skills.sk_walk().empty()) {
        return;  // the player wished for that meanwhile, and then it goes on
    }
    const Actor& target = *_targeting.target;
    float reach = atk_range(target);
    bool stands = _targeting.stands_since > 0;
    if (flat(_actors.player->position(), target.position()) > reach) {
        if (!stands) {
            chase(target, reach);
        } else if (now() > _targeting.stands_since + PATIENCE) {
            _targeting.auto_attack = false;
        }
        return;
    }
    _targeting.stands_since = stands ? now() : 0;
    if (_skills.holds_strikes() || now() < _next_swing) {
        return;  // meanwhile it goes as near as it wanted: who stops at the edge has to follow at once again
    }
    if (!_movement.path().empty()) {
        _movement.stop_here();
    }
    swing(target);
}

bool Combat::may_go_on() const {
    const Actor* target = _targeting.target.get();
    if (!target || target->dead) {
        return false;
    }
    bool forced = _targeting.pk_on || (atk_forced && _attacked == target);
    return target->kind != Actor::PC || _targeting.foe_pc_f(*target, forced);
}

void Combat::chase(const Actor& target, float reach) {
    constexpr double PAUSE = 0.25;
    constexpr float MOVED = 8, CLOSER = 3, CLOSEST = 2;
    bool has_way = _movement.fate_of(_way) == Movement::WALKS && distance(target.position(), _chased_to) <= MOVED;
    if (has_way || now() - _way_from < PAUSE) {
        return;
    }
    if (!_movement.may_leave()) {
        _targeting.auto_attack = false;
        return;
    }
    _way_from = now();
    _chased_to = target.position();
    bool in_reach = flat(_actors.player->position(), target.position()) <= reach;
    _way = _movement.walk_near(target.position(), in_reach ? reach : std::max(CLOSEST, reach - CLOSER));
}

void Combat::swing(const Actor& target) {
    constexpr int STRIKES = 3;
    constexpr double SHORTEST = 0.25, LONGEST = 3, BREATH = 0.04, ONE_PICTURE = 0.2;
    Actor& player = *_actors.player;
    player.face(target.position());

    _combo = _combo % STRIKES + 1;
    std::string clip = format("att0%d", _combo);
    if (!player.ap || !player.ap->has(clip)) {
        _combo = 1;
        clip = "att01";
    }
    player.atk_rate = _rates.atk_spd();
    double length = player.anim_len(clip) / player.atk_rate;
    player.play_once(clip);
    player.attack_until = now() + length;
    _base.wfx.anim_fx(player, clip);

    net().send({{"c", "attack"}, {"crow", int64_t(target.kind)}, {"id", target.id}, {"sel", _combo - 1}});
    // A picture that came late costs no blow: what it was late by isn't waited for again.
    double late = now() - _next_swing;
    length = std::clamp(length - (late < ONE_PICTURE ? late : 0), SHORTEST, LONGEST);
    _next_swing = now() + length + BREATH;
}

}  // namespace velkor
