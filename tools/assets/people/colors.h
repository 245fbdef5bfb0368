// The colours of the valley, as far as people wear them.
#pragma once

#include "assets/kit/shape.h"

#include <array>

namespace assets {

namespace color {
const Color SKIN = "#f4cba3"_color;
const Color CHEEK = "#f0987d"_color;
const Color INK = "#3b2a30"_color;  // never black
const Color CLOTH = "#fbf3e2"_color;

const Color BRICK = "#bb4a3b"_color;
const Color INDIGO = "#3f5182"_color;
const Color TEAL = "#2f928b"_color;
const Color OCHRE = "#dfa63d"_color;
const Color PLUM = "#814c78"_color;
const Color GREEN = "#6c9148"_color;
const Color LAVENDER = "#a890cc"_color;
const Color ORANGE = "#e78d54"_color;
const Color STRAW = "#d3bd6b"_color;
const Color WOOD = "#a87549"_color;
const Color DARK_WOOD = "#6d4831"_color;
const Color BRASS = "#e5b655"_color;
const Color SILVER = "#c9cfd4"_color;
const Color GLOW = "#ffc861"_color;
}  // namespace color

// Cloth of a colour: from its shade to its light side.
Paint cloth(Color color);

// Clothes are made once and dyed afterwards: faces with these paints get the colours of a set.
using Dyes = std::array<Color, 3>;
Paint dye(int number);
void give_colors(Shape& shape, const Dyes& dyes);

// Where in their gradients all points lie: brighter above than below.
void shade(Shape& shape);

}  // namespace assets
