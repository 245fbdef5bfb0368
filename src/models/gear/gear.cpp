/*
 * Turns a character's look into glowing and moving extras on its model. Materials are changed on
 * the meshes themselves, while effects, sparks and lightning hang under one Gear node. That node
 * hides them while the wearer is dead, and is where they find their player again after a copy.
 */
#include "models/gear/gear.h"

#include "models/actor.h"
#include "models/gear/aura.h"
#include "models/gear/part_chain.h"
#include "models/gear/part_fx.h"
#include "models/gear/piece_fx.h"

namespace velkor {
namespace {

// From these graphics tiers on others show moving pictures and sparks, and neon too.
constexpr int SHINING_TIER = 1, NEON_TIER = 2;

}  // namespace

Gear::Gear(Ref<Fx> its_fx) : _fx(std::move(its_fx)) {
    name = "gear";
    set_updating(true);
}

Ref<Fx> Gear::fx_for(const Node& part) {
    const Gear* gear = part.above<Gear>();
    return gear ? gear->_fx : nullptr;
}

Own<Node> Gear::copy_self() const {
    auto copy = make<Gear>(nullptr);
    copy->copy_placement(*this);
    // The new player must hang in the copy, because parts that relink climb to this node and take
    // its `_fx`.
    copy->_fx = &copy->add<Fx>();
    return copy;
}

void Gear::update(double) {
    const Actor* wearer = above<Actor>();
    for (Node* part : children()) {
        part->set_visible(!wearer || !wearer->dead);
    }
}

Gear& add_gear(Node3D& model, const Look& look, const GearView& view) {
    // At tier 0 others get no glow and no sparks, at tier 1 both but no neon.
    bool shines = view.own || view.tier >= SHINING_TIER;
    if (shines) {
        PieceFx::apply(model, look, !view.own && view.tier < NEON_TIER);
    }
    auto& gear = model.add<Gear>(view.fx);
    if (PartFx::wanted(model)) {
        gear.add<PartFx>(view.fx, model);
    }
    if (shines && PartChain::wanted(model)) {
        gear.add<PartChain>(view.fx, model);
    }
    if (std::vector<Slot> slots = Aura::wanted(look); !slots.empty()) {
        if (auto aura = make<Aura>(); aura->setup(model, slots)) {
            gear.add(std::move(aura));
        }
    }
    return gear;
}

}  // namespace velkor
