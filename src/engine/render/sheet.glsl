R"glsl(
// Draws the whole UI. A corner brings its position in pixels, its colour, and what it is painted with: one of eight
// textures, or a form that is worked out for each pixel and so stays smooth at any size.
#define PLAIN 8
#define FILL 9
#define RING 10
#define GLOW 11
#define SHADOW 12

varying vec2 place;
varying vec4 color;
flat varying vec4 form;
flat varying int ink;
flat varying float covers;

#ifdef VERTEX
layout(location = 0) in vec2 at;
layout(location = 1) in vec2 corner_place;
layout(location = 2) in vec4 corner_color;
layout(location = 3) in vec4 how;
layout(location = 4) in vec4 corner_form;
uniform vec2 screen;

void main() {
    gl_Position = vec4(at.x / screen.x * 2.0 - 1.0, 1.0 - at.y / screen.y * 2.0, 0.0, 1.0);
    ink = int(how.x);
    bool textured = ink < PLAIN;
    place = textured ? corner_place / 65536.0 : (corner_place - 32768.0) / 8.0;
    form = corner_form / (textured ? 65536.0 : 8.0);
    // Colours are multiplied by their opacity; one that covers nothing is added to what lies below.
    color = vec4(corner_color.rgb * (how.y / 32.0) * corner_color.a, corner_color.a);
    covers = how.z / 255.0;
}
#endif

#ifdef FRAGMENT
uniform sampler2D inks[8];
out vec4 result;

vec4 texel(vec2 p) {
    if (ink < 4) {
        if (ink < 2) {
            return ink == 0 ? texture(inks[0], p) : texture(inks[1], p);
        }
        return ink == 2 ? texture(inks[2], p) : texture(inks[3], p);
    }
    if (ink < 6) {
        return ink == 4 ? texture(inks[4], p) : texture(inks[5], p);
    }
    return ink == 6 ? texture(inks[6], p) : texture(inks[7], p);
}

// How much of the pixel is covered by a box with round corners. `form` is half its size, its radius, and how wide its
// line or glow is.
float coverage() {
    vec2 beyond = abs(place) - form.xy + form.z;
    float outside = length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - form.z;
    float body = clamp(0.5 - outside, 0.0, 1.0);
    if (ink == FILL) {
        return body;
    }
    if (ink == RING) {
        return body - clamp(0.5 - outside - form.w, 0.0, 1.0);
    }
    float light = clamp(1.0 - outside / form.w, 0.0, 1.0);
    light *= light * (3.0 - 2.0 * light);
    return ink == GLOW ? light * (1.0 - body) : light;
}

void main() {
    vec4 c = color;
    // Brightening goes no further than the opacity. Light that the picture itself has beyond it stays.
    vec3 own_light = vec3(0.0);
    if (ink < PLAIN) {
        vec4 t = texel(clamp(place, form.xy, form.zw));
        own_light = t.rgb * color.a;
        c *= t;
    } else if (ink != PLAIN) {
        c *= coverage();
    }
    result = vec4(min(c.rgb, max(own_light, c.a)), c.a * covers);
}
#endif
)glsl"
