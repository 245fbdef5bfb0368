// The character of a page, to be turned with the finger. It swings back to face the player by itself.
#pragma once

#include "engine/scene/scene_view.h"
#include "models/figure_maker.h"

#include <string>

namespace engine {
class CameraNode;
class MeshNode;
class Node3D;
}  // namespace engine

namespace velkor {

using namespace engine;

class CharPreview final : public SceneView {
public:
    CharPreview();

    // Once all its parts are loaded; until then the last one stays. Class 0 shows nobody.
    void show_look(const Look& look);
    // Sizes and places, for tests.
    std::string debug() const;

protected:
    void pointer(PointerEvent& event) override;
    void update(double seconds) override;

private:
    void show_figure(Own<Node3D> model);
    void paint_floor();
    void turn_back(double seconds);
    void frame_cam();

    Look _look;
    FigureMaker _maker;
    bool _held = false;
    float _yaw = 0;
    CameraNode* _camera;
    Node3D* _holder;
    MeshNode* _floor;
    std::string_view _theme;  // of the floor
};

}  // namespace velkor
