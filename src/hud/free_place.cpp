#include "hud/free_place.h"

#include <algorithm>
#include <vector>

namespace velkor {

// The nearest free place touches what is in the way, or has one coordinate of the wanted one.
std::optional<Vec2> free_place(const Rect& box, std::span<const Rect> taken, Vec2 room, const AsideCosts& costs) {
    auto is_free = [&](const Rect& place) {
        return std::ranges::none_of(taken, [&](const Rect& other) { return other.overlaps(place); });
    };
    if (is_free(box)) {
        return box.position();
    }
    std::vector<float> across{box.x}, down{box.y};
    for (const Rect& other : taken) {
        across.insert(across.end(), {other.right() + costs.gap, other.x - box.w - costs.gap});
        down.insert(down.end(), {other.bottom() + costs.gap, other.y - box.h - costs.gap});
    }
    std::optional<Vec2> best;
    float least = costs.most;
    for (float x : across) {
        for (float y : down) {
            float cost = std::abs(x - box.x) * costs.sideways + std::max(0.f, y - box.y) * costs.down +
                         std::max(0.f, box.y - y) * costs.up;
            bool inside = x >= 0 && y >= 0 && x + box.w <= room.x && y + box.h <= room.y;
            if (inside && cost < least && is_free({x, y, box.w, box.h})) {
                best = Vec2{x, y};
                least = cost;
            }
        }
    }
    return best;
}

}  // namespace velkor
