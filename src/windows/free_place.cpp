#include "windows/free_place.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <vector>

namespace velkor {

namespace {

bool is_free(const Rect& place, std::span<const Rect> taken) {
    return std::ranges::none_of(taken, [&](const Rect& other) { return other.overlaps(place); });
}

// What could be in the way of any place that isn't too expensive: in a crowd that is a small part.
std::vector<Rect> within_reach(std::span<const Rect> parts, std::span<const Rect> taken, const AsideCosts& costs) {
    float far = costs.most / std::min({costs.up, costs.down, costs.sideways});
    std::vector<Rect> near;
    std::ranges::copy_if(taken, std::back_inserter(near), [&](const Rect& other) {
        return std::ranges::any_of(parts, [&](const Rect& part) { return other.overlaps(part.grown(far)); });
    });
    return near;
}

}  // namespace

float AsideCosts::of(Vec2 aside) const {
    return std::abs(aside.x) * sideways + std::max(0.f, aside.y) * down + std::max(0.f, -aside.y) * up;
}

std::optional<Vec2> free_place(const Rect& box, std::span<const Rect> taken, Vec2 room, const AsideCosts& costs) {
    return free_place(std::span(&box, 1), taken, room, costs);
}

// The nearest free place touches what is in the way, or has one coordinate of the wanted one.
std::optional<Vec2> free_place(std::span<const Rect> parts, std::span<const Rect> all, Vec2 room,
                               const AsideCosts& costs) {
    const Vec2 wanted = parts.front().position();
    if (std::ranges::all_of(parts, [&](const Rect& part) { return is_free(part, all); })) {
        return wanted;
    }
    std::vector<Rect> taken = within_reach(parts, all, costs);
    std::vector<float> across{wanted.x}, down{wanted.y};
    across.reserve(1 + 2 * parts.size() * taken.size());
    down.reserve(1 + 2 * parts.size() * taken.size());
    for (const Rect& part : parts) {
        Vec2 beside = part.position() - wanted;
        for (const Rect& other : taken) {
            across.insert(across.end(),
                          {other.right() + costs.gap - beside.x, other.x - part.w - costs.gap - beside.x});
            down.insert(down.end(), {other.bottom() + costs.gap - beside.y, other.y - part.h - costs.gap - beside.y});
        }
    }
    auto fits = [&](Vec2 corner) {
        return std::ranges::all_of(parts, [&](const Rect& part) {
            Vec2 at = corner + (part.position() - wanted);
            bool inside = at.x >= 0 && at.y >= 0 && at.x + part.w <= room.x && at.y + part.h <= room.y;
            return inside && is_free({at.x, at.y, part.w, part.h}, taken);
        });
    };
    std::optional<Vec2> best;
    float least = costs.most;
    for (float x : across) {
        for (float y : down) {
            float cost = costs.of(Vec2{x, y} - wanted);
            if (cost < least && fits({x, y})) {
                best = Vec2{x, y};
                least = cost;
            }
        }
    }
    return best;
}

}  // namespace velkor
