// What clothes, skills and blows do to the own character's speed, to its strikes and to the waits of its skills. The
// server knows better; these numbers make the character feel right until it has spoken.
//
//     CombatRates rates(base);                                 // costs nothing, so each room has its own
//     double length = clip_length / rates.atk_spd();
//     if (std::string_view refusal = rates.ammo_msg("8,0", level); !refusal.empty()) ...
//
// Levels begin with 0; one beyond a table's last counts as the last.
#pragma once

#include "models/actor.h"
#include "world/world_base.h"

#include <map>
#include <string>
#include <string_view>

namespace velkor {

// What makes another actor slower or faster for a while. Hangs on it as `actor.attached<MoveHolds>()`.
struct MoveHolds {
    double rate = 1, rate_until = 0;  // by a blow
    struct Hold {
        std::string skill;
        int64_t level = 0;
        double until = 0;
    };
    std::map<int64_t, Hold> by_slot;  // by skills that hold on it
};

class CombatRates {
public:
    explicit CombatRates(const WorldBase& base) : _base(base) {}

    // ---- blows: states like being dazed or frozen that the own character suffers. They outlive a change of the map.
    enum Blow { DAZED = 1, STUNNED, STONE, FROZEN = 5 };
    struct Suffered {
        double v1 = 0, v2 = 0, until = 0;  // v1 changes the speed, v2 the waits of skills
    };
    static inline std::map<int64_t, Suffered> my_blow;
    // The first five exclude each other.
    static void set_my_blow(int64_t blow, double v1, double v2, double seconds);

    // ---- speed: 1 is as usual
    static double state_rate();
    // Of strikes, from 0.2 to 4. `extra` is what else hastens them.
    double atk_spd(double extra = 0) const;
    struct MoveLimits {
        double sum = 0;  // to be added
        double floor = -1, ceiling = 1000;
    };
    MoveLimits own_move() const;
    // 0 when it can't move.
    static double actor_rate(Actor& actor);

    // ---- skills
    // How many times as long the own character waits for a skill; it may be different each time.
    double state_delay() const;
    // The part of its wait that a skill of that group is spared: 0.2 for a fifth.
    double delay_dec(int64_t group) const;
    // Why a skill can't be used without arrows, charms or bullets in the left hand; empty when it can.
    std::string_view ammo_msg(std::string_view skill, int64_t level) const;
    // In degrees, 0 for all around.
    static int64_t fan_angle(std::string_view skill, int64_t level);
    // How far the own body reaches.
    static float body();

private:
    const WorldBase& _base;
};

}  // namespace velkor
