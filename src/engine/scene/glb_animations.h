// Clips of model files.
#pragma once

#include "engine/scene/clip.h"
#include "engine/scene/glb_nodes.h"

#include <vector>

namespace engine {

// One for each animation in the file. The tracks of foreign files get their paths from where the nodes are now.
std::vector<ClipPtr> read_clips(const Value& json, const GlbNodes& nodes, GlbAccessors& numbers);

}  // namespace engine
