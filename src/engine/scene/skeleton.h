// Bones that move meshes. They live in the skeleton, not in the tree, and have names, by which skins and clips find
// them. Bones may be added and renamed while meshes hang on them.
//
//     int hand = skeleton.find_bone("right_hand");
//     Vec3 grip = skeleton.global_pose(hand) * Vec3{0, 2, 0};
//     int blade = skeleton.add_bone("blade", hand, rest);
//     skeleton.set_local_pose(blade, Placement::turned(Vec3{0, PI, 0}));
//
// Poses that are read are always those of this moment: whatever players and modifiers (skeleton_modifier.h) have done
// by now is in them.
#pragma once

#include "engine/render/mesh.h"
#include "engine/render/space.h"
#include "engine/scene/affine.h"
#include "engine/scene/bones.h"
#include "engine/scene/node3d.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class SkeletonModifier;

class Skeleton : public Node3D {
public:
    static constexpr std::string_view DEFAULT_NAME = "Skeleton";

    explicit Skeleton(BoneListPtr bones = {});

    // ---- bones, in their order; parents come before their children
    int bone_count() const { return _bones->size(); }
    const Bone& bone(int bone) const { return (*_bones)[bone]; }
    // Exactly this name; -1 when there is none.
    int find_bone(std::string_view bone_name) const { return _bones->find(bone_name); }
    // Gives its number; it stands in its rest pose. The parent is a bone that is there, or -1.
    int add_bone(std::string bone_name, int parent, const Placement& rest);
    void rename_bone(int bone, std::string bone_name);
    void set_rest(int bone, const Placement& rest);

    // ---- poses seen from the parent bone
    const Placement& local_pose(int bone) const { return _local[size_t(bone)]; }
    void set_local_pose(int bone, const Placement& pose);
    void set_local_pose(int bone, Vec3 position, Quat turn, Vec3 size = {1, 1, 1}) {
        set_local_pose(bone, Placement::composed(position, turn, size));
    }
    void reset_pose(int bone) { set_local_pose(bone, this->bone(bone).rest); }

    // ---- poses seen from the skeleton, and in the world; -1 is the skeleton itself
    Placement pose(int bone);
    Placement global_pose(int bone) { return global() * pose(bone); }

    // Grows whenever bones are added, renamed or get another rest.
    uint32_t revision() const { return _revision; }

    // Poses all that can be seen, and has their meshes follow.
    static void settle();

    Own<Node> copy_self() const override;

protected:
    void children_changed() override;
    void in_tree_changed() override;
    void moved() override;

private:
    friend class ClipBinding;
    friend class MeshNode;

    // What meshes with equal binds share.
    struct Skinning {
        SkinPtr skin;
        PalettePtr palette;
        std::vector<int> bones;  // of each bind
        uint32_t known_in = 0;   // the revision for which they are right
    };
    struct InTree : Link {
        Skeleton* skeleton = nullptr;
    };
    static inline Link _all_in_tree;

    BoneList& own_bones();
    PalettePtr palette(const SkinPtr& skin);
    // All of them, to be written at once.
    std::span<Placement> begin_posing();
    void changed_from(int bone);
    void run_modifiers();
    void update_poses();
    void update_skins();
    void fill(Skinning& skinning) const;

    BoneListPtr _bones;
    uint32_t _revision = 1;
    std::vector<Placement> _local;
    std::vector<Affine> _placed;  // seen from the skeleton
    int _old_from = 0;            // from this bone on, `_placed` is outdated

    std::vector<SkeletonModifier*> _modifiers;
    std::vector<Node3D*> _followers;
    uint64_t _modified_in = 0;  // turn
    bool _modifying = false;
    bool _touched = false;  // since the modifiers ran

    std::vector<Skinning> _skinnings;
    bool _skins_are_old = false;
    Link _skinned;  // mesh nodes
    InTree _in_tree_ring;
};

}  // namespace engine
