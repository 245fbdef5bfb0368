// Gives pixels that can't be seen the colour of what lies beside them. Between two pixels the card mixes their colours
// before it looks at their opacity, and what was black there would show as a dark seam around leaves and hair.
#pragma once

#include "engine/render/image.h"

namespace engine {

void spread_edge_colors(Image& image);

}  // namespace engine
