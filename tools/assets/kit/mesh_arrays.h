// Shapes as the engine reads them.
#pragma once

#include "assets/kit/shape.h"

#include <functional>

namespace assets {

struct MeshArraysOptions {
    // Where a corner's colour lies in the picture; its own uv by default.
    std::function<Vec2(const Face&, int corner)> uv = {};
    bool weights = false;
};

MeshArrays mesh_arrays(const Shape& shape, const MeshArraysOptions& options = {});

}  // namespace assets
