// What clothes and weapons show beside their shape, by their parts and by how often they were upgraded.
//
//     Own<Node3D> model = pc_model().build(look);
//     Node3D& shine = add_gear(*model, look, {.fx = &fx, .own = actor.own, .tier = options.gq});
//     shine.hide();                                       // and none of it is left in the air
//
// All that moves by itself hangs in the node that this gives, and rests while that or the model is hidden.
#pragma once

#include "models/effects/fx.h"
#include "models/look.h"

namespace velkor {

struct GearView {
    Ref<Fx> fx;        // who plays its effects
    bool own = false;  // others show less at low graphics tiers
    int tier = 2;
};

// Before the model stands in the world: what is lit there knows only the materials that it has by then.
Node3D& add_gear(Node3D& model, const Look& look, const GearView& view);

}  // namespace velkor
