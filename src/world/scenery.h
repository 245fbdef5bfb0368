// What stands around the player: the map as one sees it, its light and its sky.
//
//     scenery.apply();                                        // again whenever the graphics tier changed
#pragma once

#include "models/gfx.h"
#include "world/camera_rig.h"
#include "world/weather.h"
#include "world/world_base.h"

#include <string>

namespace velkor {

class Scenery {
public:
    Scenery(WorldBase& base, CameraRig& camera);

    // Without its file the world has no scenery, and goes on.
    Task<> load(std::string path);
    void apply();

    Ref<Node3D> map_root;
    Ref<Weather> weather;  // none before the map is there
    const std::vector<Ref<MeshNode>>& houses() const { return _gstate.houses; }

private:
    WorldBase& _base;
    CameraRig& _camera;
    MapState _gstate;
};

}  // namespace velkor
