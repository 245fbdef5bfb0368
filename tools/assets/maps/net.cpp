#include "assets/maps/net.h"

#include "assets/kit/edges.h"

namespace maps {
namespace {

using Place = Net::Place;

// Twice the area; positive when c lies to the left of the way from a to b.
int64_t left_of(Place a, Place b, Place c) {
    return int64_t(b.x - a.x) * (c.y - a.y) - int64_t(b.y - a.y) * (c.x - a.x);
}

// Whether d lies within the circle through the other three, which are counter-clockwise.
bool in_circle(Place a, Place b, Place c, Place d) {
    auto away = [&](Place p) { return std::array<int64_t, 3>{p.x - d.x, p.y - d.y, 0}; };
    auto [ax, ay, _1] = away(a);
    auto [bx, by, _2] = away(b);
    auto [cx, cy, _3] = away(c);
    auto far = [](int64_t x, int64_t y) { return __int128(x) * x + __int128(y) * y; };
    return far(ax, ay) * (bx * cy - cx * by) - far(bx, by) * (ax * cy - cx * ay) + far(cx, cy) * (ax * by - bx * ay) >
           0;
}

int next(int corner) { return (corner + 1) % 3; }
int last(int corner) { return (corner + 2) % 3; }

}  // namespace

Net::Net(int size) {
    points = {{0, 0}, {size, 0}, {size, size}, {0, size}};
    triangles = {{{0, 1, 2}, {-1, 1, -1}}, {{0, 2, 3}, {-1, -1, 0}}};
    changed = {0, 1};
    _at = {0, 0, 0, 1};
}

int Net::corner_of(int triangle, int point) const {
    const auto& corners = triangles[size_t(triangle)].points;
    return corners[0] == point ? 0 : corners[1] == point ? 1 : 2;
}

void Net::set_beside(int triangle, int old_neighbour, int neighbour) {
    if (triangle >= 0) {
        for (int& beside : triangles[size_t(triangle)].beside) {
            if (beside == old_neighbour) {
                beside = neighbour;
                return;
            }
        }
    }
}

// Walks from triangle to triangle towards the place.
int Net::find(Place at) {
    int here = _last;
    for (bool moved = true; moved;) {
        moved = false;
        for (int i = 0; i < 3 && !moved; ++i) {
            const Triangle& t = triangles[size_t(here)];
            Place a = points[size_t(t.points[size_t(next(i))])], b = points[size_t(t.points[size_t(last(i))])];
            if (left_of(a, b, at) < 0 && t.beside[size_t(i)] >= 0) {
                here = t.beside[size_t(i)];
                moved = true;
            }
        }
    }
    return _last = here;
}

int Net::add(Place at) {
    int here = find(at);
    int on_edge = -1;
    for (int i = 0; i < 3; ++i) {
        const Triangle& t = triangles[size_t(here)];
        if (points[size_t(t.points[size_t(i)])] == at) {
            return t.points[size_t(i)];
        }
        if (left_of(points[size_t(t.points[size_t(next(i))])], points[size_t(t.points[size_t(last(i))])], at) == 0) {
            on_edge = i;
        }
    }
    int point = int(points.size());
    points.push_back(at);
    _at.push_back(here);
    on_edge < 0 ? split(here, point) : split_edge(here, on_edge, point);
    return point;
}

void Net::split(int triangle, int point) {
    auto [a, b, c] = triangles[size_t(triangle)].points;
    auto [beside_a, beside_b, beside_c] = triangles[size_t(triangle)].beside;
    int two = int(triangles.size()), three = two + 1;
    triangles[size_t(triangle)] = {{a, b, point}, {two, three, beside_c}};
    triangles.push_back({{b, c, point}, {three, triangle, beside_a}});
    triangles.push_back({{c, a, point}, {triangle, two, beside_b}});
    set_beside(beside_a, triangle, two);
    set_beside(beside_b, triangle, three);
    _at[size_t(a)] = _at[size_t(b)] = triangle;
    _at[size_t(c)] = two;
    for (int t : {triangle, two, three}) {
        changed.push_back(t);
        settle(t, 2);
    }
}

// The point lies on the edge across from the corner: two triangles become four, or one two at the border.
void Net::split_edge(int triangle, int corner, int point) {
    Triangle old = triangles[size_t(triangle)];
    int a = old.points[size_t(corner)], b = old.points[size_t(next(corner))], c = old.points[size_t(last(corner))];
    int beside_b = old.beside[size_t(next(corner))], beside_c = old.beside[size_t(last(corner))];
    int other = old.beside[size_t(corner)];
    if (_drawn.erase(edge_key(b, c)) > 0) {
        _drawn.insert(edge_key(b, point));
        _drawn.insert(edge_key(point, c));
    }
    int half = int(triangles.size());
    triangles.push_back({{a, point, c}, {-1, beside_b, triangle}});
    triangles[size_t(triangle)] = {{a, b, point}, {-1, half, beside_c}};
    set_beside(beside_b, triangle, half);
    _at[size_t(a)] = _at[size_t(b)] = triangle;
    _at[size_t(c)] = half;
    std::vector<std::pair<int, int>> made{{triangle, 2}, {half, 1}};
    if (other >= 0) {
        Triangle across = triangles[size_t(other)];
        int b_there = corner_of(other, b), c_there = corner_of(other, c),
            d = across.points[size_t(3 - b_there - c_there)];
        int beyond_b = across.beside[size_t(b_there)], beyond_c = across.beside[size_t(c_there)];
        int other_half = int(triangles.size());
        triangles.push_back({{d, point, b}, {triangle, beyond_c, other}});
        triangles[size_t(other)] = {{d, c, point}, {half, other_half, beyond_b}};
        set_beside(beyond_c, other, other_half);
        triangles[size_t(triangle)].beside[0] = other_half;
        triangles[size_t(half)].beside[0] = other;
        _at[size_t(d)] = _at[size_t(c)] = other;
        _at[size_t(b)] = other_half;
        made.emplace_back(other, 2);
        made.emplace_back(other_half, 1);
    }
    for (auto [t, at] : made) {
        changed.push_back(t);
        settle(t, corner_of(t, point));
    }
}

bool Net::must_turn(int triangle, int corner) const {
    const Triangle& t = triangles[size_t(triangle)];
    int other = t.beside[size_t(corner)];
    int b = t.points[size_t(next(corner))], c = t.points[size_t(last(corner))];
    if (other < 0 || _drawn.contains(edge_key(b, c))) {
        return false;
    }
    int far = triangles[size_t(other)].points[size_t(3 - corner_of(other, b) - corner_of(other, c))];
    return in_circle(points[size_t(t.points[size_t(corner)])], points[size_t(b)], points[size_t(c)],
                     points[size_t(far)]);
}

void Net::settle(int triangle, int corner) {
    std::vector<std::pair<int, int>> waiting{{triangle, triangles[size_t(triangle)].points[size_t(corner)]}};
    while (!waiting.empty()) {
        auto [here, point] = waiting.back();
        waiting.pop_back();
        int at = corner_of(here, point);
        if (triangles[size_t(here)].points[size_t(at)] != point || !must_turn(here, at)) {
            continue;
        }
        int other = triangles[size_t(here)].beside[size_t(at)];
        turn(here, at);
        changed.push_back(here);
        changed.push_back(other);
        waiting.emplace_back(here, point);
        waiting.emplace_back(other, point);
    }
}

// Of the four corners of two triangles, a and d are joined now instead of b and c.
void Net::turn(int triangle, int corner) {
    Triangle old = triangles[size_t(triangle)];
    int a = old.points[size_t(corner)], b = old.points[size_t(next(corner))], c = old.points[size_t(last(corner))];
    int other = old.beside[size_t(corner)];
    int b_there = corner_of(other, b), c_there = corner_of(other, c);
    int d = triangles[size_t(other)].points[size_t(3 - b_there - c_there)];
    int beside_b = old.beside[size_t(next(corner))], beside_c = old.beside[size_t(last(corner))];
    int beyond_b = triangles[size_t(other)].beside[size_t(b_there)],
        beyond_c = triangles[size_t(other)].beside[size_t(c_there)];
    triangles[size_t(triangle)] = {{a, b, d}, {beyond_c, other, beside_c}};
    triangles[size_t(other)] = {{a, d, c}, {beyond_b, beside_b, triangle}};
    set_beside(beyond_c, other, triangle);
    set_beside(beside_b, triangle, other);
    _at[size_t(a)] = _at[size_t(b)] = _at[size_t(d)] = triangle;
    _at[size_t(c)] = other;
}

// ---- lines

bool Net::joined(int from, int to) const {
    // Round the point, to the left as far as it goes, then to the right.
    for (int way : {1, 2}) {
        int here = _at[size_t(from)];
        do {
            const Triangle& t = triangles[size_t(here)];
            if (std::find(t.points.begin(), t.points.end(), to) != t.points.end()) {
                return true;
            }
            here = t.beside[size_t((corner_of(here, from) + way) % 3)];
        } while (here >= 0 && here != _at[size_t(from)]);
        if (here >= 0) {
            return false;
        }
    }
    return false;
}

void Net::draw(int from, int to) {
    Place a = points[size_t(from)], b = points[size_t(to)];
    if (from == to) {
        return;
    }
    if (joined(from, to)) {
        _drawn.insert(edge_key(from, to));
        return;
    }
    Place half{(a.x + b.x) / 2, (a.y + b.y) / 2};
    if (half == a || half == b) {
        return;
    }
    int middle = add(half);
    draw(from, middle);
    draw(middle, to);
}

}  // namespace maps
