// What the import of maps (tools/import) leaves on their nodes and materials for the graphics tiers (gfx.h).
#pragma once

#include <string_view>

namespace velkor {

// The family of all materials of a map, and the features that the import gives them.
constexpr std::string_view MAP_FAMILY = "map";
constexpr std::string_view TEXTURED = "TEXTURED";  // `tex`, else only `tint`
constexpr std::string_view LIGHTMAP = "LIGHTMAP";  // `lm`, read by the second texture places, times `lm_level`
constexpr std::string_view PATHS = "PATHS";        // a second texture, `paths`, where the lightmap is opaque

// Lightmaps hold up to this much light, so that sunny places may be brighter than their texture.
constexpr float LM_LEVEL = 4.59f;

// Tag on the meshes that a big surface was cut into: one of MapTile.
constexpr std::string_view TILE_TAG = "vk_k";
enum MapTile { PLANT_TILE = 0, OTHER_TILE = 1, LIGHTMAPPED_TILE = 2 };

// Tag on a material whose props are small and there by the thousand, such as grass: they are seen only from nearby.
constexpr std::string_view NEAR_TAG = "vk_near";

// Tag on a mesh that is one whole house: it stays a mesh of its own, because its upper half is lifted off when it
// stands in the way (Gfx::lift_off).
constexpr std::string_view HOUSE_TAG = "vk_house";

}  // namespace velkor
