/*
 * Shows a line of text whose letters are put together as late as possible: the setters only mark a
 * change and ask for a place, and put_in_place does the work once for however many changes came
 * before.
 */
#include "engine/scene/label_node.h"

namespace engine {

void LabelNode::set_text(std::string text) {
    if (_text != text) {
        _text = std::move(text);
        changed();
    }
}

void LabelNode::set_look(const LabelLook& look) {
    if (_look != look) {
        _look = look;
        changed();
    }
}

void LabelNode::set_color(Color color) {
    LabelLook look = _look;
    look.color = color;
    set_look(look);
}

void LabelNode::changed() {
    _changed = true;
    need_place();
}

void LabelNode::appear(const SpacePtr& space) {
    _thing = LabelInstance(space);
    // The new instance has no letters yet, even if the text is the same as before.
    _changed = true;
}

void LabelNode::put_in_place() {
    if (std::exchange(_changed, false)) {
        _thing.set(_font, _text, _look);
    }
    _thing.place(global().origin);
}

Own<Node> LabelNode::copy_self() const {
    auto copy = make<LabelNode>(_font, _text);
    copy->copy_look(*this);
    copy->_look = _look;
    return copy;
}

}  // namespace engine
