// Materials of the family "water", which maps use for their rivers and lakes.
#include "engine/render/shader.h"

namespace velkor {
namespace {

const engine::ShaderFamily water_family("water",
#include "models/water.glsl"
);

}  // namespace
}  // namespace velkor
