// Where the bones of a part are on the character that wears it.
//
//     if (PartBone tip = find_part_bone(*model, wing, "vkA_tip_L")) Vec3 there = tip.place({0, 1, 0});
#pragma once

#include "engine/base/ref.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/skeleton.h"

#include <string_view>
#include <vector>

namespace velkor {

using namespace engine;

struct PartBone {
    Ref<Skeleton> skeleton;
    int bone = -1;

    // False when there is none, or not any more.
    explicit operator bool() const { return bool(skeleton); }
    // In the world, from the bone's own frame.
    Vec3 place(Vec3 offset = {}) const { return skeleton->global_pose(bone) * offset; }
};

// Those that may have them, the mesh's own first.
std::vector<Skeleton*> skeletons_for(const Node3D& model, const MeshNode& mesh);
// Without regard to case. Parts that move by themselves have bones whose names begin with a prefix of their own, which
// tables don't know.
PartBone find_part_bone(const Node3D& model, const MeshNode& mesh, std::string_view bone);

}  // namespace velkor
