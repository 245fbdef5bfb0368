// One 3D world: what stands in it, in which surroundings, and the camera through which it is seen.
//
//     Stage& stage = Stage::main();                        // what the window shows behind the user interface
//     stage.view.environment.fog = true;
//     stage.view.render_scale = 0.85f;
//     if (CameraNode* camera = stage.camera()) eye = camera->global_position();
//
// Placed nodes find their stage by themselves, by where they hang in the tree: below a SceneView in that one's, else
// in the main one.
#pragma once

#include "engine/base/ref.h"
#include "engine/render/view.h"

namespace engine {

class CameraNode;

class Stage {
public:
    static Stage& main();

    Stage() : view(make_space()) {}

    const SpacePtr& space() const { return view.space; }
    // Its camera is set from the current camera node before each picture; all else may be changed at any time.
    View view;
    // While off, nothing of this world is drawn, the background neither.
    bool shown = true;

    // Null without one; then nothing is drawn.
    CameraNode* camera() const { return _camera.get(); }
    void set_camera(CameraNode* camera);

    // In pixels; what the positions of CameraNode refer to. The main stage is as large as the window.
    Vec2 size() const { return _size; }
    void resize(Vec2 pixels) { _size = pixels; }

    // Points the view's camera to where the current camera node stands.
    void aim();

private:
    Vec2 _size;
    Ref<CameraNode> _camera;
};

// ---- steps of a frame

// After all updates: poses skeletons, runs their modifiers, and puts everything where it stands now.
void settle_scenes();
// Draws the pictures of all visible SceneViews, then the main stage on this part of the screen.
void draw_scenes(const Rect& on_screen);

}  // namespace engine
