R"glsl(
// A picture in one bright colour, added to the surface of a piece.
uniform sampler2D base_texture;
uniform vec3 col = 1, 1, 1;
uniform float gain = 1;

#ifdef FRAGMENT
vec4 fragment(Point p) {
    vec4 c = texture(base_texture, p.uv);
    float k = gain;
#ifdef BURNS
    k *= 0.75 + 0.25 * sin(7.0 * time + 9.0 * p.uv.y);
#endif
    return vec4(c.rgb * col * (k * c.a), 1.0);
}
#endif
)glsl"
