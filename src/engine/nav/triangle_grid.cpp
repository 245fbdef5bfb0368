/*
 * Lays a grid of squares over the map as seen from above, so that a question about a point or a
 * ray need not read the whole map. Each square has its own run of triangle copies, from its number
 * in _first up to that of the next square, and _numbers holds the caller's number for each copy.
 * The constructor fixes the size of the squares first and then fills the runs. After that, highest
 * reads one square, first_hit walks from square to square along the ray, and closest looks in
 * growing rings.
 */
#include "engine/nav/triangle_grid.h"

// Two triangles agree exactly on which side of their common edge a ray passes, so nothing falls through between them.
// That holds as long as the compiler does not fuse a product into a sum.
#pragma clang fp contract(off)

namespace engine {
namespace {

constexpr float infinity = std::numeric_limits<float>::infinity();

// Zero fits both signs, so a hit on a common edge counts for both neighbours, and it doesn't
// matter which way round a triangle's corners run.
bool same_side(float u, float v, float w) { return (u >= 0 && v >= 0 && w >= 0) || (u <= 0 && v <= 0 && w <= 0); }

// Where the ray meets the triangle, as a part of `along`; infinite when it misses.
float meet(const Triangle& t, Vec3 from, Vec3 along) {
    Vec3 a = t.a - from, b = t.b - from, c = t.c - from;
    // The weights of the three corners at the point where the ray's line passes. Their sum is zero
    // when the ray lies in the triangle's plane or has no length, so the check below also keeps
    // the divisions from zero.
    float u = dot(along, cross(b, c)), v = dot(along, cross(c, a)), w = dot(along, cross(a, b));
    float sum = u + v + w;
    if (!same_side(u, v, w) || sum == 0) {
        return infinity;
    }
    Vec3 hit = (a * u + b * v + c * w) / sum;
    return dot(hit, along) / dot(along, along);
}

// Tries corners and edges before it takes a point inside. Two equal corners do no harm: when b
// equals c, vc is exactly 0 and the point is sought along ab.
Vec3 closest_on(const Triangle& t, Vec3 p) {
    Vec3 ab = t.b - t.a, ac = t.c - t.a, ap = p - t.a;
    float d1 = dot(ab, ap), d2 = dot(ac, ap);
    if (d1 <= 0 && d2 <= 0) {
        return t.a;
    }
    Vec3 bp = p - t.b;
    float d3 = dot(ab, bp), d4 = dot(ac, bp);
    if (d3 >= 0 && d4 <= d3) {
        return t.b;
    }
    float vc = d1 * d4 - d3 * d2;
    if (vc <= 0 && d1 >= 0 && d3 <= 0) {
        // With ab 2 long, d1 = 3 and d3 = -1 give 3/4 of the way from a to b. An edge without
        // length gives a itself.
        return t.a + ab * (d1 > d3 ? d1 / (d1 - d3) : 0);
    }
    Vec3 cp = p - t.c;
    float d5 = dot(ab, cp), d6 = dot(ac, cp);
    if (d6 >= 0 && d5 <= d6) {
        return t.c;
    }
    float vb = d5 * d2 - d1 * d6;
    if (vb <= 0 && d2 >= 0 && d6 <= 0) {
        return t.a + ac * (d2 > d6 ? d2 / (d2 - d6) : 0);
    }
    float va = d3 * d6 - d5 * d4;
    if (va <= 0 && d4 >= d3 && d5 >= d6) {
        float along = (d4 - d3) + (d5 - d6);
        return t.b + (t.c - t.b) * (along > 0 ? (d4 - d3) / along : 0);
    }
    float sum = va + vb + vc;
    return t.a + ab * (vb / sum) + ac * (vc / sum);
}

// The stretch that holds all but the last strays, with some room around it.
std::pair<float, float> usual_range(std::vector<float>& values) {
    // One in fifty is left out at each end: 20 of 1000, none of fewer than 50. The values change
    // their order here.
    size_t edge = values.size() / 50;
    std::nth_element(values.begin(), values.begin() + edge, values.end());
    float low = values[edge];
    std::nth_element(values.begin(), values.end() - 1 - edge, values.end());
    float high = values[values.size() - 1 - edge];
    float room = (high - low) * 0.1f;
    return {low - room, high + room};
}

}  // namespace

TriangleGrid::TriangleGrid(std::span<const Triangle> triangles) {
    if (triangles.empty()) {
        return;
    }
    choose_squares(triangles);
    std::vector<int> next(size_t(_columns) * _rows + 1);
    auto each_square = [&](auto visit) {
        for (size_t i = 0; i < triangles.size(); ++i) {
            Range r = squares_under(triangles[i], room());
            for (int z = r.z0; z <= r.z1; ++z) {
                for (int x = r.x0; x <= r.x1; ++x) {
                    visit(int(i), z * _columns + x);
                }
            }
        }
    };
    // The first round counts the entries of each square one place further on, so that the sums
    // below tell where each run begins.
    each_square([&](int, int square) { ++next[square + 1]; });
    for (size_t i = 1; i < next.size(); ++i) {
        next[i] += next[i - 1];
    }
    // Copied before the second round, which moves each number in next on to the end of its run.
    _first = next;
    _entries.resize(_first.back());
    _numbers.resize(_first.back());
    each_square([&](int triangle, int square) {
        int at = next[square]++;
        _entries[at] = triangles[triangle];
        _numbers[at] = triangle;
    });
}

void TriangleGrid::choose_squares(std::span<const Triangle> triangles) {
    // A thousand of them tell where the map lies.
    std::vector<float> xs, zs;
    // 5000 triangles are read in steps of 6, which gives 834 values.
    for (size_t i = 0; i < triangles.size(); i += 1 + triangles.size() / 1000) {
        xs.push_back(triangles[i].a.x);
        zs.push_back(triangles[i].a.z);
    }
    auto [x0, x1] = usual_range(xs);
    auto [z0, z1] = usual_range(zs);
    _x = x0;
    _z = z0;
    float wide = std::max(x1 - x0, 1.f), deep = std::max(z1 - z0, 1.f);
    // Eight triangles to a square are as quick as fewer, and there are fewer copies.
    size_t count = triangles.size();
    // A map of 100 by 100 with 20000 triangles gets squares of 2. The two quotients keep a long,
    // narrow map from having far more columns or rows than triangles.
    _square = std::max({std::sqrt(wide * deep * 8 / float(count)), wide / float(count), deep / float(count), 0.01f});
    // Large triangles lie over many squares. Their copies must not fill the memory.
    while (true) {
        _per_square = 1 / _square;
        _columns = int(wide * _per_square) + 1;
        _rows = int(deep * _per_square) + 1;
        if (count_entries(triangles) <= 12 * count + 1000) {
            return;
        }
        _square *= 1.5f;
    }
}

// Counts by the same ranges with which the constructor fills the squares, so the limit holds for
// the real number of copies.
size_t TriangleGrid::count_entries(std::span<const Triangle> triangles) const {
    size_t sum = 0;
    for (const Triangle& t : triangles) {
        Range r = squares_under(t, room());
        sum += size_t(r.x1 - r.x0 + 1) * size_t(r.z1 - r.z0 + 1);
    }
    return sum;
}

// Takes the rectangle around the triangle, so a slanting one is also entered in squares that it
// doesn't touch. That costs memory but changes no answer.
TriangleGrid::Range TriangleGrid::squares_under(const Triangle& t, float more) const {
    return {column(std::min({t.a.x, t.b.x, t.c.x}) - more), column(std::max({t.a.x, t.b.x, t.c.x}) + more),
            row(std::min({t.a.z, t.b.z, t.c.z}) - more), row(std::max({t.a.z, t.b.z, t.c.z}) + more)};
}

std::optional<float> TriangleGrid::highest(float x, float z, float top, float bottom) const {
    if (_entries.empty() || !std::isfinite(x) || !std::isfinite(z)) {
        return {};
    }
    int square = row(z) * _columns + column(x);
    float best = -infinity;
    for (int i = _first[square]; i < _first[square + 1]; ++i) {
        const Triangle& t = _entries[i];
        float ax = t.a.x - x, az = t.a.z - z, bx = t.b.x - x, bz = t.b.z - z, cx = t.c.x - x, cz = t.c.z - z;
        // Twice the areas between the point and each edge, seen from above. For a wall they add up
        // to zero, and it is passed over, having no single height there.
        float u = bx * cz - bz * cx, v = cx * az - cz * ax, w = ax * bz - az * bx;
        if (!same_side(u, v, w) || u + v + w == 0) {
            continue;
        }
        // The corners' heights by weight: 0, 3 and 6 with equal areas give 3.
        float y = (t.a.y * u + t.b.y * v + t.c.y * w) / (u + v + w);
        if (y <= top && y >= bottom && y > best) {
            best = y;
        }
    }
    return best > -infinity ? std::optional(best) : std::nullopt;
}

std::optional<Vec3> TriangleGrid::first_hit(Vec3 from, Vec3 to) const {
    Vec3 along = to - from;
    // The products also turn away finite numbers that are too large to be squared.
    if (_entries.empty() || !std::isfinite(dot(along, along)) || !std::isfinite(dot(from, from))) {
        return {};
    }
    int x = column(from.x), z = row(from.z);
    int x_step = along.x > 0 ? 1 : -1, z_step = along.z > 0 ? 1 : -1;
    // The part of the way at which the ray leaves the column or the row; the outermost ones have no end.
    auto leaves = [this](int at, int step, int count, float low, float start, float way) {
        bool ends = way != 0 && at + step >= 0 && at + step < count;
        // With squares of 2 that begin at 0, a ray from 3 with a way of 10 leaves column 1 at the
        // border 4, after 0.1 of its way.
        return ends ? (low + _square * float(at + (step > 0)) - start) / way : infinity;
    };
    float best = infinity;
    while (true) {
        int square = z * _columns + x;
        for (int i = _first[square]; i < _first[square + 1]; ++i) {
            float at = meet(_entries[i], from, along);
            if (at >= 0 && at <= 1) {
                best = std::min(best, at);
            }
        }
        float x_end = leaves(x, x_step, _columns, _x, from.x, along.x);
        float z_end = leaves(z, z_step, _rows, _z, from.z, along.z);
        float end = std::min(x_end, z_end);
        // A triangle of this square may be hit beyond its border, where one from a later square
        // can be nearer. So a hit ends the walk only when it lies before the border.
        if (best <= end || end > 1) {
            break;
        }
        (x_end < z_end ? x : z) += x_end < z_end ? x_step : z_step;
    }
    return best < infinity ? std::optional(from + along * best) : std::nullopt;
}

void TriangleGrid::look_in_square(int square, Vec3 point, Place& best, float& distance) const {
    for (int i = _first[square]; i < _first[square + 1]; ++i) {
        Vec3 on = closest_on(_entries[i], point), way = on - point;
        float squared = dot(way, way);
        // A triangle met again in another square changes nothing, as only a smaller distance
        // counts.
        if (squared < distance) {
            distance = squared;
            best = {_numbers[i], on};
        }
    }
}

// How far the point is from the nearest border with unread squares behind it. Sides at the rim of
// the grid don't count, so a block over the whole grid gives infinity, which ends the search in
// closest.
float TriangleGrid::distance_to_others(const Range& block, Vec3 point) const {
    float nearest = infinity;
    if (block.x0 > 0) {
        nearest = std::min(nearest, point.x - (_x + _square * float(block.x0)));
    }
    if (block.x1 < _columns - 1) {
        nearest = std::min(nearest, _x + _square * float(block.x1 + 1) - point.x);
    }
    if (block.z0 > 0) {
        nearest = std::min(nearest, point.z - (_z + _square * float(block.z0)));
    }
    if (block.z1 < _rows - 1) {
        nearest = std::min(nearest, _z + _square * float(block.z1 + 1) - point.z);
    }
    return std::max(0.f, nearest);
}

std::optional<TriangleGrid::Place> TriangleGrid::closest(Vec3 point) const {
    if (_entries.empty() || !std::isfinite(dot(point, point))) {
        return {};
    }
    Place best;
    float distance = infinity;  // squared
    int x = column(point.x), z = row(point.z);
    // Rings of squares around the point, until no square further out can hold anything nearer.
    for (int ring = 0;; ++ring) {
        Range block{x - ring, x + ring, z - ring, z + ring};
        for (int j = std::max(block.z0, 0); j <= std::min(block.z1, _rows - 1); ++j) {
            // The first and last rows of a ring are read whole, those between only at their two
            // ends, since earlier rings covered the rest. Ring 0 is one row with a step of 1, so
            // the step is never 0.
            int step = j == block.z0 || j == block.z1 ? 1 : 2 * ring;
            for (int i = block.x0; i <= block.x1; i += step) {
                if (i >= 0 && i < _columns) {
                    look_in_square(j * _columns + i, point, best, distance);
                }
            }
        }
        float others = distance_to_others(block, point);
        // One is a plain length and the other a squared one: with 3 and 9, nothing further out can
        // be nearer.
        if (others == infinity || others * others >= distance) {
            break;
        }
    }
    return best.triangle >= 0 ? std::optional(best) : std::nullopt;
}

}  // namespace engine
