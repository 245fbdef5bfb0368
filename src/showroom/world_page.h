// A small 3D world: sky and fog, a wood drawn in one go, people with names, rain, glowing and darkening effects.
#pragma once

#include "engine/scene/node3d.h"

namespace showroom {

// Hang it in anywhere; it shows in the main view.
engine::Own<engine::Node3D> make_world();

}  // namespace showroom
