#include "items/upgrade.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

int64_t by_share(int64_t base, int grades, const UpgradeRule& rule) {
    return int64_t(std::floor(double(base) * rule.rate * grades / 100)) + 4 * rule.step;
}

int64_t scaled_down(int64_t value, double factor) { return int64_t(std::floor(double(value) * factor)); }

}  // namespace

int64_t grade_add(int64_t base, int grade, const UpgradeRule& rule) {
    grade = std::max(grade, 0);
    if (grade <= 4) {
        return rule.step * grade;
    }
    if (grade <= 9) {
        return std::max<int64_t>(by_share(base, grade - 4, rule), rule.step * grade);
    }
    double leap = rule.top[size_t(std::min(grade - 10, 5))];
    return std::max(scaled_down(by_share(base, 5, rule), leap), scaled_down(9 * rule.step, leap));
}

}  // namespace velkor
