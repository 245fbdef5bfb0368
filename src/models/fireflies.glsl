R"glsl(
// Small lights that wander about and blink. All four corners of one lie at the same place; the first texture places say
// which corner is which, from -1 to 1, and the second ones make each fly differ from the others.
#define OWN_VERTEX
uniform color glow = 1, 0.85, 0.45, 1;
uniform float size = 1.1;

#ifdef VERTEX
void vertex(inout Point p) {
    float own = p.uv2.x * 40.0, slow = time * (0.25 + 0.3 * p.uv2.y);
    vec3 way = vec3(sin(slow + own), 0.5 * sin(slow * 1.7 + own * 2.0), cos(slow * 0.8 + own * 3.0));
    p.position += way * 9.0 + (view_right * p.uv.x + view_up * p.uv.y) * size;
}
#else
vec4 fragment(Point p) {
    float far = length(p.uv);
    float blink = 0.35 + 0.65 * smoothstep(-0.2, 0.7, sin(time * (1.1 + p.uv2.y) + p.uv2.x * 60.0));
    float bright = smoothstep(0.35, 0.1, far) + 0.35 * smoothstep(1.0, 0.1, far);
    return vec4(glow.rgb, min(bright, 1.0) * blink);
}
#endif
)glsl"
