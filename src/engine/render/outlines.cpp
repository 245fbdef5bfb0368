/*
 * Turns lines and areas into quads whose borders fade over about a pixel. LineMaker drops doubled
 * points, works out a joint at each remaining point and lays a quad between neighbouring joints.
 * AreaMaker moves the outline half a pixel inwards and outwards, fills the inner one with
 * triangles and puts a fading strip between the two. Both append to the caller's list and share
 * `normal_of` and `mitre` for their corners.
 */
#include "engine/render/outlines.h"

#include <array>

namespace engine {
namespace {

constexpr float SAME_POINT = 0.01f;

// The direction turned by a quarter from x towards y: an edge along (1, 0) has the normal (0, 1).
// The points must differ, or there is no direction.
Vec2 normal_of(Vec2 from, Vec2 to) {
    Vec2 d = normalized(to - from);
    return {-d.y, d.x};
}

// The way from a corner to where its two edges meet again when both are moved out by one.
Vec2 mitre(Vec2 normal, Vec2 next_normal, float longest) {
    // The result has the length sqrt(2 / (1 + c)): 1.41 at a right angle, 2 where the line turns
    // by 120 degrees. Near c = -1 the line runs straight back and the division would explode,
    // hence the early return.
    float c = dot(normal, next_normal);
    Vec2 sum = normal + next_normal;
    if (c < -0.99f) {
        return normal;
    }
    Vec2 m = sum / (1 + c);
    float l = length(m);
    return l > longest ? m * (longest / l) : m;
}

// ---- lines

// Where two pieces of a line meet. Both sides have a point at the end of the one piece and one at the start of the
// next; only on the outside of a sharp corner they differ.
struct Joint {
    std::array<Vec2, 2> end, start;
    int gap = -1;  // the side on which they do
};

class LineMaker {
public:
    // `_reach` is one pixel more than half the width, which leaves room for the soft border beside
    // the line.
    LineMaker(std::span<const Vec2> points, bool closed, float width, Color color, std::vector<DrawnQuad>& out)
        : _closed(closed), _half(width / 2), _reach(width / 2 + 1), _color(color), _out(out) {
        for (Vec2 p : points) {
            // Compares with the last point kept, not the last one given, so a slow creep of tiny
            // steps still adds a point once it has gone far enough. `normal_of` relies on
            // neighbours being apart.
            if (_points.empty() || distance(p, _points.back()) > SAME_POINT) {
                _points.push_back(p);
            }
        }
        if (_closed && _points.size() > 1 && distance(_points.front(), _points.back()) <= SAME_POINT) {
            _points.pop_back();
        }
    }

    void make() {
        size_t count = _points.size();
        if (count < 2) {
            return;
        }
        if (count == 2) {
            // There and back over the same two points would draw the piece twice.
            _closed = false;
        }
        if (!_closed) {
            // Must come before the joints are made, because it moves the end points in `_points`.
            end_softly(_points[0], _points[1]);
            end_softly(_points[count - 1], _points[count - 2]);
        }
        Joint first = joint(0);
        Joint before = first;
        for (size_t i = 1; i < count; ++i) {
            Joint next = joint(i);
            piece(before, next);
            before = next;
        }
        if (_closed) {
            piece(before, first);
        }
    }

private:
    // The last pixel of an open line fades out.
    void end_softly(Vec2& end, Vec2 inner) {
        Vec2 out = normalized(end - inner);
        Vec2 side = normal_of(inner, end) * _reach;
        // A line that ends at x = 10 becomes solid up to 9.5 and fades out until 10.5. A very
        // short one gives up at most half of its length, so that its ends don't pass each other.
        end = end - out * std::min(0.5f, distance(end, inner) / 2);
        add(end + side, end + out + side, end + out - side, end - side, _color.faded(0));
    }

