// Looks that maps have besides their own family: water, light that hangs in the air, and lights that fly.
#include "engine/render/shader.h"

namespace velkor {
namespace {

const engine::ShaderFamily water_family("water",
#include "models/water.glsl"
);
const engine::ShaderFamily mist_family("mist",
#include "models/mist.glsl"
);
const engine::ShaderFamily fireflies_family("fireflies",
#include "models/fireflies.glsl"
);

}  // namespace
}  // namespace velkor
