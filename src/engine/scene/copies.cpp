/*
 * Copies a branch of nodes in two passes. The first walks down from the root, makes a node of the
 * same class where it can, carries over name, visibility and tags, and notes each pair in a Copies
 * map. The second lets the copies swap their references to originals for references to copies.
 */
#include "engine/scene/copies.h"

#include "engine/scene/node3d.h"

#include <typeinfo>

namespace engine {
namespace {

// Null for what can't be copied.
Own<Node> copy_one(const Node& node) {
    if (typeid(node) == typeid(Node)) {
        return make<Node>();
    }
    auto* copyable = dynamic_cast<const Copyable*>(&node);
    Own<Node> copy = copyable ? copyable->copy_self() : nullptr;
    // The function may be that of a class above, which knows only a part of the node.
    const Node* made = copy.get();
    return made && typeid(*made) == typeid(node) ? std::move(copy) : nullptr;
}

Own<Node> copy_with_children(const Node& node, Copies& copies) {
    Own<Node> copy = copy_one(node);
    if (!copy) {
        return nullptr;
    }
    copy->name = node.name;
    copy->set_visible(node.visible());
    for (const auto& [key, value] : node.tags()) {
        copy->set_tag(key, value);
    }
    copies.add(node, *copy);
    for (const Node* child : node.children()) {
        if (Own<Node> child_copy = copy_with_children(*child, copies)) {
            copy->add(std::move(child_copy));
        }
    }
    return copy;
}

}  // namespace

void Copies::relink_all() const {
    for (const auto& [original, copy] : _copies) {
        if (auto* copyable = dynamic_cast<Copyable*>(copy)) {
            copyable->relink(*this);
        }
    }
}

Own<Node3D> copy_of(const Node3D& branch) {
    Copies copies;
    Own<Node> copy = copy_with_children(branch, copies);
    if (!copy) {
        return nullptr;
    }
    // Must wait for the whole walk: a node may refer to one that is copied later, and until then
    // `of` would hand back the original.
    copies.relink_all();
    // The cast holds because copy_one lets only a copy of the exact same class through.
    return Own<Node3D>(static_cast<Node3D*>(copy.release()));
}

}  // namespace engine
