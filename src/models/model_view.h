// Shows a player's character on a turntable, which the finger turns.
//
//     auto& view = card.add<ModelView>();
//     view.show_char(look);
#pragma once

#include "engine/scene/camera_node.h"
#include "engine/scene/scene_view.h"
#include "models/look.h"

namespace velkor {

class ModelView : public SceneView {
public:
    explicit ModelView(Vec2 least_size = {170, 230});

    // Once all its parts are loaded; until then the last one stays. Class 0 shows nobody.
    void show_char(const Look& look);

protected:
    void pointer(PointerEvent& event) override;
    void update(double seconds) override;

private:
    void turn(float by);
    // As near as the whole of it allows.
    void aim_camera(const Node3D& model);

    Look _look;
    float _yaw = 0.35f;
    CameraNode* _camera;
    Node3D* _holder;
};

}  // namespace velkor
