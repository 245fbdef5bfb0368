/*
 * Makes the quads when the node appears, with the material of that moment; set_material also
 * reaches those in place, and copies start empty.
 */
#include "engine/scene/quads_node.h"

namespace engine {

void QuadsNode::set_material(MaterialPtr material) {
    _material = std::move(material);
    if (_thing) {
        _thing.set_material(_material);
    }
}

void QuadsNode::appear(const SpacePtr& space) { _thing = Quads(space, _material); }

Own<Node> QuadsNode::copy_self() const {
    auto copy = make<QuadsNode>(_material);
    copy->copy_look(*this);
    return copy;
}

}  // namespace engine
