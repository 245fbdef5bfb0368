// Effects that run for as long as a piece of clothing or a weapon is worn: a lantern that shines, wings that glitter.
// They follow the piece, and rest while it can't be seen.
//
//     if (PartFx::wanted(model)) model.add<PartFx>(fx, model);
#pragma once

#include "engine/scene/mesh_node.h"
#include "models/effects/fx.h"

#include <string>
#include <vector>

namespace velkor {

class PartFx : public Node3D {
public:
    // Whether any part of the model has such an effect.
    static bool wanted(const Node3D& model);

    PartFx(Ref<Fx> fx, Node3D& model) : _fx(std::move(fx)), _model(&model) {}

    Own<Node> copy_self() const override;
    void relink(const Copies& copies) override;

protected:
    void entered() override;
    void leaving() override { stop(); }
    void shown_changed() override;

private:
    // A bone, or a node when `bone` is -1.
    struct Anchor {
        Ref<Node3D> node;
        int bone = -1;

        explicit operator bool() const { return bool(node); }
        std::optional<Vec3> place(Vec3 offset) const;
    };

    void begin();
    void play(MeshNode& mesh, const Value& entry);
    void stop();
    Anchor find_anchor(MeshNode& mesh, std::string_view anchor) const;

    Ref<Fx> _fx;
    Ref<Node3D> _model;
    std::vector<Ref<FxInst>> _insts;
    bool _shown = false;
};

}  // namespace velkor
