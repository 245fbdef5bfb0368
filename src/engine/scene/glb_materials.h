// Materials of model files.
#pragma once

#include "engine/base/value.h"
#include "engine/scene/model_parts.h"

namespace engine {

// As our writer puts them down: without loss.
ModelMaterial read_own_material(const Value& material);
Value own_material_json(const ModelMaterial& material);

// As any program may have written them: what comes closest.
ModelMaterial read_standard_material(const Value& gltf, const Value& material);

}  // namespace engine
