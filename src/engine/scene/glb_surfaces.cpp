/*
 * Makes a Surface from one glTF primitive, in one of two ways. For our own files copy_vertices
 * takes the vertex bytes in one piece if they lie exactly as the format wants; otherwise
 * convert_surface reads attribute by attribute into arrays and builds the surface from these.
 * read_surface picks the way, sets primitive and name, and lets sound() decide whether the result
 * is handed out.
 */
#include "engine/scene/glb_surfaces.h"

#include <algorithm>
#include <cstring>

namespace engine {
namespace {

// These are glTF's own numbers for the modes; a primitive that names none is made of triangles.
enum Mode { TRIANGLES = 4, FAN = 6 };

int64_t accessor_of(const Value& primitive, std::string_view attribute) {
    return integer(at(primitive, "attributes"), attribute, -1);
}

// ---- our own files

VertexFormat format_of(const Value& primitive) {
    VertexFormat format;
    for (const GlbAttribute& attribute : GLB_ATTRIBUTES) {
        // An attribute with part 0 belongs to every format and adds no bit.
        format.parts |= accessor_of(primitive, attribute.name) >= 0 ? attribute.part : 0;
    }
    return format;
}

// Copies the vertices, when they lie exactly as the card wants them.
bool copy_vertices(const Value& primitive, GlbAccessors& numbers, Surface& surface) {
    // Nothing is written to the surface before all checks have passed, so after false the caller
    // can still take the slow way.
    VertexFormat format = format_of(primitive);
    GlbAccessors::Layout first = numbers.layout_of(accessor_of(primitive, "POSITION"), 3);
    size_t size = first.count * format.size();
    for (const GlbAttribute& attribute : GLB_ATTRIBUTES) {
        if (attribute.part != 0 && !format.has(VertexFormat::Part(attribute.part))) {
            continue;
        }
        size_t offset = attribute.part ? format.offset(VertexFormat::Part(attribute.part)) : 0;
        GlbAccessors::Layout part = numbers.layout_of(accessor_of(primitive, attribute.name), size_t(attribute.count));
        // Each attribute must start at its place in the first vertex and step by a whole one: with
        // vertices of 24 bytes, a part at offset 12 has to begin 12 bytes behind the position and
        // have stride 24. Only then does one memcpy bring them all over.
        if (part.count != first.count || part.stride != format.size() || part.type != attribute.type ||
            part.bytes.data() != first.bytes.data() + offset + attribute.offset) {
            return false;
        }
    }
    // The last vertex has to fit whole too, with what comes after its position.
    if (first.count == 0 || first.bytes.size() < size || !numbers.take(size)) {
        return false;
    }
    surface.format = format;
    surface.vertices.resize(size);
    std::memcpy(surface.vertices.data(), first.bytes.data(), size);
    return true;
}

// ---- files of any kind

// Colours are in linear light there.
std::vector<Color> read_colors(int64_t accessor, GlbAccessors& numbers, std::span<const uint32_t> used) {
    std::vector<Color> colors;
    // Colours have three or four numbers, and asking for a layout of four tells which. Those with
    // three become opaque.
    if (numbers.layout_of(accessor, 4).count > 0) {
        colors = numbers.read<Color>(accessor, used);
    } else {
        for (Vec3 c : numbers.read<Vec3>(accessor, used)) {
            colors.push_back({c.x, c.y, c.z, 1});
        }
    }
    for (Color& c : colors) {
        // Opacity isn't light and stays as it is.
        c = {to_srgb(c.r), to_srgb(c.g), to_srgb(c.b), c.a};
    }
    return colors;
}

// Joints and weights count only as pairs, so a lack of either leaves no weights at all.
std::vector<BoneWeights> read_weights(const Value& primitive, GlbAccessors& numbers, std::span<const uint32_t> used) {
    auto binds = numbers.read<std::array<uint32_t, 4>>(accessor_of(primitive, "JOINTS_0"), used);
    auto weights = numbers.read<std::array<float, 4>>(accessor_of(primitive, "WEIGHTS_0"), used);
    std::vector<BoneWeights> result(std::min(binds.size(), weights.size()));
    for (size_t i = 0; i < result.size(); ++i) {
        for (size_t k = 0; k < 4; ++k) {
            // A vertex has one byte for each bone that pulls at it.
            bool known = binds[i][k] <= UINT8_MAX;
            result[i].binds[k] = known ? uint8_t(binds[i][k]) : uint8_t(0);
            // A bone beyond 255 gets weight 0, so that bind 0 in its place pulls at nothing. With
            // 0 as the first argument, std::max also turns NaN into 0.
            result[i].weights[k] = known ? std::max(0.f, weights[i][k]) : 0;
        }
    }
    return result;
}

// Each triangle starts in the first corner: corners 0 to 4 give 0 1 2, 0 2 3 and 0 3 4. Fewer than
// three corners give none.
void turn_fan_into_triangles(std::vector<uint32_t>& indices, size_t vertices) {
    // Without indices the vertices are taken in their own order.
    if (indices.empty()) {
        for (size_t i = 0; i < vertices; ++i) {
            indices.push_back(uint32_t(i));
        }
    }
    std::vector<uint32_t> triangles;
    for (size_t i = 2; i < indices.size(); ++i) {
        triangles.insert(triangles.end(), {indices[0], indices[i - 1], indices[i]});
    }
    indices = std::move(triangles);
}

// Many programs put the vertices of all surfaces into one row. Gives the numbers of those that these indices name;
// from then on the indices count only them.
std::vector<uint32_t> choose_vertices(std::vector<uint32_t>& indices) {
    // Indices 7, 3, 7, 9 give 3, 7, 9 and become 1, 0, 1, 2 themselves.
    std::vector<uint32_t> used = indices;
    std::ranges::sort(used);
    used.erase(std::ranges::unique(used).begin(), used.end());
    for (uint32_t& index : indices) {
        index = uint32_t(std::ranges::lower_bound(used, index) - used.begin());
    }
    return used;
}

Surface convert_surface(const Value& primitive, std::vector<uint32_t> indices, GlbAccessors& numbers) {
    // Has to come before the reads: the arrays are to hold the chosen vertices in the order that
    // the new indices expect.
    std::vector<uint32_t> used = choose_vertices(indices);
    MeshArrays arrays;
    arrays.positions = numbers.read<Vec3>(accessor_of(primitive, "POSITION"), used);
    arrays.normals = numbers.read<Vec3>(accessor_of(primitive, "NORMAL"), used);
    arrays.tangents = numbers.read<Vec4>(accessor_of(primitive, "TANGENT"), used);
    arrays.uv = numbers.read<Vec2>(accessor_of(primitive, "TEXCOORD_0"), used);
    arrays.uv2 = numbers.read<Vec2>(accessor_of(primitive, "TEXCOORD_1"), used);
    arrays.colors = read_colors(accessor_of(primitive, "COLOR_0"), numbers, used);
    arrays.weights = read_weights(primitive, numbers, used);
    arrays.indices = std::move(indices);
    // Comes after the positions, since a fan without indices needs the number of vertices that
    // were really read.
    if (integer(primitive, "mode", TRIANGLES) == FAN) {
        turn_fan_into_triangles(arrays.indices, arrays.positions.size());
    }
    size_t vertices = arrays.positions.size();
    // There may be fewer positions than the indices name. Normals are computed only when each
    // index has its vertex; they also replace normals whose number doesn't fit.
    bool whole = std::all_of(arrays.indices.begin(), arrays.indices.end(), [=](uint32_t i) { return i < vertices; });
    if (whole && arrays.normals.size() != vertices) {
        arrays.compute_normals();
    }
    return Surface(arrays, nullptr);
}

}  // namespace

std::optional<Surface> read_surface(const Value& primitive, bool own, GlbAccessors& numbers) {
    int64_t mode = integer(primitive, "mode", TRIANGLES);
    if (mode != TRIANGLES && mode != GLB_STRIP && mode != FAN) {
        return std::nullopt;  // points and lines
    }
    std::vector<uint32_t> indices = numbers.read<uint32_t>(integer(primitive, "indices", -1));
    Surface surface;
    // When copying fails, the indices haven't been moved yet and go to convert_surface.
    if (own && copy_vertices(primitive, numbers, surface)) {
        surface.indices = std::move(indices);
        // Read only on this way, because these indices count the vertices as the file has them,
        // and convert_surface numbers the vertices anew.
        surface.coarse = numbers.read<uint32_t>(integer(at(primitive, "extras"), "coarse", -1));
        surface.compute_box();
    } else {
        surface = convert_surface(primitive, std::move(indices), numbers);
    }
    surface.primitive = mode == GLB_STRIP ? Primitive::STRIP : Primitive::TRIANGLES;
    surface.name = text(at(primitive, "extras"), "name");
    // Neither way turns down bad indices by itself, so this check has to come last. For none,
    // read_meshes leaves out the surface together with its material.
    return surface.sound() ? std::optional(std::move(surface)) : std::nullopt;
}

}  // namespace engine
