// All pictures behind the loading screen. A frame covers the top and the bottom, and long phones cut off more: whoever
// matters stands in the middle 56 % of the height.
#pragma once

#include "assets/icons/relief.h"
#include "loading_art/finish.h"
#include "loading_art/photo.h"

namespace loading_art {

struct Backdrop {
    std::string_view name;
    Spot spot;
    Hour hour;
    std::vector<Guest> guests;
    // What was in the air or on the water.
    void (*add)(Relief& scene, const Photo& photo) = nullptr;
};

const std::vector<Backdrop>& backdrops();

}  // namespace loading_art
