// Short sounds of the world.
#pragma once

#include "assets/sounds/tone.h"

#include <string_view>

namespace sounds {

struct Effect {
    std::string_view name;
    Tone (*make)();
    float peak;  // its loudest value
};

const std::vector<Effect>& effects();

// With this peak, without silence at its end.
Tone finished(const Effect& effect);

}  // namespace sounds
