// How strongly a piece shines that was upgraded so many times: from 0, not at all, to 11.
#pragma once

#include <algorithm>

namespace velkor {

constexpr int glow_level(int grade) {
    if (grade <= 0) {
        return 0;
    }
    return grade < 10 ? 1 + (grade - 1) / 2 : std::min(grade - 4, 11);
}

}  // namespace velkor
