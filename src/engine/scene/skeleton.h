// Bones that move meshes. They live in the skeleton, not in the tree, and have names, by which skins and clips find
// them. Bones may be added and renamed while meshes hang on them.
//
//     int hand = skeleton.find_bone("Bip01_R_Hand");
//     Vec3 grip = skeleton.global_pose(hand) * Vec3{0, 2, 0};
//     int blade = skeleton.add_bone("a1_vk_att", hand, rest);
//     skeleton.set_local_pose(blade, Placement::turned(Vec3{0, PI, 0}));
//
// Poses that are read are always those of this moment: whatever players and modifiers (skeleton_modifier.h) did so far
// in this frame is in them.
#pragma once

#include "engine/render/mesh.h"
#include "engine/render/space.h"
#include "engine/scene/bones.h"
#include "engine/scene/node3d.h"

#include <memory>
#include <string>
#include <string_view>

namespace engine {

class BoneFollower;
class MeshNode;
class SkeletonModifier;

class Skeleton : public Node3D {
public:
    // What nodes made from models are called.
    static constexpr std::string_view DEFAULT_NAME = "Skeleton";

    explicit Skeleton(BoneListPtr bones = {});
    ~Skeleton() override;

    // ---- bones, in their order; parents come before their children
    int bone_count() const { return _bones->size(); }
    const Bone& bone(int bone) const { return (*_bones)[bone]; }
    // Exactly this name; -1 when there is none.
    int find_bone(std::string_view bone_name) const { return _bones->find(bone_name); }
    // Gives its number; it stands in its rest pose. -1 when there is no such parent (-1 makes a root).
    int add_bone(std::string bone_name, int parent, const Placement& rest);
    void rename_bone(int bone, std::string bone_name);
    void set_rest(int bone, const Placement& rest);

    // ---- poses seen from the parent bone
    const Placement& local_pose(int bone) const;
    void set_local_pose(int bone, const Placement& pose);
    void set_local_pose(int bone, Vec3 position, Quat turn, Vec3 size = {1, 1, 1}) {
        set_local_pose(bone, Placement::composed(position, turn, size));
    }
    void reset_pose(int bone) { set_local_pose(bone, this->bone(bone).rest); }
    void reset_poses();

    // ---- poses seen from the skeleton, and in the world
    Placement pose(int bone) const;
    Placement global_pose(int bone) const { return global() * pose(bone); }

    // Grows whenever bones are added or renamed.
    uint32_t revision() const { return _revision; }

protected:
    void children_changed() override;
    void moved() override;
    void entered() override;
    void leaving() override;

private:
    friend class AnimationPlayer;
    friend class BoneFollower;
    friend class MeshNode;
    friend void settle_scenes();

    struct Poses;
    struct Dressed;

    BoneListPtr _bones;
    std::unique_ptr<Poses> _poses;
    uint32_t _revision = 0;
};

}  // namespace engine