    Joint joint(size_t i) const {
        size_t count = _points.size();
        Vec2 at = _points[i];
        bool has_before = _closed || i > 0, has_after = _closed || i + 1 < count;
        // At the ends of an open line one of these wraps round to the far end. It does no harm:
        // `in` and `out` are equal there, and the function returns before `room` is measured.
        Vec2 before = _points[(i + count - 1) % count], after = _points[(i + 1) % count];
        Vec2 in = has_before ? normal_of(before, at) : normal_of(at, after);
        Vec2 out = has_after ? normal_of(at, after) : in;
        constexpr float SHARP = -0.5f;  // beyond this a corner would stick out like a thorn
        if (dot(in, out) > SHARP) {
            Vec2 m = mitre(in, out, 3) * _reach;
            return {{at + m, at - m}, {at + m, at - m}};
        }
        // The inside point must not lie beyond the ends of short pieces.
        float room = std::min(distance(before, at), distance(at, after));
        Vec2 m = mitre(in, out, std::max(1.f, room / _reach)) * _reach;
        // With a positive cross product the line turns towards its normals, so side 0 is the inner
        // one and side 1 gets the gap.
        int outside = cross(in, out) > 0 ? 1 : 0;
        float sign = outside == 0 ? 1.f : -1.f;
        Joint joint{{at + m, at - m}, {at + m, at - m}, outside};
        joint.end[size_t(outside)] = at + in * (_reach * sign);
        joint.start[size_t(outside)] = at + out * (_reach * sign);
        return joint;
    }

    void piece(const Joint& from, const Joint& to) {
        add(from.start[0], to.end[0], to.end[1], from.start[1], _color);
        // A triangle closes the gap, written as a quad with the inner point twice. The doubled
        // point takes the two slots of its own side, so that `add` gives the right `place` to both
        // sides. The gap belongs to the piece that arrives; for a closed line the last piece
        // closes that of the first joint.
        if (to.gap == 0) {
            add(to.end[0], to.start[0], to.end[1], to.end[1], _color);
        } else if (to.gap == 1) {
            add(to.end[0], to.end[0], to.start[1], to.end[1], _color);
        }
    }

    // The first two corners lie on one side of the line, the others on the other. The middle two have the colour of
    // its far end.
    void add(Vec2 a, Vec2 b, Vec2 c, Vec2 d, Color far) {
        DrawnQuad quad;
        Vec2 corners[4] = {a, b, c, d};
        for (int i = 0; i < 4; ++i) {
            quad.at[i] = corners[i];
            // Distance from the middle of the line, with a sign for the side; together with
            // `half_width` it tells how far a pixel is from the border.
            quad.place[i] = {0, i < 2 ? _reach : -_reach};
            quad.color[i] = i == 1 || i == 2 ? far : _color;
        }
        quad.half_width = _half;
        _out.push_back(quad);
    }

    std::vector<Vec2> _points;
    bool _closed;
    float _half, _reach;
    Color _color;
    std::vector<DrawnQuad>& _out;
};

// ---- areas

class AreaMaker {
public:
    AreaMaker(const Area& area, std::vector<DrawnQuad>& out) : _area(area), _out(out) {}

    void make() {
        size_t count = _area.points.size();
        if (count < 3) {
            return;
        }
        // Comes first, as it sets `_turn` for the corner tests and `_inside` for the quads.
        make_edges();
        if (convex()) {
            // A fan around point 0, two triangles to a quad. Five points give 0 1 2 3 and 0 3 4 4,
            // where the repeated last point leaves a triangle.
            for (size_t i = 1; i + 1 < count; i += 2) {
                inner_quad(0, i, i + 1, std::min(i + 2, count - 1));
            }
        } else {
            cut_ears();
        }
        for (size_t i = 0; i < count; ++i) {
            soft_edge(i, (i + 1) % count);
        }
    }

private:
    // Half of the last pixel lies inside the outline, half outside.
    void make_edges() {
        std::span<const Vec2> points = _area.points;
        size_t count = points.size();
        float area = 0;
        for (size_t i = 0; i < count; ++i) {
            // Adds up to twice the area, whose sign tells which way the outline runs. `_turn`
            // carries that sign into the later tests, so that both directions work.
            area += cross(points[i], points[(i + 1) % count]);
        }
        _turn = area < 0 ? -1.f : 1.f;
        _inside.resize(count);
        _outside.resize(count);
        for (size_t i = 0; i < count; ++i) {
            // In the square (0,0), (10,0), (10,10), (0,10) the first corner gets the mitre (1, 1),
            // so its points are (0.5, 0.5) inside and (-0.5, -0.5) outside. The limit keeps sharp
            // corners from moving more than 1.25 pixels.
            Vec2 m = mitre(edge_normal(i, -1), edge_normal(i, 1), 2.5f) * (0.5f * _turn);
            _inside[i] = points[i] + m;
            _outside[i] = points[i] - m;
        }
    }

