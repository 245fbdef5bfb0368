// What becomes of the model of a map: few large meshes in place of many small ones, and repeated things drawn in one
// go.
//
//     ModelParts map = import_map(source);
//     print(map.nodes[0].tags["vk_stats"]);              // {"in_nodes": 812, "merged": 41, "mm": 12, "mm_inst": 390}
//
// - A mesh that stands in ten places or more becomes a prop with as many copies, in cells of 1200 units.
// - Everything else is joined with what has the same material: small things in cells of 400 units, big ones all
//   together, and ground too large and dense for that is cut into tiles of 600 units.
// - Materials get the game's map shader (src/models/map.glsl): colour, texture and tint, a picture of light in place of
//   an occlusion texture on the second texture places, and light of their own (emission). What was transparent has
//   holes instead. Materials with a shader family of the game's own stay as they are.
//
// The first node carries the counts as the tag "vk_stats". For the other tags see models/map_tags.h.
#pragma once

#include "engine/scene/model_parts.h"

namespace packaging {

using namespace engine;

ModelParts import_map(const ModelParts& source);

}  // namespace packaging
