// Trees and grass for those who are far away: they consist of many small sprigs, and there every second one is enough,
// when it is larger.
#pragma once

#include "engine/scene/model_parts.h"

namespace packaging {

using namespace engine;

// Gives the props of a map, see import_map, their coarse triangles.
void thin_plants(ModelParts& map);

}  // namespace packaging