    // Of the edge that leaves a point in this direction, whatever points lie on top of it.
    Vec2 edge_normal(size_t i, int step) const {
        std::span<const Vec2> points = _area.points;
        size_t count = points.size();
        size_t other = i;
        for (size_t tries = 1; tries < count; ++tries) {
            // For a step of -1 the unsigned sum wraps around and comes out as other + count - 1.
            other = (other + count + size_t(step)) % count;
            if (distance(points[other], points[i]) > SAME_POINT) {
                return step > 0 ? normal_of(points[i], points[other]) : normal_of(points[other], points[i]);
            }
        }
        return {};
    }

    float corner(size_t a, size_t b, size_t c) const {
        // Positive where the outline bulges outwards, negative at a dent, whichever way it runs.
        return cross(_area.points[b] - _area.points[a], _area.points[c] - _area.points[b]) * _turn;
    }

    bool convex() const {
        size_t count = _area.points.size();
        for (size_t i = 0; i < count; ++i) {
            if (corner(i, (i + 1) % count, (i + 2) % count) < -SAME_POINT) {
                return false;
            }
        }
        return true;
    }

    bool inside_triangle(Vec2 p, size_t a, size_t b, size_t c) const {
        std::span<const Vec2> q = _area.points;
        // Points on the border count as inside and so prevent an ear.
        return cross(q[b] - q[a], p - q[a]) * _turn >= 0 && cross(q[c] - q[b], p - q[b]) * _turn >= 0 &&
               cross(q[a] - q[c], p - q[c]) * _turn >= 0;
    }

    bool is_ear(const std::vector<size_t>& left, size_t i) const {
        size_t count = left.size();
        size_t a = left[(i + count - 1) % count], b = left[i], c = left[(i + 1) % count];
        if (corner(a, b, c) < 0) {
            return false;
        }
        return std::none_of(left.begin(), left.end(), [&](size_t p) {
            return p != a && p != b && p != c && inside_triangle(_area.points[p], a, b, c);
        });
    }

    void cut_ears() {
        std::vector<size_t> left(_area.points.size());
        for (size_t i = 0; i < left.size(); ++i) {
            left[i] = i;
        }
        // Each round gives one triangle and removes its tip, so n points end after n - 2
        // triangles, even when no proper ear is found.
        while (left.size() >= 3) {
            size_t ear = 0;
            while (ear < left.size() && !is_ear(left, ear)) {
                ++ear;
            }
            // An outline that crosses itself may have none; any corner will do.
            ear %= left.size();
            size_t count = left.size();
            inner_quad(left[(ear + count - 1) % count], left[ear], left[(ear + 1) % count], left[(ear + 1) % count]);
            left.erase(left.begin() + std::ptrdiff_t(ear));
        }
    }

    void inner_quad(size_t a, size_t b, size_t c, size_t d) {
        DrawnQuad quad;
        size_t corners[4] = {a, b, c, d};
        for (int i = 0; i < 4; ++i) {
            set(quad, i, _inside[corners[i]], corners[i], 1);
        }
        _out.push_back(quad);
    }

    void soft_edge(size_t a, size_t b) {
        DrawnQuad quad;
        set(quad, 0, _inside[a], a, 1);
        set(quad, 1, _inside[b], b, 1);
        set(quad, 2, _outside[b], b, 0);
        set(quad, 3, _outside[a], a, 0);
        _out.push_back(quad);
    }

    void set(DrawnQuad& quad, int corner, Vec2 at, size_t point, float opacity) const {
        quad.at[corner] = at;
        quad.place[corner] = _area.place(point);
        // The inner and the outer copy of a point share its colour and place; only the opacity
        // differs.
        quad.color[corner] = _area.color(point).faded(opacity);
    }

    const Area& _area;
    std::vector<DrawnQuad>& _out;
    std::vector<Vec2> _inside, _outside;
    float _turn = 1;
};

}  // namespace

void draw_line(std::span<const Vec2> points, bool closed, float width, Color color, std::vector<DrawnQuad>& out) {
    LineMaker(points, closed, width, color, out).make();
}

void fill_area(const Area& area, std::vector<DrawnQuad>& out) { AreaMaker(area, out).make(); }

}  // namespace engine
