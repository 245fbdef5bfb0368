// What upgrading adds to the attack or the defence of a piece: steadily up to +4, by a share of its own value up to +9,
// and by leaps from +10.
#pragma once

#include <array>
#include <cstdint>

namespace velkor {

struct UpgradeRule {
    int step;
    int rate;                   // percent of the base value for each grade above 4
    std::array<double, 6> top;  // factors for +10 to +15
};

constexpr UpgradeRule ATTACK_UPGRADE{4, 13, {1.2, 1.4, 1.9, 2.1, 2.3, 2.5}};
constexpr UpgradeRule DEFENCE_UPGRADE{3, 17, {1.2, 1.4, 1.95, 2.2, 2.5, 2.8}};

int64_t grade_add(int64_t base, int grade, const UpgradeRule& rule);

}  // namespace velkor
