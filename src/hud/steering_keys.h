// W, A, S and D or the arrow keys, as a stick. With Ctrl or Alt they mean something else.
//
//     world.host.steering_keys = [this] { return _keys.direction(); };
#pragma once

#include "engine/os/input.h"
#include "engine/ui/ui.h"

#include <bitset>

namespace velkor {

using namespace engine;

class SteeringKeys {
public:
    SteeringKeys();

    // Up is -y. None while the keys belong to a text.
    Vec2 direction() const;

private:
    float held(Key letter, Key arrow) const { return _held[size_t(letter)] || _held[size_t(arrow)]; }

    std::bitset<size_t(Key::COUNT)> _held;
    Life _life;
};

}  // namespace velkor
