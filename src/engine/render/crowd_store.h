// The figures of a crowd, see crowd.h, as one stream of triangles.
#pragma once

#include "engine/render/crowd.h"
#include "engine/render/gl.h"
#include "engine/render/material.h"

#include <vector>

namespace engine {

class CrowdStore final : gl::Resident {
public:
    CrowdStore();

    // How all of them are drawn.
    static const Material& material();

    void clear();
    // Their placements follow each other in the same order.
    void add(const MeshPtr& mesh, size_t surface, bool coarse);
    int triangles() const { return int(_index_count / 3); }
    // Does nothing while the crowd stays the same, however it moves.
    void upload();
    void draw();

private:
    struct Part {
        MeshPtr mesh;
        uint32_t version = 0;
        size_t surface = 0;
        bool coarse = false;

        const Surface& shape() const { return mesh->surface(surface); }
        const std::vector<uint32_t>& indices() const { return coarse ? shape().coarse : shape().indices; }
        // Those that the coarse triangles need come first.
        uint32_t corners() const { return std::ranges::max(indices()) + 1; }
    };
    // As it stands in the shape, and whose it is.
    struct Corner {
        std::byte vertex[CROWD_FORMAT.size()];
        uint32_t thing;
    };

    void lost() override { _is_uploaded = false; }

    // Those of the last view stay, since most of them come again.
    std::vector<Part> _parts;
    size_t _part_count = 0;
    bool _is_uploaded = false;
    size_t _corner_count = 0, _index_count = 0;

    gl::Stream _stream{1 << 18};  // all corners, and then what makes triangles of them
    gl::Vertices _layout;
    size_t _at = 0;
};

}  // namespace engine
