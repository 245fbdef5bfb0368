// A node that stands somewhere in a 3D world.
//
//     Node3D& holder = world.add<Node3D>();
//     holder.set_placement(Placement::turned(Vec3{0, yaw, 0}).at({40, 0, 12}));
//     MeshNode& tent = holder.add<MeshNode>(tent_mesh);
//     Vec3 top = tent.global() * Vec3{0, 18, 0};
//
// Placements are taken as they are, with uneven, mirrored and flat axes, and are never split into rotation and scale.
// `global` is right at any moment, in the tree or not. What doesn't move costs nothing.
//
// Plain nodes in between don't count: a placed node stands in the nearest placed one above it. Branches that hang
// below a SceneView stand in its own world, all others in that of the main view (see stage.h). To hide a branch, hide
// a placed node.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/copies.h"
#include "engine/tree/node.h"

namespace engine {

class Stage;

class Node3D : public Node, public Copyable {
public:
    Node3D() : Node(Kind::PLACED) {}

    // ---- seen from the placed node above
    const Placement& placement() const;
    void set_placement(const Placement& placement);
    Vec3 position() const { return placement().origin; }
    void set_position(Vec3 position) { set_placement(placement().at(position)); }

    // ---- in the world
    const Placement& global() const;
    void set_global(const Placement& placement);
    Vec3 global_position() const { return global().origin; }
    // Seen from any other node, an ancestor for example.
    Placement seen_from(const Node3D& other) const { return other.global().inverse() * global(); }

    // Stands in the world by itself: the placements above don't count for it and for what hangs below.
    void set_world_fixed(bool on);

    // The placed node above.
    Node3D* parent3d() const;
    // The world that it stands in.
    Stage& stage() const;

    Own<Node> copy_self() const override;

protected:
    // It or something above it was placed anew. Called at most once for each picture, however often it moves.
    virtual void moved() {}
    // It or something above it was shown or hidden.
    virtual void shown_changed() {}

    // For nodes that follow something else: where they stand at this moment, seen from above.
    virtual const Placement& followed_placement() const { return _placement; }
    void set_following() { _following = true; }

    // For `copy_self` of other classes.
    void copy_placement(const Node3D& from);
    // Overrides must call this one.
    void visibility_changed() override { tell_shown(); }

private:
    friend class Skeleton;
    void tell_moved();
    void tell_shown();
    template <class Tell>
    static void tell_below(const Node& node, Tell tell);

    mutable Placement _placement;
    mutable Placement _global;
    mutable uint64_t _version = 0;       // of `_global`, unlike that of any other node; 0 when it is outdated
    mutable uint64_t _seen_version = 0;  // of the node above, from which it was made
    uint64_t _told_in = 0;
    bool _world_fixed = false;
    bool _following = false;
};

}  // namespace engine
