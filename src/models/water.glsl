R"glsl(
// Rivers and lakes: ripples that drift with the current, foam along the shore, and the light of the sky on all that is
// far away. The first texture places say where the current goes in one turn of the ripples, the second ones how deep
// the water is, and how much it foams by itself, from 0 to 1.
uniform color shallow = 0.45, 0.74, 0.68, 1;
uniform color deep = 0.18, 0.45, 0.49, 1;
uniform color foam = 0.93, 0.97, 0.90, 1;
uniform color sky = 0.94, 0.86, 0.72, 1;
uniform sampler2D ripples;

#ifdef FRAGMENT
const float WIDTH = 52.0;  // of the picture of ripples, in units
const float TURN = 0.3;    // how often they start again in a second

// Two layers take turns: each starts again while only the other one is seen.
float ripple(Point p) {
    // Water that falls is as long as it looks.
    vec2 place = (p.position.xz - normalize(p.uv + 1e-5) * p.position.y) / WIDTH;
    float one = fract(time * TURN), two = fract(time * TURN + 0.5);
    float a = texture(ripples, place - p.uv * one).r;
    float b = texture(ripples, place - p.uv * two + vec2(0.37, 0.61)).r;
    return mix(a, b, abs(one * 2.0 - 1.0));
}

vec4 fragment(Point p) {
    float wave = ripple(p), depth = p.uv2.x;
    vec4 c = mix(shallow, deep, smoothstep(0.0, 7.0, depth + (wave - 0.5) * 2.0));
    float flat_view = 1.0 - abs(direction_of(eye - p.position).y);
    c.rgb = mix(c.rgb, sky.rgb, 0.45 * flat_view * flat_view * flat_view);
    c.rgb += sky.rgb * (0.22 * smoothstep(0.6, 0.85, wave));
    c.a = mix(0.62, 0.94, smoothstep(0.0, 5.0, depth));

    float shore = depth - 0.5 * sin(time * 0.9 + p.position.x * 0.05) - 0.3;
    // A line that breaks up, and behind it what the last wave left.
    float line = shore - wave * 0.9;
    float white = 0.8 * smoothstep(-0.5, -0.1, line) * (1.0 - smoothstep(0.0, 0.3, line));
    white = max(white, 0.3 * (1.0 - smoothstep(-0.3, 0.1, line)));
    white = max(white, 0.5 * smoothstep(0.56, 0.66, wave) * (1.0 - smoothstep(1.2, 2.6, depth)));
    white = max(white, p.uv2.y * smoothstep(0.75 - p.uv2.y * 0.5, 0.95 - p.uv2.y * 0.5, wave + 0.1));
    return mix(c, vec4(foam.rgb, 0.92), white) * vec4(vec3(1.0), smoothstep(-0.6, 0.1, depth));
}
#endif
)glsl"
