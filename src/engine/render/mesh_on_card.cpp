/*
 * Copies the surfaces of a mesh into buffers on the graphics card and issues the draw calls for
 * them. A surface is filled when it is first asked for and then kept as it is, so changed data
 * arrives only after `forget` has dropped the old copy. `attributes_of` turns the vertex format
 * into the layout that `fill` needs.
 */
#include "engine/render/mesh_on_card.h"

namespace engine {

std::vector<gl::Attribute> attributes_of(VertexFormat format) {
    std::vector<gl::Attribute> out{{AT_POSITION, 3, GL_FLOAT, false, 0}};
    auto add = [&](VertexFormat::Part part, gl::Attribute attribute) {
        if (format.has(part)) {
            // The given offset counts within the part: the weights start 4 bytes behind the binds.
            // With NORMAL and UV alone, normals lie at 12 and UV at 16.
            attribute.offset += uint32_t(format.offset(part));
            out.push_back(attribute);
        }
    };
    add(VertexFormat::NORMAL, {AT_NORMAL, 4, GL_BYTE, true, 0});
    add(VertexFormat::TANGENT, {AT_TANGENT, 4, GL_BYTE, true, 0});
    add(VertexFormat::UV, {AT_UV, 2, GL_FLOAT, false, 0});
    add(VertexFormat::UV2, {AT_UV2, 2, GL_FLOAT, false, 0});
    add(VertexFormat::COLOR, {AT_COLOR, 4, GL_UNSIGNED_BYTE, true, 0});
    add(VertexFormat::SKIN, {AT_BINDS, 4, GL_UNSIGNED_BYTE, false, 0, true});
    add(VertexFormat::SKIN, {AT_WEIGHTS, 4, GL_UNSIGNED_BYTE, true, 4});
    return out;
}

void SurfaceOnCard::fill(const Surface& surface) {
    vertices.fill(surface.vertices.data(), surface.vertices.size());
    primitive = surface.primitive == Primitive::STRIP ? GL_TRIANGLE_STRIP : GL_TRIANGLES;
    // A strip of 6 makes 4 triangles, a list of 6 makes 2.
    auto primitives = [&](int count) { return primitive == GL_TRIANGLE_STRIP ? std::max(0, count - 2) : count / 3; };
    fine.count = int(surface.indices.empty() ? surface.vertex_count() : surface.indices.size());
    fine.primitives = primitives(fine.count);
    if (!surface.indices.empty()) {
        std::vector<uint32_t> all = surface.indices;
        all.insert(all.end(), surface.coarse.begin(), surface.coarse.end());
        // Short numbers need half the memory, and are half of what the card reads.
        bool narrow = surface.vertex_count() <= 0xFFFF;
        // With 65535 vertices the highest index is 65534, so 0xFFFF, which OpenGL ES can take as
        // the restart of a strip, stays out of the list.
        index_type = narrow ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT;
        if (narrow) {
            std::vector<uint16_t> numbers(all.begin(), all.end());
            indices.fill(numbers.data(), numbers.size() * sizeof numbers[0]);
        } else {
            indices.fill(all.data(), all.size() * sizeof all[0]);
        }
        // In bytes, as the draw call wants it: behind 300 short indices the coarse ones begin at
        // 600.
        coarse.at = surface.indices.size() * (narrow ? sizeof(uint16_t) : sizeof(uint32_t));
        coarse.count = int(surface.coarse.size());
        coarse.primitives = primitives(coarse.count);
    }
    layout = std::make_unique<gl::Vertices>(attributes_of(surface.format), surface.format.size());
}

// `bind` must come first, since `drawn.at` counts from the start of the bound index buffer.
void SurfaceOnCard::draw(int copies, bool far) const {
    const Part& drawn = part(far);
    if (index_type) {
        glDrawElementsInstanced(primitive, drawn.count, index_type, reinterpret_cast<const void*>(drawn.at), copies);
    } else {
        glDrawArraysInstanced(primitive, 0, drawn.count, copies);
    }
}

SurfaceOnCard* Mesh::OnCard::surface(const Mesh& mesh, size_t i) {
    if (!mesh._on_card) {
        mesh._on_card = std::make_unique<OnCard>();
    }
    auto& surfaces = mesh._on_card->surfaces;
    // `i` must be a surface of the mesh. Growing the list moves only the pointers, so a
    // SurfaceOnCard handed out earlier stays where it is.
    if (surfaces.size() <= i) {
        surfaces.resize(mesh.surfaces().size());
    }
    std::unique_ptr<SurfaceOnCard>& surface = surfaces[i];
    if (!surface) {
        surface = std::make_unique<SurfaceOnCard>();
    }
    if (surface->vertices.empty()) {
        if (mesh.surface(i).vertices.empty()) {
            return nullptr;
        }
        surface->fill(mesh.surface(i));
    }
    return surface.get();
}

void Mesh::OnCard::forget(size_t i) {
    if (i < surfaces.size()) {
        surfaces[i].reset();
    }
}

}  // namespace engine
