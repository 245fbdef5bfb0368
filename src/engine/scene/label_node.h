// One line of text in the world that turns towards whoever looks at it, such as a name over a head.
//
//     LabelNode& plate = actor.add<LabelNode>(font, "ปลาทอง");
//     plate.set_look({.size = 36, .unit = 0.09f, .color = gold, .outline = 8});
//     plate.set_color(red);
#pragma once

#include "engine/render/label.h"
#include "engine/scene/visual_node.h"

#include <string>

namespace engine {

class LabelNode : public VisualNode {
public:
    explicit LabelNode(FontPtr font = {}, std::string text = {}) : _font(std::move(font)), _text(std::move(text)) {}

    void set_text(std::string text);
    const std::string& text() const { return _text; }
    const FontPtr& font() const { return _font; }
    void set_look(const LabelLook& look);
    const LabelLook& look() const { return _look; }
    void set_color(Color color);
    // In the world; zero outside of the tree.
    Vec2 extent() const { return _thing ? _thing.extent() : Vec2{}; }

    Own<Node> copy_self() const override;

protected:
    void appear(const SpacePtr& space) override;
    void vanish() override { _thing = {}; }
    Visible* thing() override { return _thing ? &_thing : nullptr; }
    void put_in_place() override;

private:
    void changed();

    FontPtr _font;
    std::string _text;
    LabelLook _look;
    bool _changed = true;  // since the letters were put together
    LabelInstance _thing;
};

}  // namespace engine
