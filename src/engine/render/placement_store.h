// The placements of everything that a view shows, in one texture: shaders find their own by its number, so that
// nothing has to be set between two drawings of a shape. See shader_vertex.glsl for how they are read.
#pragma once

#include "engine/base/math.h"
#include "engine/render/gl.h"

#include <span>
#include <vector>

namespace engine {

class PlacementStore final : gl::Resident {
public:
    // The first entry is a thing that stands at the origin.
    void clear();
    // Both give the number of the first texel.
    int add_bones(std::span<const Placement> bones);
    // `numbers` are for the shader, see shader_head.glsl.
    int add_thing(const Placement& placement, int bones, Vec3 numbers = {});
    size_t size() const { return _texels.size(); }

    // Hands everything over and binds it.
    void upload(int unit);

private:
    static constexpr int WIDTH = 1024;
    // The card may still read what the last views used.
    static constexpr int ROUNDS = 6;

    void lost() override;
    void grow(int rows);

    std::vector<Vec4> _texels;
    GLuint _textures[ROUNDS] = {};
    int _rows[ROUNDS] = {};
    int _round = 0;
};

}  // namespace engine
