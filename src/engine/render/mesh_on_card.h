// What the card holds of a mesh: one vertex array for each surface, made when it is first drawn.
#pragma once

#include "engine/render/gl.h"
#include "engine/render/mesh.h"

#include <memory>
#include <vector>

namespace engine {

struct SurfaceOnCard {
    gl::Buffer vertices, indices;
    std::unique_ptr<gl::Vertices> layout;
    GLenum primitive = GL_TRIANGLES;
    GLenum index_type = 0;  // 0: without indices
    // Once for all details, once for what is far away. Both lie in the same buffer, one behind the other.
    struct Part {
        size_t at = 0;  // bytes
        int count = 0;
        int primitives = 0;
    };
    Part fine, coarse;
    std::pair<uint64_t, const Material*> shown;  // the view in which it was drawn last, and how
    int number = ++last_number;                  // no other one has it; for sorting
    static inline int last_number = 0;

    void fill(const Surface& surface);
    void bind() { layout->bind(vertices.name(), indices.name()); }
    const Part& part(bool far) const { return far && coarse.count > 0 ? coarse : fine; }
    void draw(int copies, bool far) const;
};

// Where the parts of a vertex arrive in the shaders.
enum VertexPlace : GLuint {
    AT_POSITION,
    AT_NORMAL,
    AT_TANGENT,
    AT_UV,
    AT_UV2,
    AT_COLOR,
    AT_BINDS,
    AT_WEIGHTS,
    AT_THING
};
std::vector<gl::Attribute> attributes_of(VertexFormat format);

struct Mesh::OnCard {
    std::vector<std::unique_ptr<SurfaceOnCard>> surfaces;

    // Ready for drawing; null when there is nothing to draw.
    static SurfaceOnCard* surface(const Mesh& mesh, size_t i);
    void forget(size_t i);
};

}  // namespace engine
