R"glsl(
// What every effect over a picture may use; its own text follows.
varying vec2 effect_place;
varying vec4 effect_tint;

#ifdef VERTEX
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

#ifdef FRAGMENT
uniform sampler2D effect_picture;
uniform vec4 effect_region;
uniform vec2 picture_size;
uniform vec2 area_size;
uniform float time;
out vec4 effect_result;

vec4 picture(vec2 place, float level) {
    return textureLod(effect_picture, effect_region.xy + clamp(place, 0.0, 1.0) * effect_region.zw, level);
}

vec4 paint(vec2 place);

void main() { effect_result = paint(effect_place) * effect_tint; }
#line 1
)glsl"
