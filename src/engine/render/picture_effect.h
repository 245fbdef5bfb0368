// A shader that plays over one picture, such as a moving backdrop. Like the looks of 3D things (shader.h) it is a
// file of GLSL, written as one raw string literal:
//
//     // backdrop.cpp                                 // backdrop.glsl
//     const PictureEffect backdrop("backdrop",        R"glsl(
//     #include "lobby/backdrop.glsl"                  uniform vec4 drift;
//     );                                              vec4 paint(vec2 place) {
//     ...                                                 vec4 soft = picture(place, 4.0);
//     c.picture(backdrop, art, {0, 0, w, h},              return picture(place + drift.xy, 0.0) + soft * sin(time);
//               {{"drift", {x, y, 0, 0}}});           }
//                                                     )glsl"
//
// `paint` gives the colour, multiplied by its opacity, for a place from 0 to 1 in the rectangle. It knows
//     vec4 picture(vec2 place, float level)   the picture, from a mipmap: 0 is the sharpest (see Filter::MIPMAPS)
//     float time                              in seconds; the drawing moves without being painted anew
//     vec2 picture_size, area_size            in pixels, of the picture and of the rectangle on the screen
// and its own uniforms, which are all vec4.
#pragma once

#include "engine/base/math.h"

#include <memory>
#include <string_view>

namespace engine {

class PictureEffect {
public:
    // Lives as long as the program: make it a constant at the top of a file.
    PictureEffect(std::string_view name, std::string_view source);
    PictureEffect(const PictureEffect&) = delete;

private:
    friend class Sheet;
    struct Data;
    std::unique_ptr<Data, void (*)(Data*)> _data;
};

struct EffectValue {
    const char* name = "";  // a literal
    Vec4 value;
};

}  // namespace engine
