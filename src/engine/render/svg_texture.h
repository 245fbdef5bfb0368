// Drawings in SVG as textures, made in the background.
//
//     Picture bell = {svg_texture("<svg ...", 48, 48)};      // clear until it is drawn
#pragma once

#include "engine/render/texture.h"

#include <string>

namespace engine {

// So many pixels large. What can't be drawn stays clear.
TexturePtr svg_texture(std::string svg, int width, int height);

}  // namespace engine
