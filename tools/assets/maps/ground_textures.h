// Pictures of ground that tile. Their opacity is the grain by which one grows into the other.
#pragma once

#include "assets/maps/net.h"
#include "engine/render/image.h"

namespace maps {

Image grass_texture();
Image earth_texture();

}  // namespace maps
