R"glsl(
// Rain, snow and leaves. Close to the camera they would be bars and blobs across the screen.
uniform sampler2D base_texture;

#ifdef FRAGMENT
vec4 fragment(Point p) {
    vec4 c = texture(base_texture, p.uv) * vec4(decoded(p.color.rgb), p.color.a);
    c.a *= smoothstep(25.0, 70.0, distance(p.position, eye));
    return c;
}
#endif
)glsl"
