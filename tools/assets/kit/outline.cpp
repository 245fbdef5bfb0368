/*
 * Finds how far a place lies from a closed outline or from the edge of a line of changing width by
 * keeping the nearest of all pieces.
 */
#include "assets/kit/outline.h"

#include "assets/kit/forms.h"

namespace assets {

float outline_distance(const std::vector<Vec2>& corners, Vec2 p) {
    float nearest = 1e12f;
    bool inside = false;
    for (size_t i = 0, last = corners.size() - 1; i < corners.size(); last = i++) {
        Vec2 a = corners[i], way = corners[last] - a, to = p - a;
        Vec2 off = to - way * std::clamp(dot(to, way) / std::max(dot(way, way), 1e-9f), 0.f, 1.f);
        nearest = std::min(nearest, dot(off, off));
        // An edge counts when it crosses the height of `p` to its right; an odd count means
        // inside. The first test also keeps `way.y` from being zero.
        if ((a.y > p.y) != (corners[last].y > p.y) && p.x < a.x + way.x * (p.y - a.y) / way.y) {
            inside = !inside;
        }
    }
    return inside ? -std::sqrt(nearest) : std::sqrt(nearest);
}

float stroke_distance(const std::vector<Vec2>& line, const std::vector<float>& widths, Vec2 at) {
    float nearest = 1e12f;
    auto pieces = float(std::max<size_t>(1, line.size() - 1));
    for (size_t i = 0; i + 1 < line.size(); ++i) {
        Vec2 way = line[i + 1] - line[i], to = at - line[i];
        float along = std::clamp(dot(to, way) / std::max(dot(way, way), 1e-12f), 0.f, 1.f);
        // Spread by number of pieces, not by length: halfway along the second of two is (1 + 0.5)
        // / 2 = 0.75.
        float width = spread(widths, (float(i) + along) / pieces);
        nearest = std::min(nearest, length(to - way * along) - width / 2);
    }
    return nearest;
}

}  // namespace assets
