// The last step for all models: data as the graphics card wants it.
#pragma once

#include "engine/render/astc.h"
#include "engine/scene/model_parts.h"

#include <string>

namespace packaging {

using namespace engine;

// Equal vertices become one, and all of them come in the order in which they are drawn.
void optimize_meshes(ModelParts& parts);

// Leaves out corners as long as no surface moves by more than `error`.
void simplify_meshes(ModelParts& parts, float error);
// The same for those who are far away, beside the whole mesh. With `locked` borders clothes still meet.
void add_coarse_meshes(ModelParts& parts, float error, bool locked);

void drop_unused_pictures(ModelParts& parts);

// How a picture is best compressed, from the ways in which materials use it.
AstcOptions packing_of(const ModelParts& parts, int picture);
// Gives the same bytes back for tiny pictures and for what is none. Slow.
std::string compressed(const std::string& bytes, AstcOptions options);

}  // namespace packaging
