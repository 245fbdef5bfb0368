// A material as the renderer draws with it: worked out once, and again whenever its data changed.
#pragma once

#include "engine/render/material.h"
#include "engine/render/shader_programs.h"

#include <cstddef>
#include <vector>

namespace engine {

struct Material::Prepared {
    // Up to date for this view, given by its number. A material of an unknown family is drawn as a plain one.
    static Prepared& of(const Material& material, uint64_t view);

    ShaderProgram& program(bool skinned, bool depth_only);
    bool transparent() const { return _data.transparency >= Transparency::BLEND || _data.blending != Blending::MIX; }
    bool has_prepass() const { return _data.transparency == Transparency::PREPASS; }
    gl::Blend blend() const;
    const MaterialData& data() const { return _data; }
    // Everything is on the card; else the material isn't drawn yet.
    bool ready() const { return _ready; }

    void bind_textures() const;
    // What the shaders read of it.
    const std::vector<std::byte>& block() const { return _block; }
    // Where the copy for the view at hand lies on the card; -1 before it has one.
    int block_at = -1;

    // No other one has it; for sorting.
    int number() const { return _number; }

private:
    Prepared();

    void refresh(const Material& material);
    void write_block();
    void find_names();
    uint32_t switches() const;

    MaterialData _data;
    ShaderPrograms* _family = nullptr;
    ShaderProgram* _programs[4] = {};
    uint32_t _switches = 0;  // for which these were found
    std::vector<std::byte> _block;
    std::vector<TexturePtr> _textures;
    std::vector<GLuint> _names;
    uint64_t _view = 0;
    bool _ready = false;
    int _number;
    static inline int _last_number = 0;
};

}  // namespace engine
