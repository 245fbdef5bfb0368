// A mesh in the world: once or many times, stiff or moved by the bones of a skeleton.
//
//     MeshNode& cape = skeleton.add<MeshNode>(cape_mesh);
//     cape.set_skeleton(&skeleton);                            // finds its bones by their names
//     cape.set_surface_material(0, dyed);
//
//     MeshNode& grass = map.add<MeshNode>(tuft);
//     grass.set_copies(places);                                // drawn at each of them, in one go
//
// Meshes that change in every frame are ordinary ones whose surfaces are replaced; loose quads are cheaper in a
// QuadsNode.
#pragma once

#include "engine/scene/visual_node.h"

#include <span>
#include <vector>

namespace engine {

class Skeleton;

class MeshNode : public VisualNode {
public:
    explicit MeshNode(MeshPtr mesh = {}) : _mesh(std::move(mesh)) {}

    const MeshPtr& mesh() const { return _mesh; }
    void set_mesh(MeshPtr mesh);

    // ---- materials, in this order: that of a surface, that for the whole node, the mesh's own. None takes back.
    void set_surface_material(size_t surface, MaterialPtr material);
    const MaterialPtr& surface_material(size_t surface) const;
    void set_material(MaterialPtr material);
    const MaterialPtr& material() const { return _material; }
    // The one that is seen in the end.
    const MaterialPtr& shown_material(size_t surface) const;
    // Drawn once more over all surfaces.
    void set_overlay(MaterialPtr material);
    const MaterialPtr& overlay() const { return _overlay; }
    // `thing_numbers` of its shader: nodes that differ in nothing else are drawn in one go.
    void set_numbers(Vec3 numbers);

    // ---- bones. A mesh with a skin stands where its skeleton stands, whatever its own placement is.
    void set_skeleton(Skeleton* skeleton);
    Skeleton* skeleton() const { return _skeleton.get(); }
    // Takes the place of the mesh's own skin, for this node only; none takes back.
    void set_skin(SkinPtr skin);
    const SkinPtr& skin() const { return _skin || !_mesh ? _skin : _mesh->skin; }

    // ---- copies, seen from this node. Without any the mesh is drawn once.
    void set_copies(std::vector<Placement> copies);
    std::span<const Placement> copies() const;

    // Around the mesh and its copies as they stand in the world, at rest.
    Box box() const;

    Own<Node> copy_self() const override;
    void relink(const Copies& copies) override;

protected:
    void appear(const SpacePtr& space) override;
    void vanish() override;
    Visible* thing() override { return _thing ? &_thing : nullptr; }
    void put_in_place() override;

private:
    friend class Skeleton;
    struct OnSkeleton : Link {
        MeshNode* node = nullptr;
    };

    void connect_bones();
    const Placement& shown_at() const;

    MeshPtr _mesh;
    SkinPtr _skin;
    std::vector<MaterialPtr> _surface_materials;
    MaterialPtr _material, _overlay;
    Vec3 _numbers;
    Placements _copies;
    Ref<Skeleton> _skeleton;
    OnSkeleton _on_skeleton;
    MeshInstance _thing;
};

}  // namespace engine
