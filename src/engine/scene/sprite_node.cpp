#include "engine/scene/sprite_node.h"

#include "engine/scene/sprite_material.h"

namespace engine {

void SpriteNode::set_picture(Picture picture) {
    _picture = std::move(picture);
    change_material();
}

void SpriteNode::set_texel_size(float size) {
    _texel_size = size;
    _width = 0;
    need_place();
}

void SpriteNode::set_width(float width) {
    _width = width;
    need_place();
}

void SpriteNode::set_offset(Vec2 texels) {
    _offset = texels;
    need_place();
}

void SpriteNode::set_color(Color color) {
    _color = color;
    need_place();
}

void SpriteNode::set_on_top(bool on) {
    _on_top = on;
    change_material();
}

void SpriteNode::set_priority(int priority) {
    _priority = priority;
    change_material();
}

void SpriteNode::change_material() {
    if (_thing) {
        _thing.set_material(sprite_material(_picture.texture, _on_top, _priority));
        need_place();
    }
}

void SpriteNode::appear(const SpacePtr& space) {
    _thing = Sprites(space, sprite_material(_picture.texture, _on_top, _priority));
}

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
    float texel = (_width > 0 ? _width / size.x : _texel_size) * length(global().y);
    Rect region = _picture.region;
    Sprite sprite{.place = global().origin, .size = size * texel, .offset = _offset * texel, .color = _color};
    if (region.w > 0) {
        sprite.uv = {region.x / sheet.x, region.y / sheet.y, region.w / sheet.x, region.h / sheet.y};
    }
    sprites.push_back(sprite);
}

Own<Node> SpriteNode::copy_self() const {
    auto copy = make<SpriteNode>(_picture);
    copy->copy_look(*this);
    copy->_texel_size = _texel_size;
    copy->_width = _width;
    copy->_offset = _offset;
    copy->_color = _color;
    copy->_priority = _priority;
    copy->_on_top = _on_top;
    return copy;
}

}  // namespace engine
