// How hard an achievement was, and how its title looks.
#pragma once

#include "engine/base/math.h"

#include <algorithm>
#include <array>
#include <string_view>

namespace velkor {

struct Grade {
    std::string_view name;
    engine::Color color;        // of its name
    engine::Color title_color;  // of titles that it gives
};

using namespace engine;

constexpr std::array<Grade, 3> GRADES = {{
    {"ง่าย", "#8fa2c6"_color, "#ffffff"_color},
    {"ปกติ", "#7ef0a8"_color, "#22b14c"_color},
    {"ยาก", "#ffb347"_color, "#3571fd"_color},
}};

constexpr const Grade& grade(int64_t number) {
    return GRADES[size_t(std::clamp<int64_t>(number, 0, int64_t(GRADES.size()) - 1))];
}

}  // namespace velkor
