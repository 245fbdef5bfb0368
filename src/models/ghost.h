// Draws a figure as a ghost: one sees the land through it, but not its own far side.
//
//     fade(actor, 0.4f);                        // again when it has got new parts
//     fade(actor, 1);                           // and everything is as it was before
#pragma once

#include "engine/scene/node3d.h"

namespace velkor {

using namespace engine;

void fade(const Node3D& figure, float opacity);

}  // namespace velkor
