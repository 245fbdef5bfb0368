// One line of what is said about an item or a skill. An empty text is a line drawn between two groups.
#pragma once

#include "engine/base/math.h"

#include <string>

namespace velkor {

struct TipLine {
    std::string text;
    engine::Color color;

    bool operator==(const TipLine&) const = default;
};

}  // namespace velkor
