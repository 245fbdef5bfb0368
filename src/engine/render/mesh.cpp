/*
 * Packs separate arrays of vertex data into one block of bytes for each surface, vertex after
 * vertex, and unpacks them again. The format is settled first, because it fixes the size of a
 * vertex and where each part lies in it; positions, the other parts and the box follow. Normals,
 * tangents, colours and weights shrink to bytes, so they come back only roughly. A mesh joins the
 * boxes of its surfaces and raises its version when one is added, replaced, given another material
 * or cleared away.
 */
#include "engine/render/mesh.h"

#include "engine/render/mesh_on_card.h"

#include <cstring>

namespace engine {
namespace {

// Gives -127 to 127 and never -128, so that both directions reach equally far.
int8_t signed_byte(float v) { return int8_t(std::lround(std::clamp(v, -1.f, 1.f) * 127)); }
uint8_t byte(float v) { return uint8_t(std::lround(std::clamp(v, 0.f, 1.f) * 255)); }

// Four bytes that add up to exactly 255, or the vertex would shrink.
std::array<uint8_t, 4> weight_bytes(const std::array<float, 4>& weights) {
    float sum = weights[0] + weights[1] + weights[2] + weights[3];
    // Asked this way round, the test also catches a sum that is not a number. Such a vertex hangs
    // on its first bone alone.
    if (!(sum > 0)) {
        return {255, 0, 0, 0};
    }
    std::array<uint8_t, 4> out;
    int left = 255;
    for (size_t i = 0; i < 4; ++i) {
        out[i] = byte(weights[i] / sum);
        left -= out[i];
    }
    // Rounding can miss 255 by a little: four equal weights give 64 each, 256 together, so `left`
    // is -1 and the first becomes 63. The heaviest one takes the difference, as it shows least
    // there and can't fall below zero.
    auto heaviest = std::max_element(out.begin(), out.end());
    *heaviest = uint8_t(*heaviest + left);
    return out;
}

template <class T>
void put(std::byte* to, const T& value) {
    // Copied instead of cast, as a part may begin at an address that does not suit T. T must be
    // plain data.
    std::memcpy(to, &value, sizeof value);
}

template <class T>
T get(const std::byte* from) {
    T value;
    std::memcpy(&value, from, sizeof value);
    return value;
}

// A part counts only when it has exactly one value for each position. With four positions and
// three normals, the normals are left out without a word.
VertexFormat format_of(const MeshArrays& a) {
    VertexFormat format;
    auto add = [&](VertexFormat::Part part, size_t count) {
        if (count == a.positions.size() && count > 0) {
            format.parts |= part;
        }
    };
    add(VertexFormat::NORMAL, a.normals.size());
    add(VertexFormat::TANGENT, a.tangents.size());
    add(VertexFormat::UV, a.uv.size());
    add(VertexFormat::UV2, a.uv2.size());
    add(VertexFormat::COLOR, a.colors.size());
    add(VertexFormat::SKIN, a.weights.size());
    return format;
}

// Writes one part of all vertices.
template <class T, class Convert>
void put_all(Surface& surface, VertexFormat::Part part, const std::vector<T>& values, Convert convert) {
    // A part in the format has as many values as there are vertices, which keeps the writes below
    // inside the block.
    if (!surface.format.has(part)) {
        return;
    }
    std::byte* to = surface.vertices.data() + surface.format.offset(part);
    for (const T& value : values) {
        put(to, convert(value));
        to += surface.format.size();
    }
}

// The reverse of put_all: `convert` gets the address of the part's first byte in each vertex. A
// missing part leaves `values` empty.
template <class T, class Convert>
void get_all(const Surface& surface, VertexFormat::Part part, std::vector<T>& values, Convert convert) {
    if (!surface.format.has(part)) {
        return;
    }
    values.reserve(surface.vertex_count());
    const std::byte* from = surface.vertices.data() + surface.format.offset(part);
    for (size_t i = 0; i < surface.vertex_count(); ++i) {
        values.push_back(convert(from));
        from += surface.format.size();
    }
}

// Gives three corners for each triangle. Without indices the vertices count in their own order,
// and whatever is not TRIANGLES is read as a strip.
std::vector<uint32_t> triangles_of(const std::vector<uint32_t>& indices, size_t vertices, Primitive primitive) {
    std::vector<uint32_t> in_order;
    if (indices.empty()) {
        in_order.resize(vertices);
        for (size_t i = 0; i < vertices; ++i) {
            in_order[i] = uint32_t(i);
        }
    }
    const std::vector<uint32_t>& list = indices.empty() ? in_order : indices;
    if (primitive == Primitive::TRIANGLES) {
        // Cuts off an unfinished triangle at the end: of eight corners, six remain.
        return {list.begin(), list.begin() + std::ptrdiff_t(list.size() / 3 * 3)};
    }
    std::vector<uint32_t> out;
    for (size_t i = 2; i < list.size(); ++i) {
        // Every other triangle of a strip runs the other way round.
        size_t flip = i & 1;
        // The strip 0, 1, 2, 3 gives 0, 1, 2 and then 2, 1, 3, so both face the same way.
        out.insert(out.end(), {list[i - 2 + flip], list[i - 1 - flip], list[i]});
    }
    return out;
}

}  // namespace

// Vertices that triangles share get a smooth normal between them; those that only lie in the same
// place stay apart. Every index must be below the number of positions, as none is checked here.
void MeshArrays::compute_normals() {
    normals.assign(positions.size(), {});
    std::vector<uint32_t> corners = triangles_of(indices, positions.size(), primitive);
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
        Vec3 a = positions[corners[i]], b = positions[corners[i + 1]], c = positions[corners[i + 2]];
        // Its length is twice the area: large faces count for more.
        Vec3 normal = cross(b - a, c - a);
        for (size_t k = 0; k < 3; ++k) {
            normals[corners[i + k]] += normal;
        }
    }
    for (Vec3& normal : normals) {
        normal = normalized(normal);
    }
}

