R"glsl(
// Over the surface of a piece: the glow of its grade under a mask, light that flows through it, and moving pictures.
// Where it glows it takes the place of the surface, all else is added.
uniform sampler2D alb;
uniform sampler2D msk;

// The glow: its colour, where its pulse begins, and how far that goes.
uniform vec3 la = 0, 0, 0;
uniform float lb = 0;
uniform float ld = 0;
uniform vec3 fc = 0, 0, 0;
uniform sampler2D flw;

uniform sampler2D t1;
uniform sampler2D t2;
uniform sampler2D tm;
uniform vec3 d1 = 0, 0, 0;
uniform vec3 d2 = 0, 0, 0;
uniform vec2 uv1 = 1, 1;
uniform vec2 uv2 = 1, 1;
uniform vec2 v1 = 0, 0;
uniform vec2 v2 = 0, 0;

#define OWN_VERTEX
flat varying float phase;

#ifdef VERTEX
void vertex(inout Point p) { phase = thing_numbers.x; }
#else

// There and back again, so that no picture shows its border.
vec2 mirrored(vec2 x) {
    vec2 f = mod(x, 2.0);
    return mix(2.0 - f, f, vec2(lessThan(f, vec2(1.0))));
}

vec4 fragment(Point p) {
    vec4 own = texture(alb, p.uv);
    vec3 c = vec3(0.0);
    float cover = 0.0;
#ifdef GLOW
    float mask = texture(msk, p.uv).r;
    float pulse = 1.0 - abs(mod(time + phase, 2.0) - 1.0);
    float f = pulse * ld + lb;
    cover = clamp(f, 0.0, 1.0) * mask;
    c = min(la * f, 1.0) * own.rgb * cover;
#ifdef FLOW
    vec2 moved = mod(vec2(0.6, 0.9) * time, 40.0) * 0.05;
    c += texture(flw, mirrored(moved + fract(in_view(p.normal).xy) * 0.05)).rgb * fc * mask;
#endif
#endif
#ifdef LAYERS
    vec2 u = fract(p.uv);
    vec3 m = texture(t1, mirrored(u * uv1 + mod(v1 * time, 64.0) * uv1)).rgb * d1;
#ifdef SECOND_LAYER
    m += texture(t2, mirrored(u * uv2 + mod(v2 * time, 64.0) * uv2)).rgb * d2;
#endif
    m = min(m, 1.0);
#ifdef LAYER_MASK
    m *= texture(tm, u).rgb;
#endif
    m *= 1.0 - cover;
#ifdef SOFT_LAYERS
    m *= m;
#endif
    c += m;
#endif
    float there = step(0.3, own.a);
    return vec4(c, cover) * there;
}
#endif
)glsl"
