R"glsl(
// What every effect over a picture may use; its own text follows.
//
// What is soft costs a phone too much for each pixel, 60 times a second. An effect with a function `vec4 soften(vec2
// place)` has it drawn first, at an eighth of the size, and `paint` reads that with `softened(place)`.
varying vec2 effect_place;
varying vec4 effect_tint;

#ifdef VERTEX
#ifdef SOFT
void main() {
    effect_place = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = vec4(effect_place * 2.0 - 1.0, 0.0, 1.0);
}
#else
layout(location = 0) in vec2 at;
layout(location = 1) in vec2 corner_place;
layout(location = 2) in vec4 corner_color;
uniform vec2 effect_screen;

void main() {
    gl_Position = vec4(at.x / effect_screen.x * 2.0 - 1.0, 1.0 - at.y / effect_screen.y * 2.0, 0.0, 1.0);
    effect_place = corner_place / 65535.0;
    effect_tint = vec4(corner_color.rgb * corner_color.a, corner_color.a);
}
#endif
#endif

#ifdef FRAGMENT
uniform sampler2D effect_picture;
uniform sampler2D effect_softened;
uniform vec4 effect_region;
uniform vec2 picture_size;
uniform vec2 area_size;
uniform float time;
out vec4 effect_result;

vec4 picture(vec2 place, float level) {
    return textureLod(effect_picture, effect_region.xy + clamp(place, 0.0, 1.0) * effect_region.zw, level);
}

vec4 softened(vec2 place) { return texture(effect_softened, place); }

#ifdef SOFT
vec4 soften(vec2 place);

void main() { effect_result = soften(effect_place); }
#else
vec4 paint(vec2 place);

void main() { effect_result = paint(effect_place) * effect_tint; }
#endif
#line 1
)glsl"
