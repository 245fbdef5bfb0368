// Whether the player stands in a world. Nearly everyone asks; only WorldEntry answers.
#pragma once

#include "engine/base/event.h"

namespace velkor {

using namespace engine;

struct CurrentWorld {
    bool in_world = false;

    Event<> left;
};

}  // namespace velkor
