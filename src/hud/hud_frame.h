// What all parts of the HUD share: its size, and the one event that their buttons raise.
#pragma once

#include "engine/base/event.h"
#include "engine/base/math.h"
#include "hud/hud_atlas.h"

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

struct HudFrame {
    Vec2 css{892, 412};  // its size in its own units
    float k = 1;         // pixels a unit
    // The wheel stands on the left. What is arranged around it, or would be covered by it, changes sides too.
    bool left_handed = false;
    // Map and target are made for higher screens.
    float panel_scale() const { return std::min(1.f, css.y / 600); }
    // What the map takes of the upper edge.
    float map_width() const { return std::max(84.f, 128 * panel_scale()); }

    // What the player wants, and more about it: "skill" comes with the number of the button. HudActions knows them all.
    Event<const std::string&, const Value&> act;
    // Buttons for what the game can't do yet aren't shown.
    std::function<bool(std::string_view action, const Value& argument)> can = [](auto, auto&) { return true; };

    HudAtlas atlas;
};

}  // namespace velkor
