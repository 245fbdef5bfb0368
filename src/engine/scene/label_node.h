// One line of text in the world that turns towards whoever looks at it, such as a name over a head.
//
//     LabelNode& plate = actor.add<LabelNode>(font, "ปลาทอง");
//     plate.set_size(36, 0.09f);                        // letters of 36 units, of which each is 0.09 in the world
//     plate.set_outline(8, {0, 0, 0, 0.8f});
//     plate.set_color(gold);
#pragma once

#include "engine/scene/visual_node.h"
#include "engine/text/font.h"

#include <string>

namespace engine {

class LabelNode : public VisualNode {
public:
    explicit LabelNode(FontPtr font = {}, std::string text = {}) : _font(std::move(font)), _text(std::move(text)) {}

    void set_text(std::string text);
    const std::string& text() const { return _text; }
    void set_font(FontPtr font);
    const FontPtr& font() const { return _font; }
    void set_size(float size, float unit_size);
    float size() const { return _size; }
    float unit_size() const { return _unit_size; }
    void set_color(Color color);
    Color color() const { return _color; }
    // So wide in units of the size; 0 is none.
    void set_outline(float width, Color color = {0, 0, 0, 1});
    float outline() const { return _outline; }
    Color outline_color() const { return _outline_color; }
    // Else it is centred.
    void set_left_aligned(bool on);
    // In units of the size, across and up as the viewer sees it.
    void set_offset(Vec2 offset);
    // Drawn over everything that was drawn before it.
    void set_on_top(bool on);
    bool on_top() const { return _on_top; }

    // In the world.
    Vec2 extent() const;

    Own<Node> copy_self() const override;

protected:
    void appear(const SpacePtr& space) override;
    void vanish() override { _thing = {}; }
    Visible* thing() override { return _thing ? &_thing : nullptr; }
    void put_in_place() override;

private:
    FontPtr _font;
    std::string _text;
    float _size = 36, _unit_size = 0.01f;
    float _outline = 0;
    Color _color, _outline_color{0, 0, 0, 1};
    Vec2 _offset;
    bool _left_aligned = false;
    bool _on_top = false;
    Sprites _thing;
};

}  // namespace engine
