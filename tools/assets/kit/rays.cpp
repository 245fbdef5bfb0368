/*
 * Finds the nearest triangle that a ray meets. The constructor cuts the faces into triangles and
 * sorts them into a tree of boxes, and hit walks that tree, leaving out boxes the ray misses or
 * that lie beyond the nearest hit so far. A branch's first child is stored right after it, so just
 * the second child's number is kept.
 */
#include "assets/kit/light.h"

namespace assets {

Rays::Rays(const Shape& shape) {
    for (const Face& face : shape.faces) {
        Vec3 at = shape.points[size_t(face.point(0))].at;
        for (int i = 1; i + 1 < face.size(); ++i) {
            // Four corners become the triangles 0, 1, 2 and 0, 2, 3, each kept as a corner and two
            // sides, which is the form hit calculates with.
            _triangles.push_back(
                {at, shape.points[size_t(face.point(i))].at - at, shape.points[size_t(face.point(i + 1))].at - at});
        }
    }
    grow(0, int(_triangles.size()));
}

int Rays::grow(int first, int count) {
    int number = int(_branches.size());
    Branch branch;
    branch.first = first;
    branch.count = count;
    for (int i = first; i < first + count; ++i) {
        const Triangle& t = _triangles[size_t(i)];
        branch.box.add(t.at);
        branch.box.add(t.at + t.side);
        branch.box.add(t.at + t.other_side);
    }
    // Stored before its children, so that the first of them gets number + 1. The children may make
    // the vector move, which is why the branch is later reached by number.
    _branches.push_back(branch);
    if (count <= 4) {
        return number;
    }
    // Halves with equally many triangles, cut across the longest side.
    Vec3 size = branch.box.size();
    float Vec3::* axis = size.x > size.y && size.x > size.z ? &Vec3::x : size.y > size.z ? &Vec3::y : &Vec3::z;
    auto begin = _triangles.begin() + first;
    std::nth_element(begin, begin + count / 2, begin + count, [axis](const Triangle& a, const Triangle& b) {
        // Three times the middle of each triangle, which sorts the same without a division.
        return (a.at * 3 + a.side + a.other_side).*axis < (b.at * 3 + b.side + b.other_side).*axis;
    });
    grow(first, count / 2);
    int second = grow(first + count / 2, count - count / 2);
    // Zero marks a branch with children; a leaf has one to four triangles.
    _branches[size_t(number)].count = 0;
    _branches[size_t(number)].second = second;
    return number;
}

Rays::Hit Rays::hit(Vec3 from, Vec3 direction, float reach) const {
    Hit best;
    Vec3 step{1 / direction.x, 1 / direction.y, 1 / direction.z};
    auto enters = [&](const Box& box) {
        Vec3 a = box.low - from, b = box.high - from;
        a = {a.x * step.x, a.y * step.y, a.z * step.z};
        b = {b.x * step.x, b.y * step.y, b.z * step.z};
        Vec3 in = lower(a, b), out = upper(a, b);
        // As reach shrinks with each hit, boxes farther away drop out.
        return std::max({in.x, in.y, in.z, 0.f}) <= std::min({out.x, out.y, out.z, reach});
    };
    // Each step down halves the triangles and leaves one more branch waiting, so an int's worth of
    // triangles stays well below 64.
    std::array<int, 64> waiting{};
    size_t count = _triangles.empty() ? 0 : 1;
    while (count > 0) {
        int number = waiting[--count];
        const Branch& branch = _branches[size_t(number)];
        if (!enters(branch.box)) {
            continue;
        }
        if (branch.count == 0) {
            waiting[count++] = branch.second;
            waiting[count++] = number + 1;
            continue;
        }
        for (int i = branch.first; i < branch.first + branch.count; ++i) {
            const Triangle& t = _triangles[size_t(i)];
            Vec3 p = cross(direction, t.other_side), away = from - t.at, q = cross(away, t.side);
            float slant = dot(t.side, p);
            float u = dot(away, p) / slant, v = dot(direction, q) / slant, far = dot(t.other_side, q) / slant;
            // A ray parallel to the triangle has a slant of 0, and the infinite or undefined
            // quotients fail these tests.
            if (u >= 0 && v >= 0 && u + v <= 1 && far > 0 && far < reach) {
                reach = far;
                // The distance is in lengths of the direction. A negative slant means that the ray
                // runs along the normal and meets the back.
                best = {far, slant < 0};
            }
        }
    }
    return best;
}

}  // namespace assets
