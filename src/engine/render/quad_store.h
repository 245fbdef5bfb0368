// The loose quads and sprites of a view as one stream of corners, in drawing order.
#pragma once

#include "engine/render/gl.h"
#include "engine/render/space_arrays.h"

#include <vector>

namespace engine {

class QuadStore {
public:
    QuadStore();

    void clear();
    // Both give how many quads they added. The lists must stay as they are until `upload`.
    int add(const SpaceArrays::QuadsThing& quads);
    int add(const SpaceArrays::SpritesThing& sprites);
    int size() const { return _count; }

    // Sprites turn towards this camera.
    void upload(const Placement& camera);
    void draw(int first, int count);

private:
    struct Part {
        const SpaceArrays::QuadsThing* quads = nullptr;
        const SpaceArrays::SpritesThing* sprites = nullptr;
    };

    void make_indices(int quads);

    std::vector<Part> _parts;
    int _count = 0;

    // Room for a fight from the start: growing takes longer than a frame has.
    static constexpr int USUAL = 16384;
    gl::Stream _corners{size_t(USUAL) * 4 * sizeof(Quads::Corner)};
    gl::Vertices _layout;
    gl::Buffer _indices;
    int _indexed = 0;  // so many quads have their indices
    size_t _at = 0;
};

}  // namespace engine
