#include "models/gear/gear.h"

#include "models/gear/part_fx.h"

namespace velkor {

Node3D& add_gear(Node3D& model, const Look& /*look*/, const GearView& view) {
    auto& moving = model.add<Node3D>();
    moving.name = "gear";
    if (PartFx::wanted(model)) {
        moving.add<PartFx>(view.fx, model);
    }
    return moving;
}

}  // namespace velkor
