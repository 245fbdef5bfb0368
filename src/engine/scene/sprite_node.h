// A flat picture in the world that turns towards whoever looks at it, such as a mark over a head.
//
//     SpriteNode& mark = actor.add<SpriteNode>(Picture{load_texture("ui/mark.webp")});
//     mark.set_texel_size(0.32f);
//     mark.set_offset({0, 20});
#pragma once

#include "engine/scene/visual_node.h"

namespace engine {

class SpriteNode : public VisualNode {
public:
    explicit SpriteNode(Picture picture = {}) : _picture(std::move(picture)) {}

    void set_picture(Picture picture);
    const Picture& picture() const { return _picture; }
    // How large a texel is in the world.
    void set_texel_size(float size);
    float texel_size() const { return _texel_size; }
    // So that the whole picture is this wide.
    void set_width(float width);
    // Of the middle, in texels, across and up as the viewer sees it.
    void set_offset(Vec2 texels);
    Vec2 offset() const { return _offset; }
    void set_color(Color color);
    Color color() const { return _color; }
    // Drawn over everything that was drawn before it.
    void set_on_top(bool on);
    bool on_top() const { return _on_top; }
    void set_priority(int priority);

    Own<Node> copy_self() const override;

protected:
    void appear(const SpacePtr& space) override;
    void vanish() override { _thing = {}; }
    Visible* thing() override { return _thing ? &_thing : nullptr; }
    void put_in_place() override;

private:
    void change_material();

    Picture _picture;
    float _texel_size = 0.01f;
    float _width = 0;
    Vec2 _offset;
    Color _color;
    int _priority = 1;
    bool _on_top = false;
    Sprites _thing;
};

}  // namespace engine
