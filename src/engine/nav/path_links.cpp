/*
 * Turns a loose list of triangles into a graph that PathFinder can walk. The constructor's steps
 * depend on their order: weld numbers the corner points, join_edges links edges with the same two
 * points into rings, sew adds seams between edges left alone, and find_parts floods over both
 * kinds of link. Gate numbers below the number of edges mean edges, and those from there on mean
 * places in _seams, so the order of the seams must not change once gates are numbered.
 */
#include "engine/nav/path_links.h"

namespace engine {
namespace {

constexpr float weld_grid = 0.05f;
// Of a sheaf of triangles on one edge so many know each other; no real map has more than a few.
constexpr int largest_ring = 8;

struct GridPoint {
    int x, y, z;

    explicit GridPoint(Vec3 p) : x(snap(p.x)), y(snap(p.y)), z(snap(p.z)) {}
    bool operator==(const GridPoint&) const = default;

    static int snap(float v) { return int(std::floor(double(v) / weld_grid + 0.5)); }
    size_t hash() const {
        // The table uses only the low bits of the hash. A product carries bits upwards only, so
        // each shift brings the high half down again.
        uint64_t h = uint64_t(uint32_t(x)) * 0x9E3779B97F4A7C15u;
        h = (h ^ (h >> 32) ^ uint32_t(z)) * 0xD6E8FEB86659FD93u;
        h = (h ^ (h >> 32) ^ uint32_t(y)) * 0x9E3779B97F4A7C15u;
        return h ^ (h >> 32);
    }
};

}  // namespace

PathLinks::PathLinks(std::span<const Triangle> triangles, float margin) {
    weld(triangles);
    join_edges();
    sew(margin);
    find_parts();
}

void PathLinks::weld(std::span<const Triangle> triangles) {
    // A hash table of the points so far, by their place in the grid.
    size_t size = 64;
    while (size < triangles.size() * 2) {
        size *= 2;
    }
    std::vector<int> table(size, -1);
    std::vector<GridPoint> places;
    auto grow = [&] {
        table.assign(table.size() * 2, -1);
        for (size_t i = 0; i < places.size(); ++i) {
            size_t at = places[i].hash() & (table.size() - 1);
            while (table[at] >= 0) {
                at = (at + 1) & (table.size() - 1);
            }
            table[at] = int(i);
        }
    };
    auto number_of = [&](Vec3 point) {
        GridPoint place(point);
        size_t at = place.hash() & (table.size() - 1);
        // The table is at most half full, so the search comes to an empty place.
        while (table[at] >= 0 && places[table[at]] != place) {
            at = (at + 1) & (table.size() - 1);
        }
        if (table[at] >= 0) {
            return table[at];
        }
        int number = int(_points.size());
        table[at] = number;
        // The first point in a grid cell keeps its exact position; later ones take its number and
        // so move onto it.
        _points.push_back(point);
        places.push_back(place);
        if (places.size() * 2 > table.size()) {
            grow();
        }
        return number;
    };
    _corners.reserve(triangles.size() * 3);
    for (const Triangle& t : triangles) {
        for (Vec3 point : {t.a, t.b, t.c}) {
            _corners.push_back(number_of(point));
        }
    }
}

// Sorts the edges so that those between the same two points stand in a row, whichever way they
// run: first by the lower point, by counting, then by the far one.
void PathLinks::join_edges() {
    struct Edge {
        int far;  // the point with the higher number
        int edge;
    };
    auto ends = [this](int edge) {
        int a = _corners[edge], b = _corners[edge % 3 == 2 ? edge - 2 : edge + 1];
        return std::pair(std::min(a, b), std::max(a, b));
    };
    int count = int(_corners.size());
    std::vector<int> next(_points.size() + 1);
    for (int edge = 0; edge < count; ++edge) {
        ++next[ends(edge).first + 1];
    }
    for (size_t i = 1; i < next.size(); ++i) {
        next[i] += next[i - 1];
    }
    std::vector<Edge> edges(count);
    for (int edge = 0; edge < count; ++edge) {
        auto [near, far] = ends(edge);
        edges[next[near]++] = {far, edge};
    }
    _ring.resize(count);
    // `next` now holds where each point's edges end.
    int begin = 0;
    for (size_t near = 0; near < _points.size(); ++near) {
        int end = next[near];
        std::sort(&edges[0] + begin, &edges[0] + end,
                  [](Edge a, Edge b) { return std::pair(a.far, a.edge) < std::pair(b.far, b.edge); });
        int ring = 0;
        for (int i = begin; i < end; ++i) {
            // An edge whose ends were welded into one leads nowhere and stays alone.
            bool goes_on = i > begin && edges[i].far == edges[i - 1].far && edges[i].far != int(near);
            ring = goes_on ? ring + 1 : 1;
            int edge = edges[i].edge;
            _ring[edge] = edge;
            if (ring > 1 && ring <= largest_ring) {
                // The swap puts a lone edge into the ring: a to b to a becomes a to b to c to a.
                // From the ninth on they stay alone, and sew takes them for open.
                std::swap(_ring[edge], _ring[edges[i - 1].edge]);
            }
        }
        begin = end;
    }
}

void PathLinks::sew(float margin) {
    std::vector<int> open;
    std::vector<Triangle> lines;
    for (int edge = 0; edge < int(_ring.size()); ++edge) {
        // Edges without length are left out, as sew_edges divides by the length.
        if (_ring[edge] == edge && _corners[edge] != _corners[edge % 3 == 2 ? edge - 2 : edge + 1]) {
            open.push_back(edge);
            lines.push_back({start(edge), end(edge), end(edge)});
        }
    }
    if (open.empty() || !(margin > 0)) {
        return;
    }
    TriangleGrid grid(lines);
    // Real maps stay far below it; it keeps a heap of loose triangles from taking minutes.
    size_t budget = 1'000'000 + 20 * open.size();
    for (size_t i = 0; i < open.size() && budget > 0; ++i) {
        grid.each_near(lines[i], margin, [&](int other) {
            // Each pair is tried from its lower side only, because sew_edges writes the seams for
            // both ways.
            if (other > int(i)) {
                sew_edges(open[i], open[other], margin);
            }
            return --budget > 0;
        });
    }
    if (_seams.empty()) {
        return;
    }
    auto before = [](const Seam& a, const Seam& b) { return std::pair(a.from, a.to) < std::pair(b.from, b.to); };
    auto same = [](const Seam& a, const Seam& b) { return a.from == b.from && a.to == b.to; };
    std::sort(_seams.begin(), _seams.end(), before);
    _seams.erase(std::unique(_seams.begin(), _seams.end(), same), _seams.end());
    _first_seam.assign(_corners.size() / 3 + 1, 0);
    for (const Seam& seam : _seams) {
        // Sorted by edge, the seams are sorted by triangle too. So those of one triangle form a
        // single run, which each_way reads.
        ++_first_seam[triangle_of(seam.from) + 1];
    }
    for (size_t i = 1; i < _first_seam.size(); ++i) {
        _first_seam[i] += _first_seam[i - 1];
    }
}

void PathLinks::sew_edges(int from, int to, float margin) {
    if (triangle_of(from) == triangle_of(to)) {
        return;
    }
    Vec3 a = start(from), along = end(from) - a, c = start(to), d = end(to);
    // Where c and d fall along the first edge, as parts of it. On an edge 10 long, c at 12 and d
    // at 4 give 1.2 and 0.4, so the stretch runs from 0.4 to 1 and is 6 long.
    float squared = dot(along, along), at_c = dot(c - a, along) / squared, at_d = dot(d - a, along) / squared;
    // The stretch of the first edge that runs beside the second one.
    float s0 = std::clamp(std::min(at_c, at_d), 0.f, 1.f), s1 = std::clamp(std::max(at_c, at_d), 0.f, 1.f);
    // This also turns away edges square to the first one, where at_c equals at_d and the division
    // below would be by zero.
    if ((s1 - s0) * std::sqrt(squared) < weld_grid) {
        return;
    }
    auto beside = [&](float s) { return mix(c, d, std::clamp((s - at_c) / (at_d - at_c), 0.f, 1.f)); };
    Vec3 p0 = a + along * s0, p1 = a + along * s1, q0 = beside(s0), q1 = beside(s1);
    if (distance(p0, q0) > margin || distance(p1, q1) > margin) {
        return;
    }
    // Both triangles must lie on their own side of the seam.
    auto outwards = [this](int edge) {
        Vec3 way = end(edge) - start(edge), out = start(edge) - opposite(edge);
        return out - way * (dot(out, way) / dot(way, way));
    };
    // Neighbours in one plane give -1, a wall on the edge of a floor 0, and triangles folded onto
    // each other 1.
    if (dot(normalized(outwards(from)), normalized(outwards(to))) > 0.1f) {
        return;
    }
    Gate gate{(p0 + q0) * 0.5f, (p1 + q1) * 0.5f};
    _seams.push_back({from, to, gate});
    _seams.push_back({to, from, gate});
}

// Links run both ways, so a flood from one triangle reaches its whole part. The part bears the
// lowest number among its triangles.
void PathLinks::find_parts() {
    _parts.assign(_corners.size() / 3, -1);
    std::vector<int> open;
    for (int seed = 0; seed < int(_parts.size()); ++seed) {
        if (_parts[seed] >= 0) {
            continue;
        }
        _parts[seed] = seed;
        open.push_back(seed);
        while (!open.empty()) {
            int triangle = open.back();
            open.pop_back();
            each_way(triangle, [&](int next, int) {
                if (_parts[next] < 0) {
                    _parts[next] = seed;
                    open.push_back(next);
                }
            });
        }
    }
}

Gate PathLinks::gate(int number, bool turned) const {
    int edges = int(_ring.size());
    Gate g = number < edges ? Gate{start(number), end(number)} : _seams[number - edges].gate;
    return turned ? Gate{g.b, g.a} : g;
}

bool PathLinks::is_turned(int number, const Gate* before) const {
    int edges = int(_ring.size());
    Gate g = gate(number, false);
    // Seen from the corner behind the gate, a must lie to the left of b. With that corner at x 0,
    // z 0, b at x -1, z 1 and a at x 1, z 1 the result is 2, and the gate stays as it is.
    float side = left_of(opposite(number < edges ? number : _seams[number - edges].from), g.b, g.a);
    float size = (g.b.x - g.a.x) * (g.b.x - g.a.x) + (g.b.z - g.a.z) * (g.b.z - g.a.z);
    // A wall is a line when seen from above: then the point that both gates share tells.
    if (std::abs(side) <= 1e-4f * size && before) {
        // The gate before is already turned, so a shared point must stay on the side it had there.
        return before->a == g.b || before->b == g.a;
    }
    return side < 0;
}

int PathLinks::start_of(int gate) const {
    int edges = int(_ring.size());
    return triangle_of(gate < edges ? gate : _seams[gate - edges].from);
}

}  // namespace engine
