/*
 * Turns a few points into a smooth line of short pieces and tells how places lie to it. The
 * constructor stores the length up to each point and a box around them all; `nearest` and `at`
 * find a piece and mix between its ends, while `beyond` uses the box to avoid the search.
 */
#include "assets/maps/way.h"

#include "assets/kit/forms.h"

namespace maps {

Way::Way(const std::vector<Vec2>& through, std::vector<float> widths) : _widths(std::move(widths)) {
    constexpr float PIECE = 14;
    float length = 0;
    for (size_t i = 1; i < through.size(); ++i) {
        length += distance(through[i - 1], through[i]);
    }
    _line = curve(through, std::max(2, int(length / PIECE)));
    for (size_t i = 0; i < _line.size(); ++i) {
        _along.push_back(i == 0 ? 0 : _along.back() + distance(_line[i - 1], _line[i]));
        _low = {std::min(_low.x, _line[i].x), std::min(_low.y, _line[i].y)};
        _high = {std::max(_high.x, _line[i].x), std::max(_high.y, _line[i].y)};
    }
}

Way::Spot Way::nearest(Vec2 at) const {
    Spot best;
    float nearest = 1e12f;
    for (size_t i = 0; i + 1 < _line.size(); ++i) {
        Vec2 way = _line[i + 1] - _line[i], to = at - _line[i];
        // The clamp keeps the spot on the piece, so places past an end are measured from that end.
        float share = std::clamp(dot(to, way) / dot(way, way), 0.f, 1.f);
        Vec2 off = to - way * share;
        if (float far = dot(off, off); far < nearest) {
            nearest = far;
            best.at = _line[i] + way * share;
            best.direction = way;
            best.along = mix(_along[i], _along[i + 1], share);
            // Only the sign is kept, for the side; the distance replaces the size after the loop.
            best.beside = cross(way, off);
        }
    }
    best.direction = normalized(best.direction);
    best.beside = std::copysign(std::sqrt(nearest), best.beside);
    best.width = spread(_widths, best.along / length());
    return best;
}

float Way::beyond(Vec2 at, float reach) const {
    Vec2 out{std::max({_low.x - at.x, at.x - _high.x, 0.f}), std::max({_low.y - at.y, at.y - _high.y, 0.f})};
    float widest = *std::max_element(_widths.begin(), _widths.end()) / 2;
    // Never more than the true distance, so a result above `reach` is only a lower bound.
    if (float far = engine::length(out) - widest; far > reach) {
        return far;
    }
    Spot spot = nearest(at);
    return std::abs(spot.beside) - spot.width / 2;
}

Way::Spot Way::at(float along) const {
    // Leaving out the first and last entry keeps `i + 1` within the line, even for an `along`
    // before the start or past the end.
    auto after = std::upper_bound(_along.begin() + 1, _along.end() - 1, along);
    auto i = size_t(after - _along.begin()) - 1;
    float share = std::clamp((along - _along[i]) / (_along[i + 1] - _along[i]), 0.f, 1.f);
    Spot spot;
    spot.beside = 0;
    spot.along = along;
    spot.width = spread(_widths, along / length());
    spot.at = mix(_line[i], _line[i + 1], share);
    spot.direction = normalized(_line[i + 1] - _line[i]);
    return spot;
}

}  // namespace maps
