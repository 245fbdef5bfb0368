// Pictures of ground that tile. Their opacity is the grain by which one grows into the other.
#pragma once

#include "assets/maps/net.h"
#include "engine/render/image.h"

namespace maps {

Image grass_texture();
Image earth_texture();
// Those of the forest.
Image moss_texture();
Image leaf_path_texture();
// Large plates, worn, with stains.
Image concrete_texture();
// A row of four slabs.
Image slabs_texture();

}  // namespace maps
