// What clothes and weapons show beside their shape, by their parts and by how often they were upgraded.
//
//     Own<Node3D> model = pc_model().build(look);
//     Gear& shine = add_gear(*model, look, {.fx = &fx, .own = actor.own, .tier = options.gq});
//     shine.hide();                                       // and none of it is left in the air
//
// All that moves by itself hangs in the node that this gives, and rests while that or the model is hidden, and while
// the one who wears it is dead.
#pragma once

#include "models/character_look.h"
#include "models/effects/fx.h"

namespace velkor {

struct GearView {
    Ref<Fx> fx;        // who plays its effects
    bool own = false;  // others show less at low graphics tiers
    int tier = 2;
};

class Gear : public Node3D {
public:
    explicit Gear(Ref<Fx> its_fx);

    // Who plays the effects of what hangs in a gear.
    static Ref<Fx> fx_for(const Node& part);

    // In a window it has a player of its own.
    Own<Node> copy_self() const override;

protected:
    void update(double seconds) override;

private:
    Ref<Fx> _fx;
};

// Before the model stands in the world: what is lit there knows only the materials that it has by then.
Gear& add_gear(Node3D& model, const Look& look, const GearView& view);

}  // namespace velkor
