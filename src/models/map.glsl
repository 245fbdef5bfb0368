R"glsl(
// Ground, houses and plants: lit by a sky and a sun that never move, or by a picture of the light that fell on them.
#define OWN_VERTEX
uniform color tint = 1, 1, 1, 1;
uniform float lm_level = 4.59;
uniform sampler2D tex;
uniform sampler2D lm;
uniform sampler2D paths;
uniform color emission = 0, 0, 0, 1;
uniform sampler2D emission_texture;

#if !defined(LIGHTMAP) && !defined(PIXEL_LIGHT)
varying vec3 lit;
#endif
#ifndef PATHS
// How much is left of a thing that gives way as a whole: from 0 to 1 for a house, whose floor stays, from 2 to 3 for what
// goes down to the ground, below 0 for all others.
varying float whole;
#endif

// The direction is that of Gfx::SUN_DIR.
vec3 hemi_sun(vec3 n) {
    vec3 around = mix(vec3(0.38, 0.40, 0.46), vec3(1.0, 0.97, 0.92), n.y * 0.5 + 0.5) * 0.62;
    float facing = max(dot(n, normalize(vec3(-0.45, 1.0, -0.35))), 0.0);
    return around + vec3(1.0, 0.93, 0.82) * (facing * 0.55);
}

#ifdef VERTEX
#ifndef PATHS
// A crown or a lantern that hides the fight around the character, or that comes close to the camera, gives way as a
// whole: cut open it would show its inside.
float whole_kept(vec3 middle, float wide, float large) {
    vec3 way = middle - eye;
    float deep = max(-dot(way, view_back), 1.0);
    float aside = (length(way + view_back * deep) - wide) / deep;
    float before = (1.0 - smoothstep(0.1, 0.2, aside)) * (1.0 - smoothstep(subject - 12.0, subject, deep));
    float near = (1.0 - smoothstep(0.62, 0.75, deep / subject)) * smoothstep(large, large + 0.05, wide / deep);
    return (1.0 - near) * (1.0 - before);
}

// A post or a trunk hides little: it stays until somebody is right behind it.
float pole_kept(float high, float wide) {
    vec3 from = thing_place - eye + view_back * subject;
    float along = clamp(dot(from.xz, view_back.xz) / max(dot(view_back.xz, view_back.xz), 0.01), 0.0, subject);
    vec3 nearest = from + vec3(0.0, clamp(along * view_back.y - from.y, 0.0, high), 0.0);
    float before = dot(nearest, view_back), deep = max(subject - before, 1.0);
    float aside = (length(nearest - view_back * before) - wide) / deep;
    float near = (1.0 - smoothstep(0.4, 0.5, deep / subject)) * smoothstep(0.15, 0.2, wide / deep);
    return (1.0 - near) * (1.0 - smoothstep(2.0, 5.0, before) * (1.0 - smoothstep(0.03, 0.045, aside)));
}

float whole_kept() {
    float height = thing_numbers.x, pole = thing_numbers.y, crown = thing_numbers.z;
    if (height == 0.0) return -1.0;
    if (height < -1.5) return thing_numbers.y;  // of houses the game knows it
    if (height < 0.0) return 2.0 + whole_kept(thing_place - vec3(0.0, 5.0, 0.0), 5.0, 0.0);
    float left = pole > 0.0 ? pole_kept(height, pole) : 1.0;
    if (crown > 0.0) left *= whole_kept(thing_place + vec3(0.0, height - 0.86 * crown, 0.0), crown, 0.2);
    return 2.0 + left;
}
#endif

void vertex(inout Point p) {
#ifndef PATHS
    whole = whole_kept();
#endif
#if !defined(LIGHTMAP) && !defined(PIXEL_LIGHT)
    lit = hemi_sun(p.normal);
#endif
}
#else

#ifndef PATHS
// How much is left of a place that lies nearer than the character, by so much, and this high over his chest. What comes
// close to the camera gives way, and so does what hides him. Floors stay.
float kept_before(vec3 aside, float deep, float nearer, float over) {
    float near = smoothstep(0.55, 0.62, deep / subject);
    float wide = mix(0.12, 0.2, smoothstep(-6.0, 0.0, over));
    float hides = (1.0 - smoothstep(0.7 * wide, wide, length(aside / deep + 0.04 * view_up))) * smoothstep(1.0, 4.0, nearer);
    return 1.0 - (1.0 - near * (1.0 - hides)) * smoothstep(-13.0, -11.0, over);
}

float kept(vec3 place) {
    if (whole > 1.5) return whole - 2.0;
    vec3 way = place - eye;
    float deep = -dot(way, view_back), over = way.y + view_back.y * subject;
    float nearer = subject - over * view_back.y - deep;  // than he is at this height
    float open = nearer < 1.0 ? 1.0 : kept_before(way + view_back * deep, deep, nearer, over);
    return whole < 0.0 ? open : mix(open, whole, smoothstep(-11.0, -6.0, over));
}

void give_way(vec3 place) {
    float grain = fract(52.98 * fract(dot(gl_FragCoord.xy, vec2(0.0671, 0.00584))));
    // Dots only where something ends: half of a large crown would look like a broken display.
    if (subject > 0.0 && smoothstep(0.25, 0.75, kept(place)) <= grain) discard;
}
#endif

vec3 light_at(Point p) {
#if defined(LIGHTMAP)
    return min(texture(lm, p.uv2).rgb * lm_level, vec3(1.6));
#elif defined(PIXEL_LIGHT)
    // Leaves and grass are lit by how they grow, not by the side from which they are seen.
    return hemi_sun(gl_FrontFacing ? p.normal : -p.normal);
#else
    return lit;
#endif
}

// Deeper colours, and a little more between dark and bright.
vec3 graded(vec3 c) {
    c = mix(vec3(dot(c, vec3(0.299, 0.587, 0.114))), c, 1.12);
    c = clamp(c, 0.0, 1.6);
    return mix(c, c * c * (3.0 - 2.0 * c), 0.18);
}

#ifdef PATHS
// Earth where the picture of light is opaque. The opacity of both textures is their grain: it decides who lies on top,
// so that blades of grass grow into the path.
vec4 texture_at(Point p) {
    vec4 grass = texture(tex, p.uv), earth = texture(paths, p.uv);
    float path = texture(lm, p.uv2).a + (earth.a - grass.a) * 0.5;
    return vec4(mix(grass.rgb, earth.rgb, smoothstep(0.38, 0.62, path)), 1.0);
}
#else
vec4 texture_at(Point p) { return texture(tex, p.uv); }
#endif

vec4 fragment(Point p) {
#ifndef PATHS
    give_way(p.position);
#endif
    vec4 c = tint;
#ifdef TEXTURED
    c *= texture_at(p);
#endif
    c.rgb *= light_at(p);
#ifdef EMISSION
    c.rgb += emission.rgb * texture(emission_texture, p.uv).rgb;
#endif
#ifdef GRADED
    c.rgb = graded(c.rgb);
#endif
#ifndef CUT
    c.a = 1.0;
#endif
    return c;
}
#endif
)glsl"
