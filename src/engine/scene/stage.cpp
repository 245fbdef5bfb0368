#include "engine/scene/stage.h"

#include "engine/scene/camera_node.h"
#include "engine/scene/frame_turn.h"
#include "engine/scene/scene_view.h"
#include "engine/scene/skeleton.h"
#include "engine/scene/visual_node.h"
#include "engine/ui/ui.h"

namespace engine {

Stage& Stage::main() {
    // Never destroyed: nodes may be freed later than any static.
    static Stage& stage = []() -> Stage& {
        auto* made = new Stage;
        made->resize(Ui::main().root().size());
        Ui::main().resized.connect([made](Vec2 pixels) { made->resize(pixels); });
        return *made;
    }();
    return stage;
}

void Stage::set_camera(CameraNode* camera) { _camera = camera; }

void Stage::aim() {
    if (const CameraNode* node = _camera.get()) {
        view.camera = node->camera();
    } else {
        view.camera.layers = 0;
    }
}

void settle_scenes() {
    Skeleton::settle();
    VisualNode::settle();
    ++frame_turn;
}

void draw_scenes(const Rect& on_screen) {
    SceneView::draw_all();
    Stage& stage = Stage::main();
    if (!stage.camera()) {
        stage.view.free_pictures();  // there is no world for now
    } else if (stage.shown) {
        stage.aim();
        stage.view.draw(on_screen);
    }
}

}  // namespace engine
