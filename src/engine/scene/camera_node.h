// Looks at a 3D world, along its own -z.
//
//     CameraNode& camera = world.add<CameraNode>();
//     camera.far = 1800;
//     camera.look(hero + Vec3{0, 40, 95}, hero);
//     camera.make_current();
//     if (!camera.behind(top)) plate.set_position(camera.project(top) / scale);
#pragma once

#include "engine/render/view.h"
#include "engine/scene/node3d.h"

namespace engine {

class CameraNode : public Node3D {
public:
    float angle = radians(55);
    bool angle_across = false;  // else it is that from top to bottom
    float near = 2;
    float far = 1800;
    float coarse_from = std::numeric_limits<float>::max();  // so far away fewer triangles are enough
    float subject = 0;                                      // how far away that is which one wants to see
    uint32_t layers = 1;

    // Both points in the world.
    void look(Vec3 eye, Vec3 target, Vec3 up = {0, 1, 0}) { set_global(Placement::looking(eye, target, up)); }

    // The first camera that enters a stage is its current one by itself.
    void make_current();

    // ---- between the world and the pixels of the stage's view, from its top left corner
    Vec2 project(Vec3 point) const;
    bool behind(Vec3 point) const;
    // Starts at the camera; the length is 1.
    Vec3 ray(Vec2 pixel) const;
    Vec2 view_size() const;

    // ---- axes in the world
    Vec3 right() const { return normalized(global().x); }
    Vec3 up() const { return normalized(global().y); }
    Vec3 forward() const { return -normalized(global().z); }

    // For the renderer.
    Camera camera() const;

    Own<Node> copy_self() const override;

protected:
    void in_tree_changed() override;
};

}  // namespace engine
