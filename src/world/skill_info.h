// What the table says about a skill, at the level at which it is used.
//
//     SkillInfo skill(tables.skill_tab, "1,3", level);
//     if (skill.passive) ...
#pragma once

#include "engine/base/value.h"
#include "engine/scene/clip.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor {

using namespace engine;

struct SkillInfo {
    // A level beyond the last counts as the last.
    SkillInfo(const Record& skill_tab, std::string_view key, int64_t its_level);

    std::string name;
    bool passive = false;
    int64_t group = 0;
    Value motion;  // of the cast: two numbers

    // The numbers are those of the table.
    enum Aim { SELF, ONE, LINE, PLACE };
    enum Realm { SINGLE, PARTY, AROUND, FAN };
    int64_t aim = SELF;
    int64_t realm = SINGLE;
    int64_t side = 0;
    bool hostile() const { return side == 1; }
    float range = 0;  // from where it can be cast

    // ---- of the level
    int64_t level = 0;
    double pause = 1;  // until it can be used again
    float reach = 0;   // how far around its target it works
    int64_t most_targets = 1;
    int64_t mp = 0, sp = 0;  // what it costs
};

// How long the effect of a skill holds on somebody, in seconds.
double seconds_of_hold(std::string_view skill, int64_t level);

// Seconds from the beginning of a cast to each of its strikes; none when the table doesn't know the clip.
std::vector<double> strike_moments(const Clip& clip);

}  // namespace velkor
