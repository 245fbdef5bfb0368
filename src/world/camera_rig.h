// The eye behind the own character. It turns and comes closer as the fingers say, and glides a little on.
//
//     camera.rotate_cam(drag.x, drag.y);                       // in units of the HUD
//     camera.follow(player.position(), seconds);               // in each frame
//     if (std::optional<Vec2> pixel = camera.project(head)) ...
#pragma once

#include "engine/scene/camera_node.h"

#include <optional>

namespace velkor {

using namespace engine;

class CameraRig {
public:
    explicit CameraRig(Node3D& world);

    CameraNode& cam;
    float cam_yaw = 0;         // at 0 it looks towards -z
    float cam_pitch = -0.62f;  // below 0 it looks down
    float cam_dist = 95;

    void rotate_cam(float dx, float dy);
    void zoom_cam(float factor);
    void follow(Vec3 feet, double seconds);

    // Between the scene and the pixels of the view; none for what lies behind the eye.
    std::optional<Vec2> project(Vec3 point) const;
    // From the eye, of length 1.
    Vec3 ray(Vec2 pixel) const { return cam.ray(pixel); }

private:
    void glide(double seconds);

    Vec2 _cam_in;  // turns that are still to come
};

}  // namespace velkor