Surface::Surface(const MeshArrays& a, MaterialPtr its_material)
    : material(std::move(its_material)), format(format_of(a)), primitive(a.primitive), indices(a.indices) {
    // Must come before any writing, since put_all takes its addresses from this block.
    vertices.resize(a.positions.size() * format.size());
    std::byte* to = vertices.data();
    for (Vec3 position : a.positions) {
        // Positions open each vertex; position() counts on that.
        put(to, position);
        to += format.size();
    }
    using Signed4 = std::array<int8_t, 4>;
    put_all(*this, VertexFormat::NORMAL, a.normals,
            [](Vec3 n) { return Signed4{signed_byte(n.x), signed_byte(n.y), signed_byte(n.z), 0}; });
    put_all(*this, VertexFormat::TANGENT, a.tangents,
            [](Vec4 t) { return Signed4{signed_byte(t.x), signed_byte(t.y), signed_byte(t.z), signed_byte(t.w)}; });
    put_all(*this, VertexFormat::UV, a.uv, [](Vec2 uv) { return uv; });
    put_all(*this, VertexFormat::UV2, a.uv2, [](Vec2 uv) { return uv; });
    put_all(*this, VertexFormat::COLOR, a.colors,
            [](Color c) { return std::array<uint8_t, 4>{byte(c.r), byte(c.g), byte(c.b), byte(c.a)}; });
    // Eight bytes: four bone numbers, then their four weights. arrays() reads them back in this
    // order.
    put_all(*this, VertexFormat::SKIN, a.weights,
            [](const BoneWeights& w) { return std::array{w.binds, weight_bytes(w.weights)}; });
    compute_box();
}

Vec3 Surface::position(size_t vertex) const { return get<Vec3>(vertices.data() + vertex * format.size()); }

