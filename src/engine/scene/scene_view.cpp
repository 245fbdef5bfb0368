/*
 * Renders the stage of a view into a texture, which the control then paints like any picture.
 * Views enter a ring when they are made, draw_all walks it, and draw_picture decides whether one
 * is rendered.
 */
#include "engine/scene/scene_view.h"

#include "engine/ui/ui.h"

#include <utility>

namespace engine {

SceneView::SceneView() {
    _in_all.view = this;
    _in_all.enter_before(_all);
    _stage.view.environment.background = Background::TRANSPARENT;
    _stage.view.samples = 2;
}

void SceneView::draw_all() {
    for (Link* link = _all.next; link != &_all; link = link->next) {
        static_cast<InAll*>(link)->view->draw_picture();
    }
}

void SceneView::draw_picture() {
    if (!_stage.shown || !visible_in_tree()) {
        // The exchange lets the pictures be freed once and not in every hidden frame.
        if (std::exchange(_picture, nullptr)) {
            _stage.view.free_pictures();
            redraw();
        }
        return;
    }
    Rect place = screen_rect();
    Vec2 pixels{std::round(place.w), std::round(place.h)};
    // Off the screen or smaller than a pixel, the last picture is kept and merely not renewed.
    if (pixels.x < 1 || pixels.y < 1 || !place.overlaps(Ui::main().root().screen_rect())) {
        return;
    }
    _stage.resize(pixels);
    _stage.aim();
    TexturePtr picture = _stage.view.picture(pixels);
    if (_picture != picture) {
        _picture = std::move(picture);
        redraw();
    }
}

void SceneView::take_over(Control& old) { _stage.view.take_pictures(static_cast<SceneView&>(old)._stage.view); }

void SceneView::draw(Canvas& canvas) {
    if (_picture) {
        canvas.picture({_picture}, {0, 0, size().x, size().y});
    }
}

}  // namespace engine
