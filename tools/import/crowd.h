// What figures look like in a crowd, see engine/render/crowd.h.
#pragma once

#include "engine/render/crowd.h"
#include "engine/scene/model_parts.h"

namespace packaging {

using namespace engine;

// Gives each surface that bones move one for the crowd. Nothing in it is off by more than `error`.
void add_crowd_shapes(ModelParts& figure, float error);

}  // namespace packaging
