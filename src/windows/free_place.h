// Finds a place for a box where it covers nothing, as near as possible to where it would like to stand.
//
//     std::optional<Vec2> corner = free_place({x, y, 120, 30}, taken, screen, {.sideways = 3});
#pragma once

#include "engine/base/math.h"

#include <optional>
#include <span>

namespace velkor {

using namespace engine;

// What a unit costs in each direction; the cheapest place is chosen.
struct AsideCosts {
    float up = 1, down = 1, sideways = 1;
    float most = 1e5f;
    float gap = 4;  // to what was in the way

    float of(Vec2 aside) const;
};

// Its upper left corner, within a room of that size; none when there is no free place for that cost.
std::optional<Vec2> free_place(const Rect& box, std::span<const Rect> taken, Vec2 room, const AsideCosts& costs);
// The same for a box with something beside it that goes where it goes. The corner is that of the first part.
std::optional<Vec2> free_place(std::span<const Rect> parts, std::span<const Rect> taken, Vec2 room,
                               const AsideCosts& costs);

}  // namespace velkor
