/*
 * Flattens a shape into vertex arrays and a list of triangle indices. mesh_arrays() cuts the faces
 * into triangles and looks their corners up in a hash map: those that agree in point, normal and
 * both uvs share one vertex, while a hard edge or a seam in the picture splits them. The vertex
 * arrays grow together, which keeps their entries in step.
 */
#include "assets/kit/mesh_arrays.h"

#include <cstring>
#include <unordered_map>

namespace assets {
namespace {

// What makes a corner a vertex of its own.
struct Vertex {
    int point;
    Vec3 normal;
    Vec2 uv, uv2;

    bool operator==(const Vertex&) const = default;
};

struct HashVertex {
    size_t operator()(const Vertex& vertex) const {
        size_t hash = size_t(vertex.point);
        for (float f : {vertex.normal.x, vertex.normal.y, vertex.normal.z, vertex.uv.x, vertex.uv.y, vertex.uv2.x,
                        vertex.uv2.y}) {
            uint32_t bits = 0;
            std::memcpy(&bits, &f, sizeof bits);
            hash = (hash ^ bits) * 0x100000001b3u;
        }
        return hash;
    }
};

bool has_second_uv(const Shape& shape) {
    return std::any_of(shape.faces.begin(), shape.faces.end(), [](const Face& face) {
        return std::any_of(face.corners.begin(), face.corners.end(), [](const Corner& c) { return c.uv2 != Vec2(); });
    });
}

}  // namespace

MeshArrays mesh_arrays(const Shape& shape, const MeshArraysOptions& options) {
    MeshArrays arrays;
    std::unordered_map<Vertex, uint32_t, HashVertex> known;
    auto normals = shape.corner_normals();
    bool second_uv = has_second_uv(shape);
    auto vertex = [&](size_t f, int i) {
        const Face& face = shape.faces[f];
        const Corner& corner = face.corners[size_t(i)];
        const Point& point = shape.points[size_t(corner.point)];
        Vertex v{corner.point, normals[f][size_t(i)], options.uv ? options.uv(face, i) : corner.uv, corner.uv2};
        // The number offered is the count of positions before this vertex is added, hence its
        // index. For a known vertex the map keeps the old one.
        auto [place, is_new] = known.try_emplace(v, uint32_t(arrays.positions.size()));
        if (is_new) {
            arrays.positions.push_back(point.at);
            arrays.normals.push_back(v.normal);
            arrays.uv.push_back(v.uv);
            // Decided once for the whole shape: if a single corner has a second uv, all vertices
            // get an entry, else the array stays empty.
            if (second_uv) {
                arrays.uv2.push_back(v.uv2);
            }
            if (options.weights) {
                arrays.weights.push_back(point.weights);
            }
        }
        return place->second;
    };
    for (size_t f = 0; f < shape.faces.size(); ++f) {
        const Face& face = shape.faces[f];
        auto at = [&](int i) { return shape.points[size_t(face.point(i))].at; };
        // Quads are cut along the shorter way.
        int start = face.size() == 4 && distance(at(1), at(3)) < distance(at(0), at(2)) ? 1 : 0;
        for (int i = 1; i + 1 < face.size(); ++i) {
            // A fan from start: 0, 1, 2 and 0, 2, 3, or with the other diagonal 1, 2, 3 and 1, 3,
            // 0, where the remainder turns 4 into 0.
            for (int corner : {start, start + i, start + i + 1}) {
                arrays.indices.push_back(vertex(f, corner % face.size()));
            }
        }
    }
    return arrays;
}

}  // namespace assets
