// Lifts the upper half off houses that stand before the own character, before whom he fights, or before the ground
// around them. The foot of the walls stays, so that one sees where there is no way.
#pragma once

#include "world/camera_rig.h"
#include "world/targeting.h"

namespace velkor {

class Roofs {
public:
    Roofs(const CameraRig& camera, const Actors& actors, const Targeting& targeting)
        : _camera(camera), _actors(actors), _targeting(targeting) {}

    void watch(const std::vector<Ref<MeshNode>>& houses);
    // How much is left of one: 1 with its roof on.
    float left(size_t house) const { return _houses[house].left; }

    // Once a frame, when the camera has its place.
    void tick(double seconds);

private:
    struct House {
        Ref<MeshNode> node;
        std::vector<Box> slices;  // one above the other, in its own space: a gable is no box
        float left = 1;

        explicit House(MeshNode& house);
        bool hides(Vec3 eye, Vec3 place) const;
    };
    std::vector<Vec3> wanted_places() const;

    const CameraRig& _camera;
    const Actors& _actors;
    const Targeting& _targeting;
    std::vector<House> _houses;
};

}  // namespace velkor
