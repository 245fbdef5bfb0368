// The HUD, as far as windows and questions have to do with it: it makes way for them, and they keep clear of it.
#pragma once

#include "engine/base/math.h"

#include <vector>

namespace velkor {

using namespace engine;

class HudBelow {
public:
    // So many pixels is one of its units, in which all places here are.
    virtual float unit() const = 0;
    // What a notch leaves of the screen.
    virtual Rect room() const = 0;

    virtual void make_way() = 0;
    virtual void come_back() = 0;

    // What is pressed or read there and never makes room for anything.
    virtual std::vector<Rect> fixed_areas() const = 0;

protected:
    ~HudBelow() = default;
};

inline Rect in_units(Rect pixels, const HudBelow& hud) {
    float k = hud.unit();
    return Rect{pixels.x / k, pixels.y / k, pixels.w / k, pixels.h / k}.moved(-hud.room().position());
}

}  // namespace velkor
