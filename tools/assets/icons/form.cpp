/*
 * Builds forms as a function that measures the distance to their edge, along with a rectangle that
 * holds them. Ovals and boxes are calculated directly, shapes and blobs first become a dense
 * outline, and lines a path with widths. The operations wrap copies of the functions they start
 * from in a new one, so a form stays valid when its sources are gone, and asking it for a distance
 * runs down through all its steps. Each step must also keep the rectangle large enough.
 */
#include "assets/icons/form.h"

#include "assets/kit/forms.h"
#include "assets/kit/outline.h"

namespace assets {
namespace {

// Needs at least one place, as it starts from the first.
Rect around(const std::vector<Vec2>& places, float wider = 0) {
    Vec2 low = places.front(), high = low;
    for (Vec2 p : places) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    return Rect{low.x, low.y, high.x - low.x, high.y - low.y}.grown(wider);
}

Rect both(const Rect& a, const Rect& b) {
    return around({a.position(), b.position(), {a.right(), a.bottom()}, {b.right(), b.bottom()}});
}

// All four are needed, since after a turn any of them may lie outermost.
std::vector<Vec2> corners_of(const Rect& r) {
    return {r.position(), {r.right(), r.y}, {r.right(), r.bottom()}, {r.x, r.bottom()}};
}

Form inside(std::vector<Vec2> outline) {
    // Has to be taken before the points are moved into the function below.
    Rect bounds = around(outline);
    return {[outline = std::move(outline)](Vec2 at) { return outline_distance(outline, at); }, bounds};
}

float length_of(const std::vector<Vec2>& line) {
    float sum = 0;
    for (size_t i = 1; i < line.size(); ++i) {
        sum += distance(line[i - 1], line[i]);
    }
    return sum;
}

// Enough pieces to look round.
int pieces(const std::vector<Vec2>& line) { return std::clamp(int(length_of(line) / 4), 8, 64); }

}  // namespace

Form Form::oval(Vec2 middle, Vec2 radii, float degrees) {
    Placement2 back = Placement2::turned(-radians(degrees));
    // A square of the larger radius holds the oval however it is turned.
    float reach = std::max(radii.x, radii.y);
    return {[=](Vec2 at) {
                Vec2 q = back * (at - middle), r = q / radii;
                float k = engine::length(r), slope = engine::length(r / radii);
                // Exact on the axes, an estimate elsewhere: with radii {10, 5}, a place 20 to the
                // right has k = 2 and slope = 0.2, which gives 10. In the very middle the slope is
                // 0, so the smaller radius stands in for a division by zero.
                return slope > 0 ? k * (k - 1) / slope : -std::min(radii.x, radii.y);
            },
            Rect{middle.x, middle.y, 0, 0}.grown(reach)};
}

Form Form::box(Rect rect, float rounding) {
    // The core shrinks by the rounding, which the distance then gives back, so the edge stays on
    // the rectangle. Rounding may be at most half the shorter side; beyond that the ends fall
    // short of it.
    Vec2 middle = rect.centre(), half = rect.size() / 2 - Vec2{rounding, rounding};
    return {[=](Vec2 at) {
                Vec2 out{std::abs(at.x - middle.x) - half.x, std::abs(at.y - middle.y) - half.y};
                return engine::length(Vec2{std::max(out.x, 0.f), std::max(out.y, 0.f)}) +
                       std::min(std::max(out.x, out.y), 0.f) - rounding;
            },
            rect};
}

Form Form::shape(const std::vector<Vec2>& corners, float rounding) {
    if (rounding == 0) {
        return inside(corners);
    }
    constexpr int STEPS = 5;
    std::vector<Vec2> outline;
    for (size_t i = 0; i < corners.size(); ++i) {
        Vec2 before = corners[(i + corners.size() - 1) % corners.size()], at = corners[i];
        Vec2 after = corners[(i + 1) % corners.size()];
        // Stops at half the edge, so that the roundings of two neighbours never overlap: on an
        // edge of 10, a rounding of 8 becomes 5.
        auto towards = [&](Vec2 to) { return at + normalized(to - at) * std::min(rounding, distance(at, to) / 2); };
        Vec2 first = towards(before), last = towards(after);
        for (int k = 0; k <= STEPS; ++k) {
            float t = float(k) / STEPS;
            // A curve from `first` to `last` that is pulled towards the corner without reaching
            // it.
            outline.push_back(mix(mix(first, at, t), mix(at, last, t), t));
        }
    }
    return inside(std::move(outline));
}

Form Form::blob(const std::vector<Vec2>& points) {
    // Corners divide it into curves of their own.
    std::vector<size_t> sharp;
    // Compares in a ring, so the last point and the first can make a corner too. The second of
    // both is kept.
    for (size_t i = 0; i < points.size(); ++i) {
        if (points[i] == points[(i + 1) % points.size()]) {
            sharp.push_back((i + 1) % points.size());
        }
    }
    if (sharp.empty()) {
        return inside(curve(points, pieces(points), true));
    }
    std::vector<Vec2> outline;
    for (size_t i = 0; i < sharp.size(); ++i) {
        std::vector<Vec2> part{points[sharp[i]]};
        size_t end = sharp[(i + 1) % sharp.size()];
        // With a single corner, `end` is the start itself and the run goes once all the way round.
        for (size_t at = (sharp[i] + 1) % points.size(); at != end; at = (at + 1) % points.size()) {
            part.push_back(points[at]);
        }
        part.push_back(points[end]);
        // The run ends with both copies of the corner; one must go. A run of {91, 66}, {9, 66},
        // {9, 66} shrinks to two points and stays straight.
        part.erase(std::unique(part.begin(), part.end()), part.end());
        part = part.size() > 2 ? curve(part, pieces(part)) : part;
        // The last point is left out because the next run begins with it.
        outline.insert(outline.end(), part.begin(), part.end() - 1);
    }
    return inside(std::move(outline));
}

Form Form::line(const std::vector<Vec2>& points, const std::vector<float>& widths) {
    std::vector<Vec2> smooth = points.size() > 2 ? curve(points, pieces(points)) : points;
    // Half the widest stroke sticks out beyond the path. There must be at least one width.
    Rect bounds = around(smooth, *std::ranges::max_element(widths) / 2);
    return {[smooth, widths](Vec2 at) { return stroke_distance(smooth, widths, at); }, bounds};
}

Form Form::joined(const Form& other, float softness) const {
    return {[a = _distance, b = other._distance, softness](Vec2 at) {
                float x = a(at), y = b(at);
                // Is 1 where both are equally far and 0 once they differ by `softness`. With 8,
                // two distances of 3 give 3 - 2 = 1, so the edge moves out by up to a quarter of
                // the softness, as the rectangle does.
                float near = softness > 0 ? std::max(softness - std::abs(x - y), 0.f) / softness : 0;
                return std::min(x, y) - near * near * softness / 4;
            },
            both(_bounds, other._bounds).grown(softness / 4)};
}

Form Form::cut(const Form& other) const {
    // Cutting can only take away, so the old rectangle still holds the rest.
    return {[a = _distance, b = other._distance](Vec2 at) { return std::max(a(at), -b(at)); }, _bounds};
}

Form Form::within(const Form& other) const {
    return {[a = _distance, b = other._distance](Vec2 at) { return std::max(a(at), b(at)); },
            _bounds.cut(other._bounds)};
}

Form Form::grown(float by) const {
    // A negative `by` makes the form thinner, while the rectangle is left as it was.
    return {[a = _distance, by](Vec2 at) { return a(at) - by; }, _bounds.grown(std::max(by, 0.f))};
}

Form Form::placed(const Placement2& at) const {
    std::vector<Vec2> corners = corners_of(_bounds);
    for (Vec2& corner : corners) {
        corner = at * corner;
    }
    // Places are measured in the form's own size, so the result must be scaled back: at half size,
    // 10 becomes 5. One factor serves all directions, hence even sizes only.
    float size = engine::length(at.x);
    return {[a = _distance, back = at.inverse(), size](Vec2 p) { return a(back * p) * size; }, around(corners)};
}

Form Form::turned(float degrees, Vec2 middle) const {
    // Read from the right: the middle goes to zero, the turn happens there, then it goes back.
    return placed(Placement2::moved(middle) * Placement2::turned(radians(degrees)) * Placement2::moved(-middle));
}

Form Form::mirrored(float x) const {
    Rect other = _bounds;
    // The right side becomes the left: around 50, a form from 10 to 30 gets its twin from 70 to
    // 90.
    other.x = 2 * x - _bounds.right();
    return {[a = _distance, x](Vec2 at) { return std::min(a(at), a({2 * x - at.x, at.y})); }, both(_bounds, other)};
}

}  // namespace assets
