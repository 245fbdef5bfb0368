R"glsl(
// What one can see through, evenly, but for the holes in its picture.
uniform color base_color = 1, 1, 1, 1;
uniform sampler2D base_texture;
uniform float opacity = 1;
uniform float hole = 0;

#ifdef FRAGMENT
vec4 fragment(Point p) {
    vec4 c = texture(base_texture, p.uv);
    if (c.a < hole) discard;
#ifdef VERTEX_COLORS
    c.rgb *= decoded(p.color.rgb);
#endif
#ifdef CLEAR_IN_PART
    return vec4(c.rgb * base_color.rgb, c.a * opacity);
#else
    return vec4(c.rgb * base_color.rgb, opacity);
#endif
}
#endif
)glsl"
