// Copies of live branches, for example of the player's figure into a window.
//
//     portrait.add(copy_of(*hero_model));
//
// The copy has nodes of its own and shares meshes, materials, skins and clips. What refers to nodes within the branch
// (a mesh to its skeleton, a player to its root) refers to their copies. Flows, connections and attached records are
// not copied, tags are.
//
// Classes from outside of this room are left out with all that hangs below them, unless they override `copy_self`.
#pragma once

#include "engine/tree/node.h"

#include <unordered_map>

namespace engine {

class Node3D;

// From the nodes of a branch to their copies.
class Copies {
public:
    void add(const Node& original, Node& copy) { _copies[&original] = &copy; }
    // The copy, or the node itself when it lies outside of the branch.
    template <class T>
    T* of(T* node) const {
        auto found = _copies.find(node);
        return found == _copies.end() ? node : static_cast<T*>(found->second);
    }

    void relink_all() const;

private:
    std::unordered_map<const Node*, Node*> _copies;
};

// What a node does to be copied.
class Copyable {
public:
    // A node of the same class with the same data, without children, name and tags.
    virtual Own<Node> copy_self() const = 0;
    // All copies are there: refers to them instead of to the originals.
    virtual void relink(const Copies&) {}

protected:
    ~Copyable() = default;
};

// Null when the branch itself is of such a class.
Own<Node3D> copy_of(const Node3D& branch);

}  // namespace engine
