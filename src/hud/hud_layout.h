// Where the player put the groups of the HUD. It is kept for the next time.
//
//     HudLayout layout;
//     layout.load();
//     wheel.set_spot(layout.spot("wheel"));
#pragma once

#include "engine/base/math.h"
#include "engine/base/value.h"

#include <string_view>

namespace velkor {

using namespace engine;

struct HudSpot {
    Vec2 offset;  // from where it stands by itself
    float scale = 1;
    float opacity = 1;

    bool operator==(const HudSpot&) const = default;
};

class HudLayout {
public:
    void load();
    void save() const;

    // Within the limits for scale and opacity.
    HudSpot spot(std::string_view group) const;
    void set_spot(std::string_view group, const HudSpot& spot);
    void reset(std::string_view group);
    void reset_all();

private:
    Record _spots;
};

}  // namespace velkor
