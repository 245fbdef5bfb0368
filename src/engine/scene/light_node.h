// Light from far away, without shadows, that shines along the node's own -z.
//
//     LightNode& sun = world.add<LightNode>(Color{1, 0.95f, 0.88f}, 1.25f);
//     sun.set_placement(Placement::turned(Vec3{radians(-35), radians(30), 0}));
#pragma once

#include "engine/render/space.h"
#include "engine/scene/node3d.h"

namespace engine {

class LightNode : public Node3D {
public:
    explicit LightNode(Color color = {}, float energy = 1) : _light{.color = color, .energy = energy} {}

    // Also shows as a sun.
    void set_in_sky(bool on);

    Own<Node> copy_self() const override;

protected:
    void in_tree_changed() override;
    void moved() override { apply(); }
    void shown_changed() override { apply(); }

private:
    void apply();

    Light _light;
    LightInstance _thing;
};

}  // namespace engine
