R"glsl(
uniform vec4 drift;  // where the eye is, how soft the picture is, and how much of it is there
uniform vec4 sun;    // where it stands in the picture, and how strong its rays are

// The picture covers the area, whatever shape that has.
vec2 covered(vec2 place) {
    vec2 fit = area_size / picture_size;
    return (place - 0.5) * fit / max(fit.x, fit.y) + 0.5;
}

vec3 blurred(vec2 at, float level) {
    vec2 step = exp2(level) * 0.7 / picture_size;
    vec3 sum = picture(at, level).rgb * 2.0;
    for (int i = 0; i < 6; ++i) {
        float angle = float(i) * 1.0472;
        sum += picture(at + vec2(cos(angle), sin(angle)) * step, level).rgb;
    }
    return sum / 8.0;
}

// The same for light alone, with half the work: a phone would need more for it than for a whole village.
vec3 glimmer(vec2 at) {
    vec2 step = exp2(5.0) * 0.6 / picture_size;
    return (picture(at + step * vec2(0.9, 0.35), 5.0).rgb + picture(at + step * vec2(-0.35, 0.9), 5.0).rgb +
            picture(at - step * vec2(0.9, 0.35), 5.0).rgb + picture(at - step * vec2(-0.35, 0.9), 5.0).rgb) * 0.25;
}

// Broad beams that come and go, softer the further they reach.
float rays(vec2 at) {
    vec2 away = (at - sun.xy) * vec2(picture_size.x / picture_size.y, 1.0);
    float far = length(away);
    if (far > 1.2) {
        return 0.0;
    }
    float angle = atan(away.y, away.x);
    float turn = time * 6.28318 / 90.0;
    float beams = sin(angle * 7.0 + turn) + sin(angle * 11.0 - turn * 1.7) + sin(angle * 17.0 + turn * 0.6);
    return smoothstep(-0.4, 2.6, beams) * exp(-far * 3.0) * smoothstep(0.0, 0.16, far);
}

vec4 paint(vec2 place) {
    float breath = 0.5 - 0.5 * cos(time * 6.28318 / 76.0);
    vec2 at = (covered(place) - 0.5) / mix(1.03, 1.09, breath) + 0.5 + drift.xy * 0.008;
    vec3 color = drift.z > 0.01 ? blurred(at, drift.z * 4.0) : picture(at, 0.0).rgb;

    // What is bright shines over its edges, a little more at times.
    vec3 halo = drift.z < 0.99 ? mix(glimmer(at), color, drift.z) : color;
    float pulse = 0.5 - 0.5 * cos(time * 6.28318 / 14.0);
    vec3 light = max(halo - 0.5, 0.0) * mix(0.4, 0.65, pulse) + rays(at) * sun.z * vec3(1.0, 0.86, 0.6);
    color = 1.0 - (1.0 - color) * (1.0 - light);

    vec2 off = place - 0.5;
    float edge = smoothstep(0.45, 0.95, length(off * vec2(1.15, 1.0)) * 1.35);
    color *= 1.0 - 0.45 * edge;
    color *= 1.0 - 0.38 * drift.z;
    return vec4(color, 1.0) * drift.w;
}
)glsl"
