// Light on the surfaces of clothes and weapons: the glow of upgraded pieces, pictures that flow over them, and neon.
//
//     Own<Node3D> model = pc_model().build(look);
//     PieceFx::apply(*model, look);                       // before it stands in the world
//
// What shines alike shares its materials, so that a crowd stays a few drawing calls. Each mesh pulses in its own time.
#pragma once

#include "engine/render/texture.h"
#include "models/character_look.h"

#include <string>
#include <string_view>

namespace engine {
class Node3D;
}

namespace velkor {

class PieceFx {
public:
    // How many surfaces changed. The light form has no neon.
    static int apply(engine::Node3D& model, const Look& look, bool lite = false);

    // Where a picture lies that is named in tables.
    static std::string path(std::string_view name);
    // Null when there is no such picture.
    static engine::TexturePtr tex(std::string_view name, const engine::TextureOptions& options);
};

}  // namespace velkor
