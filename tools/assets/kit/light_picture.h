// The light on large surfaces of a map, with the shadows of all that stands on them.
//
//     Shape ground = ...;
//     unwrap(ground, {.size = 512, .second = true});             // a place for every spot in the picture of light
//     Image light = light_picture(ground, 512, Rays(houses_and_trees));
//     int grass = model.material({.name = "ground"}, grass_picture);
//     model.set_light_picture(grass, light);
//
// 512 x 512 take some seconds.
#pragma once

#include "assets/kit/light.h"
#include "engine/render/image.h"

namespace assets {

struct LightPictureOptions {
    Vec3 to_sun{-0.45f, 1, -0.35f};  // where the game has it
    float soft = 0.05f;              // edges of shadows: how much the sun's rays differ
    float reach = 40;                // how far things darken what is around them
    float shadow = 0.85f;            // how much of the sun they take away
};

// Light as the game adds it up from sky and sun, by uv2, in the scale that its maps expect.
Image light_picture(const Shape& shape, int size, const Rays& around, const LightPictureOptions& options = {});

}  // namespace assets
