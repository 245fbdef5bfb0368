// What all nodes have in common that can be seen in a 3D world.
#pragma once

#include "engine/base/ring.h"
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

    // Puts all in place that asked for it.
    static void settle();

protected:
    // Makes what stands for the node in a space.
    virtual void appear(const SpacePtr& space) = 0;
    // Takes it away again.
    virtual void vanish() = 0;
    // What `appear` made; null outside of the tree.
    virtual Visible* thing() = 0;
    // Moves it to where the node stands now.
    virtual void put_in_place() {}

    // Asks for `put_in_place` before the next picture.
    void need_place();
    void copy_look(const VisualNode& from);

    void in_tree_changed() override;
    void moved() override { need_place(); }
    void shown_changed() override;

private:
    struct Waiting : Link {
        VisualNode* node = nullptr;
    };
    static inline Link _all_waiting;

    Waiting _waiting;
    uint32_t _layers = 1;
    float _range = 0;
    float _margin = 0;
};

}  // namespace engine
