#include "engine/scene/camera_node.h"

#include "engine/scene/stage.h"

namespace engine {

void CameraNode::make_current() { stage().set_camera(this); }

void CameraNode::in_tree_changed() {
    if (in_tree() && !stage().camera()) {
        make_current();
    }
}

Camera CameraNode::camera() const {
    return {.placement = global(),
            .angle = angle,
            .angle_across = angle_across,
            .near = near,
            .far = far,
            .coarse_from = coarse_from,
            .subject = subject,
            .layers = layers};
}

Vec2 CameraNode::view_size() const { return stage().size(); }
Vec2 CameraNode::project(Vec3 point) const { return camera().project(point, view_size()); }
bool CameraNode::behind(Vec3 point) const { return camera().behind(point); }
Vec3 CameraNode::ray(Vec2 pixel) const { return camera().ray(pixel, view_size()); }

Own<Node> CameraNode::copy_self() const {
    auto copy = make<CameraNode>();
    copy->copy_placement(*this);
    copy->angle = angle;
    copy->angle_across = angle_across;
    copy->near = near;
    copy->far = far;
    copy->coarse_from = coarse_from;
    copy->subject = subject;
    copy->layers = layers;
    return copy;
}

}  // namespace engine
