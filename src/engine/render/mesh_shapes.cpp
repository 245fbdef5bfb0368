/*
 * Builds the ready-made shapes as indexed triangle lists. Each shape first appends rows of points
 * with normals and texture places, then `add_grid` joins neighbouring rows by index. Points run
 * from left to right and rows downwards as seen from outside, which makes the triangles
 * counterclockwise there.
 */
#include "engine/render/mesh.h"

namespace engine {
namespace {

// A grid of points, closed up with triangles. `columns` and `rows` count its cells.
void add_grid(MeshArrays& out, uint32_t first, int columns, int rows) {
    // A row has one point more than cells. For a single cell from 0 the indices are 0, 2, 1 and 1,
    // 2, 3; `first` lets several grids share one list.
    uint32_t across = uint32_t(columns) + 1;
    for (uint32_t y = 0; y < uint32_t(rows); ++y) {
        for (uint32_t x = 0; x < uint32_t(columns); ++x) {
            uint32_t a = first + y * across + x, b = a + across;
            out.indices.insert(out.indices.end(), {a, b, a + 1, a + 1, b, b + 1});
        }
    }
}

// A flat face: `right` and `up` go from its middle to its edges.
void add_face(MeshArrays& out, Vec3 middle, Vec3 right, Vec3 up) {
    // Faces don't share corners, because their normals differ: a box has 24 points and 36 indices.
    uint32_t first = uint32_t(out.positions.size());
    for (Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{1, 1}}) {
        out.positions.push_back(middle + right * (corner.x * 2 - 1) + up * (1 - corner.y * 2));
        out.normals.push_back(normalized(cross(right, up)));
        out.uv.push_back(corner);
    }
    add_grid(out, first, 1, 1);
}

}  // namespace

MeshArrays plane_shape(Vec2 size) {
    MeshArrays out;
    // `up` points to -z here, since x cross -z gives +y, the side that is to be seen.
    add_face(out, {}, {size.x / 2, 0, 0}, {0, 0, -size.y / 2});
    return out;
}

MeshArrays quad_shape(Vec2 size) {
    MeshArrays out;
    add_face(out, {}, {size.x / 2, 0, 0}, {0, size.y / 2, 0});
    return out;
}

MeshArrays box_shape(Vec3 size) {
    MeshArrays out;
    Vec3 x{size.x / 2, 0, 0}, y{0, size.y / 2, 0}, z{0, 0, size.z / 2};
    add_face(out, z, x, y);
    add_face(out, -z, -x, y);
    add_face(out, x, -z, y);
    add_face(out, -x, z, y);
    add_face(out, y, x, -z);
    add_face(out, -y, x, z);
    return out;
}

MeshArrays capsule_shape(float radius, float height, int segments, int rings) {
    MeshArrays out;
    // A height below twice the radius leaves a sphere, which is then higher than asked for.
    float straight = std::max(0.f, height / 2 - radius);
    // From the top of the upper cap to the bottom of the lower one; the middle is the gap between the caps.
    int rows = 2 * rings + 1;
    for (int row = 0; row <= rows; ++row) {
        bool upper = row <= rings;
        // The lower cap repeats the angle of the widest row. With 2 rings the six rows lie at 0,
        // 45, 90, 90, 135 and 180 degrees.
        float angle = PI / 2 * float(upper ? row : row - 1) / float(rings);
        float y = std::cos(angle), around = std::sin(angle);
        // The last point lies on the first, but needs its own texture place, 1 instead of 0.
        for (int i = 0; i <= segments; ++i) {
            float turn = TAU * float(i) / float(segments);
            Vec3 normal{std::sin(turn) * around, y, std::cos(turn) * around};
            out.positions.push_back(normal * radius + Vec3{0, upper ? straight : -straight, 0});
            out.normals.push_back(normal);
            out.uv.push_back({float(i) / float(segments), float(row) / float(rows)});
        }
    }
    add_grid(out, 0, segments, rows);
    return out;
}

MeshArrays torus_shape(float inner, float outer, int rings, int segments) {
    MeshArrays out;
    // From 1 to 2, the tube's centre runs at 1.5 and its radius is 0.5.
    float radius = (inner + outer) / 2, thickness = (outer - inner) / 2;
    for (int ring = 0; ring <= rings; ++ring) {
        float turn = TAU * float(ring) / float(rings);
        Vec3 outwards{std::sin(turn), 0, std::cos(turn)};
        for (int i = 0; i <= segments; ++i) {
            float angle = TAU * float(i) / float(segments);
            Vec3 normal = outwards * std::cos(angle) + Vec3{0, std::sin(angle), 0};
            out.positions.push_back(outwards * radius + normal * thickness);
            out.normals.push_back(normal);
            out.uv.push_back({float(i) / float(segments), float(ring) / float(rings)});
        }
    }
    add_grid(out, 0, segments, rings);
    return out;
}

}  // namespace engine
