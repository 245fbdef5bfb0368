// What makes a photo a painting: a sky with clouds, the light of the hour, and a glow around everything that shines.
#pragma once

#include "assets/kit/painting.h"

namespace loading_art {

using namespace assets;

struct Hour {
    std::vector<Color> sky;  // from the top down
    Color cloud_light, cloud_shade;
    float clouds = 0.5f;   // how much of the sky they cover
    Vec2 sun{0.2f, 0.4f};  // a share of the picture, also beyond it
    Color glow;
    float disc = 0;        // how large it is, if it can be seen
    Color light{1, 1, 1};  // what it does to all colours...
    Color dark{0, 0, 0};   // ... and to the darkest ones
    float lamps = 0.5f;    // how far they shine
    float stars = 0;
};

Painting finish(const Painting& photo, const Hour& hour);

}  // namespace loading_art
