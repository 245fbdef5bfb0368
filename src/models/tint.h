// Colours a whole model for a while: all that it shows is multiplied by one colour, and looks as before when this ends.
//
//     std::optional<Tint> cold;
//     cold.emplace(*actor.model, Color{0.55f, 0.85f, 1});
//     ...
//     cold.reset();
//
// A model that takes the place of this one has to be coloured anew (Looks::remodelled).
#pragma once

#include "engine/scene/mesh_node.h"

#include <vector>

namespace velkor {

using namespace engine;

class Tint {
public:
    Tint(const Node3D& model, Color color);
    Tint(const Tint&) = delete;
    Tint& operator=(const Tint&) = delete;
    ~Tint();

private:
    struct Surface {
        Ref<MeshNode> mesh;
        size_t number;
        MaterialPtr before, tinted;
    };
    std::vector<Surface> _surfaces;
};

}  // namespace velkor
