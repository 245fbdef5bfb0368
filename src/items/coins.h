// Sums of money have one colour in every theme, unlike `UiKit::GOLD`, which is what the theme makes of it.
#pragma once

#include "engine/base/math.h"

namespace velkor {

using namespace engine;

inline constexpr Color COINS = "#f0c850"_color;

}  // namespace velkor
