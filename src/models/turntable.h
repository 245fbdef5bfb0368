// A figure that the finger turns.
//
//     auto& view = card.add<Turntable>();
//     view.name = "hero";                                     // when the window is built anew it stays as it was
//     turned view.show(copy_of(*hero), 18);
#pragma once

#include "engine/scene/camera_node.h"
#include "engine/scene/scene_view.h"

namespace velkor {

using namespace engine;

class Turntable : public SceneView {
public:
    explicit Turntable(Vec2 least_size = {170, 230});

    // In place of the last one. The height is that of the figure; whoever wants another view aims `camera`.
    void show(Own<Node3D> figure, float height);
    void clear();
    bool empty() const { return _holder->children().empty(); }

    CameraNode& camera() const { return *_camera; }
    void turn(float by);

protected:
    void pointer(PointerEvent& event) override;
    void take_over(Control& old) override;

private:
    float _yaw = 0;
    double _clip_began = 0;
    CameraNode* _camera;
    Node3D* _holder;
};

}  // namespace velkor
