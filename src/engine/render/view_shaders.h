// The passes of a view that are not things in its space: the sky behind them, and the way from the linear picture to
// the screen. All draw one triangle that covers the target.
#pragma once

namespace engine::view_shaders {

constexpr const char* SKY = R"glsl(
uniform vec3 right, up, back;  // to the edges of the picture
uniform vec3 top, horizon, ground_horizon, ground_bottom;
uniform float curve, sun_fade;
uniform vec3 to_sun[4];
uniform vec3 sun_color[4];  // black: no sun

varying vec3 ray;

#ifdef VERTEX
void main() {
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 4.0 - 1.0;
    ray = right * corner.x + up * corner.y - back;
    gl_Position = vec4(corner, 1.0, 1.0);  // behind everything
}
#else
out vec4 pixel;

void main() {
    vec3 d = normalize(ray);
    float height = asin(clamp(d.y, -1.0, 1.0)) / 1.5707963;
    float far_from_horizon = 1.0 - pow(1.0 - abs(height), 1.0 / curve);
    vec3 c = height > 0.0 ? mix(horizon, top, far_from_horizon) : mix(ground_horizon, ground_bottom, far_from_horizon);
    for (int i = 0; i < 4; ++i) {
        float away = acos(clamp(dot(d, to_sun[i]), -1.0, 1.0));
        float glow = clamp(1.0 - away / max(sun_fade, 0.01), 0.0, 1.0);
        c = mix(c, max(c, sun_color[i]), glow * glow * glow);
    }
    pixel = vec4(c, 1.0);
}
#endif
)glsl";

constexpr const char* FULL_TRIANGLE = R"glsl(
varying vec2 uv;

#ifdef VERTEX
void main() {
    uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
#ifdef UPSIDE_DOWN
    gl_Position.y = -gl_Position.y;
#endif
}
#endif
)glsl";

// Keeps what is bright enough to glow, at a quarter of the size.
constexpr const char* BRIGHT = R"glsl(
#ifdef FRAGMENT
uniform sampler2D picture;
uniform vec2 texel;
uniform float threshold, bloom, strength;
out vec4 pixel;

void main() {
    vec3 c = texture(picture, uv + texel * vec2(-1, -1)).rgb + texture(picture, uv + texel * vec2(1, -1)).rgb +
             texture(picture, uv + texel * vec2(-1, 1)).rgb + texture(picture, uv + texel * vec2(1, 1)).rgb;
    c *= 0.25;
    float brightest = max(c.r, max(c.g, c.b));
    float share = clamp((brightest - threshold) / max(1.0 - threshold, 0.001), 0.0, 1.0);
    pixel = vec4(c * max(share, bloom) * strength, 1.0);
}
#endif
)glsl";

// Blurs while it halves or doubles the size; some steps down and up again make a wide, soft glow.
constexpr const char* BLUR = R"glsl(
#ifdef FRAGMENT
uniform sampler2D picture;
uniform vec2 texel;
out vec4 pixel;

vec3 at(float x, float y) { return texture(picture, uv + texel * vec2(x, y)).rgb; }

void main() {
#ifdef SMALLER
    vec3 c = at(0.0, 0.0) * 4.0 + at(-1.0, -1.0) + at(1.0, -1.0) + at(-1.0, 1.0) + at(1.0, 1.0);
    pixel = vec4(c / 8.0, 1.0);
#else
    vec3 c = at(-1.0, 0.0) + at(1.0, 0.0) + at(0.0, -1.0) + at(0.0, 1.0) +
             2.0 * (at(-0.5, -0.5) + at(0.5, -0.5) + at(-0.5, 0.5) + at(0.5, 0.5));
    pixel = vec4(c / 12.0, 1.0);
#endif
}
#endif
)glsl";

// From linear light to what screens and the UI show.
constexpr const char* FINISH = R"glsl(
#ifdef FRAGMENT
uniform sampler2D picture;
uniform sampler2D glow;
uniform float glow_intensity;
uniform vec4 adjustment;  // see adjustment_of
uniform float adjustment_scale;
out vec4 pixel;

vec3 encoded(vec3 c) {
#ifdef ENCODED
    return c;
#endif
    return mix(c * 12.92, 1.055 * pow(max(c, vec3(0.0)), vec3(1.0 / 2.4)) - 0.055, step(0.0031308, c));
}

vec3 finished(vec3 c) {
#ifdef FILMIC
    c = clamp(c * (2.51 * c + 0.03) / (c * (2.43 * c + 0.59) + 0.14), 0.0, 1.0);
#endif
    c = encoded(c);
#ifdef GLOW
    // Blended as a soft light: it lifts what is neither black nor white already.
    vec3 g = encoded(clamp(texture(glow, uv).rgb * glow_intensity, 0.0, 1.0));
    vec3 lifted = mix(((16.0 * c - 12.0) * c + 4.0) * c, sqrt(c), step(0.25, c));
    c += g * (lifted - c);
#endif
#ifdef ADJUSTED
    c = c * adjustment_scale + (dot(c, adjustment.rgb) + adjustment.a);
#endif
    return clamp(c, 0.0, 1.0);
}

void main() {
    vec4 c = texture(picture, uv);
#ifdef TRANSPARENT
    // Around a figure there is nothing, which is most of its picture.
    if (c == vec4(0.0)) {
        pixel = c;
        return;
    }
    // The UI blends encoded colours: take the opacity out of the linear ones, and put it into the encoded ones.
    // Light that was added where nothing covers stays light.
    vec3 covering = min(c.rgb, vec3(c.a));
    vec3 added = encoded(c.rgb) - encoded(covering);
    pixel = vec4(finished(covering / max(c.a, 0.001)) * c.a + added, c.a);
#else
    pixel = vec4(finished(c.rgb), 1.0);
#endif
}
#endif
)glsl";

}  // namespace engine::view_shaders
