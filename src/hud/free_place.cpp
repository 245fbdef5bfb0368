#include "hud/free_place.h"

#include <algorithm>
#include <iterator>
#include <vector>

namespace velkor {

namespace {

bool is_free(const Rect& place, std::span<const Rect> taken) {
    return std::ranges::none_of(taken, [&](const Rect& other) { return other.overlaps(place); });
}

// What could be in the way of any place that isn't too expensive: in a crowd that is a small part.
std::vector<Rect> within_reach(const Rect& box, std::span<const Rect> taken, const AsideCosts& costs) {
    Rect reach = box.grown(costs.most / std::min({costs.up, costs.down, costs.sideways}));
    std::vector<Rect> near;
    std::ranges::copy_if(taken, std::back_inserter(near), [&](const Rect& other) { return other.overlaps(reach); });
    return near;
}

}  // namespace

// The nearest free place touches what is in the way, or has one coordinate of the wanted one.
std::optional<Vec2> free_place(const Rect& box, std::span<const Rect> all, Vec2 room, const AsideCosts& costs) {
    if (is_free(box, all)) {
        return box.position();
    }
    std::vector<Rect> taken = within_reach(box, all, costs);
    std::vector<float> across{box.x}, down{box.y};
    across.reserve(1 + 2 * taken.size());
    down.reserve(1 + 2 * taken.size());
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
            if (inside && cost < least && is_free({x, y, box.w, box.h}, taken)) {
                best = Vec2{x, y};
                least = cost;
            }
        }
    }
    return best;
}

}  // namespace velkor