MeshArrays Surface::arrays() const {
    MeshArrays out;
    out.primitive = primitive;
    out.indices = indices;
    out.positions.reserve(vertex_count());
    for (size_t i = 0; i < vertex_count(); ++i) {
        out.positions.push_back(position(i));
    }
    // Bytes that were not packed here may hold -128, which would come out just below -1.
    auto part = [](const std::byte* from, size_t i) { return std::max(-1.f, float(int8_t(from[i])) / 127); };
    auto share = [](const std::byte* from, size_t i) { return float(uint8_t(from[i])) / 255; };
    // Rounding to bytes changed the length a little, so it is made one again.
    get_all(*this, VertexFormat::NORMAL, out.normals,
            [&](const std::byte* from) { return normalized(Vec3{part(from, 0), part(from, 1), part(from, 2)}); });
    get_all(*this, VertexFormat::TANGENT, out.tangents,
            [&](const std::byte* from) { return Vec4{part(from, 0), part(from, 1), part(from, 2), part(from, 3)}; });
    get_all(*this, VertexFormat::UV, out.uv, get<Vec2>);
    get_all(*this, VertexFormat::UV2, out.uv2, get<Vec2>);
    get_all(*this, VertexFormat::COLOR, out.colors, [&](const std::byte* from) {
        return Color{share(from, 0), share(from, 1), share(from, 2), share(from, 3)};
    });
    get_all(*this, VertexFormat::SKIN, out.weights, [&](const std::byte* from) {
        return BoneWeights{get<std::array<uint8_t, 4>>(from),
                           {share(from, 4), share(from, 5), share(from, 6), share(from, 7)}};
    });
    return out;
}

std::vector<uint32_t> Surface::triangles() const { return triangles_of(indices, vertex_count(), primitive); }

void Surface::compute_box() {
    // Starts afresh, so it can be called again once the vertices have changed.
    box = {};
    for (size_t i = 0; i < vertex_count(); ++i) {
        box.add(position(i));
    }
}

// Checks that the block holds whole vertices, at least one, that positions are finite, and that
// both index lists stay within them. Empty index lists pass.
bool Surface::sound() const {
    if (vertices.empty() || vertices.size() % format.size() != 0) {
        return false;
    }
    size_t count = vertex_count();
    for (size_t i = 0; i < count; ++i) {
        Vec3 p = position(i);
        // One test for three numbers: an infinite one or one that is no number spoils the sum, and
        // opposite infinities do too. Finite numbers so large that their sum overflows are also
        // refused.
        if (!std::isfinite(p.x + p.y + p.z)) {
            return false;
        }
    }
    auto exists = [&](uint32_t index) { return index < count; };
    return std::ranges::all_of(indices, exists) && std::ranges::all_of(coarse, exists);
}

Mesh::Mesh() = default;
Mesh::~Mesh() = default;
// What lies on the graphics card is not taken along, nor is the version; the copy has its own.
Mesh::Mesh(const Mesh& other) : name(other.name), skin(other.skin), _surfaces(other._surfaces), _box(other._box) {}

void Mesh::changed() {
    _box = {};
    for (const Surface& surface : _surfaces) {
        // Takes the surfaces' boxes as they are, without reading vertices, so those must be up to
        // date.
        _box.add(surface.box);
    }
    ++_version;
}

void Mesh::add(Surface surface) {
    _surfaces.push_back(std::move(surface));
    changed();
}

void Mesh::replace(size_t i, Surface surface) {
    _surfaces[i] = std::move(surface);
    if (_on_card) {
        // The card still has the old shape under this number. Without anything on the card there
        // is nothing to forget.
        _on_card->forget(i);
    }
    changed();
}

void Mesh::set_material(size_t i, MaterialPtr material) {
    _surfaces[i].material = std::move(material);
    // The shape stays the same, so neither the box nor the data on the card needs renewing.
    ++_version;
}

void Mesh::clear() {
    _surfaces.clear();
    _on_card.reset();
    changed();
}

MeshPtr make_mesh(const MeshArrays& arrays, MaterialPtr material) {
    auto mesh = std::make_shared<Mesh>();
    mesh->add(Surface(arrays, std::move(material)));
    return mesh;
}

}  // namespace engine
