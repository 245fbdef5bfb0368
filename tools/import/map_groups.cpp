/*
 * Brings surfaces into the space of the map and hands their triangles out to large meshes, one for
 * each key. add_vertex relies on as many normals and texture places as there are positions, which
 * placed_surface sees to. Groups finds or makes the mesh, and SurfaceSplitter fills it.
 */
#include "import/map_groups.h"

namespace packaging {
namespace {

// Upright on its surface, however uneven or mirrored the axes are.
Vec3 placed_normal(const Placement& at, Vec3 n) {
    // The cross products of the axes keep a normal upright where the axes would tilt it: with y
    // stretched to 2, (1, 1, 0) becomes (2, 1, 0).
    Vec3 out = cross(at.y, at.z) * n.x + cross(at.z, at.x) * n.y + cross(at.x, at.y) * n.z;
    return normalized(at.determinant() < 0 ? -out : out);
}

}  // namespace

uint32_t Group::add_vertex(const MeshArrays& from, uint32_t vertex) {
    arrays.positions.push_back(from.positions[vertex]);
    arrays.normals.push_back(from.normals[vertex]);
    arrays.uv.push_back(from.uv[vertex]);
    // Only some surfaces have second texture places: the list begins with the first of these.
    if (!from.uv2.empty() || !arrays.uv2.empty()) {
        arrays.uv2.resize(arrays.positions.size());
    }
    if (!from.uv2.empty()) {
        arrays.uv2.back() = from.uv2[vertex];
    }
    return uint32_t(arrays.positions.size()) - 1;
}

MeshArrays placed_surface(const Surface& surface, const Placement& at) {
    MeshArrays arrays = surface.arrays();
    arrays.tangents.clear();
    arrays.colors.clear();
    arrays.weights.clear();
    arrays.indices = surface.triangles();
    arrays.primitive = Primitive::TRIANGLES;
    arrays.uv.resize(arrays.positions.size());
    for (Vec3& position : arrays.positions) {
        position = at * position;
    }
    for (Vec3& normal : arrays.normals) {
        normal = placed_normal(at, normal);
    }
    // After the loop, so that normals filled in here point up in the map and are not turned with
    // the placement.
    arrays.normals.resize(arrays.positions.size(), {0, 1, 0});
    if (at.determinant() < 0) {
        for (size_t i = 0; i + 2 < arrays.indices.size(); i += 3) {
            std::swap(arrays.indices[i + 1], arrays.indices[i + 2]);
        }
    }
    return arrays;
}

Group& Groups::at(const GroupKey& key) {
    Group*& group = _known[key];
    if (!group) {
        // A deque doesn't move its elements when it grows at the end, so the pointers in _known
        // stay valid.
        group = &_groups.emplace_back(Group{key, {}});
    }
    return *group;
}

void SurfaceSplitter::add_triangle(Group& to, size_t first_index) {
    auto& copied = _copied[&to];
    for (size_t i = first_index; i < first_index + 3; ++i) {
        uint32_t vertex = _surface.indices[i];
        // Triangles 0 1 2 and 2 1 3 give one empty group four vertices; in two groups, 1 and 2 are
        // copied into both.
        auto [known, is_new] = copied.try_emplace(vertex, 0);
        if (is_new) {
            known->second = to.add_vertex(_surface, vertex);
        }
        to.arrays.indices.push_back(known->second);
    }
}

}  // namespace packaging
