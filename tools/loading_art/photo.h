// A look into a map of the game, as it is at the best graphics, with whoever shall stand in it.
//
//     Photo photo(assets, {.map = "village", .from = {0, 30, 200}, .to = {0, 20, 0}});
//     photo.add({.name = "mob_puff", .clip = "walk", .at = {20, 0, 60}});
//     Painting picture(photo.take());                              // see-through where there is only sky
//     Vec2 lamp = photo.place({0, 30, 0});                         // where on the picture that is
#pragma once

#include "engine/render/image.h"
#include "engine/scene/camera_node.h"

#include <string>

namespace loading_art {

using namespace engine;

constexpr Vec2 SIZE{1600, 900};

struct Spot {
    std::string_view map;
    Vec3 from, to;
    float angle = 45;  // degrees from top to bottom
    Color haze;        // what far things turn into
};

struct Guest {
    std::string_view name;  // of a file in data/crow
    std::string_view clip = "stay";
    float moment = 0;  // seconds into the clip
    Vec3 at;
    float turn = 0;   // degrees; 0 looks towards +z
    float width = 5;  // of the shadow
};

class Photo {
public:
    // `assets` is the folder of imported files.
    Photo(std::string assets, const Spot& spot);
    ~Photo();

    void add(const Guest& guest);
    Image take();
    Vec2 place(Vec3 at) const;

private:
    Node3D& add_model(std::string_view file);

    std::string _assets;
    Node3D& _world;
    CameraNode& _camera;
};

}  // namespace loading_art
