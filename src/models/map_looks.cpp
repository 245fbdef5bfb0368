// Looks that maps have besides their own family: water, and light that hangs in the air.
#include "engine/render/shader.h"

namespace velkor {
namespace {

const engine::ShaderFamily water_family("water",
#include "models/water.glsl"
);
const engine::ShaderFamily mist_family("mist",
#include "models/mist.glsl"
);

}  // namespace
}  // namespace velkor
