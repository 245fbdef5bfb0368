// Blue lightning along the limbs that clothes of a high grade cover.
//
//     if (std::vector<Slot> slots = Aura::wanted(look); !slots.empty()) {
//         auto aura = make<Aura>();
//         if (aura->setup(model, slots)) gear.add(std::move(aura));
//     }
#pragma once

#include "engine/scene/particles.h"
#include "engine/scene/skeleton.h"
#include "models/character_look.h"

#include <array>
#include <span>
#include <vector>

namespace velkor {

class Aura : public Node3D {
public:
    // The pieces whose grade is high enough.
    static std::vector<Slot> wanted(const Look& look);

    Aura() { set_updating(true); }

    // False when the model has none of the bones.
    bool setup(const Node3D& model, std::span<const Slot> slots);
    // From bone to bone.
    size_t limbs() const { return _pairs.size(); }

    Own<Node> copy_self() const override;
    void relink(const Copies& copies) override;

protected:
    void update(double seconds) override;

private:
    using Pair = std::array<int, 2>;

    Ref<Skeleton> _skeleton;
    std::vector<Pair> _pairs;
    std::array<Ref<ParticleSource>, 2> _sources;
};

}  // namespace velkor
