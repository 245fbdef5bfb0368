/*
 * Runs a creature that goes once its owner is gone or in another area. Each tick checks the owner
 * first, lets a shared pause run down, and then chooses between fighting and following, both of
 * which set the pause anew. What happens goes out as byte records with fields at fixed offsets,
 * wrapped by relayed.
 */
#include "gateway/world/summon.h"

#include "gateway/world/area.h"
#include "gateway/world/relay.h"

namespace gateway {
namespace {

constexpr float ABREAST = 16;  // units from its owner

}  // namespace

Summon::Summon(Hero& whose, const Value& type)
    : Creature(SUMMON, new_number(), whose.place + Vec3{ABREAST, 0, 0}), _owner(&whose), _type(type) {
    hp = full_hp = whose.full_hp;
}

Strength Summon::strength() const { return monster_strength(_owner ? _owner->level() : 1); }

double Summon::speed() const { return real(creature_kind(_type), runs() ? "rv" : "wv", 30); }

// ---- what others see

std::vector<Value> Summon::look() const {
    ByteRecord packet(176);
    packet.u32(12, number)
        .u16(16, uint32_t(as_integer(at(_type, size_t(0)))))
        .u16(18, uint32_t(as_integer(at(_type, 1))))
        .u32(32, _owner ? _owner->number : 0)
        .u32(116, walks())
        .u32(124, hp);
    packet.place(84, place);
    packet.place(96, normalized(next_corner() - place));
    packet.place(140, next_corner());
    return {relayed("NET_MSG_GCTRL_DROP_SUMMON", packet)};
}

void Summon::tell_way() {
    ByteRecord packet(64);
    packet.u32(8, number).f32(56, float(speed()));
    packet.place(32, place);
    packet.place(44, next_corner());
    tell(relayed("NET_MSG_GCTRL_SUMMON_GOTO", packet));
}

void Summon::tell_hp() {
    tell(relayed("NET_MSG_GCTRL_SUMMON_UPDATE_STATE", ByteRecord(20).u32(8, number).u32(16, hp)));
}

void Summon::tell_blow(const Creature& target, const Blow& blow) {
    if (blow.damage <= 0) {
        return tell(relayed("NET_MSG_GCTRL_SUMMON_ATTACK_AVOID",
                            ByteRecord(20).u32(8, number).u32(12, int(target.kind)).u32(16, target.number)));
    }
    tell(relayed("NET_MSG_GCTRL_SUMMON_ATTACK_DAMAGE", ByteRecord(28)
                                                           .u32(8, number)
                                                           .u32(12, int(target.kind))
                                                           .u32(16, target.number)
                                                           .u32(20, blow.damage)
                                                           .u32(24, blow.flag)));
}

// ---- what it does

void Summon::tick(double seconds) {
    // Comes first because follow and fight use the owner without asking again whether there is
    // one.
    if (!_owner || _owner->gone || _owner->area != area) {
        return vanish();
    }
    // Called before the pause is looked at, so what the base does each tick goes on between blows.
    Creature::tick(seconds);
    _pause -= seconds;
    if (_pause > 0) {
        return;
    }
    Creature* foe = _owner->struck_last.get();
    bool wants = foe && foe->alive() && foe->area == area && _owner->alive() && _owner->may_hit(*foe);
    wants ? fight(*foe) : follow();
}

void Summon::follow() {
    constexpr float LEASH = 34, LOST = 250;
    _pause = 0.4;
    float away = ground_distance(place, _owner->place);
    // Owner at x 0, summon at x 100: it walks to x 16, on the side it comes from. Up to 34 it gets
    // no new way, so small steps of the owner do not stir it; past 250 it jumps.
    if (away > LOST) {
        place = _owner->place;
        tell_way();
    } else if (away > LEASH) {
        walk_to(_owner->place + normalized(place - _owner->place) * ABREAST, true);
    }
}

void Summon::fight(Creature& foe) {
    constexpr double FALLS_AT = 0.4, PAUSE = 1.6, WEAKER = 0.5;
    float reach = radius() + foe.radius() + 4;
    if (ground_distance(place, foe.place) > reach) {
        _pause = 0.4;
        // Aims 2 units inside the reach, so that arriving is enough to strike: with radii of 5 and
        // 5 the reach is 14 and the walk ends 12 away.
        walk_to(foe.place + normalized(place - foe.place) * (reach - 2), true);
        return;
    }
    stop();
    _pause = PAUSE;
    // Told before the blow is struck; the last field goes 0, 1, 0, 1 from swing to swing.
    tell(relayed("NET_MSG_GCTRL_SUMMON_ATTACK",
                 ByteRecord(36).u32(8, number).u32(12, int(foe.kind)).u32(16, foe.number).u32(32, _swing++ % 2)));
    strike(foe, WEAKER, FALLS_AT);
}

}  // namespace gateway
