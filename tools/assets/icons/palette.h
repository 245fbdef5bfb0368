// The colours of the valley.
#pragma once

#include "engine/base/math.h"

namespace assets {

using engine::operator""_color;

// These constants are shared by the drawing files, so a change here recolours all icons that use
// one. RED, for instance, is at once the caps of a lantern, the pin of a place and the seal of a
// letter.
constexpr engine::Color PAPER = "#fbf3e2"_color, CREAM = "#f4e6c9"_color, STRAW = "#d9c06c"_color;
constexpr engine::Color WOOD = "#b8814f"_color, DARK_WOOD = "#7d5238"_color, INK = "#3b2a30"_color;
constexpr engine::Color LEAF = "#84b356"_color, DEEP_LEAF = "#4f8a50"_color, BLOSSOM = "#f07a4e"_color;
constexpr engine::Color RED = "#cc5141"_color, ORANGE = "#ec9150"_color, BRASS = "#e6b04a"_color;
constexpr engine::Color LANTERN = "#ffc861"_color, GLOW = "#fff0c6"_color;
constexpr engine::Color TEAL = "#3aa399"_color, INDIGO = "#4c62a0"_color, PLUM = "#8a5283"_color;
constexpr engine::Color SILVER = "#c3cbd3"_color;

}  // namespace assets
