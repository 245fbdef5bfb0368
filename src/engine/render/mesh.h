// Shapes for the 3D world, as the graphics card reads them. A mesh is shared by everything that shows it.
//
//     MeshPtr tent = make_mesh({.positions = corners, .indices = {0, 1, 2, 0, 2, 3}}, canvas_material);
//     for (const Surface& surface : tent->surfaces()) count += surface.indices.size();
//     MeshArrays arrays = tent->surface(0).arrays();           // back again, to merge or to walk on
//
// A mesh may change in every frame (`replace`); nobody waits for the card. For loose quads `Quads` in space.h is
// cheaper.
#pragma once

#include "engine/base/math.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

struct Material;
using MaterialPtr = std::shared_ptr<Material>;

enum class Primitive : uint8_t { TRIANGLES, STRIP };

// What a vertex consists of, besides its position. In memory the parts follow each other in this order, without gaps:
//     position  3 floats
//     NORMAL    4 signed bytes, 127 is 1; the fourth is not read
//     TANGENT   4 signed bytes; the fourth tells which way the texture runs
//     UV        2 floats
//     UV2       2 floats
//     COLOR     4 bytes, 255 is 1
//     SKIN      4 bytes, which of the skin's binds pull at it, and 4 bytes, how strongly (255 in all)
struct VertexFormat {
    enum Part : uint8_t { NORMAL = 1, TANGENT = 2, UV = 4, UV2 = 8, COLOR = 16, SKIN = 32 };

    uint8_t parts = 0;

    constexpr bool operator==(const VertexFormat&) const = default;
    constexpr bool has(Part part) const { return parts & part; }
    constexpr size_t size() const { return offset(Part(64)); }
    // Where a part begins within a vertex.
    constexpr size_t offset(Part part) const {
        constexpr size_t SIZES[] = {4, 4, 8, 8, 4, 8};
        size_t at = 12;
        for (int i = 0; 1 << i < part; ++i) {
            at += parts >> i & 1 ? SIZES[i] : 0;
        }
        return at;
    }
};

struct BoneWeights {
    std::array<uint8_t, 4> binds{};  // numbers in the skin
    std::array<float, 4> weights{};
};

// A surface in plain lists, one entry for each vertex. Only positions are needed; without indices the vertices are
// taken as they come.
struct MeshArrays {
    std::vector<Vec3> positions;
    std::vector<Vec3> normals;
    std::vector<Vec4> tangents;
    std::vector<Vec2> uv;
    std::vector<Vec2> uv2;
    std::vector<Color> colors;
    std::vector<BoneWeights> weights;
    std::vector<uint32_t> indices;
    Primitive primitive = Primitive::TRIANGLES;

    // Smooth ones: the mean of the faces around each vertex. Vertices that should be shared must be the same vertex.
    void compute_normals();
};

struct Surface {
    std::string name;
    MaterialPtr material;  // none is plain white
    VertexFormat format;
    Primitive primitive = Primitive::TRIANGLES;
    std::vector<std::byte> vertices;
    std::vector<uint32_t> indices;
    std::vector<uint32_t> coarse;  // fewer triangles over the same vertices, for what is far away; may be empty
    Box box;

    Surface() = default;
    Surface(const MeshArrays& arrays, MaterialPtr material);

    size_t vertex_count() const { return vertices.size() / format.size(); }
    Vec3 position(size_t vertex) const;
    MeshArrays arrays() const;
    // Numbers of vertices, three for each triangle, also for strips.
    std::vector<uint32_t> triangles() const;
    // After `vertices` were written by hand.
    void compute_box();
    // No index beyond the vertices, whole vertices, sane numbers. Surfaces from files must pass it.
    bool sound() const;
};

// Which bones pull at a mesh. The weights of its vertices name binds, the binds name bones, and the skeleton that has
// bones of these names poses the mesh, whoever's it is.
struct Skin {
    struct Bind {
        std::string bone;
        Placement inverse;  // from the mesh to the bone at rest

        bool operator==(const Bind&) const = default;
    };
    std::vector<Bind> binds;

    bool operator==(const Skin&) const = default;
};
using SkinPtr = std::shared_ptr<const Skin>;

class Mesh {
public:
    Mesh();
    ~Mesh();
    Mesh(const Mesh& other);
    Mesh& operator=(const Mesh&) = delete;

    std::string name;
    SkinPtr skin;  // none: the mesh is stiff

    const std::vector<Surface>& surfaces() const { return _surfaces; }
    const Surface& surface(size_t i) const { return _surfaces[i]; }
    // Around all surfaces, empty without any.
    const Box& box() const { return _box; }

    void add(Surface surface);
    void replace(size_t i, Surface surface);
    void set_material(size_t i, MaterialPtr material);
    void clear();
    // Grows by one with each change.
    uint32_t version() const { return _version; }

    struct OnCard;  // known to this room

private:
    void changed();

    std::vector<Surface> _surfaces;
    Box _box;
    uint32_t _version = 0;
    mutable std::unique_ptr<OnCard> _on_card;
};
using MeshPtr = std::shared_ptr<Mesh>;

MeshPtr make_mesh(const MeshArrays& arrays, MaterialPtr material = {});

// ---- ready-made shapes, around the origin, with normals and texture places

// Lies flat, facing up.
MeshArrays plane_shape(Vec2 size);
// Stands upright, facing +z.
MeshArrays quad_shape(Vec2 size);
MeshArrays box_shape(Vec3 size);
// Stands upright; `height` includes both caps, which have so many `rings` each.
MeshArrays capsule_shape(float radius, float height, int segments = 8, int rings = 2);
// A ring that lies flat, between an inner and an outer radius.
MeshArrays torus_shape(float inner, float outer, int rings = 24, int segments = 4);

}  // namespace engine
