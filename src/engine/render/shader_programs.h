// A shader family as this room sees it: its parameters, and a program for each set of switches that was needed.
#pragma once

#include "engine/render/gl.h"
#include "engine/render/material.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What a material's data and the mesh ask of a shader, beyond the features that its owner names.
enum ShaderSwitch : uint32_t {
    SKINNED = 1 << 0,
    DEPTH_ONLY = 1 << 1,
    CUT = 1 << 2,
    HASH = 1 << 3,
    BASE_TEXTURE = 1 << 4,
    PICTURE_TEXTURE = 1 << 5,  // the base texture was made for the UI
    VALUES_TEXTURE = 1 << 6,   // it was not decoded
    VERTEX_COLORS = 1 << 7,
    LIT = 1 << 8,
    SHINY = 1 << 9,
    RIM = 1 << 10,
    EMISSION = 1 << 11,
    EMISSION_TEXTURE = 1 << 12,
    NORMAL_TEXTURE = 1 << 13,
    OCCLUSION_TEXTURE = 1 << 14,
    OCCLUSION_ON_UV2 = 1 << 15,
};

// Texture units and uniform blocks that all families share.
constexpr int PLACEMENTS_UNIT = 0;
constexpr int FIRST_TEXTURE_UNIT = 1;
constexpr GLuint VIEW_BLOCK = 0;
constexpr GLuint MATERIAL_BLOCK = 1;

class ShaderProgram {
public:
    ShaderProgram(const std::string& name, const std::string& source, std::vector<std::string> defines,
                  const std::vector<std::string>& samplers)
        : _program(name, source, std::move(defines)), _samplers(samplers), _number(++_last_number) {}

    bool use();
    bool ready() const { return _program.ready(); }
    // After `use`: the copies of a thing are read from here on.
    void set_first_thing(int texel) const { glUniform1i(_first_thing, texel); }
    int number() const { return _number; }

private:
    void connect();

    gl::Program _program;
    const std::vector<std::string>& _samplers;
    GLint _first_thing = -1;
    int _number;
    static inline int _last_number = 0;
};

class ShaderPrograms {
public:
    ShaderPrograms(std::string_view name, std::string_view source);
    ~ShaderPrograms();
    ShaderPrograms(const ShaderPrograms&) = delete;
    ShaderPrograms& operator=(const ShaderPrograms&) = delete;

    // Null when there is none of this name.
    static ShaderPrograms* find(std::string_view name);

    struct Parameter {
        enum Kind : uint8_t { FLOAT, VEC2, VEC3, VEC4, COLOR };
        std::string name;
        Kind kind = FLOAT;
        size_t at = 0;  // in the material's block
        Vec4 otherwise;
    };
    const std::vector<Parameter>& parameters() const { return _parameters; }
    const std::vector<std::string>& samplers() const { return _samplers; }
    size_t block_size() const { return _block_size; }

    // Compiled when it is first used.
    ShaderProgram& program(uint32_t switches, Features features);

private:
    struct Variant {
        uint32_t switches;
        Features features;
        std::unique_ptr<ShaderProgram> program;
    };

    // Takes the uniforms out of the text: numbers go into the material's block.
    void read_uniform(std::string& line);
    std::string text() const;
    bool mentions(std::string_view word) const { return _source.find(word) != std::string::npos; }

    std::string _name, _source;
    std::vector<Parameter> _parameters;
    std::vector<std::string> _samplers;
    size_t _block_size;
    std::vector<Variant> _variants;
};

// Some of those that `prepare_shader` asked for; once a frame.
void compile_shaders();

}  // namespace engine
