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
          sizeof(Corner)) {}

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
    _parts.clear();
    _corner_count = _index_count = 0;
}

void CrowdStore::add(const Surface& shape, bool coarse, int thing) {
    const std::vector<uint32_t>& indices = coarse ? shape.coarse : shape.indices;
    uint32_t vertices = coarse ? 0 : uint32_t(shape.vertex_count());
    for (size_t i = 0; coarse && i < indices.size(); ++i) {
        vertices = std::max(vertices, indices[i] + 1);  // those that are needed come first
    }
    _parts.push_back({shape.vertices.data(), vertices, &indices, uint32_t(thing)});
    _corner_count += vertices;
    _index_count += indices.size();
}

void CrowdStore::upload() {
    if (_parts.empty()) {
        return;
    }
    std::byte* room = _stream.begin(_corner_count * sizeof(Corner) + _index_count * sizeof(uint32_t));
    auto* corner = reinterpret_cast<Corner*>(room);
    for (auto [from, count, indices, thing] : _parts) {  // copies: bytes that are written might change anything else
        for (Corner* end = corner + count; corner != end; ++corner, from += sizeof corner->vertex) {
            std::memcpy(corner->vertex, from, sizeof corner->vertex);
            corner->thing = thing;
        }
    }
    auto* to = reinterpret_cast<uint32_t*>(corner);
    uint32_t first = 0;
    for (const Part& part : _parts) {
        for (uint32_t index : *part.indices) {
            *to++ = first + index;
        }
        first += part.vertex_count;
    }
    _at = _stream.end();
}

void CrowdStore::draw() {
    _layout.bind(_stream.name(), _stream.name(), _at);
    auto* indices = reinterpret_cast<const void*>(_at + _corner_count * sizeof(Corner));
    // Drivers that want to know which corners are drawn would read all indices, from memory that is slow to read.
    glDrawRangeElements(GL_TRIANGLES, 0, GLuint(_corner_count - 1), GLsizei(_index_count), GL_UNSIGNED_INT, indices);
}

}  // namespace engine
