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
// `fragment` gives a colour in linear light and its opacity. `void vertex(inout Point p)` may move a vertex or fill
// the file's own `varying` values. What both may use stands in shader_head.glsl.
//
// Uniforms are the material's parameters, or its own data where they have the same name (base_color, base_texture,
// alpha_cut, ...). They may have a default. A `color` is given in sRGB and arrives in linear light.
// `#ifdef` sees the material's features and what its data implies: BASE_TEXTURE, LIT, CUT and the others listed there.
#pragma once

#include "engine/render/material.h"

#include <string>
#include <string_view>

namespace engine {

class ShaderFamily {
public:
    // Lives as long as the program: make it a constant at the top of a file.
    ShaderFamily(std::string_view name, std::string_view source);
    ShaderFamily(const ShaderFamily&) = delete;

    struct Compiled;

private:
    std::unique_ptr<Compiled> _compiled;
};

// Compiles the program for a material that will be needed, a few a frame, so that nothing stops when it is first seen.
// `skinned`: for meshes that bones pull at.
void prepare_shader(const Material& material, bool skinned = false);
// How many still wait.
int shaders_waiting();

}  // namespace engine
