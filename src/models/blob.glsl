R"glsl(
// A soft round shadow.
vec4 fragment(Point p) {
    float away = 2.0 * distance(p.uv, vec2(0.5));
    return vec4(decoded(vec3(0.02, 0.02, 0.04)), 0.6 * (1.0 - smoothstep(0.15, 1.0, away)));
}
)glsl"
