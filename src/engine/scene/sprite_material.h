// Materials for flat pictures in the world. Those of equal pictures are shared, so that they are drawn together.
#pragma once

#include "engine/render/material.h"

namespace engine {

// `on_top`: over everything that was drawn before.
MaterialPtr sprite_material(const TexturePtr& texture, bool on_top, int priority);

}  // namespace engine
