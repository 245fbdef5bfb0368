#include "world/skill_info.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"

#include <algorithm>

namespace velkor {

SkillInfo::SkillInfo(const Record& skill_tab, std::string_view key, int64_t its_level) {
    const Value& skill = at(skill_tab, key);
    name = text(skill, "n");
    passive = integer(skill, "r") == 1;
    group = integer(skill, "g");
    motion = keep(at(skill, "an"));
    aim = integer(skill, "tar", 1);
    realm = integer(skill, "realm");
    side = integer(skill, "side");
    range = float(real(skill, "range"));

    const List& levels = list(skill, "lv");
    if (levels.empty()) {
        return;
    }
    level = std::clamp<int64_t>(its_level, 0, int64_t(levels.size()) - 1);
    const Value& row = levels[size_t(level)];
    pause = as_real(at(row, size_t(0)), pause);
    reach = float(as_real(at(row, 1)));
    most_targets = std::max<int64_t>(1, as_integer(at(row, 2)));
    mp = as_integer(at(row, 3));
    sp = as_integer(at(row, 4));
}

double seconds_of_hold(std::string_view skill, int64_t level) {
    constexpr double UNKNOWN = 10, LEAST = 1, MOST = 36000;
    const List& life = list(at(tables().record("data/skillfx.json"), skill), "life");
    if (life.empty()) {
        return UNKNOWN;
    }
    auto index = std::min(size_t(std::max<int64_t>(0, level)), life.size() - 1);
    return std::clamp(as_real(life[index]), LEAST, MOST);
}

std::vector<double> strike_moments(const Clip& clip) {
    constexpr double SHORTEST = 0.1;
    std::vector<double> moments;
    for (const Value& part : list(tables().record("data/strikes.json"), lower_case(clip.name))) {
        moments.push_back(std::max(SHORTEST, clip.length) * std::clamp(as_real(part), 0.0, 1.0));
    }
    return moments;
}

}  // namespace velkor
