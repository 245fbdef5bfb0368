#include "engine/scene/node3d.h"

#include "engine/scene/frame_turn.h"
#include "engine/scene/scene_view.h"

namespace engine {

Node3D* Node3D::parent3d() const {
    for (Node* node = parent(); node; node = node->parent()) {
        if (node->kind() != Kind::PLAIN) {
            return node->kind() == Kind::PLACED ? static_cast<Node3D*>(node) : nullptr;
        }
    }
    return nullptr;
}

Stage& Node3D::stage() const {
    for (Node* node = parent(); node; node = node->parent()) {
        if (node->kind() == Kind::CONTROL) {
            if (auto* view = dynamic_cast<SceneView*>(node)) {
                return view->stage();
            }
        }
    }
    return Stage::main();
}

// ---- placements

const Placement& Node3D::placement() const {
    if (_following) {
        const Placement& now = followed_placement();
        if (now != _placement) {
            _placement = now;
            _version = 0;
        }
    }
    return _placement;
}

void Node3D::set_placement(const Placement& placement) {
    _placement = placement;
    _version = 0;
    tell_moved();
}

// Asks all the way up whether something changed: a few comparisons, and no node has to hear of its ancestors' moves.
const Placement& Node3D::global() const {
    static uint64_t last_version = 0;
    const Node3D* above = _world_fixed ? nullptr : parent3d();
    const Placement* from = above ? &above->global() : nullptr;
    uint64_t version_above = above ? above->_version : 0;
    const Placement& own = placement();
    if (_version == 0 || _seen_version != version_above) {
        _global = from ? *from * own : own;
        _version = ++last_version;
        _seen_version = version_above;
    }
    return _global;
}

void Node3D::set_global(const Placement& placement) {
    const Node3D* above = _world_fixed ? nullptr : parent3d();
    set_placement(above ? above->global().inverse() * placement : placement);
}

void Node3D::set_world_fixed(bool on) {
    _world_fixed = on;
    _version = 0;
    tell_moved();
}

// ---- telling the branch

// Calls `tell` for the placed nodes directly below, with any number of plain ones in between.
template <class Tell>
void Node3D::tell_below(const Node& node, Tell tell) {
    for (Node* child : node.children()) {
        if (child->kind() == Kind::PLACED) {
            tell(static_cast<Node3D&>(*child));
        } else if (child->kind() == Kind::PLAIN) {
            tell_below(*child, tell);
        }
    }
}

void Node3D::tell_moved() {
    // Whoever was told before this picture has told all those below, and who came later asked by himself.
    if (_told_in == frame_turn) {
        return;
    }
    _told_in = frame_turn;
    moved();
    tell_below(*this, [](Node3D& child) { child._world_fixed ? void() : child.tell_moved(); });
}

void Node3D::tell_shown() {
    shown_changed();
    // Those below a hidden one stay hidden.
    tell_below(*this, [](Node3D& child) { child.visible() ? child.tell_shown() : void(); });
}

// ---- copies

Own<Node> Node3D::copy_self() const {
    auto copy = make<Node3D>();
    copy->copy_placement(*this);
    return copy;
}

void Node3D::copy_placement(const Node3D& from) {
    _placement = from.placement();
    _world_fixed = from._world_fixed;
}

}  // namespace engine
