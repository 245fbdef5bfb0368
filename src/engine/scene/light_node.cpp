/*
 * Hands a light to the space while the node is in the tree, and hands it over again after each
 * change that concerns it.
 */
#include "engine/scene/light_node.h"

#include "engine/scene/stage.h"

namespace engine {

void LightNode::set_in_sky(bool on) {
    _light.in_sky = on;
    apply();
}

void LightNode::in_tree_changed() {
    _thing = in_tree() ? LightInstance(stage().space(), _light) : LightInstance();
    apply();
}

void LightNode::apply() {
    if (!_thing) {
        return;
    }
    _light.direction = -normalized(global().z);
    Light seen = _light;
    // Only the copy goes dark, so the light has its own energy back when shown again.
    seen.energy = visible_in_tree() ? _light.energy : 0;
    _thing.set(seen);
}

Own<Node> LightNode::copy_self() const {
    auto copy = make<LightNode>();
    copy->copy_placement(*this);
    copy->_light = _light;
    return copy;
}

}  // namespace engine
