// A model as part of an effect.
#pragma once

#include "engine/scene/mesh_node.h"
#include "engine/scene/model.h"
#include "models/effects/nodes/shape.h"

#include <vector>

namespace velkor {

// One copy of an effect's mesh in the world, gone with this object. It is hidden at first.
class FxMeshCopy {
public:
    // Without a texture the mesh keeps its own.
    static FxMeshCopy make(Fx& player, const Model& scene, std::string_view texture, const FxBlend& blend,
                           const SheetDef& sheet);

    // So that no shader is compiled when the first one is seen.
    static void prepare(const FxBlend& blend);

    FxMeshCopy() = default;
    FxMeshCopy(FxMeshCopy&&) = default;
    FxMeshCopy& operator=(FxMeshCopy&& o) noexcept;
    ~FxMeshCopy();

    explicit operator bool() const { return bool(_node); }
    void set_visible(bool on);
    // From a place in effect space.
    void set_world(const Placement& at);
    void set_params(Color color, Vec2 texture_shift);

private:
    Ref<Node3D> _node;
    std::vector<MeshNode*> _meshes;  // within the node
};

class NMesh : public FxShape<SolidDef> {
public:
    NMesh(const EffectPart& part, const SolidDef& its_def, FxInst& its_effect);

    Placement draw(const FxView& view, const Placement& frame) override;
    void restart() override;

protected:
    void update(float dt) override;
    void on_loop() override;

private:
    void fetch();
    Placement standing(const Placement& frame) const;
    Vec3 size() const;
    // None: it doesn't turn now.
    std::optional<Placement> spin() const;
    void show(const Placement& at);

    FxMeshCopy _copy;
    float _angle = 0, _tex_t = 0, _height = 0;
};

}  // namespace velkor
