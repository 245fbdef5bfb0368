R"glsl(
uniform vec4 view;  // how a place on the screen becomes one in the picture: scale and offset
uniform vec4 mood;  // how soft the picture is, how much of it is there, and how strong the sun's rays are
uniform vec4 sun;   // where it stands in the picture

vec2 seen(vec2 place) { return place * view.xy + view.zw; }

vec3 blurred(vec2 at, float level) {
    vec2 step = exp2(level) * 0.7 / picture_size;
    vec3 sum = picture(at, level).rgb * 2.0;
    for (int i = 0; i < 6; ++i) {
        float angle = float(i) * 1.0472;
        sum += picture(at + vec2(cos(angle), sin(angle)) * step, level).rgb;
    }
    return sum / 8.0;
}

// Broad beams that come and go, softer the further they reach.
float rays(vec2 at) {
    vec2 away = (at - sun.xy) * vec2(picture_size.x / picture_size.y, 1.0);
    float angle = atan(away.y, away.x), far = length(away);
    float turn = time * 6.28318 / 90.0;
    float beams = sin(angle * 7.0 + turn) + sin(angle * 11.0 - turn * 1.7) + sin(angle * 17.0 + turn * 0.6);
    return smoothstep(-0.4, 2.6, beams) * exp(-far * 3.0) * smoothstep(0.0, 0.16, far);
}

// All that lies over the sharp picture: light, shade, and the picture itself where it is soft.
vec4 soften(vec2 place) {
    vec2 at = seen(place);
    // What is bright shines over its edges, a little more at times.
    float pulse = 0.5 - 0.5 * cos(time * 6.28318 / 14.0);
    vec3 light = max(blurred(at, 5.0) - 0.5, 0.0) * mix(0.4, 0.65, pulse) + rays(at) * mood.z * vec3(1.0, 0.86, 0.6);
    float covered = dot(light, vec3(0.3333));

    vec2 off = place - 0.5;
    float edge = smoothstep(0.45, 0.95, length(off * vec2(1.15, 1.0)) * 1.35);
    float bright = (1.0 - 0.45 * edge) * (1.0 - 0.38 * mood.x);
    vec3 color = blurred(at, 4.0) * mood.x * (1.0 - covered) + light;
    return vec4(color * bright, 1.0 - (1.0 - mood.x) * (1.0 - covered) * bright);
}

vec4 paint(vec2 place) {
    vec4 over = softened(place);
    return vec4(picture(seen(place), 0.0).rgb * (1.0 - over.a) + over.rgb, 1.0) * mood.y;
}
)glsl"
