/*
 * Copies the meshes of a crowd into one buffer, first all corners and then all indices, so that a
 * single call draws them. A view calls clear, add for each part, upload and draw, in this order.
 * Parts are compared by position with those of the last view, and only a difference or a lost
 * buffer makes upload write again.
 */
#include "engine/render/crowd_store.h"

#include "engine/render/mesh_on_card.h"
#include "engine/render/shader.h"

#include <cstddef>
#include <cstring>

namespace engine {
namespace {

const ShaderFamily crowd("crowd",
#include "engine/render/crowd.glsl"
);

}  // namespace

CrowdRules& crowd_rules() {
    static CrowdRules rules;
    return rules;
}

CrowdStore::CrowdStore()
    : _layout(
          [] {
              std::vector<gl::Attribute> attributes = attributes_of(CROWD_FORMAT);
              attributes.push_back({AT_THING, 1, GL_UNSIGNED_INT, false, offsetof(Corner, thing), true});
              return attributes;
          }(),
          sizeof(Corner)) {
    prepare_shader(material(), true);
}

const Material& CrowdStore::material() {
    static const Material material = [] {
        Material plain;
        plain.family = "crowd";
        plain.two_sided = true;  // where few triangles leave a gap one sees the other side
        return plain;
    }();
    return material;
}

void CrowdStore::clear() {
    // _parts stays as it is, for add to compare with.
    _part_count = 0;
    _index_count = 0;
}

void CrowdStore::add(const MeshPtr& mesh, size_t surface, bool coarse) {
    if (_part_count == _parts.size()) {
        _parts.emplace_back();
    }
    Part& part = _parts[_part_count++];
    if (part.mesh != mesh || part.version != mesh->version() || part.surface != surface || part.coarse != coarse) {
        part = {mesh, mesh->version(), surface, coarse};
        _is_uploaded = false;
    }
    _index_count += part.indices().size();
}

void CrowdStore::upload() {
    // Fewer parts than before also call for a rewrite, though add saw no difference.
    if (_part_count == 0 || (_is_uploaded && _part_count == _parts.size())) {
        return;
    }
    _parts.resize(_part_count);
    _corner_count = 0;
    for (const Part& part : _parts) {
        _corner_count += part.corners();
    }
    auto* corner =
        reinterpret_cast<Corner*>(_stream.begin(_corner_count * sizeof(Corner) + _index_count * sizeof(uint32_t)));
    auto* index = reinterpret_cast<uint32_t*>(corner + _corner_count);
    // Indices count from the start of their own part: 5 becomes 105 after a part of 100 corners.
    // The number of the thing is its position in _parts, which must match the order of the
    // placements.
    uint32_t first = 0, thing = 0;
    for (const Part& part : _parts) {
        for (uint32_t of_part : part.indices()) {
            *index++ = first + of_part;
        }
        const std::byte* from = part.shape().vertices.data();
        uint32_t count = part.corners();
        for (Corner* end = corner + count; corner != end; ++corner, from += sizeof corner->vertex) {
            std::memcpy(corner->vertex, from, sizeof corner->vertex);
            corner->thing = thing;
        }
        first += count;
        ++thing;
    }
    _at = _stream.end();
    _is_uploaded = true;
}

// Needs at least one corner, or _corner_count - 1 would wrap around; make_batches asks for no
// crowd without triangles.
void CrowdStore::draw() {
    _layout.bind(_stream.name(), _stream.name(), _at);
    auto* indices = reinterpret_cast<const void*>(_at + _corner_count * sizeof(Corner));
    // Drivers that want to know which corners are drawn would read all indices, from memory that is slow to read.
    glDrawRangeElements(GL_TRIANGLES, 0, GLuint(_corner_count - 1), GLsizei(_index_count), GL_UNSIGNED_INT, indices);
}

}  // namespace engine
