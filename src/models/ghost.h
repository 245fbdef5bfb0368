// Draws a figure as a ghost: one sees the land through it, but not its own far side.
//
//     fade(actor, 0.4f);                        // again when it has got new parts
//     fade(actor, 1);                           // and everything is as it was before
#pragma once

#include "engine/scene/mesh_node.h"

namespace velkor {

using namespace engine;

void fade(const Node3D& figure, float opacity);
// Puts another material in the place of this one, also under a ghost, which then looks like the new one. Nothing
// happens where the surface has a third by now.
void exchange_material(MeshNode& mesh, size_t surface, const MaterialPtr& from, const MaterialPtr& to);

}  // namespace velkor
