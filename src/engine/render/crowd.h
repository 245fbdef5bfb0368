// Figures look simpler in a crowd: they have few triangles, with their colours in the corners, and all of them together
// are a single drawing call, whatever they wear.
//
//     crowd_rules().triangles = 149000;                    // for weak cards
//     crowd_rules().wanted = {hero, wolf};                 // in each frame
//
// What a mesh looks like there is a surface in CROWD_FORMAT, beside its others and with their material, of which it
// takes the colour. A mesh without one never joins the crowd, and neither does what shows more than plain colours.
#pragma once

#include "engine/base/math.h"
#include "engine/render/mesh.h"

#include <limits>
#include <vector>

namespace engine {

constexpr VertexFormat CROWD_FORMAT{VertexFormat::COLOR | VertexFormat::SKIN};

// Who joins it: the farthest, until a picture costs no more than this.
struct CrowdRules {
    int triangles = std::numeric_limits<int>::max();
    int draw_calls = std::numeric_limits<int>::max();
    std::vector<Vec3> wanted;  // where those stand who never do
};
CrowdRules& crowd_rules();

}  // namespace engine
