// What holds on a character for a while and changes how it walks, strikes and rests, beside its clothes and the skills
// on it. Who hears of such a thing writes it down here; `Movement`, `Combat` and `Skills` ask by themselves.
//
//     base.host.conditions().suffer(Conditions::FROZEN, -0.5, 0, 4);        // the own character, at half its speed
//     movement.bonus.qspeed = 0.3;                                          // and what a surprise or a boost gives it
//     movement.bonus.qspeed_until = now() + 20;
//     movement.update_speed();                                              // at once, and not within half a second
//     other.attached<MoveHolds>().sr = 0;                                   // somebody else; see combat_rates.h
#pragma once

#include "engine/base/time.h"
#include "engine/base/value.h"

#include <cstdint>
#include <map>

namespace velkor {

using namespace engine;

// The blows that the own character suffers. They outlive the map.
class Conditions {
public:
    // Their numbers in messages. One of the first five ends all others.
    enum Blow { DAZED = 1, STUNNED, STONE, BURNING, FROZEN, RAGING, POISONED, CURSED, WEARY };

    // What the two values mean is a matter of the blow: mostly the first is added to the speed of feet and strikes. A
    // second stun doesn't shorten the first.
    void suffer(int64_t blow, double v1, double v2, double seconds);
    void cure() { _blows.clear(); }

    // When a blow is over; 0 for one that it doesn't suffer.
    double until(int64_t blow) const;
    // Whether it can do nothing at all, and until when: 0 when it can.
    bool stunned() const { return stunned_until() > 0; }
    double stunned_until() const { return until(STUNNED); }
    // 1 is as usual, 0 for who is stunned.
    double state_rate() const;
    // To be added to the waits of skills, which are 1 as usual.
    double more_delay() const;

private:
    struct Suffered {
        double v1, v2, until;
    };
    const Suffered* running(int64_t blow) const;

    std::map<int64_t, Suffered> _blows;
};

// What the own character has won for a while on this map.
struct Bonus {
    int64_t qkind = 0;  // of the box with a surprise that holds
    double qspeed = 0, qspeed_until = 0;
    double qatk = 0, qatk_until = 0;
    double boost_until = 0;  // its vehicle is faster by half

    // To be added to the rates of feet and strikes.
    double move_rate(bool riding) const;
    double strike_rate(bool riding) const { return !riding && now() < qatk_until ? qatk : 0; }
    double vehicle_factor(bool riding) const { return riding && now() < boost_until ? 1.5 : 1; }
};

// What slows or hastens somebody else. On him: `actor.attached<MoveHolds>()`.
struct MoveHolds {
    double sr = 1, sr_until = 0;  // his rate under a blow, 0 for who is stunned
    List skh;                     // the skills on him, as in `OwnCharacter::buffs`: "slot", "key", "lv" and "until"
};

}  // namespace velkor
