R"glsl(
// Effects do their sums in colours as people pick them: texture times tint, brightened, and only then light.
uniform float gain = 1;
uniform vec2 uv_scale = 1, 1;
uniform sampler2D base_texture;
#define OWN_VERTEX

#ifdef VERTEX
void vertex(inout Point p) {
#ifdef COPIES
    // What one copy of a mesh differs in: three channels in one number, its opacity, and how far its texture is moved.
    float rgb = thing_numbers.x;
    p.color = vec4(floor(rgb / 65536.0), floor(mod(rgb, 65536.0) / 256.0), mod(rgb, 256.0), 0.0) / 255.0;
    p.color.a = thing_numbers.y;
    p.uv = p.uv * uv_scale + vec2(floor(thing_numbers.z / 4096.0), mod(thing_numbers.z, 4096.0)) / 4096.0;
#endif
}
#else
vec4 fragment(Point p) {
    vec4 c = p.color;
#ifdef BASE_TEXTURE
    vec4 t = texture(base_texture, p.uv);
#ifndef VALUES_TEXTURE
    // That of a model arrives as light.
    t.rgb = mix(t.rgb * 12.92, 1.055 * pow(t.rgb, vec3(1.0 / 2.4)) - 0.055, step(0.0031308, t.rgb));
#endif
    c *= t;
#endif
    c.rgb = decoded(min(c.rgb * gain, 1.0));
    return c;
}
#endif
)glsl"
