// The figures of a crowd, see crowd.h, as one stream of triangles.
#pragma once

#include "engine/render/crowd.h"
#include "engine/render/gl.h"
#include "engine/render/material.h"

#include <vector>

namespace engine {

class CrowdStore {
public:
    CrowdStore();

    // How all of them are drawn.
    static const Material& material();

    void clear();
    // `thing` is its place in the placement store. The shape must stay as it is until `upload`.
    void add(const Surface& shape, bool coarse, int thing);
    int triangles() const { return int(_index_count / 3); }
    void upload();
    void draw();

private:
    struct Part {
        const std::byte* vertices;
        uint32_t vertex_count;
        const std::vector<uint32_t>* indices;
        uint32_t thing;
    };
    // As it stands in the shape, and whose it is.
    struct Corner {
        std::byte vertex[CROWD_FORMAT.size()];
        uint32_t thing;
    };

    std::vector<Part> _parts;
    size_t _corner_count = 0, _index_count = 0;

    gl::Stream _stream{1 << 18};  // all corners, and then what makes triangles of them
    gl::Vertices _layout;
    size_t _at = 0;
};

}  // namespace engine
