// A flat picture in the world that turns towards whoever looks at it, such as a mark over a head.
//
//     SpriteNode& mark = actor.add<SpriteNode>(Picture{load_texture("ui/mark.webp")});
//     mark.set_width(6);
#pragma once

#include "engine/scene/visual_node.h"

namespace engine {

class SpriteNode : public VisualNode {
public:
    explicit SpriteNode(Picture picture = {}) : _picture(std::move(picture)) {}

    // In the world.
    void set_width(float width);

    Own<Node> copy_self() const override;

protected:
    void appear(const SpacePtr& space) override;
    void vanish() override { _thing = {}; }
    Visible* thing() override { return _thing ? &_thing : nullptr; }
    void put_in_place() override;

private:
    Picture _picture;
    float _width = 1;
    Sprites _thing;
};

}  // namespace engine
