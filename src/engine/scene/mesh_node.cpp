/*
 * Keeps all settings of a drawn mesh in the node and passes them on to an instance that exists
 * only between appear and vanish. Setters store first and then tell the instance, if there is one.
 * A new instance gets everything from appear, so a further setting has to be added there and in
 * copy_self too. Whatever changes the mesh, the skin or the skeleton has to go through
 * connect_bones.
 */
#include "engine/scene/mesh_node.h"

#include "engine/scene/skeleton.h"

namespace engine {

void MeshNode::set_mesh(MeshPtr mesh) {
    _mesh = std::move(mesh);
    if (_thing) {
        _thing.set_mesh(_mesh);
        // The new mesh may bring another skin of its own.
        connect_bones();
    }
}

// ---- materials

void MeshNode::set_surface_material(size_t surface, MaterialPtr material) {
    if (_surface_materials.size() <= surface) {
        // Surfaces that are skipped get an empty material, which counts as none set.
        _surface_materials.resize(surface + 1);
    }
    _surface_materials[surface] = material;
    if (_thing) {
        _thing.set_surface_material(surface, std::move(material));
    }
}

const MaterialPtr& MeshNode::surface_material(size_t surface) const {
    static const MaterialPtr NONE;
    return surface < _surface_materials.size() ? _surface_materials[surface] : NONE;
}

void MeshNode::set_material(MaterialPtr material) {
    _material = std::move(material);
    if (_thing) {
        _thing.set_material(_material);
    }
}

const MaterialPtr& MeshNode::shown_material(size_t surface) const {
    const MaterialPtr& own = surface_material(surface);
    // The first that is set wins: surface, node, mesh. Without a mesh or such a surface the result
    // may be empty.
    if (own || _material || !_mesh || surface >= _mesh->surfaces().size()) {
        return own ? own : _material;
    }
    return _mesh->surface(surface).material;
}

void MeshNode::set_overlay(MaterialPtr material) {
    _overlay = std::move(material);
    if (_thing) {
        _thing.set_overlay(_overlay);
    }
}

// ---- bones

void MeshNode::set_skeleton(Skeleton* skeleton) {
    _skeleton = skeleton;
    connect_bones();
}

void MeshNode::set_skin(SkinPtr skin) {
    _skin = std::move(skin);
    connect_bones();
}

void MeshNode::connect_bones() {
    // Leaves the old list in any case, so that a node is on a skeleton's list only while it is
    // drawn with its palette.
    _on_skeleton.leave();
    if (!_thing) {
        return;
    }
    Skeleton* skeleton = _skeleton.get();
    const SkinPtr& its_skin = skin();
    if (skeleton && its_skin) {
        _thing.set_palette(skeleton->palette(its_skin));
        _on_skeleton.node = this;
        _on_skeleton.enter_before(skeleton->_skinned);
    } else {
        _thing.set_palette(nullptr);
    }
    // With bones the mesh stands where the skeleton does, otherwise at its own place, so this may
    // have changed.
    need_place();
}

void MeshNode::set_numbers(Vec3 numbers) {
    _numbers = numbers;
    if (_thing) {
        _thing.set_numbers(numbers);
    }
}

// ---- copies

void MeshNode::set_copies(std::vector<Placement> copies) {
    // No copies are kept as null, not as an empty list, and box relies on that. The list never
    // changes afterwards, so copies of the node can share it.
    _copies = copies.empty() ? nullptr : std::make_shared<const std::vector<Placement>>(std::move(copies));
    if (_thing) {
        _thing.set_copies(_copies);
    }
}

std::span<const Placement> MeshNode::copies() const {
    return _copies ? std::span(*_copies) : std::span<const Placement>();
}

Box MeshNode::box() const {
    Box box;
    if (!_mesh || _mesh->box().empty()) {
        return box;
    }
    if (!_copies) {
        return _mesh->box().placed(shown_at());
    }
    for (const Placement& copy : *_copies) {
        // Copies are seen from the node: if it stands unturned at x = 10, a copy at x = 3 is at
        // 13.
        box.add(_mesh->box().placed(shown_at() * copy));
    }
    return box;
}

// ---- in the world

const Placement& MeshNode::shown_at() const { return _skeleton && skin() ? _skeleton->global() : global(); }

void MeshNode::appear(const SpacePtr& space) {
    _thing = MeshInstance(space, _mesh);
    for (size_t i = 0; i < _surface_materials.size(); ++i) {
        _thing.set_surface_material(i, _surface_materials[i]);
    }
    _thing.set_material(_material);
    _thing.set_overlay(_overlay);
    _thing.set_numbers(_numbers);
    _thing.set_copies(_copies);
    connect_bones();
}

void MeshNode::vanish() {
    _on_skeleton.leave();
    _thing = {};
}

void MeshNode::put_in_place() { _thing.place(shown_at()); }

// ---- copying

Own<Node> MeshNode::copy_self() const {
    auto copy = make<MeshNode>(_mesh);
    copy->copy_look(*this);
    copy->_skin = _skin;
    copy->_surface_materials = _surface_materials;
    copy->_material = _material;
    copy->_overlay = _overlay;
    copy->_numbers = _numbers;
    copy->_copies = _copies;
    copy->_skeleton = _skeleton;
    return copy;
}

// Until this is called, a copied node still refers to the skeleton of the original.
void MeshNode::relink(const Copies& copies) { set_skeleton(copies.of(_skeleton.get())); }

}  // namespace engine
