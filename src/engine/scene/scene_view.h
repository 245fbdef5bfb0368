// A 3D world of its own within the user interface: a figure in a window, a face in a list.
//
//     SceneView& portrait = window.add<SceneView>();
//     portrait.stage().view.environment.ambient_color = {0.75f, 0.78f, 0.9f};
//     portrait.add<LightNode>().set_placement(Placement::turned(Vec3{radians(-35), radians(30), 0}));
//     portrait.add<CameraNode>().look({0, 9, 36}, {0, 8.5f, 0});
//     portrait.add(model->instantiate());
//
// Placed nodes below it stand in its world; controls lie on top of it as usual. The picture fills the control, has a
// transparent background unless the environment says otherwise, and is drawn in every frame in which it can be seen.
#pragma once

#include "engine/base/ring.h"
#include "engine/scene/stage.h"
#include "engine/ui/control.h"

namespace engine {

class SceneView : public Control {
public:
    SceneView();

    Stage& stage() { return _stage; }

    // Draws the pictures of all that can be seen.
    static void draw_all();

protected:
    void draw(Canvas& canvas) override;
    void take_over(Control& old) override;

private:
    struct InAll : Link {
        SceneView* view = nullptr;
    };
    static inline Link _all;

    void draw_picture();

    InAll _in_all;
    Stage _stage;
    TexturePtr _picture;
};

}  // namespace engine
