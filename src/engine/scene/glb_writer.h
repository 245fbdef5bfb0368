// Writes model files, for tools. Reading them gives the same parts again.
#pragma once

#include "engine/scene/model_parts.h"

#include <string>

namespace engine {

std::string write_glb(const ModelParts& parts);

}  // namespace engine
