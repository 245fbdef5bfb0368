// Shapes of model files.
#pragma once

#include "engine/render/mesh.h"
#include "engine/scene/glb_accessors.h"

#include <optional>

namespace engine {

// `own`: written by us, so that the vertices may be taken as they lie there. None for what can't be shown.
std::optional<Surface> read_surface(const Value& primitive, bool own, GlbAccessors& numbers);

}  // namespace engine
