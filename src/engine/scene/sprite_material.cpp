#include "engine/scene/sprite_material.h"

#include <map>
#include <tuple>

namespace engine {

MaterialPtr sprite_material(const TexturePtr& texture, bool on_top, int priority) {
    static std::map<std::tuple<const Texture*, bool, int>, std::weak_ptr<Material>> known;
    std::weak_ptr<Material>& place = known[{texture.get(), on_top, priority}];
    MaterialPtr material = place.lock();
    if (!material || material->base_texture != texture) {
        std::erase_if(known, [](const auto& entry) { return entry.second.expired(); });
        material = std::make_shared<Material>();
        material->base_texture = texture;
        material->transparency = Transparency::BLEND;
        material->depth_test = !on_top;
        material->priority = priority;
        material->vertex_colors = true;
        material->lit = false;
        known[{texture.get(), on_top, priority}] = material;
    }
    return material;
}

}  // namespace engine
