#include "engine/render/mesh_on_card.h"

namespace engine {
namespace {

std::vector<gl::Attribute> attributes_of(VertexFormat format) {
    std::vector<gl::Attribute> out{{AT_POSITION, 3, GL_FLOAT, false, 0}};
    auto add = [&](VertexFormat::Part part, gl::Attribute attribute) {
        if (format.has(part)) {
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

}  // namespace

void SurfaceOnCard::fill(const Surface& surface) {
    vertices.fill(surface.vertices.data(), surface.vertices.size());
    primitive = surface.primitive == Primitive::STRIP ? GL_TRIANGLE_STRIP : GL_TRIANGLES;
    count = int(surface.indices.empty() ? surface.vertex_count() : surface.indices.size());
    primitives = surface.primitive == Primitive::STRIP ? std::max(0, count - 2) : count / 3;
    if (surface.indices.empty()) {
        index_type = 0;
    } else if (surface.vertex_count() <= 0xFFFF) {
        // Half the memory, and half of what the card reads.
        std::vector<uint16_t> narrow(surface.indices.begin(), surface.indices.end());
        indices.fill(narrow.data(), narrow.size() * sizeof narrow[0]);
        index_type = GL_UNSIGNED_SHORT;
    } else {
        indices.fill(surface.indices.data(), surface.indices.size() * sizeof surface.indices[0]);
        index_type = GL_UNSIGNED_INT;
    }
    layout = std::make_unique<gl::Vertices>(attributes_of(surface.format), surface.format.size());
}

void SurfaceOnCard::draw(int copies) const {
    if (index_type) {
        glDrawElementsInstanced(primitive, count, index_type, nullptr, copies);
    } else {
        glDrawArraysInstanced(primitive, 0, count, copies);
    }
}

SurfaceOnCard* Mesh::OnCard::surface(const Mesh& mesh, size_t i) {
    if (!mesh._on_card) {
        mesh._on_card = std::make_unique<OnCard>();
    }
    auto& surfaces = mesh._on_card->surfaces;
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
