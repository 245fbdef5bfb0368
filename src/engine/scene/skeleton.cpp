/*
 * Poses are written to `_local` and worked out only when somebody reads them. changed_from notes
 * the lowest changed bone, update_poses runs the modifiers and places the bones from there on, and
 * fill turns them into the palettes that meshes hold. settle does this for the visible skeletons
 * in the tree, while pose and palette can ask for it earlier.
 */
#include "engine/scene/skeleton.h"

#include "engine/scene/frame_turn.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/skeleton_modifier.h"

namespace engine {

Skeleton::Skeleton(BoneListPtr bones) : _bones(bones ? std::move(bones) : std::make_shared<BoneList>()) {
    name = DEFAULT_NAME;
    _in_tree_ring.skeleton = this;
    _local.reserve(size_t(bone_count()));
    for (int i = 0; i < bone_count(); ++i) {
        _local.push_back(bone(i).rest);
    }
    _placed.resize(_local.size());
}

// ---- bones

BoneList& Skeleton::own_bones() {
    // Copies share the list of bones, so one with other holders is duplicated before it is
    // changed. The new revision makes fill look up its bones again.
    if (_bones.use_count() > 1) {
        _bones = std::make_shared<BoneList>(*_bones);
    }
    ++_revision;
    _skins_are_old = true;
    return const_cast<BoneList&>(*_bones);
}

int Skeleton::add_bone(std::string bone_name, int parent, const Placement& rest) {
    int number = own_bones().add({std::move(bone_name), parent, rest});
    _local.push_back(rest);
    _placed.emplace_back();
    changed_from(number);
    return number;
}

void Skeleton::rename_bone(int bone, std::string bone_name) { own_bones().rename(bone, std::move(bone_name)); }
// Only the rest in the list changes; the present pose stays.
void Skeleton::set_rest(int bone, const Placement& rest) { own_bones().set_rest(bone, rest); }

// ---- poses

void Skeleton::set_local_pose(int bone, const Placement& pose) {
    Placement& local = _local[size_t(bone)];
    if (local != pose) {
        local = pose;
        changed_from(bone);
    }
}

std::span<Placement> Skeleton::begin_posing() {
    // Writes through the span go unnoticed, so everything is marked as old beforehand. Finish
    // writing before a pose is read, and call this again for later changes.
    changed_from(0);
    return _local;
}

void Skeleton::changed_from(int bone) {
    _old_from = std::min(_old_from, bone);
    // Makes the modifiers run again even if they already ran in this frame.
    _touched = true;
    for (Node3D* follower : _followers) {
        follower->tell_moved();
    }
}

Placement Skeleton::pose(int bone) {
    if (bone < 0) {
        return {};
    }
    update_poses();
    Placement pose;
    _placed[size_t(bone)].store(pose);
    return pose;
}

void Skeleton::run_modifiers() {
    // Modifiers ask for poses and so come back to update_poses, which must not start them again.
    _modifying = true;
    for (size_t i = 0; i < _modifiers.size(); ++i) {
        _modifiers[i]->modify(*this);
    }
    _modifying = false;
    _modified_in = frame_turn;
    // Cleared last, because poses set by the modifiers touch the skeleton too and would make them
    // run again at the next read.
    _touched = false;
}

void Skeleton::update_poses() {
    // Modifiers read poses themselves: those that hold what was written so far.
    if (!_modifiers.empty() && !_modifying && (_touched || _modified_in != frame_turn)) {
        run_modifiers();
    }
    if (_old_from >= bone_count()) {
        return;
    }
    std::span<const int> parents = _bones->parents();
    // Parents must have lower numbers than their children, so one pass is enough. If bone 3 of 10
    // changed, 0 to 2 are kept and 3 to 9 made anew, whether they hang on it or not.
    for (size_t i = size_t(_old_from); i < _local.size(); ++i) {
        _placed[i] = parents[i] < 0 ? Affine(_local[i]) : _placed[size_t(parents[i])] * _local[i];
    }
    _old_from = bone_count();
    _skins_are_old = true;
}

// ---- meshes

PalettePtr Skeleton::palette(const SkinPtr& skin) {
    for (const Skinning& known : _skinnings) {
        // Equal skins share one palette, even if they are separate objects.
        if (known.skin == skin || *known.skin == *skin) {
            return known.palette;
        }
    }
    Skinning& added = _skinnings.emplace_back(Skinning{skin, std::make_shared<Palette>(), {}, 0});
    update_poses();
    fill(added);
    return added.palette;
}

void Skeleton::fill(Skinning& skinning) const {
    const std::vector<Skin::Bind>& binds = skinning.skin->binds;
    // Bones are searched by name only after the list has changed; their places are written in
    // every call.
    if (skinning.known_in != _revision) {
        skinning.known_in = _revision;
        skinning.bones.clear();
        for (const Skin::Bind& bind : binds) {
            skinning.bones.push_back(find_bone(bind.bone));
        }
        // What hangs on a bone that is not there stays as it was modelled.
        skinning.palette->bones.assign(binds.size(), {});
    }
    for (size_t i = 0; i < binds.size(); ++i) {
        if (int bone = skinning.bones[i]; bone >= 0) {
            (_placed[size_t(bone)] * binds[i].inverse).store(skinning.palette->bones[i]);
        }
    }
}

void Skeleton::update_skins() {
    update_poses();
    if (!std::exchange(_skins_are_old, false)) {
        return;
    }
    // A count of 1 means that only this list still holds the palette, so no mesh needs it filled.
    std::erase_if(_skinnings, [](const Skinning& s) { return s.palette.use_count() == 1; });
    for (Skinning& skinning : _skinnings) {
        fill(skinning);
    }
}

void Skeleton::settle() {
    // Modifiers may free whatever they like.
    Link waiting;
    // Each skeleton goes back to the common ring before its modifiers run, and the loop takes
    // whatever is first in `waiting`, so it keeps no link that a modifier could free. One that
    // enters the tree meanwhile waits for the next call.
    waiting.take(_all_in_tree);
    while (!waiting.alone()) {
        Skeleton& skeleton = *static_cast<InTree*>(waiting.next)->skeleton;
        skeleton._in_tree_ring.enter_before(_all_in_tree);
        if (skeleton.visible_in_tree()) {
            skeleton.update_skins();
        }
    }
}

void Skeleton::moved() {
    // Also those that hang elsewhere.
    for (Link* link = _skinned.next; link != &_skinned; link = link->next) {
        static_cast<MeshNode::OnSkeleton*>(link)->node->need_place();
    }
}

// ---- the tree

void Skeleton::children_changed() {
    // Both lists hold bare pointers to direct children, so they are rebuilt whenever the children
    // change. Modifiers run in the order of the children.
    _modifiers.clear();
    _followers.clear();
    for (Node* child : children()) {
        if (child->kind() == Kind::PLACED) {
            if (auto* placed = static_cast<Node3D*>(child); placed->_following) {
                _followers.push_back(placed);
            }
        } else if (auto* modifier = dynamic_cast<SkeletonModifier*>(child)) {
            _modifiers.push_back(modifier);
        }
    }
}

void Skeleton::in_tree_changed() {
    _in_tree_ring.leave();
    if (in_tree()) {
        _in_tree_ring.enter_before(_all_in_tree);
    }
}

Own<Node> Skeleton::copy_self() const {
    // The list of bones is shared until one side changes it (see own_bones); the poses are the
    // copy's own.
    auto copy = make<Skeleton>(_bones);
    copy->copy_placement(*this);
    copy->_local = _local;
    return copy;
}

}  // namespace engine
