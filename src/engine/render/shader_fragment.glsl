R"glsl(
// The last stage of every family: what its colour becomes on its way into the picture.
in vec3 point_position;
in vec3 point_normal;
in vec4 point_tangent;
in vec2 point_uv;
in vec2 point_uv2;
in vec4 point_color;

out vec4 pixel;

#ifdef HASH
// The same grain for the same place on a surface, so that it does not crawl when the camera moves.
float grain(vec3 place) {
    vec3 cell = floor(place * 24.0);
    return fract(sin(dot(cell, vec3(12.9898, 78.233, 37.719))) * 43758.5453);
}
#endif

void main() {
    vec3 normal = direction_of(point_normal);
    Point p = Point(point_position, gl_FrontFacing ? normal : -normal, point_tangent, point_uv, point_uv2, point_color);
    vec4 c = fragment(p);
#ifdef CUT
    if (c.a < alpha_cut) discard;
    c.a = 1.0;
#endif
#ifdef HASH
    if (c.a < max(grain(p.position), 0.004)) discard;
    c.a = 1.0;
#endif
#ifdef DEPTH_ONLY
    if (c.a < alpha_cut) discard;
#endif
    float clear = exp(-distance(p.position, eye) * fog_density * fogged.x);
    // Only what covers takes on the fog's colour; light that is added fades away in it.
    vec3 fog = fog_color.rgb * (fogged.y + fogged.z * c.a);
    pixel = vec4(mix(fog, c.rgb, clear), c.a);
}
)glsl"
