R"glsl(
// Light that hangs in the air and drifts: in gates between places, above ponds at night. Brightest in the middle of its
// texture places, nothing at their border.
uniform color glow = 1, 0.85, 0.55, 1;
uniform float strength = 0.8;
uniform sampler2D clouds;

#ifdef FRAGMENT
vec4 fragment(Point p) {
    vec2 slow = vec2(time * 0.021, time * -0.034);
    float drift = texture(clouds, p.uv * 0.7 + slow).r + texture(clouds, p.uv * 1.3 - slow.yx).r;
    vec2 off = abs(p.uv * 2.0 - 1.0);
    float shape = smoothstep(1.0, 0.25, length(off));
    return vec4(glow.rgb, strength * shape * smoothstep(0.5, 1.5, drift));
}
#endif
)glsl"
