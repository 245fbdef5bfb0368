// Families of looks: one file of GLSL each, beside the code that it belongs to. The file is one raw string literal, so
// that the compiler can take it in:
//
//     // water.cpp                              // water.glsl
//     const ShaderFamily water("water",         R"glsl(
//     #include "world/water.glsl"               uniform color tint = 1, 1, 1, 1;
//     );                                        uniform vec2 speed = 0, 0;
//                                               uniform sampler2D ripples;
//                                               vec4 fragment(Point p) {
//                                                   vec4 c = texture(ripples, p.uv + speed * time) * tint;
//                                               #ifdef FOAM
//                                                   c.rgb += foam(p);
//                                               #endif
//                                                   return c;
//                                               }
//                                               )glsl"
//
// `fragment` gives a colour in linear light and its opacity. With `#define OWN_VERTEX` the file also has a
// `void vertex(inout Point p)`, which may move a vertex or fill `varying` values of the file's own; what only one of
// the two stages understands stands in `#ifdef VERTEX` or `#ifdef FRAGMENT`. shader_head.glsl says what both can use.
//
// Uniforms are the material's parameters, or its own data where they have the same name (base_color, base_texture,
// roughness, ...). They may have a default. A `color` is given in sRGB and arrives as a vec4 in linear light.
// Textures that were never set are white.
//
// `#ifdef` sees the material's features and what its data implies: BASE_TEXTURE, VERTEX_COLORS, LIT, CUT and the others
// that standard.glsl uses.
#pragma once

#include "engine/render/material.h"

#include <memory>
#include <string_view>

namespace engine {

class ShaderFamily {
public:
    // Make it a constant at the top of a file: it must live as long as the program.
    ShaderFamily(std::string_view name, std::string_view source);
    ~ShaderFamily();
    ShaderFamily(const ShaderFamily&) = delete;
    ShaderFamily& operator=(const ShaderFamily&) = delete;

private:
    std::unique_ptr<class ShaderPrograms> _programs;
};

// Compiles the program for a material that will be needed, a few a frame, so that nothing stops when it is first seen.
// `skinned`: for meshes that bones pull at.
void prepare_shader(const Material& material, bool skinned = false);
// How many still wait.
int shaders_waiting();

}  // namespace engine
