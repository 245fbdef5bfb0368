#include "engine/scene/sprite_node.h"

#include <map>

namespace engine {
namespace {

// Equal pictures share theirs, so that they are drawn together.
MaterialPtr sprite_material(const TexturePtr& texture) {
    static std::map<const Texture*, std::weak_ptr<Material>> known;
    MaterialPtr material = known[texture.get()].lock();
    if (!material || material->base_texture != texture) {
        std::erase_if(known, [](const auto& entry) { return entry.second.expired(); });
        material = std::make_shared<Material>();
        material->base_texture = texture;
        material->transparency = Transparency::BLEND;
        material->priority = 1;
        material->vertex_colors = true;
        material->lit = false;
        known[texture.get()] = material;
    }
    return material;
}

}  // namespace

void SpriteNode::set_width(float width) {
    _width = width;
    need_place();
}

void SpriteNode::appear(const SpacePtr& space) { _thing = Sprites(space, sprite_material(_picture.texture)); }

void SpriteNode::put_in_place() {
    std::vector<Sprite>& sprites = _thing.sprites();
    sprites.clear();
    if (!_picture) {
        return;
    }
    Vec2 size = _picture.size(), sheet = _picture.texture->size();
    if (size.x <= 0 || sheet.x <= 0) {
        if (!_picture.texture->failed()) {
            need_place();  // its size isn't known yet
        }
        return;
    }
    Rect region = _picture.region;
    Sprite sprite{.place = global().origin, .size = size * (_width / size.x * length(global().y))};
    if (region.w > 0) {
        sprite.uv = {region.x / sheet.x, region.y / sheet.y, region.w / sheet.x, region.h / sheet.y};
    }
    sprites.push_back(sprite);
}

Own<Node> SpriteNode::copy_self() const {
    auto copy = make<SpriteNode>(_picture);
    copy->copy_look(*this);
    copy->_width = _width;
    return copy;
}

}  // namespace engine
