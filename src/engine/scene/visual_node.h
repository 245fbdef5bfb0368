// What all nodes have in common that can be seen in a 3D world.
#pragma once

#include "engine/render/space.h"
#include "engine/scene/node3d.h"

namespace engine {

class VisualNode : public Node3D {
public:
    // A camera draws what shares a layer with it. With 0 it is never drawn, and still counts as visible.
    void set_layers(uint32_t layers);
    uint32_t layers() const { return _layers; }
    // Not drawn when its middle is farther from the camera than this; 0 is at any distance.
    void set_range(float range);
    float range() const { return _range; }
    // Widens the box by which it is found to be out of sight.
    void set_margin(float margin);
    float margin() const { return _margin; }

protected:
    // Makes what stands for the node in this space, or takes it away (none).
    virtual void show_in(const SpacePtr& space) = 0;
    // What `show_in` made; null outside of the tree.
    virtual Visible* visible_thing() = 0;
    // Moves it to where the node stands now.
    virtual void put_in_place() {}

    // Asks for `put_in_place` before the next picture.
    void need_place();

    // Overrides of these must call them.
    void entered() override;
    void leaving() override;
    void moved() override { need_place(); }
    void shown_changed() override;

private:
    friend void settle_scenes();
    void apply_options();

    uint32_t _layers = 1;
    float _range = 0;
    float _margin = 0;
    size_t _waiting = SIZE_MAX;  // its place among those that need to be put in place
};

}  // namespace engine
