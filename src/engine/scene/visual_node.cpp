#include "engine/scene/visual_node.h"

#include "engine/scene/stage.h"

namespace engine {

void VisualNode::set_layers(uint32_t layers) {
    _layers = layers;
    if (Visible* shown = thing()) {
        shown->set_layers(layers);
    }
}

void VisualNode::set_range(float range) {
    _range = range;
    if (Visible* shown = thing()) {
        shown->set_range(range);
    }
}

void VisualNode::set_margin(float margin) {
    _margin = margin;
    if (Visible* shown = thing()) {
        shown->set_margin(margin);
    }
}

void VisualNode::in_tree_changed() {
    if (!in_tree()) {
        _waiting.leave();
        vanish();
        return;
    }
    appear(stage().space());
    set_layers(_layers);
    set_range(_range);
    set_margin(_margin);
    shown_changed();
    need_place();
}

void VisualNode::shown_changed() {
    if (Visible* shown = thing()) {
        shown->set_visible(visible_in_tree());
    }
}

void VisualNode::need_place() {
    if (_waiting.alone() && thing()) {
        _waiting.node = this;
        _waiting.enter_before(_all_waiting);
    }
}

void VisualNode::settle() {
    // Who asks again from within waits for the next picture.
    Link now;
    now.take(_all_waiting);
    while (!now.alone()) {
        VisualNode* node = static_cast<Waiting*>(now.next)->node;
        node->_waiting.leave();
        node->put_in_place();
    }
}

void VisualNode::copy_look(const VisualNode& from) {
    copy_placement(from);
    _layers = from._layers;
    _range = from._range;
    _margin = from._margin;
}

}  // namespace engine
