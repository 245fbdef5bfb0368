#include "assets/kit/triangle_net.h"

#include <algorithm>
#include <tuple>

namespace assets {
namespace {

constexpr float TOO_LONG = 1.34f;
constexpr float TOO_SHORT = 0.75f;

float corner_angle(Vec3 at, Vec3 a, Vec3 b) {
    return std::acos(std::clamp(dot(normalized(a - at), normalized(b - at)), -1.f, 1.f));
}

}  // namespace

int TriangleNet::add_place(Vec3 at, bool on_seam) {
    places.push_back({.at = at, .on_seam = on_seam, .around = {}});
    return int(places.size()) - 1;
}

void TriangleNet::add_triangle(int a, int b, int c) {
    for (int place : {a, b, c}) {
        places[size_t(place)].around.push_back(int(triangles.size()));
    }
    triangles.push_back({a, b, c});
}

// ---- questions

std::vector<TriangleNet::Edge> TriangleNet::edges() const {
    std::vector<Edge> result;
    for (const auto& t : triangles) {
        for (size_t i = 0; t[0] >= 0 && i < 3; ++i) {
            int a = t[i], b = t[(i + 1) % 3];
            // Inner edges are met twice, once in each direction.
            if (a < b || beside(a, b)[1] < 0) {
                const Place &p = places[size_t(a)], &q = places[size_t(b)];
                result.push_back({a, b, distance(p.at, q.at) / std::min(p.size, q.size)});
            }
        }
    }
    return result;
}

std::vector<int> TriangleNet::neighbours(int place) const {
    std::vector<int> result;
    for (int triangle : places[size_t(place)].around) {
        for (int other : triangles[size_t(triangle)]) {
            if (other != place && std::find(result.begin(), result.end(), other) == result.end()) {
                result.push_back(other);
            }
        }
    }
    return result;
}

std::array<int, 2> TriangleNet::beside(int a, int b) const {
    std::array<int, 2> result{-1, -1};
    size_t count = 0;
    for (int triangle : places[size_t(a)].around) {
        const auto& t = triangles[size_t(triangle)];
        if (count < 2 && std::find(t.begin(), t.end(), b) != t.end()) {
            result[count++] = triangle;
        }
    }
    return result;
}

int TriangleNet::opposite(int triangle, int a, int b) const {
    for (int place : triangles[size_t(triangle)]) {
        if (place != a && place != b) {
            return place;
        }
    }
    return -1;
}

Vec3 TriangleNet::normal(int triangle) const {
    const auto& t = triangles[size_t(triangle)];
    Vec3 a = places[size_t(t[0])].at;
    return normalized(cross(places[size_t(t[1])].at - a, places[size_t(t[2])].at - a));
}

void TriangleNet::replace(int triangle, int from, int to) {
    std::erase(places[size_t(from)].around, triangle);
    places[size_t(to)].around.push_back(triangle);
    auto& t = triangles[size_t(triangle)];
    std::replace(t.begin(), t.end(), from, to);
}

// ---- long edges

void TriangleNet::split_long_edges(const std::function<void(Place&)>& settle) {
    std::vector<Edge> all = edges();
    std::sort(all.begin(), all.end(),
              [](const Edge& a, const Edge& b) { return std::tie(b.length, a.a, a.b) < std::tie(a.length, b.a, b.b); });
    for (const Edge& edge : all) {
        if (edge.length > TOO_LONG && beside(edge.a, edge.b)[0] >= 0) {
            split(edge.a, edge.b, settle);
        }
    }
}

void TriangleNet::split(int a, int b, const std::function<void(Place&)>& settle) {
    auto sides = beside(a, b);
    bool on_seam = sides[1] < 0;
    int half = add_place((places[size_t(a)].at + places[size_t(b)].at) / 2, on_seam);
    settle(places[size_t(half)]);
    for (int triangle : sides) {
        if (triangle < 0) {
            continue;
        }
        auto other = triangles[size_t(triangle)];
        std::replace(other.begin(), other.end(), a, half);
        replace(triangle, b, half);
        add_triangle(other[0], other[1], other[2]);
    }
}

// ---- short edges

void TriangleNet::collapse_short_edges() {
    std::vector<Edge> all = edges();
    std::sort(all.begin(), all.end(),
              [](const Edge& a, const Edge& b) { return std::tie(a.length, a.a, a.b) < std::tie(b.length, b.a, b.b); });
    for (const Edge& edge : all) {
        const Place &a = places[size_t(edge.a)], &b = places[size_t(edge.b)];
        bool short_still = distance(a.at, b.at) < TOO_SHORT * std::min(a.size, b.size);
        if (short_still && beside(edge.a, edge.b)[0] >= 0) {
            a.on_seam ? collapse(edge.b, edge.a) : collapse(edge.a, edge.b);
        }
    }
}

bool TriangleNet::collapse(int gone, int kept) {
    Place &from = places[size_t(gone)], &to = places[size_t(kept)];
    auto sides = beside(gone, kept);
    bool on_border = sides[1] < 0;
    if (from.on_seam && !on_border) {
        return false;
    }
    // Both may share no neighbours but those across the edge, or the skin would fold onto itself.
    std::vector<int> around = neighbours(gone), others = neighbours(kept);
    auto shared = std::count_if(around.begin(), around.end(), [&](int place) {
        return std::find(others.begin(), others.end(), place) != others.end();
    });
    if (shared != (on_border ? 1 : 2) || others.size() <= 3) {
        return false;
    }
    Vec3 at = to.on_seam && !from.on_seam ? to.at : (from.at + to.at) / 2;
    if (!stays_even(gone, kept, at) || !stays_even(kept, gone, at)) {
        return false;
    }
    for (int triangle : sides) {
        if (triangle >= 0) {
            for (int place : triangles[size_t(triangle)]) {
                std::erase(places[size_t(place)].around, triangle);
            }
            triangles[size_t(triangle)] = {-1, -1, -1};
        }
    }
    for (int triangle : std::vector<int>(from.around)) {
        replace(triangle, gone, kept);
    }
    to.at = at;
    return true;
}

// No triangle around `moved` turns over, and no edge gets too long, when it comes to another place.
bool TriangleNet::stays_even(int moved, int other, Vec3 at) const {
    for (int triangle : places[size_t(moved)].around) {
        auto t = triangles[size_t(triangle)];
        if (std::find(t.begin(), t.end(), other) != t.end()) {
            continue;
        }
        std::array<Vec3, 3> corners;
        for (size_t i = 0; i < 3; ++i) {
            const Place& place = places[size_t(t[i])];
            corners[i] = t[i] == moved ? at : place.at;
            if (t[i] != moved && distance(place.at, at) > TOO_LONG * place.size) {
                return false;
            }
        }
        Vec3 after = normalized(cross(corners[1] - corners[0], corners[2] - corners[0]));
        if (dot(after, normal(triangle)) < 0.5f) {
            return false;
        }
    }
    return true;
}

// ---- the way edges run

void TriangleNet::flip_edges() {
    for (const Edge& edge : edges()) {
        flip(edge.a, edge.b);
    }
}

// When the corners across are wider than those beside it, the other diagonal is the better one.
void TriangleNet::flip(int a, int b) {
    auto sides = beside(a, b);
    if (sides[0] < 0 || sides[1] < 0) {
        return;
    }
    int c = opposite(sides[0], a, b), d = opposite(sides[1], a, b);
    auto at = [&](int place) { return places[size_t(place)].at; };
    bool wide = corner_angle(at(c), at(a), at(b)) + corner_angle(at(d), at(a), at(b)) > PI * 1.01f;
    std::vector<int> around = neighbours(c);
    bool known = std::find(around.begin(), around.end(), d) != around.end();
    if (!wide || known || places[size_t(a)].around.size() <= 3 || places[size_t(b)].around.size() <= 3) {
        return;
    }
    Vec3 before = normalized(normal(sides[0]) + normal(sides[1]));
    auto old = std::array{triangles[size_t(sides[0])], triangles[size_t(sides[1])]};
    replace(sides[0], b, d);
    replace(sides[1], a, c);
    if (dot(normal(sides[0]), before) < 0.7f || dot(normal(sides[1]), before) < 0.7f) {
        replace(sides[0], d, b);
        replace(sides[1], c, a);
        triangles[size_t(sides[0])] = old[0];
        triangles[size_t(sides[1])] = old[1];
    }
}

void TriangleNet::even_out() {
    std::vector<Vec3> moves(places.size());
    for (size_t i = 0; i < places.size(); ++i) {
        const Place& place = places[i];
        Vec3 sum, up;
        float weight = 0;
        for (int other : neighbours(int(i))) {
            if (!place.on_seam || places[size_t(other)].on_seam) {
                sum += places[size_t(other)].at;
                ++weight;
            }
        }
        for (int triangle : place.around) {
            up += normal(triangle);
        }
        if (weight > 0) {
            Vec3 way = sum / weight - place.at;
            up = normalized(up);
            moves[i] = (way - up * dot(way, up)) * (place.on_seam ? 0.3f : 0.6f);
        }
    }
    for (size_t i = 0; i < places.size(); ++i) {
        places[i].at += moves[i];
        if (places[i].on_seam) {
            places[i].at.x = 0;
        }
    }
}

}  // namespace assets
