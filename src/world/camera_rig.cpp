#include "world/camera_rig.h"

namespace velkor {

CameraRig::CameraRig(Node3D& world) : cam(world.add<CameraNode>()) {
    cam.near = 2;
    cam.angle = radians(55);
}

void CameraRig::rotate_cam(float dx, float dy) {
    constexpr float UNITS_PER_RADIAN = 225;
    _cam_in += Vec2{dx, dy} / UNITS_PER_RADIAN;
}

void CameraRig::zoom_cam(float factor) { cam_dist = std::clamp(cam_dist * factor, 35.f, 220.f); }

// A quarter of what is left in each sixtieth of a second, whatever the frame rate.
void CameraRig::glide(double seconds) {
    if (_cam_in == Vec2{}) {
        return;
    }
    float kept = std::pow(0.75f, float(std::clamp(seconds, 0.0, 0.25)) * 60);
    Vec2 turn = _cam_in * (1 - kept);
    _cam_in *= kept;
    if (dot(_cam_in, _cam_in) < 1e-9f) {
        turn += _cam_in;
        _cam_in = {};
    }
    cam_yaw -= turn.x;
    cam_pitch = std::clamp(cam_pitch - turn.y, -1.35f, -0.08f);
}

void CameraRig::follow(Vec3 feet, double seconds) {
    glide(seconds);
    Vec3 focus = feet + Vec3{0, 14, 0};
    float across = std::cos(cam_pitch);
    Vec3 away{std::sin(cam_yaw) * across, -std::sin(cam_pitch), std::cos(cam_yaw) * across};
    cam.subject = cam_dist;
    cam.look(focus + away * cam_dist, focus);
}

std::optional<Vec2> CameraRig::project(Vec3 point) const {
    return cam.behind(point) ? std::nullopt : std::optional(cam.project(point));
}

}  // namespace velkor
